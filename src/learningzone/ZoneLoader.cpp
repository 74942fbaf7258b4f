#include "learningzone/ZoneLoader.h"

#include <algorithm>

#include "badges/BadgeManager.h"
#include "core/BuildSettings.h"
#include "core/helpers/StringExtensions.h"
#include "data/QuestionDAO.h"
#include "engine/storage/StoredSettings.h"
#include "engine/tasks/Waits.h"
#include "flow/AppDelegate.h"
#include "flow/overlays/LoadingIndicator.h"
#include "flow/session/HandshakeManager.h"
#include "learningzone/ILearningZone.h"
#include "learningzone/panels/LZMessageManager.h"
#include "learningzone/path/LZUpcomingExercise.h"
#include "localisation/SubjectName.h"
#include "localisation/Terms.h"
#include "login/signup/SignUpManager.h"
#include "network/NetworkManager.h"
#include "rewards/ReceivedRewards.h"
#include "state/ExerciseNames.h"
#include "state/FeatureFlags.h"
#include "state/SceneParameters.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"
#include "state/document/DayAndSeason.h"
#include "state/progress/Days.h"
#include "state/progress/WorkRecordManager.h"

COMPONENT(ZoneLoader)

using State = CurrentStateManager;

static int ProductId() { return BuildSettings::Instance->productId; }

// Shows a message while we wait for the backend. It disappears when the path is first drawn, or when the load ends.
struct ZoneLoader::ScopedLoadingView {
  Ref<ZoneLoader> owner;
  int load;
  ScopedLoadingView(ZoneLoader& owner, int load) : owner(&owner), load(load) {
    if (!owner.zone->completedExercises.empty()) return;
    owner.loadingText->SetText(
        LoadingIndicator::GetRandomMessage(LoadingIndicator::GetDefaultLearningZoneLoadingMessages()));
    owner.loadingView->Show();
  }
  ~ScopedLoadingView() {
    if (owner && load == owner->loads) owner->loadingView->Hide(false);
  }
};

// Stores whether the backend runs the seasonal challenges. Until it replies, the stored value stays. Only for guests,
// who keep their document when they sign up, stores that there are none, because they mustn't be promised a prize.
static void StoreIfChallengesAreRun(const InitialData::Data* data) {
  if (!data && UserManager::HasAccount()) return;
  const bool areRun = data && data->feature_flags.seasonal_challenges_enabled.value_or(true);
  State::SetJsonProperty(StateKeys::challengesAreRun, areRun);
}

// Sets the features that the backend has enabled. Until it replies, uses the values stored in the child's document.
static void ApplyFeatureFlags(const InitialData::Data* data) {
  auto stored = [](const char* name, bool fallback) { return State::GetJsonProperty(name, "universal", fallback); };
  bool hasStreakSavers = stored(FeatureFlags::streakSaverPropertyName, false);
  bool hasNewBadges = stored(FeatureFlags::badgeRedesignPropertyName, false);
  bool hasChristmas = stored(FeatureFlags::christmasFeaturesPropertyName, true);
  if (data) {
    hasStreakSavers = data->feature_flags.streak_saver_enabled;
    hasNewBadges = data->feature_flags.badges_redesign_enabled;
    hasChristmas = data->feature_flags.christmas_features_enabled.value_or(hasChristmas);
  }
  FeatureFlags::SetStreakSaverEnabled(hasStreakSavers);
  FeatureFlags::SetBadgesRedesignEnabled(hasNewBadges);
  FeatureFlags::SetChristmasFeaturesEnabled(hasChristmas);
  StoreIfChallengesAreRun(data);
}

// Recounts the week's stars, which today's exercises depend on. Otherwise, a guest who comes back after a week would
// still have the old number.
void ZoneLoader::RecalculateWeeklyStars() {
  const auto days = State::GetJsonPropertyList(StateKeys::workDuringWeek);
  if (days.empty()) return;
  const int stars = WorkRecordManager::StarsOfLastSevenDays(days);
  State::SetJsonProperty(StateKeys::starsThisWeek, stars, State::currentState, /*updateTimeStamp=*/false);
  zone->targetOverviewButton->GetInSubtree<TargetGauge>(true)->UpdateHUD();  // the app may have been open overnight
}

