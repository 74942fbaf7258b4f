#include "flow/menu/MainMenuView.h"

#include "state/StateConnections.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(MainMenuView)

struct MainMenuViewLoading {
  Ref<MainMenuView> view;
  bool& loading;
  MainMenuViewLoading(MainMenuView& view, bool& loading) : view(&view), loading(loading) { loading = true; }
  ~MainMenuViewLoading() {
    if (view) loading = false;
  }
};

Task<void> MainMenuView::Load() {
  if (loaded || *loading) co_return;
  MainMenuViewLoading busy(*this, *loading);
  co_await OnLoad();
  if (CurrentStateManager::GetJsonProperty(StateKeys::badges.AsStored()).IsList()) {
    co_await HigherServices::UpdateBadgeProgress("TOTALSTARSEARNED");
  }
  loaded = true;
}
