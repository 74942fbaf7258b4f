#include "login/AvatarMessageManager.h"

COMPONENT(AvatarMessageManager)

Ref<AvatarMessageManager> AvatarMessageManager::Instance;

void AvatarMessageManager::Awake() {
  if (Instance) return Destroy(*object);
  Instance = this;
}