Task<void> ZoneLoader::Load() {
  const int load = ++loads;
  ScopedLoadingView sign(*this, load);
  zone->sceneLoaded = false;
  zone->dayOfLoad = Days::Today();
  // Streak savers must work even if the child starts a challenge before the backend replies.
  ApplyFeatureFlags(nullptr);
  zone->learningZoneManager->ClearCache();
  WorkRecordManager::FinaliseWorkRecordExercises();  // the child may have closed the app on the results page
  RecalculateWeeklyStars();
  zone->theme->SetLearningZoneTheme();
  zone->learningPath->messageArea->object->SetActive(false);

  static constexpr Task<void> (ZoneLoader::* steps[])() = {
      &ZoneLoader::FetchWorkAfterOfflineSignIn,
      &ZoneLoader::FetchInitialData,
      &ZoneLoader::CheckReassessment,
      &ZoneLoader::ApplyInitialData,
      &ZoneLoader::CheckBackToSchoolQuests,
      &ZoneLoader::StoreRewardsAndTarget,
      &ZoneLoader::RefreshMenu,
      &ZoneLoader::ShowPrompts,
      &ZoneLoader::UpdateBadges,
      &ZoneLoader::ClearStaleSpellingAssignment,
      &ZoneLoader::DrawPath,
      &ZoneLoader::ShowStreakNews,
      &ZoneLoader::SaveStudentAndRefreshMessage,
      &ZoneLoader::ResetQuarterOfWords,
      &ZoneLoader::ShowRemainingMessages,
  };
  for (auto step : steps) {
    co_await (this->*step)();
    if (load != loads) co_return;  // a newer load has started
  }
  zone->sceneLoaded = true;
  NotifyHostPage();
  FetchSpeechOfNextExercises();
}

// Tells the page around the app that the learning zone has loaded. Waits while the sign-up covers it, because choosing
// a curriculum there starts another load, which will then tell the page.
Task<void> ZoneLoader::NotifyHostPage() {
  const int load = loads;
  auto isSignUpClosed = [] {
    return !SignUpManager::Instance || !SignUpManager::Instance->baseView->object->ActiveSelf();
  };
  co_await Until(isSignUpClosed);
  const bool isLatestLoad = load == loads;
  if (isLatestLoad && HandshakeManager::Instance) HandshakeManager::Instance->NotifyLearningZoneHasLoaded();
}

Task<void> ZoneLoader::RefreshMenu() { return zone->RefreshMainMenuButtons(); }
Task<void> ZoneLoader::DrawPath() { return zone->learningPath->RedrawExercises(); }

Task<void> ZoneLoader::ShowStreakNews() {
  zone->streakNews->ShowNewsIfAny();
  co_return;
}

// --- Data from the backend

// If the child has signed in offline, loads their work from other devices. Until then, the backend ignores this
// device's saves if they don't include that work. Signing in offline is common, because a laptop that has just woken up
// often only finds its network after the child has tapped their tile.
Task<void> ZoneLoader::FetchWorkAfterOfflineSignIn() {
  if (!UserManager::signedInOffline) co_return;
  co_await zone->FetchWorkOfOtherDevices();
  RecalculateWeeklyStars();
}

Task<void> ZoneLoader::FetchInitialData() {
  const int load = loads;
  if (UserManager::student) co_await zone->initialData->Refresh();
  if (load != loads) co_return;

  StoreInitialDataSnapshot();
  // Upload offline work now. Otherwise, a teacher couldn't see it until the child finishes another exercise on this
  // device.
  if (initialDataSnapshot) NetworkManager::Instance->UploadExerciseAttemptBacklog();
  ApplyFeatureFlags(initialDataSnapshot.get());
  UserManager::CheckIfInBadgesBetaControlGroup();
}

