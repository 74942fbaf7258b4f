#include "learningzone/LearningZone.h"

#include <algorithm>

#include "core/BuildSettings.h"
#include "core/Constants.h"
#include "core/helpers/StringExtensions.h"
#include "data/QuestionDAO.h"
#include "data/StudentDAO.h"
#include "engine/input/Pointer.h"
#include "engine/storage/StoredSettings.h"
#include "engine/tasks/Waits.h"
#include "flow/menu/MainMenuNavigation.h"
#include "localisation/Terms.h"
#include "login/signup/SignUpManager.h"
#include "network/AnalyticsManager.h"
#include "network/NetworkManager.h"
#include "state/SceneParameters.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateChecker.h"
#include "state/document/CurrentStateManager.h"
#include "state/progress/Days.h"
#include "ui/dialogs/ModalBackdrop.h"

COMPONENT(LearningZone)

void LearningZone::Awake() {
  ReloadOnNewDay();  // not in Start, because it must run even if the main menu opens with the games
  const bool hasJustAsked = SceneParameters::lastScene == "Login";
  if (hasJustAsked) lastFetchTime = Clock::UnixSeconds();
}

void LearningZone::Start() { StoredSettings::Delete("FirstTimeLoadingLearningZone"); }

// Returns true if it's time to ask the backend for work from other devices: somebody is using the app, and we last
// asked more than five minutes ago. Until we ask again, the backend rejects saves that don't include this work.
bool LearningZone::IsFetchDue() {
  constexpr int64_t aWhile = 5 * 60;
  const int64_t now = Clock::UnixSeconds();
  if (std::exchange(lastPointerPosition, Input::PointerPosition()) == Input::PointerPosition()) return false;
  if (std::abs(now - lastFetchTime) <= aWhile) return false;  // the clock may have been set back
  lastFetchTime = now;
  return true;
}

// Loads the learning zone again on a new day, because a tablet often wakes up with yesterday's path. Also does so if
// there's new work from other devices.
Task<void> LearningZone::ReloadOnNewDay() {
  bool isNews = false;
  while (true) {
    co_await Seconds(1);
    if (IsFetchDue()) isNews |= co_await FetchWorkOfOtherDevices() && sceneLoaded;
    const bool isOld = sceneLoaded && dayOfLoad != Days::Today();
    if ((!isOld && !isNews) || !object->IsActive() || IsDialogOpen()) continue;
    if (!isNews) co_await FetchWorkOfOtherDevices();
    isNews = false;
    co_await OnLoad();
  }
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
  if (reply.error || !reply.data || !reply.data->student || reply.data->student->id != child.id) co_return false;
  if (!UserManager::student || UserManager::student->id != child.id) co_return false;

  UserManager::signedInOffline = false;
  using State = CurrentStateManager;
  const Json known = State::DocumentOf(*reply.data->student);
  const bool isNews =
      CurrentStateChecker::UpdateDeviceCurrentStateWithDatabaseCopyIfRequired(State::currentState, known).second;
  State::UpdateCurrentStatePropertiesWithValuesFromStudent(State::currentState, child);
  co_await UserManager::InitialisePropertiesFromCurrentState();
  QuestionDAO::Instance->ClearCache();  // the curriculum may have changed
  co_return isNews;
}

// --- The daily limit of stars

bool LearningZone::DisplayHealthyUsageLimitDialogueIfRequired() {
  if (!CurrentStateManager::IsHealthyUsageExceeded()) return false;
  pinModalManager->ShowWithLockReason(Terms::messageHealthyUsageWarning(), {this, [this] { OverrideHealthyUsage(); }},
                                      UserManager::LearnsWithoutAccount());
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
  if (CurrentStateManager::GetActualAge() >= ageWithoutAdult) {
    AnalyticsManager::LogEvent("show_modal", "modal_type", "Add Assignment (Age > 12)");
    addAssignmentPopup->assignedBy = Constants::Student;
    return addAssignmentPopup->Show();
  }
  if (CurrentStateManager::GetJsonPropertyAs<int>(StateKeys::dayExtraAdded) == Days::Today()) {
    return ShowAssignmentAddedTodayModal();
  }
  pinModalManager->ShowWithAction(
      {this, [this] {
         AnalyticsManager::LogEvent("show_modal", "modal_type", "Add Assignment (Age < 12)");
         addAssignmentPopup->assignedBy = UserManager::NoSchool() ? Constants::Parent : Constants::Teacher;
         addAssignmentPopup->userEnteredPassword = true;
         addAssignmentPopup->Show();
       }});
}

void LearningZone::ShowAssignmentAddedTodayModal() {
  AnalyticsManager::LogEvent("show_modal", "modal_type", "Add Assignment - 1 Per Day");
  const bool inUS = CurrentStateManager::UserRegion() == Constants::Region::US;
  const std::string parents = inUS ? Constants::usParentLoginUrl() : Constants::parentLoginUrl();
  const std::string teachers = inUS ? Constants::usTeacherLoginUrl() : Constants::teacherLoginUrl();
  auto open = [this](std::string page) {
    return Callback<>(this,
                      [=, this] { parentalGate->ShowWithLink(page, {}, true, {}, CTAButton::ButtonIcon::Unlock); });
  };
  yesOrNoPopup->ShowPopup({.message = Terms::messageOneAssignmentADay(),
                           .position = object->PositionInWorldUnits(),
                           .yesButtonText = Terms::labelParentDashboard(),
                           .noButtonText = Terms::labelTeacherDashboard(),
                           .yesButtonOnClick = {open(parents)},
                           .noButtonOnClick = {open(teachers)},
                           .error = true,
                           .showCloseButton = true});
}

// --- After signing in

static bool HasJustSignedIn() { return SceneParameters::navigatingFrom == "Login"; }

void LearningZone::ShowCreateStudentProfilePopup() {
  if (!HasJustSignedIn() || !UserManager::ParentNoChild() || !UserManager::parent || !SignUpManager::Instance) return;
  if (StudentDAO::Instance->GetCountOfStudentsInFamily(UserManager::parent->family_id) > 0) {
    SignUpManager::Instance->Show(SignUpManager::Instance->createChildView);
  }
}

// Only asks in the evening and early morning, when a parent may be nearby.
void LearningZone::ShowLinkParentProfilePopup(std::optional<int> currentHourOverride) {
  const int hour = currentHourOverride.value_or(HourOf(Clock::Local()));
  if (!linkParentAccountModal || !HasJustSignedIn() || (hour >= 8 && hour < 18)) return;
  const bool hasName = UserManager::student && !UserManager::student->first_name.value_or("").empty();
  if (hasName && UserManager::ChildNoParent()) linkParentAccountModal->ShowCreateOrLinkView(false);
}

// --- Others

Task<void> LearningZone::CheckForQuestionUpdates() {
  const std::string last = StoredSettings::GetText("lastQuestionDatabaseCheck", Constants::questionDatabaseUpdateTime);
  const int64_t day = ToUnixSeconds(ParseDateTime(last).value_or(earliestDateTime)) / Days::length;
  if (updateDatabase && day < Days::Today()) co_await updateDatabase->UpdateQuestionsAndConcepts(false);
}

bool LearningZone::IsDialogOpen() const {
  return std::ranges::any_of(object->GetAllInSubtree<ModalBackdrop>(), [this](const Ref<ModalBackdrop>& cover) {
    return !cover->object->IsInSubtreeOf(*walkthrough->object);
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
