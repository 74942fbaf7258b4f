// Proposes a username and password for a new pupil, and creates their account.
#include "core/BuildSettings.h"
#include "data/EncryptionManager.h"
#include "data/StudentDAO.h"
#include "engine/assets/Catalogue.h"
#include "engine/storage/StoredSettings.h"
#include "engine/tasks/ScopedFlag.h"
#include "engine/tasks/Waits.h"
#include "engine/values/Chars.h"
#include "engine/values/DateTime.h"
#include "engine/values/Pattern.h"
#include "engine/values/Random.h"
#include "engine/values/culture/Culture.h"
#include "flow/AppDelegate.h"
#include "flow/overlays/LoadingIndicator.h"
#include "flow/session/RememberedPupil.h"
#include "localisation/ILocalizationManager.h"
#include "localisation/Terms.h"
#include "login/school/RegisterStudent.h"
#include "network/AnalyticsManager.h"
#include "network/NetworkManager.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"

// Returns the name in small letters, without characters that aren't allowed in a username or that the pupil may not
// find on the next keyboard. A tablet may correct a name to "Zoë", and some children add an emoji.
static std::string ToUsername(const std::string& firstName) {
  // U+FE0E and U+FE0F choose how an emoji is drawn, and U+20E3 draws a key around a digit. U+200C and U+200D are the
  // only invisible characters that stay, because they belong to some names. But U+200D also joins two emoji.
  static const Pattern pictures(R"([\p{So}\p{Sk}\x{FE0E}\x{FE0F}\x{20E3}]\x{200D}?|[^\P{Cf}\x{200C}\x{200D}])");
  std::string name = Culture::Invariant().Lower(Culture::TransliterateToLatin(firstName));
  std::erase_if(name, [](char sign) { return FormValidation::forbiddenUsernameCharacters.contains(sign); });
  const std::string plainName = pictures.Replace(name, "");
  return plainName.empty() ? name : plainName;
}

// Proposes the first name as the username, with a digit if it's taken.
Task<std::string> RegisterStudent::InitialStudentUsername() {
  const std::string name = ToUsername(firstNameField->inputField->GetText());

  for (int digit = 0; digit <= 9; ++digit) {
    const bool isPlainName = digit == 0;
    const std::string candidate = isPlainName ? name : name + std::to_string(digit);
    usernameField->inputField->SetText(candidate);  // the check reads the name from there
    const auto check =
        co_await formValidation->UsernameValidation(usernameField->inputField, isPlainName ? dictionaries : nullptr);
    if (check.validated) co_return candidate;
    const bool isTaken = check.refusal == FormValidation::Refusal::Taken;
    if (!isPlainName && !isTaken) break;  // no reply, for example
  }
  co_return "";
}

// Returns an animal and a digit, which is short enough for a child who is learning to type.
std::string RegisterStudent::GenerateStudentPassword() {
  std::vector<std::string> animals;
  for (const std::string& line : Chars::Split(Assets::LoadText("PupilPasswords").text, "\n")) {
    if (!Chars::IsBlank(line)) animals.push_back(Culture::Invariant().Lower(Chars::Trim(line)));
  }
  if (animals.empty()) return "";  // the pupil has to choose one

  const std::string& animal = animals[size_t(Random::Whole(0, int(animals.size())))];
  const int digit = Random::Whole(0, 9);  // 0 to 8
  return animal + std::to_string(digit);
}

// Looks for an account that an earlier try created, although the reply was lost on a slow network. If our password
// works and there's no document yet, the account is ours, because nobody else knows the password.
static Task<std::optional<BackendData::NewSchoolStudent>> FindUnconfirmedAccount(std::string username,
                                                                                 std::string password) {
  const auto reply = co_await NetworkManager::Instance->AuthenticateStudent(
      username, BuildSettings::Instance->productId, password, {});
  const bool isAccepted = !reply.error && reply.data && reply.data->authenticated && reply.data->student;
  if (!isAccepted) co_return std::nullopt;
  const Student& pupil = *reply.data->student;
  if (pupil.HasDocument()) co_return std::nullopt;
  co_return BackendData::NewSchoolStudent{.user_id = pupil.id, .api_token = pupil.api_token};
}

// Returns the pupil's record as it will be stored here, but without the ID and the token that come from the backend.
Student RegisterStudent::NewPupil() const {
  const std::string name = Chars::Trim(firstNameField->inputField->GetText());
  return {.username = usernameText->GetText(),
          .password = EncryptionManager::GetHash(passwordText->GetText()),
          .first_name = name,
          .last_name = name,  // pupils only enter one name
          .json = "null",     // no document yet
          .school_name = school.Get("NAME", ""),
          .class_id = classId,
          .class_name = className,
          .classes = {{.id = classId, .name = className}}};
}

