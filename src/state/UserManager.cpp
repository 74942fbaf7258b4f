#include "state/UserManager.h"

#include "data/QuestionDAO.h"
#include "data/StudentDAO.h"
#include "engine/assets/Catalogue.h"
#include "engine/storage/StoredSettings.h"
#include "engine/tasks/ScopedFlag.h"
#include "engine/tasks/Waits.h"
#include "engine/text/TextMarks.h"
#include "engine/values/Chars.h"
#include "engine/values/Numbers.h"
#include "localisation/Terms.h"
#include "network/NetworkManager.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(UserManager)

Ref<UserManager> UserManager::Instance;
std::optional<Student> UserManager::student;
std::optional<Parent> UserManager::parent;
bool UserManager::isInBadgesBetaControlGroup = false;
bool UserManager::signedInOffline = false;

void UserManager::Awake() {
  if (Instance) return Destroy(*object);
  Instance = this;
  NullParentAndStudent(/*nullParent=*/true);
  isInBadgesBetaControlGroup = false;
}

Task<void> UserManager::InitialiseParentAndStudent(std::optional<Parent> newParent, std::optional<Student> newStudent) {
  parent = std::move(newParent);
  student = std::move(newStudent);
  co_await CurrentStateManager::InitializeCurrentState();
  co_await InitialisePropertiesFromCurrentState();
}

void UserManager::NullParentAndStudent(bool nullParent) {
  student.reset();
  signedInOffline = false;
  if (nullParent) parent.reset();
}

// Adds the parent's names to the document if an older version of the app has stored the parent without them.
static void AddMissingParentNames(const Parent& parent) {
  auto entries = CurrentStateManager::GetJsonPropertyList<Json>("parentUserIds", "universal");
  const auto entry = std::ranges::find(entries, parent.id, [](const Json& each) { return each.Get("USERID", 0); });
  if (entry == entries.end()) return;
  const bool hasNames = entry->Has("FIRSTNAME") || entry->Has("LASTNAME");
  if (hasNames) return;
  entry->Set("FIRSTNAME", ToJson(parent.first_name));
  entry->Set("LASTNAME", ToJson(parent.last_name));
  CurrentStateManager::SetJsonProperty(StateKeys::parentUserIds, entries);
}

Task<void> UserManager::InitialisePropertiesFromCurrentState() {
  co_await Until([] { return !student || !CurrentStateManager::currentState.IsNull(); });
  if (!student) co_return;

  using State = CurrentStateManager;
  student->current_stars = State::GetJsonProperty(StateKeys::points.In("maths"));  // the stars of maths, in every app
  student->date_of_birth = State::GetDateOfBirthString().value_or("");
  student->actual_age = State::GetActualAge();
  student->country_code = State::GetJsonProperty(StateKeys::countryCode);
  student->school_country_id = State::GetJsonPropertyAs(StateKeys::schoolCountryId, student->school_country_id);
  student->school_name = State::GetJsonProperty(StateKeys::schoolName, student->school_name);
  if (parent) AddMissingParentNames(*parent);
}

Task<void> UserManager::DevelopmentInitialisation() {
  co_await Until([] { return StudentDAO::Instance && StudentDAO::Instance->database; });
  auto students = StudentDAO::Instance->GetAllStudents();
  if (!students || students->empty()) co_return;
  Student& testUser = students->front();
  std::optional<Parent> parentOfTestUser;
  if (testUser.family_id) parentOfTestUser = StudentDAO::Instance->GetParentFromFamilyId(*testUser.family_id);
  co_await InitialiseParentAndStudent(parentOfTestUser, testUser);
}

// Names, and what kind of account this is

std::string UserManager::DisplayName() { return student ? EscapeMarks(student->first_name.value_or("")) : ""; }

std::string UserManager::NameOnTrophy() {
  const std::string displayName = DisplayName();
  if (!displayName.empty()) return displayName;
  const std::string nameFromSignUp = StoredSettings::GetText("ChildFirstName");
  return nameFromSignUp == "Guest" ? Terms::labelGuest() : EscapeMarks(nameFromSignUp);
}

