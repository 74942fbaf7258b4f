// The dialog for a badge on the older page. Says how the badge was earned, or what the child still has to do.
#pragma once

#include <string>

#include "badges/Badge.h"
#include "engine/values/Json.h"
#include "ui/adultcheck/ParentalGate.h"

class BadgeModal : public ChoiceModal {
 public:
  Ref<ParentalGate> parentalGate;  // the main menu's

  using ChoiceModal::ShowPopup;
  void ShowPopup(const Badge& badge, const Json& badgeJson, bool isBadgeRare, bool recentlyAchieved);
  // Returns the dialog's text. Also shows the button to the parents' dashboard if there's something to do there.
  std::string GetBadgeMessage(const Badge& badge, const Json& badgeJson);
  void OpenParentDashboard();

  void Start() override;
  void OnDisable() override;

 private:
  void PopIconIn(bool spins);
};
