#include "settings/GrownUpPassword.h"

#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(GrownUpPassword)

void GrownUpPassword::OnClick() {
  if (IsUnlocked()) return callback.Call();

  // An adult who wants to add a parent account has no PIN yet, so use the simpler gate, and only unlock this tab.
  const bool isParentTab = areaToAccessLocalizationKey == "labelSettingsParentDetails";
  const bool addsParent = isParentTab && UserManager::ChildNoParent();
  auto unlock = [this, addsParent] {
    if (addsParent) SetGrownUpAuthenticated(true);
    else settingsNavbar->SetGrownUpAuthenticated(true);
    callback.Call();
  };
  const bool usesSimpleGate = addsParent || UserManager::LearnsWithoutAccount();
  pinModalManager->ShowWithAction({this, unlock}, /*onHide=*/{}, /*pinTitleText=*/{}, /*pinMessageText=*/{},
                                  /*forceParentalGate=*/usesSimpleGate);
}

void GrownUpPassword::SetGrownUpAuthenticated(bool authenticated) {
  grownUpAuthenticated = authenticated;
  ChangeLockedIconVisibility();
}

void GrownUpPassword::ChangeLockedIconVisibility() { lockedIcon->SetActive(!IsUnlocked()); }

bool GrownUpPassword::AgeOverThreshold() const {
  if (!UserManager::student || UserManager::student->date_of_birth.empty()) return false;
  return CurrentStateManager::GetActualAge() >= ageThreshold;
}
