#include "login/Family.h"

#include "data/StudentDAO.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"

void Family::Store(const std::optional<Parent>& parent, std::vector<Student> students) {
  // While nobody is signed in, saving a child makes its document the live one.
  const Json live = CurrentStateManager::currentState;
  StudentDAO::Instance->InsertParentWithStudents(parent, students);
  if (!UserManager::student) CurrentStateManager::currentState = live;
}

void Family::StoreChild(const std::optional<Parent>& parent, Student& child) {
  StudentDAO::Instance->InsertParentWithStudents(parent, {&child, 1}, false);
}
