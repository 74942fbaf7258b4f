#include "rewards/SpendStars.h"

#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"

bool SpendStars(int price) {
  const int balance = CurrentStateManager::GetJsonProperty(StateKeys::points);
  if (balance < price) return false;

  CurrentStateManager::SetJsonProperty(StateKeys::points, balance - price);
  UserManager::SaveStudentSoon();
  return true;
}
