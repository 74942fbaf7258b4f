#include "rewards/SpendStars.h"

#include "engine/tasks/Waits.h"
#include "state/UserManager.h"

// A browser or a tablet may end the app while the child is still in its room.
static Task<void> KeepPurchase() {
  co_await EndOfFrame();
  UserManager::SaveStudentOnDevice();
}

bool SpendStars(StateSection section, int price) {
  const int balance = CurrentStateManager::GetJsonProperty(StateKeys::points.In(section));
  if (balance < price) return false;
  CurrentStateManager::SetJsonProperty(StateKeys::points.In(section), balance - price);
  KeepPurchase();
  return true;
}
