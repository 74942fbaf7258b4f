#include "app/Managers.h"

#include "data/DatabaseManager.h"
#include "engine/scenes/Scenes.h"
#include "flow/AppDelegate.h"
#include "flow/overlays/LoadingIndicator.h"
#include "flow/overlays/OfflineFlag.h"
#include "flow/session/HandshakeManager.h"
#include "login/parts/AvatarMessageManager.h"
#include "network/NetworkManager.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"
#include "ui/ColouredOverlay.h"

void InstantiateManagers() {
  for (const char* manager : {"flow/AppDelegate", "flow/LoadingIndicator", "network/NetworkManager", "flow/OfflineFlag",
                              "login/AvatarMessageManager", "data/DatabaseManager", "state/UserManager",
                              "state/CurrentStateManager", "flow/HandshakeManager", "ui/ColouredOverlay"}) {
    InstantiateLasting({manager});
  }
}

bool AllManagersExist() {
  return AppDelegate::Instance && LoadingIndicator::Instance && NetworkManager::Instance && OfflineFlag::Instance &&
         AvatarMessageManager::Instance && DatabaseManager::Instance && UserManager::Instance &&
         CurrentStateManager::Instance && HandshakeManager::Instance && ColouredOverlay::Instance;
}
