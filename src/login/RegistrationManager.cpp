#include "login/RegistrationManager.h"

#include <ranges>

#include "core/BuildSettings.h"
#include "data/StudentDAO.h"
#include "engine/storage/StoredSettings.h"
#include "engine/values/culture/Culture.h"
#include "localisation/Terms.h"
#include "login/Guest.h"
#include "login/signin/RememberedParent.h"
#include "network/AnalyticsManager.h"
#include "network/NetworkManager.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateChecker.h"
#include "state/document/CurrentStateManager.h"

namespace RegistrationManager {

ErrorType ClassifyError(const std::string& backendMessage) {
  if (!NetworkManager::Instance->internetIsAvailable) return ErrorType::NoInternet;
  return backendMessage == "Child limit reached" ? ErrorType::ChildLimitReached : ErrorType::Unknown;
}

std::string MessageOf(ErrorType type) {
  return type == ErrorType::NoInternet ? Terms::messageNotConnectedToInternet()
                                       : Terms::messageSomethingWentWrongPleaseTryAgain();
}

// Returns the current child's document as text, or an empty string if there is none.
static std::string SerialiseProgress() {
  if (!UserManager::student || CurrentStateManager::currentState.IsNull()) return {};
  return CurrentStateManager::currentState.Write();
}

// --- Guests who turn out to be a child of the family

bool IsNamed(const Student& child, const std::string& firstName) {
  return Culture::Invariant().Lower(child.first_name.value_or("")) == Culture::Invariant().Lower(firstName);
}

struct KnownChild {
  std::optional<Student> child;
  bool isUncertain = false;  // the backend hasn't answered
};

// Returns the child's document with the guest's work added, or null if the document is damaged. Also merges the copy on
// this device, as the child may have worked offline here.
static std::optional<std::string> DocumentWithWorkOfGuest(const Student& child, const Student& copyOnDevice,
                                                          const std::string& progress) {
  Json document = child.HasDocument() ? CurrentStateManager::DocumentOf(child) : Json::Object();
  if (!document.IsObject()) return {};
  const Json deviceDocument = CurrentStateManager::DocumentOf(copyOnDevice);
  // Both calls merge their second document into the first.
  CurrentStateChecker::UpdateDeviceCurrentStateWithDatabaseCopyIfRequired(document, deviceDocument);
  CurrentStateChecker::AddWorkOfGuest(document, Json::Parse(progress));
  return document.Write();
}

// Finds the family's child with this name, and adds the guest's work to their document. Otherwise, the family would
// have two children with the same name, each with half of the work.
static Task<KnownChild> MergeGuestIntoNamesake(Parent parent, std::string firstName, std::string progress) {
  if (progress.empty()) co_return KnownChild();

  const std::vector<Student> family = StudentDAO::Instance->GetAllStudentsInFamily(parent.family_id);
  for (const Student& candidate : family) {
    if (!IsNamed(candidate, firstName)) continue;
    const auto reply = co_await NetworkManager::Instance->AuthenticateStudent(
        candidate.username, BuildSettings::Instance->productId, {}, candidate.api_token);
    if (reply.error || !reply.data) co_return KnownChild{.isUncertain = true};
    const bool isDeleted = !reply.data->authenticated || !reply.data->student;  // on another device
    if (isDeleted) continue;

    Student child = *reply.data->student;
    const std::optional<std::string> document = DocumentWithWorkOfGuest(child, candidate, progress);
    if (!document) continue;
    child.json = *document;
    StudentDAO::Instance->DeleteStudentFromId(child.id);  // or the old copy, without the guest's work, might win
    co_return KnownChild{.child = child};
  }
  co_return KnownChild();
}

// --- Creating accounts

static Task<void> UploadProgress() {
  if (!UserManager::student) co_return;
  const Student& child = *UserManager::student;
  co_await NetworkManager::Instance->UpdateStudent(child.id, child.api_token, BuildSettings::Instance->productId,
                                                   child.json);
}

// Returns the last child in the list, which is the newest, with exactly this name and no document yet.
static std::optional<Student> FindNewChild(const std::vector<Student>& family, const std::string& name) {
  for (const Student& child : family | std::views::reverse) {
    if (child.first_name == name && !child.HasDocument()) return child;
  }
  return {};
}

static RegisterHomeStudentResponse ReplyForExistingChild(const Student& child, int familyId) {
  RegisterHomeStudentResponse reply;
  reply.error = false;
  reply.data = RegisterHomeStudentResponse::Student{
      .user_id = child.id, .username = child.username, .family_id = familyId, .api_token = child.api_token};
  return reply;
}

// Creates the child's account. On a slow network, an earlier try may have created it even though the reply was lost. So
// after a failure, this first looks for a child with the same name and no document yet.
static Task<RegisterHomeStudentResponse> CreateChildAccount(Parent parent, std::string name, std::string dateOfBirth) {
  using ParentIdAndName = std::pair<int, std::string>;
  static std::optional<ParentIdAndName> lastFailure;  // the child whose account may exist without our knowing
  const ParentIdAndName child(parent.id, name);
  const int product = BuildSettings::Instance->productId;

  if (lastFailure == child) {
    const auto family = co_await NetworkManager::Instance->AuthenticateParentWithApiToken(std::to_string(parent.id),
                                                                                          parent.api_token, product);
    if (family.error || !family.data) co_return RegisterHomeStudentResponse{};
    const auto created = FindNewChild(family.data->students.value_or(std::vector<Student>()), name);
    if (created) {
      lastFailure.reset();
      co_return ReplyForExistingChild(*created, parent.family_id);
    }
  }

  const auto reply =
      co_await NetworkManager::Instance->RegisterHomeStudent(parent.id, parent.api_token, product, name, dateOfBirth);
  lastFailure.reset();
  if (reply.error) lastFailure = child;
  co_return reply;
}

Task<RegistrationResponse> RegisterHomeStudent(Parent parent, std::string childFirstName,
                                               std::optional<std::string> childDateOfBirth, std::string countryCode) {
  const std::string progress = SerialiseProgress();  // read this first, as a link may sign the guest out while we wait
  const bool isAddedToFamily = !UserManager::NoParent();
  KnownChild known;
  if (!isAddedToFamily) known = co_await MergeGuestIntoNamesake(parent, childFirstName, progress);
  if (known.isUncertain) co_return RegistrationResponse{.errorType = ClassifyError()};

  Student child;
  if (known.child) {
    child = *known.child;
  } else {
    const std::string dateOfBirth = childDateOfBirth.value_or(StoredSettings::GetText("ChildDateOfBirth"));
    const auto reply = co_await CreateChildAccount(parent, childFirstName, dateOfBirth);
    if (reply.error || !reply.data) co_return RegistrationResponse{.errorType = ClassifyError(reply.message)};
    child = Student{.id = reply.data->user_id,
                    .username = reply.data->username,
                    .first_name = childFirstName,
                    .api_token = reply.data->api_token,
                    .family_id = reply.data->family_id,
                    .json = progress,
                    .country_code = countryCode,
                    .date_of_birth = dateOfBirth};
  }
  StudentDAO::Instance->InsertOrUpdateStudent(child, /*updateJsonProperties=*/true);
  co_await UserManager::InitialiseParentAndStudent(parent, child);
  UserManager::SaveStudentOnDevice(parent);
  RememberedParent::Store(parent);

  // If the family was already signed in, a guest stored on this device is somebody else. Keep their work.
  if (!isAddedToFamily) StudentDAO::Instance->DeleteStudentFromId(Guest::id);
  // If the upload fails, the child is still registered, and the next save sends everything again.
  co_await UploadProgress();

  AnalyticsManager::LogEvent("link_new_parent", "status", "Successful");
  co_return RegistrationResponse{.error = false};
}

Task<RegistrationResponse> RegisterParent(std::string firstName, std::string lastName, std::string email,
                                          std::string password, bool marketingOptIn, bool linking) {
  const auto reply = co_await NetworkManager::Instance->RegisterParent(
      firstName, lastName, email, password, BuildSettings::Instance->productId, marketingOptIn, linking);
  if (reply.error || !reply.data) co_return RegistrationResponse{.errorType = ClassifyError()};

  if (!linking) {  // otherwise, the pupil stays signed in
    StoredSettings::SetText("loginState", "parent");
    StoredSettings::SetText("lastLoginType", "parent");
    StoredSettings::SetText("lastLoginUsername", email);
  }

  const Parent parent = {.id = reply.data->user_id,
                         .email = reply.data->email,
                         .first_name = firstName,
                         .last_name = lastName,
                         .family_id = reply.data->family_id,
                         .api_token = reply.data->api_token};
  co_return RegistrationResponse{.error = false, .parent = parent};
}

}  // namespace RegistrationManager
