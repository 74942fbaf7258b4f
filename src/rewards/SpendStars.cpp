#include "rewards/SpendStars.h"

#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"

int StarBalance() { return CurrentStateManager::GetJsonProperty(StateKeys::points); }

bool SpendStars(int price) {
  const int balance = StarBalance();
  if (balance < price) return false;

  CurrentStateManager::SetJsonProperty(StateKeys::points, balance - price);
  UserManager::SaveStudentSoon();
  return true;
}
