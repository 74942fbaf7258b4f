#include "rewards/menu/RewardsMenuButton.h"

#include "flow/menu/MainMenuNavigation.h"
#include "network/AnalyticsManager.h"
#include "rewards/menu/RewardsScene.h"

COMPONENT(RewardsMenuButton)

void RewardsMenuButton::Awake() {
  object->Get<Button>()->onClick.Add(this, [this] { MenuButtonOnClick(); });
}

void RewardsMenuButton::MenuButtonOnClick() {
  AnalyticsManager::LogEvent("select_content", "content_type", "Rewards");
  GoToRewardsScene();
  object->GetInParents<MainMenuNavigation>()->drawer->Hide();
}

void RewardsMenuButton::GoToRewardsScene() {
  const auto mainMenuNavigation = object->GetInParents<MainMenuNavigation>();
  mainMenuNavigation->ShowView(mainMenuNavigation->rewardsView);
  mainMenuNavigation->ActivateButtonBackground(activeBackground);
  mainMenuNavigation->rewardsView->object->Get<RewardsScene>()->LoadRewards();
}