// Creates the pupil's account on the backend. Returns null if that fails.
Task<std::optional<RegisterStudent::NewAccount>> RegisterStudent::CreateAccount(Student pupil, DateTime dateOfBirth) {
  const std::string password = passwordText->GetText();
  const std::string firstName = *pupil.first_name;
  const std::string lastName = *pupil.last_name;
  const std::string dateText = Culture::Invariant().FormatDate(dateOfBirth, "yyyy-MM-dd");
  const int product = BuildSettings::Instance->productId;
  const int schoolId = school.Get("ID", 0);
  const auto reply = co_await NetworkManager::Instance->RegisterSchoolStudent(
      pupil.username, password, firstName, lastName, dateText, product, schoolId, classId);
  if (!reply.error && reply.data) co_return reply.data;
  co_return co_await FindUnconfirmedAccount(pupil.username, password);
}

Task<void> RegisterStudent::RegisterSchoolStudent(Callback<> callback) {
  const std::optional<DateTime> dateOfBirth = dateOfBirthPicker->GetSelectedDate();
  if (isAwaitingReply || !dateOfBirth) co_return;
  ScopedFlag busy(this, isAwaitingReply);
  AnalyticsManager::LogEvent("select_content", "content_type", "Sign up - Let's Go");
  ScopedLoadingOverlay cover({}, /*isModal=*/true, {Terms::loadingSaving(), Terms::loadingSavingYourDetails()});

  Student pupil = NewPupil();
  const std::optional<NewAccount> account = co_await CreateAccount(pupil, *dateOfBirth);
  if (!account) co_return co_await ShowRegistrationError();
  pupil.id = account->user_id;
  pupil.api_token = account->api_token;
  co_await SignIn(pupil, *dateOfBirth);

  // The account exists even if this fails, and then the next save sends the document again.
  co_await NetworkManager::Instance->UpdateStudent(pupil.id, pupil.api_token, BuildSettings::Instance->productId,
                                                   CurrentStateManager::currentState.Write());
  callback.Call();
}

Task<bool> RegisterStudent::IsProposedUsernameTaken() {
  usernameField->inputField->SetText(usernameText->GetText());  // the check reads the name from there
  const auto check = co_await formValidation->UsernameValidation(usernameField->inputField, nullptr);
  co_return check.refusal == FormValidation::Refusal::Taken;
}

// Asks for another username if this one is taken, because trying again wouldn't help. Either none of our proposals was
// free, or a classmate with the same first name took this one while the pupil was writing it down.
Task<void> RegisterStudent::ShowRegistrationError() {
  bool isTaken = false;
  if (NetworkManager::Instance->internetIsAvailable) isTaken = co_await IsProposedUsernameTaken();
  if (!isTaken) co_return ShowError(Terms::messageSomethingWentWrongPleaseTryAgain());

  ShowLoginDetailsEdit(origin);
  co_await NextFrame();  // a field that is shown for the first time clears its message
  usernameField->ErrorState(Terms::errorLabelUsernameInUse());
}

static void StorePupilDetails(const Student& student, DateTime dateOfBirth) {
  using State = CurrentStateManager;
  State::SetJsonProperty(StateKeys::userId, student.id);
  State::SetJsonProperty(StateKeys::username, student.username);
  State::SetJsonProperty(StateKeys::firstName, student.first_name);
  State::SetJsonProperty(StateKeys::lastName, student.last_name);
  State::SetJsonProperty(StateKeys::apiToken, student.api_token);
  State::SetJsonProperty(StateKeys::dateOfBirth, ToUnixSeconds(dateOfBirth));
}

// If the pupil has seen the walkthrough with the sample questions, notes that in their document, too.
static void KeepSeenWalkthrough() {
  const bool hasSeenIt = StoredSettings::GetNumber("sampleQuestionsWalkthrough") == 1;
  if (!hasSeenIt) return;
  CurrentStateManager::SetJsonProperty(StateKeys::walkthroughsCompleted, Json::Object({{"exampleFrame", 1}}));
  StoredSettings::Delete("sampleQuestionsWalkthrough");
}

Task<void> RegisterStudent::SignIn(Student student, DateTime dateOfBirth) {
  // Sign out a pupil who has logged in on the way here, because none of their data belongs in the new document.
  if (UserManager::student) AppDelegate::Instance->NullCurrentUser();
  StudentDAO::Instance->InsertOrUpdateStudent(student, /*updateJsonProperties=*/false);
  co_await UserManager::InitialiseParentAndStudent({}, student);

  StorePupilDetails(student, dateOfBirth);
  StoreClass(school, className, classId);
  KeepSeenWalkthrough();

  co_await UserManager::InitialisePropertiesFromCurrentState();
  co_await ILocalizationManager::SetLocaleForCurrentUserAsync();
  UserManager::SaveStudentOnDevice();
  RememberedPupil::Store(student);
}
