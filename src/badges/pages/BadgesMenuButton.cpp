#include "badges/pages/BadgesMenuButton.h"

#include "badges/pages/BadgesScene.h"
#include "badges/pages/BadgesView.h"
#include "flow/menu/MainMenuNavigation.h"
#include "network/AnalyticsManager.h"
#include "state/FeatureFlags.h"
#include "state/UserManager.h"

COMPONENT(BadgesMenuButton)

void BadgesMenuButton::Awake() {
  object->Get<Button>()->onClick.Add(this, [this] { MenuButtonOnClick(); });
}

void BadgesMenuButton::MenuButtonOnClick() {
  AnalyticsManager::LogEvent("select_content", "content_type", "Badges");
  GoToBadges();
}

// Shows the view first, because progress bars and celebrations don't run on a hidden page.
void BadgesMenuButton::GoToBadges() {
  const Ref<MainMenuNavigation> mainMenuNavigation = object->GetInParents<MainMenuNavigation>();
  if (FeatureFlags::BadgesRedesignEnabled()) {
    mainMenuNavigation->ShowView(mainMenuNavigation->badgesRedesignView);
    mainMenuNavigation->badgesRedesignView->object->Get<BadgesView>()->OnShow();
    AnalyticsManager::LogEvent("beta_test_badges_view_show");
  } else {
    mainMenuNavigation->ShowView(mainMenuNavigation->badgesView);
    mainMenuNavigation->badgesView->object->Get<BadgesScene>()->OnShow();
    if (UserManager::isInBadgesBetaControlGroup) AnalyticsManager::LogEvent("beta_control_badges_view_show");
  }
  mainMenuNavigation->ActivateButtonBackground(activeBackground);
  mainMenuNavigation->drawer->Hide();
}