// Keeps a copy for the whole load, because a tap on a node may refresh `initialData` in the meantime.
void ZoneLoader::StoreInitialDataSnapshot() {
  const std::optional<InitialData::Data>& data = zone->initialData->data;
  initialDataSnapshot = data ? std::make_shared<const InitialData::Data>(*data) : nullptr;
}

Task<void> ZoneLoader::CheckReassessment() {
  const bool hasChangedInitialData = co_await zone->placement->CheckReassessment(initialDataSnapshot);
  if (!hasChangedInitialData) co_return;
  co_await zone->initialData->Refresh();
  StoreInitialDataSnapshot();
}

Task<void> ZoneLoader::ApplyInitialData() {
  const InitialDataSnapshot data = initialDataSnapshot;
  if (!data || !UserManager::student || ProductId() == Constants::TABLES) co_return;

  zone->UpdateAssessmentJsonPropertiesFromInitialData(*data);
  State::SetJsonProperty(StateKeys::eventsLiked, data->events_liked);
  for (const auto& [badgeFamily, progress] : data->badge_progress.Members()) {
    co_await BadgeManager::UpdateBadgeProgressWithData(badgeFamily, progress);
    ShowChallengeCard(badgeFamily, progress);
  }
  // Nothing uses these two any more.
  State::RemoveJsonProperty("intentionId", productSection);
  State::RemoveJsonProperty("intention", productSection);
  if (data->added_extras) co_await zone->InsertAssignments(*data->added_extras);
}

void ZoneLoader::ShowChallengeCard(const std::string& badgeFamily, const Json& progress) {
  const bool isSpring = badgeFamily == "SPRINGCHALLENGE";
  const bool isSummer = badgeFamily == "SUMMERCHALLENGE";
  const bool areMessagesOn = State::GetJsonProperty(StateKeys::challengeMessaging, true);
  if ((!isSpring && !isSummer) || !areMessagesOn) return;

  const char* season = isSummer ? "summer" : "spring";
  const std::string counter = fmt::format("{}ChallengeCard{}TimesShown", season, YearOf(Clock::Local()));
  const int timesShown = State::GetJsonProperty(counter, productSection, 0);
  challengeProgress->UpdateAndShow(badgeFamily, progress, /*firstShow=*/timesShown == 0);
  State::SetJsonProperty(counter, timesShown + 1, productSection);
}

// Only children who joined before a quest started can take part in it.
Task<void> ZoneLoader::CheckBackToSchoolQuests() {
  if (!UserManager::student) co_return;
  const DateTime now = Clock::Local();
  const DateTime joined = BadgeManager::DateJoined();

  // Before the January quest starts, this finds no stars for it yet.
  const DateTime januaryStart = BadgeManager::StartingDateOfJanBackToSchoolChallenge();
  const DateTime januaryEnd = BadgeManager::FinalDateUserShouldBeInGreenZoneJan() + std::chrono::days(1);
  if (joined < januaryStart && now < januaryEnd) co_await zone->CheckBackToSchoolQuestProgress("january");

  const DateTime septemberStart = BadgeManager::StartingDateOfSeptBackToSchoolChallenge();
  if (joined < septemberStart && now >= septemberStart) co_await zone->CheckBackToSchoolQuestProgress("september");
}

// Returns the weekly target that an adult has set for the child, if any.
static std::optional<int> ChosenTarget(const InitialData::Data& data) {
  if (!UserManager::student) return std::nullopt;
  const auto entry = data.user_goal.find(std::to_string(UserManager::student->id));
  if (entry == data.user_goal.end() || !entry->second.goal) return std::nullopt;
  return entry->second.goal->target_stars;
}

