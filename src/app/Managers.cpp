#include "app/Managers.h"

#include "data/DatabaseManager.h"
#include "engine/scenes/Scenes.h"
#include "flow/AppDelegate.h"
#include "flow/LoadingIndicator.h"
#include "flow/OfflineFlag.h"
#include "login/AvatarMessageManager.h"
#include "network/HandshakeManager.h"
#include "network/NetworkManager.h"
#include "state/CurrentStateManager.h"
#include "state/UserManager.h"
#include "ui/ColouredOverlay.h"

void InstantiateManagers() {
  for (const char* manager : {"flow/AppDelegate", "flow/LoadingIndicator", "network/NetworkManager", "flow/OfflineFlag",
                              "login/AvatarMessageManager", "data/DatabaseManager", "state/UserManager",
                              "state/CurrentStateManager", "network/HandshakeManager", "ui/ColouredOverlay"}) {
    InstantiateLasting({manager});
  }
}

bool AllManagersExist() {
  return AppDelegate::Instance && LoadingIndicator::Instance && NetworkManager::Instance && OfflineFlag::Instance &&
         AvatarMessageManager::Instance && DatabaseManager::Instance && UserManager::Instance &&
         CurrentStateManager::Instance && HandshakeManager::Instance && ColouredOverlay::Instance;
}
