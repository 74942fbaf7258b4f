#include "state/Family.h"

#include "data/StudentDAO.h"
#include "engine/storage/StoredSettings.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"

std::vector<Student> Family::Store(const Parent& parent, std::optional<std::vector<Student>> listed) {
  std::vector<Student> students = listed.value_or(std::vector<Student>());
  const size_t withoutId = std::erase_if(students, [](const Student& child) { return child.id == 0; });
  const bool isComplete = listed && withoutId == 0;

  // If nobody is signed in, a save makes the child's document the live one, because that child is usually signing in.
  // Here, nobody is, so restore the old document afterwards.
  const Json liveDocument = CurrentStateManager::currentState;
  StudentDAO::Instance->InsertParentWithStudents(parent, students, isComplete);
  if (!UserManager::student) CurrentStateManager::currentState = liveDocument;
  return isComplete ? students : StudentDAO::Instance->GetAllStudentsInFamily(parent.family_id);
}

void Family::StoreChild(const std::optional<Parent>& parent, Student& child) {
  StudentDAO::Instance->InsertParentWithStudents(parent, {&child, 1}, /*wholeFamily=*/false);
}

std::optional<Parent> Family::ParentOfDevice() {
  const bool hasParent = StoredSettings::GetText("loginState") == "parent";
  if (!hasParent) return std::nullopt;
  const auto parentId = int32_t(StoredSettings::GetNumber("lastLoggedInUserID", -1));
  return StudentDAO::Instance->GetParentFromId(parentId);
}