std::string UserManager::NameInPraise() {
  const bool isGuest = student && student->IsGuest() && NoChild();
  return isGuest ? "" : NameOnTrophy();
}

bool UserManager::HasAccount() { return student && !Chars::IsBlank(student->api_token); }
bool UserManager::LearnsWithoutAccount() { return student && !HasAccount(); }
bool UserManager::NoChild() { return !student || student->first_name.value_or("").empty(); }
bool UserManager::NoParent() { return !student || !student->family_id; }
bool UserManager::NoSchool() { return !student || !student->class_id; }
bool UserManager::NoChildAndNoParent() { return NoChild() && NoParent(); }
bool UserManager::ChildNoParent() { return !NoChild() && NoParent(); }
bool UserManager::ChildAndParent() { return !NoChild() && !NoParent(); }
// Unlike NoChild, counts a child whose name is empty.
bool UserManager::ParentNoChild() { return !NoParent() && !student->first_name; }

// School

Task<std::optional<int>> UserManager::GetSchoolIDAsync() {
  if (!student || !QuestionDAO::Instance || !NetworkManager::Instance) co_return std::nullopt;
  const Student child = *student;  // a copy, because they may sign out in the meantime
  const std::string country = CurrentStateManager::GetJsonProperty(StateKeys::countryCode);
  const int countryId = co_await QuestionDAO::Instance->GetCountryIdFromCountryCode(country);
  const auto reply =
      co_await NetworkManager::Instance->GetSchools(child.id, child.api_token, child.school_name, countryId);
  if (!reply.data) co_return std::nullopt;
  co_return reply.data->schools.empty() ? 0 : reply.data->schools[0].id;
}

static Task<void> LookForSchoolInControlGroup() {
  // Has a school ID on each line. 0 stands for all schools that the backend doesn't know.
  const TextAsset controlGroup = Assets::LoadText("BadgesBetaControlSchools");
  if (!controlGroup) co_return;
  const std::optional<int> schoolId = co_await UserManager::GetSchoolIDAsync();
  if (!schoolId) co_return;
  for (const auto& line : Chars::Split(controlGroup.text, "\n")) {
    if (ParseInt64(line) == *schoolId) UserManager::isInBadgesBetaControlGroup = true;
  }
}

void UserManager::CheckIfInBadgesBetaControlGroup() {
  if (student && !student->school_name.empty()) LookForSchoolInControlGroup();
}

void UserManager::LinkParentToStudent(const Parent& newParent) {
  parent = newParent;
  student->family_id = newParent.family_id;
  const Json entry = Json::Object({{"FIRSTNAME", newParent.first_name.value_or("")},
                                   {"LASTNAME", newParent.last_name.value_or("")},
                                   {"USERID", newParent.id}});
  // Replaces any other parent, because the child now belongs to this parent's family.
  CurrentStateManager::SetJsonProperty(StateKeys::parentUserIds, Json::List({entry}));
  SaveStudentOnDevice(newParent);
}

Task<void> UserManager::SaveStudentSoon() {
  if (!Instance || Instance->willSave) co_return;
  const ScopedFlag busy(Instance.Get(), Instance->willSave);
  co_await EndOfFrame();
  SaveStudentOnDevice();
}

void UserManager::SaveStudentOnDevice(const std::optional<Parent>& withParent) {
  if (!student || !StudentDAO::Instance) return;
  // Put the live document in the record, so that the save recognises it and doesn't merge an older copy into it.
  if (CurrentStateManager::currentState.IsObject()) student->json = CurrentStateManager::currentState.Write();
  if (withParent) {
    StudentDAO::Instance->InsertParentWithStudents(withParent, {&*student, 1}, /*wholeFamily=*/false);
  } else {
    StudentDAO::Instance->InsertOrUpdateStudent(*student, /*updateJsonProperties=*/false);
  }
}
