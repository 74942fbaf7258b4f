#include "learningzone/LearningZone.h"

#include <algorithm>
#include <map>
#include <set>

#include "core/BuildSettings.h"
#include "core/Constants.h"
#include "core/helpers/StringExtensions.h"
#include "data/QuestionDAO.h"
#include "data/StudentDAO.h"
#include "engine/input/Pointer.h"
#include "engine/scenes/Platform.h"
#include "engine/storage/StoredSettings.h"
#include "engine/tasks/Waits.h"
#include "flow/menu/MainMenuNavigation.h"
#include "localisation/Terms.h"
#include "login/signup/SignUpManager.h"
#include "network/AnalyticsManager.h"
#include "network/NetworkManager.h"
#include "rewards/ReceivedRewards.h"
#include "rewards/menu/RewardButton.h"
#include "state/SceneParameters.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateChecker.h"
#include "state/document/CurrentStateManager.h"
#include "state/progress/Days.h"
#include "ui/dialogs/ModalBackdrop.h"

COMPONENT(LearningZone)

void LearningZone::Awake() {
  KeepPathUpToDate();  // not in Start, because it must run even if the main menu opens with the games
  const bool hasJustAsked = SceneParameters::lastScene == "Login";
  if (hasJustAsked) lastFetchTime = Clock::UnixSeconds();
  // Ask again straight away if somebody comes back from another window, which may have been the parents' pages.
  Platform::onFocusChanged.Add(this, [](bool hasFocus) {
    if (hasFocus) lastFetchTime = 0;
  });
}

void LearningZone::Start() { StoredSettings::Delete("FirstTimeLoadingLearningZone"); }

// Returns true if the child has moved the pointer since the last call.
bool LearningZone::HasPointerMoved() {
  const Vec2 oldPointerPosition = lastPointerPosition;
  lastPointerPosition = Input::PointerPosition();
  return lastPointerPosition != oldPointerPosition;
}

// Returns true if it's time to ask the backend for work from other devices: somebody is using the app, and we last
// asked more than five minutes ago. Also starts the next five minutes. Until we ask again, the backend ignores saves
// that don't include this work.
bool LearningZone::TryBeginFetch() {
  const bool isInUse = HasPointerMoved();
  if (!isInUse) return false;

  constexpr int64_t fiveMinutes = 5 * 60;
  const int64_t now = Clock::UnixSeconds();
  const int64_t timeSinceFetch = std::abs(now - lastFetchTime);  // the clock may have been set back
  if (timeSinceFetch <= fiveMinutes) return false;
  lastFetchTime = now;
  return true;
}

// Loads the learning zone again when its path is out of date: on a new day, because a tablet often wakes up with
// yesterday's path, or if the child has worked on another device or a grown-up has set something new.
Task<void> LearningZone::KeepPathUpToDate() {
  bool hasNewWork = false;  // stays true until the child has closed all dialogs, so that we can reload
  while (true) {
    co_await Seconds(1);
    if (TryBeginFetch()) {
      const bool hasFetchedWork = co_await FetchWorkOfOtherDevices();
      const bool hasFetchedPlans = co_await FetchPlansOfGrownUps();
      // A load that is still running doesn't have to be repeated, because it draws the path from the same document.
      if ((hasFetchedWork || hasFetchedPlans) && sceneLoaded) hasNewWork = true;
    }
    const bool isNewDay = sceneLoaded && dayOfLoad != Days::Today();
    const bool needsReload = isNewDay || hasNewWork;
    if (!needsReload || !object->IsActive() || IsDialogOpen()) continue;

    if (!hasNewWork) co_await FetchWorkOfOtherDevices();  // there may be some since yesterday
    hasNewWork = false;
    co_await OnLoad();
  }
}

// Takes over a username that a parent has changed on their pages. Otherwise, the login page would keep suggesting the
// old one, which no longer works.
static void TakeOverUsername(const std::string& oldName, const std::string& received) {
  Student& student = *UserManager::student;
  const bool wasChangedHere = student.username != oldName;  // during the request
  if (wasChangedHere || received.empty()) return;
  const bool isSuggestedAtLogin = StoredSettings::GetText("lastLoginUsername") == oldName;
  if (isSuggestedAtLogin) StoredSettings::SetText("lastLoginUsername", received);
  student.username = received;
}

