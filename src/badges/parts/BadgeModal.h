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
  static std::string GetBadgeMessage(const Badge& badge, const Json& badgeJson);  // dates aren't filled in yet
  void OpenParentDashboard();

  void Start() override;
  void OnDisable() override;

 private:
  void PopIconIn(bool spins);
};
