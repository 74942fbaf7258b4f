#include "state/Family.h"

#include "data/StudentDAO.h"
#include "engine/storage/StoredSettings.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"

std::vector<Student> Family::Store(const Parent& parent, std::optional<std::vector<Student>> listed) {
  std::vector<Student> students = listed.value_or(std::vector<Student>());
  const bool isWhole = std::erase_if(students, [](const Student& child) { return child.id == 0; }) == 0 && listed;

  // If nobody is signed in, saving a child makes their document the live one, so restore the old one afterwards.
  const Json live = CurrentStateManager::currentState;
  StudentDAO::Instance->InsertParentWithStudents(parent, students, isWhole);
  if (!UserManager::student) CurrentStateManager::currentState = live;
  return isWhole ? students : StudentDAO::Instance->GetAllStudentsInFamily(parent.family_id);
}

void Family::StoreChild(const std::optional<Parent>& parent, Student& child) {
  StudentDAO::Instance->InsertParentWithStudents(parent, {&child, 1}, false);
}

std::optional<Parent> Family::ParentOfDevice() {
  if (StoredSettings::GetText("loginState") != "parent") return std::nullopt;
  return StudentDAO::Instance->GetParentFromId(int32_t(StoredSettings::GetNumber("lastLoggedInUserID", -1)));
}
