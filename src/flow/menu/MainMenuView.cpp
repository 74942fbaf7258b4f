#include "flow/menu/MainMenuView.h"

#include "engine/tasks/ScopedFlag.h"
#include "flow/menu/MainMenuNavigation.h"
#include "state/StateConnections.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(MainMenuView)

Task<void> MainMenuView::Load() {
  if (loaded || *loading) co_return;
  ScopedFlag busy(this, *loading);
  co_await OnLoad();
  if (CurrentStateManager::GetJsonProperty(StateKeys::badges.AsStored()).IsList()) {
    co_await AppHooks::UpdateBadgeProgress("TOTALSTARSEARNED");
  }
  loaded = true;
}

bool MainMenuView::IsInFront() const {
  return object->Get<View>()->IsShown() && !object->GetInParents<MainMenuNavigation>()->drawer->IsShown();
}
