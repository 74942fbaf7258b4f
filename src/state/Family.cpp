#include "state/Family.h"

#include "data/StudentDAO.h"
#include "engine/storage/StoredSettings.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"

// If nobody is signed in, a save makes the child's document the live one, because that child is usually signing in.
// Here, nobody is, so this restores the old document afterwards.
static void SaveWithoutSigningIn(const Parent& parent, std::vector<Student>& children, bool isWholeFamily) {
  const Json liveDocument = CurrentStateManager::currentState;
  StudentDAO::Instance->InsertParentWithStudents(parent, children, isWholeFamily);
  if (!UserManager::student) CurrentStateManager::currentState = liveDocument;
}

std::vector<Student> Family::Store(const Parent& parent, std::optional<std::vector<Student>> listInReply) {
  std::vector<Student> children = listInReply.value_or(std::vector<Student>());
  const auto isUnreadable = [](const Student& child) { return child.id == 0; };
  const size_t unreadableCount = std::erase_if(children, isUnreadable);
  const bool isWholeFamily = listInReply && unreadableCount == 0;

  SaveWithoutSigningIn(parent, children, isWholeFamily);
  return isWholeFamily ? children : StudentDAO::Instance->GetAllStudentsInFamily(parent.family_id);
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
