// Tells about one badge on the older page: how it was earned, or what is still to do.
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
  // Also shows the button, where a grown-up has something to do on the dashboard.
  std::string GetBadgeMessage(const Badge& badge, const Json& badgeJson);
  void OpenParentDashboard();

  void Start() override;
  void OnDisable() override;

 private:
  void PopIconIn(bool spins);
};
