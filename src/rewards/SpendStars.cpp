#include "rewards/SpendStars.h"

#include "state/UserManager.h"

bool SpendStars(StateSection section, int price) {
  const int balance = CurrentStateManager::GetJsonProperty(StateKeys::points.In(section));
  if (balance < price) return false;

  CurrentStateManager::SetJsonProperty(StateKeys::points.In(section), balance - price);
  UserManager::SaveStudentSoon();
  return true;
}