// Merges the backend's copy into the child's document. Returns true if the backend had anything new.
static bool MergeIntoDocument(const Json& serverDocument) {
  const auto [mergedDocument, hasNewWork] = CurrentStateChecker::UpdateDeviceCurrentStateWithDatabaseCopyIfRequired(
      CurrentStateManager::currentState, serverDocument);
  CurrentStateManager::currentState = mergedDocument;
  return hasNewWork;
}

// Takes over a date of birth that a parent has corrected on their pages. Otherwise, the next level test would start
// from the old date, and send it back. But if another date was entered here, keeps that, because the backend may not
// have it yet. The next level test sends it again.
static void TakeOverDateOfBirth(const std::string& received, bool wasChangedHere) {
  static std::map<int, std::string> replacedDates;  // by child ID: the backend's date when another one was entered here
  std::string& replacedDate = replacedDates[UserManager::student->id];
  if (wasChangedHere) replacedDate = received;
  if (received == replacedDate) return;
  replacedDate.clear();  // the backend has a newer one by now

  const std::optional<DateTime> date = ParseDateTime(received);
  const bool isNew = date && ToUnixSeconds(*date) != CurrentStateManager::GetJsonProperty(StateKeys::dateOfBirth);
  if (isNew) CurrentStateManager::SetJsonProperty(StateKeys::dateOfBirth, ToUnixSeconds(*date));
}

// Loads what the child has done in other apps or on other devices while this app was open. Otherwise, a streak that
// they kept up there would count as lost here, and the next exercise here would undo what they bought there.
Task<bool> LearningZone::FetchWorkOfOtherDevices() {
  if (!UserManager::HasAccount()) co_return false;
  // The child may tap an exercise before the reply arrives. Then this flag makes the next load ask again.
  UserManager::signedInOffline = true;
  const Student child = *UserManager::student;
  const auto reply = co_await NetworkManager::Instance->AuthenticateStudent(
      child.username, BuildSettings::Instance->productId, {}, child.api_token);
  const bool hasChildsData = !reply.error && reply.data && reply.data->student && reply.data->student->id == child.id;
  const bool isStillSignedIn = UserManager::student && UserManager::student->id == child.id;
  if (!hasChildsData || !isStillSignedIn) co_return false;

  UserManager::signedInOffline = false;
  TakeOverUsername(child.username, reply.data->student->username);
  using State = CurrentStateManager;
  const Json serverDocument = State::DocumentOf(*reply.data->student);
  const bool wasDateChangedHere = State::GetDateOfBirthString().value_or("") != child.date_of_birth;
  const bool hasNewWork = MergeIntoDocument(serverDocument);
  TakeOverDateOfBirth(reply.data->student->date_of_birth, wasDateChangedHere);
  // The merge may have taken over the name and token that another device has saved. This device keeps its own.
  State::UpdateCurrentStatePropertiesWithValuesFromStudent(State::currentState, *UserManager::student);
  co_await UserManager::InitialisePropertiesFromCurrentState();
  QuestionDAO::Instance->ClearCache();  // the curriculum may have changed
  co_return hasNewWork;
}

// Returns what grown-ups decide on their pages, to compare it. Leaves out dates and the order of the lists, because a
// backend may change these by itself, and the path would be loaded again each time.
static std::set<std::string> PlansIn(const InitialData::Data& data) {
  std::set<std::string> plans;
  if (data.reassessment.in_reassessment) plans.insert("level test");
  for (const auto& [childId, entry] : data.user_goal) {
    if (entry.goal) plans.insert(fmt::format("{} stars a week for child {}", entry.goal->target_stars, childId));
  }
  if (data.added_extras) {
    for (const AddedExtra& assignment : *data.added_extras) plans.insert(fmt::format("assignment {}", assignment.id));
  }
  if (data.rewards) {
    for (const BackendData::Reward& reward : *data.rewards) {
      const bool isUsed = reward.reward_status_id == RewardStatus::used;  // only a grown-up can set this
      plans.insert(fmt::format("{} reward {}", isUsed ? "used" : "open", reward.id));
    }
  }
  return plans;
}