Task<void> ZoneLoader::StoreRewardsAndTarget() {
  const InitialDataSnapshot data = initialDataSnapshot;
  if (!data) co_return;
  if (data->rewards) StoreReceivedRewards(*data->rewards);

  std::optional<int> target = ChosenTarget(*data);
  if (!target) {
    if (zone->initialData->errorRefreshing) co_return;  // an adult may have set one, so keep the stored target
    target = co_await State::GetDefaultTargetStars();
  }
  const bool isNewTarget = State::GetJsonProperty(StateKeys::targetStars) != *target;
  State::SetJsonProperty(StateKeys::targetStars, *target);
  // The needle already points at the week's stars, but on the old target's scale.
  if (isNewTarget) zone->targetOverviewButton->GetInSubtree<TargetGauge>(true)->UpdateHUD();
}

// --- Questions and messages before the path is drawn

void ZoneLoader::ShowDebugLabels() {
  const BuildSettings& settings = *BuildSettings::Instance;
  buildDateLabel->object->SetActive(settings.enableBuildDateDebugLabel);
  buildDateLabel->SetText("Last built on: " + settings.buildDate);
  testGroupLabel->object->SetActive(settings.enableABTestingDebugLabel);
  if (settings.enableABTestingDebugLabel) testGroupLabel->SetText("Test Group: " + State::GetTestGroup());
}

Task<void> ZoneLoader::ShowPrompts() {
  ShowDebugLabels();
  zone->ShowCreateStudentProfilePopup();
  zone->ShowLinkParentProfilePopup();
  SetCountryIfMissing();
  ShowWinterMessage();
  co_return;
}

// If the child has no country yet, uses the one from the sign-up, or lets them choose.
void ZoneLoader::SetCountryIfMissing() {
  const bool hasCountry = !Chars::IsBlank(State::GetJsonProperty(StateKeys::countryCode));
  if (hasCountry) return;

  StoredSettings::Delete("ChildDateOfBirth");
  const std::string chosenCountry = StoredSettings::GetText("ChildCurriculum");
  if (!Chars::IsBlank(chosenCountry)) State::SetJsonProperty(StateKeys::countryCode, chosenCountry);
  else if (SignUpManager::Instance) SignUpManager::Instance->Show(SignUpManager::Instance->curriculumSelectionView);
}

// The message is shown once a day from 1 to 24 December, after the child has answered questions.
static bool IsWinterMessageDue() {
  const bool isMathsOrEnglish = ProductId() == Constants::MATHS || ProductId() == Constants::ENGLISH;
  const bool hasCalendar = isMathsOrEnglish && !State::GetJsonProperty(StateKeys::christmasHidden);
  const DateTime date = Util::TodayForSeasons();
  const bool hasDoorToday = MonthOf(date) == 12 && DayOf(date) <= 24;
  if (!hasCalendar || !hasDoorToday) return false;

  const int dayLastShown = State::GetJsonProperty("dayWinterCalendarMsgShown", productSection, -1);
  const bool wasShownToday = dayLastShown == int(Days::Today());
  return !wasShownToday && FeatureFlags::ChristmasFeaturesEnabled() && State::QuestionsAnsweredAtLeastOnceToday();
}

// In December, invites the child to open the day's door of the winter calendar.
Task<void> ZoneLoader::ShowWinterMessage() {
  co_await Until([this] { return zone->CanShowMessages(); });
  if (!IsWinterMessageDue()) co_return;

  State::SetJsonProperty("dayWinterCalendarMsgShown", int(Days::Today()), productSection);
  const bool isMaths = ProductId() == Constants::MATHS;
  zone->ShowMessageWhenPossible(
      "", isMaths ? Terms::messageLZMathsXADayCompleted() : Terms::messageLZEnglishXADayCompleted());
}

Task<void> ZoneLoader::UpdateBadges() {
  const bool isFirstTime = State::GetJsonProperty(StateKeys::badges.AsStored()).IsNull();
  if (isFirstTime) co_return co_await BadgeManager::UpdateAllBadgesProgress();
  co_await BadgeManager::RemoveAllRequiredBadgeEntries();  // otherwise, last year's challenge would continue
  for (const char* family : {"ALLROUNDER", "KUDOSGIVEN", "STREAK", "TOTALSTARSEARNED"})
    co_await BadgeManager::UpdateBadgeProgress(family);
}

