#include "app/Managers.h"

#include <algorithm>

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

namespace {

struct ManagerLayout {
  const char* layout;
  bool (*exists)();
};

template <class Manager>
bool Exists() {
  return bool(Manager::Instance);
}

const ManagerLayout managers[] = {{"flow/AppDelegate", Exists<AppDelegate>},
                                  {"flow/LoadingIndicator", Exists<LoadingIndicator>},
                                  {"network/NetworkManager", Exists<NetworkManager>},
                                  {"flow/OfflineFlag", Exists<OfflineFlag>},
                                  {"login/AvatarMessageManager", Exists<AvatarMessageManager>},
                                  {"data/DatabaseManager", Exists<DatabaseManager>},
                                  {"state/UserManager", Exists<UserManager>},
                                  {"state/CurrentStateManager", Exists<CurrentStateManager>},
                                  {"flow/HandshakeManager", Exists<HandshakeManager>},
                                  {"ui/ColouredOverlay", Exists<ColouredOverlay>}};

}  // namespace

void InstantiateManagers() {
  for (const ManagerLayout& manager : managers) InstantiateLasting({manager.layout});
}

bool AllManagersExist() {
  return std::ranges::all_of(managers, [](const ManagerLayout& manager) { return manager.exists(); });
}