// Returns true if a grown-up has changed the assignments, rewards, weekly target or level test since the path was
// loaded. Also updates the rewards, because the child may look at their page first.
Task<bool> LearningZone::FetchPlansOfGrownUps() {
  const bool isOnline = UserManager::HasAccount() && !UserManager::signedInOffline;
  if (!isOnline || !sceneLoaded) co_return false;

  // Doesn't refresh `initialData`, because a failed request would clear it, and friends from the child's class would
  // disappear.
  const Student child = *UserManager::student;
  const auto reply =
      co_await NetworkManager::Instance->GetInitialData(child.id, child.api_token, BuildSettings::Instance->productId);
  const bool isStillSignedIn = UserManager::student && UserManager::student->id == child.id;
  if (!isStillSignedIn || reply.error || !reply.data) co_return false;

  const ZoneLoader::InitialDataSnapshot loadedData = load->initialDataSnapshot;  // null if the path was loaded offline
  const bool hasNewPlans = !loadedData || PlansIn(*reply.data) != PlansIn(*loadedData);
  // Don't store the same rewards again. Their order may differ, and then this copy of the child's document would look
  // newer than what they have since done on another device.
  if (hasNewPlans && reply.data->rewards) StoreReceivedRewards(*reply.data->rewards);
  co_return hasNewPlans;
}

// --- The daily limit of stars

bool LearningZone::DisplayHealthyUsageLimitDialogueIfRequired() {
  if (!CurrentStateManager::IsHealthyUsageExceeded()) return false;
  const bool hasNoPin = UserManager::LearnsWithoutAccount();
  pinModalManager->ShowWithLockReason(Terms::messageHealthyUsageWarning(), {this, [this] { OverrideHealthyUsage(); }},
                                      /*forceParentalGate=*/hasNoPin);
  return true;
}

Task<void> LearningZone::OverrideHealthyUsage() {
  CurrentStateManager::SetJsonProperty(StateKeys::healthyUsageUnlocked, Days::Today());
  co_await RedrawExercises();
  co_await RefreshMainMenuButtons();
}

// --- Adding an assignment

static constexpr int ageWithoutAdult = 12;

void LearningZone::DisplayAddAssignmentModal() {
  AnalyticsManager::LogEvent("select_content", "content_type", "Add Assignment");
  OpenAddAssignments();
}

void LearningZone::OpenAddAssignments() {
  const bool needsAdult = CurrentStateManager::GetActualAge() < ageWithoutAdult;
  if (!needsAdult) {
    AnalyticsManager::LogEvent("show_modal", "modal_type", "Add Assignment (Age > 12)");
    addAssignmentPopup->assignedBy = Constants::Student;
    return addAssignmentPopup->Show();
  }
  const bool wasAddedToday = CurrentStateManager::GetJsonPropertyAs<int>(StateKeys::dayExtraAdded) == Days::Today();
  if (wasAddedToday) return ShowAssignmentAddedTodayModal();

  auto letAdultChoose = [this] {
    AnalyticsManager::LogEvent("show_modal", "modal_type", "Add Assignment (Age < 12)");
    addAssignmentPopup->assignedBy = UserManager::NoSchool() ? Constants::Parent : Constants::Teacher;
    addAssignmentPopup->userEnteredPassword = true;
    addAssignmentPopup->Show();
  };
  pinModalManager->ShowWithAction({this, letAdultChoose});
}