// In the spelling app, forgets the current assignment if it no longer exists. The next one then starts at the first
// quarter of its words.
Task<void> ZoneLoader::ClearStaleSpellingAssignment() {
  if (ProductId() != Constants::SPELL || !UserManager::student) co_return;

  const int currentId = State::GetJsonProperty(StateKeys::currentAddedExtraId);
  const std::vector<AddedExtra> assignments = co_await QuestionDAO::Instance->GetAssignments(UserManager::student->id);
  const bool exists = std::ranges::count(assignments, currentId, &AddedExtra::concept_id) > 0;
  if (!exists) State::RemoveJsonProperty(StateKeys::currentAddedExtraId);

  const bool hasCurrentAssignment = State::GetJsonProperty(StateKeys::currentAddedExtraId) != 0;
  if (!hasCurrentAssignment) State::SetJsonProperty(StateKeys::currentQuarterAddedExtras, 1);
}

// --- The end of a load

Task<void> ZoneLoader::SaveStudentAndRefreshMessage() {
  if (AppDelegate::Instance) AppDelegate::Instance->UpdateStudentInDatabaseAndOnServer();
  const Ref<LZMessageManager> message = zone->learningPath->messageArea->object->Get<LZMessageManager>();
  if (message) co_await message->RefreshMessage();
}

// In the spelling app, the next new words start at their first quarter.
Task<void> ZoneLoader::ResetQuarterOfWords() {
  if (ProductId() != Constants::SPELL) co_return;
  const bool hasWords = std::ranges::any_of(zone->availableExercises, [](const Ref<SceneObject>& node) {
    return node && node->Get<LZUpcomingExercise>()->exercise == ExerciseNames::words;
  });
  if (!hasWords) State::SetJsonProperty(StateKeys::currentQuarter, 1);
}

Task<void> ZoneLoader::ShowRemainingMessages() {
  ShowAppCompletion();
  WarnIfClockIsWrong();
  zone->ShowSeasonalChallengeMessage();
  co_return;
}

// Congratulates the child if they have just finished the last lesson.
void ZoneLoader::ShowAppCompletion() {
  // Also check the document, because `viewToShow` is lost if the child closes the app on the results page, or starts
  // another try there and gives up.
  const bool hasJustFinishedApp =
      SceneParameters::viewToShow == "AppCompletion" || State::GetJsonProperty(StateKeys::appCompletionIsNews);
  if (!hasJustFinishedApp) return;

  zone->ShowMessageWhenPossible(Terms::messageTitleCongratulations(),
                                Format(Terms::messageCompletedLastLesson(), SubjectName(ProductId())));
  SceneParameters::viewToShow.clear();
  State::SetJsonProperty(StateKeys::appCompletionIsNews, false);
}

// Warns the child if the device's clock is wrong by more than a day, because streaks and days depend on it. Also notes
// the difference in the child's document, which the app itself doesn't read.
void ZoneLoader::WarnIfClockIsWrong() {
  const int64_t serverTime = initialDataSnapshot ? initialDataSnapshot->timestamp_unix : 0;
  const int64_t difference = serverTime - Clock::UnixSeconds();
  const bool isWrong = serverTime != 0 && std::abs(difference) > Days::length;
  if (!isWrong) return;

  // A visit may load the zone several times, but the child should only be warned once. If it's another message that has
  // been shown, the warning comes on the next visit.
  const bool hasShownMessage = zone->okPopup->hasBeenShown;
  if (!hasShownMessage) zone->ShowMessageWhenPossible(Terms::titleOutOfSyncWarning(), Terms::messageOutOfSyncWarning());
  State::SetJsonProperty("localTimeDifference", difference, "universal");
  State::SetJsonProperty("dayOfLocalDifference", serverTime / Days::length, "universal");
}