// Explains that only an adult can add more today, and offers links to the parents' and the teachers' page.
void LearningZone::ShowAssignmentAddedTodayModal() {
  AnalyticsManager::LogEvent("show_modal", "modal_type", "Add Assignment - 1 Per Day");
  const bool isInUS = CurrentStateManager::UserRegion() == Constants::Region::US;
  const std::string parentPage = isInUS ? Constants::usParentLoginUrl() : Constants::parentLoginUrl();
  const std::string teacherPage = isInUS ? Constants::usTeacherLoginUrl() : Constants::teacherLoginUrl();
  auto open = [this](const std::string& page) {
    parentalGate->ShowWithLink(page, /*promptText=*/{}, /*promptCreateParentAccountOnQuit=*/true, /*onHide=*/{},
                               CTAButton::ButtonIcon::Unlock);
  };
  const Callback<> openParentPage(this, [open, parentPage] { open(parentPage); });
  const Callback<> openTeacherPage(this, [open, teacherPage] { open(teacherPage); });
  yesOrNoPopup->ShowPopup({.message = Terms::messageOneAssignmentADay(),
                           .position = object->PositionInWorldUnits(),
                           .yesButtonText = Terms::labelParentDashboard(),
                           .noButtonText = Terms::labelTeacherDashboard(),
                           .yesButtonOnClick = {openParentPage},
                           .noButtonOnClick = {openTeacherPage},
                           .error = true,
                           .showCloseButton = true});
}

// --- After signing in

// Also returns true when the zone loads again, for example on a new day.
static bool HasComeFromLogin() { return SceneParameters::navigatingFrom == "Login"; }

// Asks for the child's details if a parent has signed in to a profile that doesn't have a name yet.
void LearningZone::ShowCreateStudentProfilePopup() {
  const bool isProfileNameless = UserManager::ParentNoChild() && UserManager::parent;
  if (!HasComeFromLogin() || !isProfileNameless || !SignUpManager::Instance) return;
  const int profileCount = StudentDAO::Instance->GetCountOfStudentsInFamily(UserManager::parent->family_id);
  const bool isProfileStored = profileCount > 0;  // nameless profiles count, too
  if (isProfileStored) SignUpManager::Instance->Show(SignUpManager::Instance->createChildView);
}

// Only asks once, and only in the evening and early morning, when a parent may be nearby.
void LearningZone::ShowLinkParentProfilePopup(std::optional<int> currentHourOverride) {
  const int hour = currentHourOverride.value_or(HourOf(Clock::Local()));
  const bool isDaytime = hour >= 8 && hour < 18;
  const bool lacksParent = HasComeFromLogin() && UserManager::ChildNoParent();
  if (!linkParentAccountModal || !lacksParent || isDaytime || hasOfferedParentLink) return;

  hasOfferedParentLink = true;
  linkParentAccountModal->ShowCreateOrLinkView(false);
}

// --- Others

Task<void> LearningZone::CheckForQuestionUpdates() {
  const std::string text = StoredSettings::GetText("lastQuestionDatabaseCheck", Constants::questionDatabaseUpdateTime);
  const DateTime lastCheck = ParseDateTime(text).value_or(earliestDateTime);
  const int64_t dayOfLastCheck = ToUnixSeconds(lastCheck) / Days::length;
  const bool isDue = dayOfLastCheck < Days::Today();
  if (updateDatabase && isDue) co_await updateDatabase->UpdateQuestionsAndConcepts(false);
}

// Returns true if one of the learning zone's dialogs is open. Tours don't count.
bool LearningZone::IsDialogOpen() const {
  return std::ranges::any_of(object->GetAllInSubtree<ModalBackdrop>(), [this](const Ref<ModalBackdrop>& backdrop) {
    return !backdrop->object->IsInSubtreeOf(*walkthrough->object);
  });
}

bool LearningZone::CanShowMessages() const {
  return sceneLoaded && object->IsActive() && !ModalBackdrop::Any() && !walkthrough->object->IsActive();
}

Task<void> LearningZone::RefreshMainMenuButtons() {
  if (auto menu = object->GetInParents<MainMenuNavigation>()) co_await menu->RefreshLockStatusOfButtons();
}

void LearningZone::ShowTablesSelection() {
  if (tablesSelection) tablesSelection->ShowPopup();
}

Task<void> LearningZone::LoadCalibrationLearningZone() {
  co_await RedrawExercises();
  learningPath->scrollViewContent->Show();
}
