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
#include "rewards/Reward.h"
#include "rewards/RewardKeys.h"
#include "rewards/menu/RewardsScene.h"
#include "state/ExerciseNames.h"
#include "state/FeatureFlags.h"
#include "state/SceneParameters.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"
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

// Sets the features that the backend has enabled. Until it replies, uses the values stored in the child's document.
static void ApplyFeatureFlags(const InitialData::Data* data) {
  auto stored = [](const char* name, bool otherwise) { return State::GetJsonProperty(name, "universal", otherwise); };
  const auto flags = data ? std::optional(data->feature_flags) : std::nullopt;
  FeatureFlags::SetStreakSaverEnabled(flags ? flags->streak_saver_enabled
                                            : stored(FeatureFlags::streakSaverPropertyName, false));
  FeatureFlags::SetBadgesRedesignEnabled(flags ? flags->badges_redesign_enabled
                                               : stored(FeatureFlags::badgeRedesignPropertyName, false));
  const auto christmas = flags ? flags->christmas_features_enabled : std::nullopt;
  FeatureFlags::SetChristmasFeaturesEnabled(
      christmas.value_or(stored(FeatureFlags::christmasFeaturesPropertyName, true)));
  // For guests, store that there are no challenges. They keep their document when they sign up, and mustn't be promised
  // a prize before the backend has replied.
  if (flags || !UserManager::HasAccount())
    State::SetJsonProperty(StateKeys::challengesAreRun, flags && flags->seasonal_challenges_enabled.value_or(true));
}

// Recounts the week's stars, which today's exercises depend on. Otherwise, a guest who comes back after a week would
// still have the old number.
void ZoneLoader::RecalculateWeeklyStars() {
  const auto days = State::GetJsonPropertyList(StateKeys::workDuringWeek);
  if (days.empty()) return;
  const int stars = WorkRecordManager::StarsOfLastSevenDays(days);
  State::SetJsonProperty(StateKeys::starsThisWeek, stars, State::currentState, false);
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
      &ZoneLoader::ShowRemainingMessages,
  };
  for (auto step : steps) {
    co_await (this->*step)();
    if (load != loads) co_return;
  }
  zone->sceneLoaded = true;
  NotifyHostPage();
  FetchSpeechOfNextExercises();
}

// Tells the page around the app that the learning zone has loaded. Waits while the sign-up covers it, because choosing
// a curriculum there starts another load, which will then tell the page.
Task<void> ZoneLoader::NotifyHostPage() {
  const int load = loads;
  co_await Until([] { return !SignUpManager::Instance || !SignUpManager::Instance->baseView->object->ActiveSelf(); });
  if (load == loads && HandshakeManager::Instance) HandshakeManager::Instance->NotifyLearningZoneHasLoaded();
}

Task<void> ZoneLoader::RefreshMenu() { return zone->RefreshMainMenuButtons(); }
Task<void> ZoneLoader::DrawPath() { return zone->learningPath->RedrawExercises(); }

Task<void> ZoneLoader::ShowStreakNews() {
  zone->streakNews->ShowNewsIfAny();
  co_return;
}

// --- Data from the backend

// If the child has signed in offline, loads their work from other devices. Without this, once they have earned more on
// this device, its next save would undo the work from the others. Signing in offline is common, because a laptop that
// has just woken up often only finds its network after the child has tapped their tile.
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
  if (!co_await zone->placement->CheckReassessment(initialDataSnapshot)) co_return;
  co_await zone->initialData->Refresh();
  StoreInitialDataSnapshot();
}

Task<void> ZoneLoader::ApplyInitialData() {
  const InitialDataSnapshot data = initialDataSnapshot;
  if (!data || !UserManager::student || ProductId() == Constants::TABLES) co_return;
  zone->UpdateAssessmentJsonPropertiesFromInitialData(*data);
  State::SetJsonProperty(StateKeys::eventsLiked, data->events_liked);
  for (auto& [family, progress] : data->badge_progress.Members()) {
    co_await BadgeManager::UpdateBadgeProgressWithData(family, progress);
    ShowChallengeCard(family, progress);
  }
  State::RemoveJsonProperty("intentionId", "versioned");
  State::RemoveJsonProperty("intention", "versioned");
  if (data->added_extras) co_await zone->InsertAssignments(*data->added_extras);
}

void ZoneLoader::ShowChallengeCard(const std::string& badgeFamily, const Json& progress) {
  const bool isSummer = badgeFamily == "SUMMERCHALLENGE";
  if (!isSummer && badgeFamily != "SPRINGCHALLENGE") return;
  if (!State::GetJsonProperty(StateKeys::challengeMessaging, true)) return;
  const std::string counter =
      fmt::format("{}ChallengeCard{}TimesShown", isSummer ? "summer" : "spring", YearOf(Clock::Local()));
  const int timesShown = State::GetJsonProperty(counter, "versioned", 0);
  challengeProgress->UpdateAndShow(badgeFamily, progress, timesShown == 0);
  State::SetJsonProperty(counter, timesShown + 1, "versioned");
}

Task<void> ZoneLoader::CheckBackToSchoolQuests() {
  if (!UserManager::student) co_return;
  const DateTime now = Clock::Local();
  const std::string& created = UserManager::student->created_at;
  const DateTime since = created.empty() ? StartOfDay(now) : ParseDateTime(created).value_or(earliestDateTime);
  if (since < BadgeManager::StartingDateOfJanBackToSchoolChallenge() &&
      now < BadgeManager::FinalDateUserShouldBeInGreenZoneJan() + std::chrono::days(1)) {
    co_await zone->CheckBackToSchoolQuestProgress("january");
  }
  const DateTime september = BadgeManager::StartingDateOfSeptBackToSchoolChallenge();
  if (since < september && now >= september) co_await zone->CheckBackToSchoolQuestProgress("september");
}

static void StoreRewards(const auto& promised) {
  const auto known = RewardsScene::JsonRewardsToRewards(State::GetJsonPropertyList(StateKeys::rewards));
  std::vector<Reward> rewards;
  int stillThere = 0;
  for (const auto& reward : promised) {
    stillThere += int(std::ranges::count(known, reward.id, &Reward::id));
    rewards.push_back({.id = reward.id,
                       .text = reward.reward,
                       .starsRequired = reward.stars_required,
                       .statusId = reward.reward_status_id,
                       .createdByUserType = reward.created_by_user_type,
                       .createdAt = reward.created_at,
                       .updatedAt = reward.updated_at});
    if (reward.reward_status_id != RewardStatus::inShop) continue;
    // The child may have bought this reward before the reply arrived, and mustn't pay for it twice.
    for (const Reward& stored : known)
      if (stored.id == reward.id && stored.statusId == RewardStatus::bought && stored.updatedAt > reward.updated_at)
        rewards.back() = stored;
  }
  State::SetJsonProperty(StateKeys::rewards, rewards);
  // `rewardNumber` is how many rewards the child has been told about. Leave out rewards that no longer exist.
  // Otherwise, a new reward that replaces one of them wouldn't be announced. Always include bought rewards, because
  // those from another app aren't news.
  const int seen = State::GetJsonProperty(StateKeys::rewardNumber);
  const int paid = int(std::ssize(rewards) - std::ranges::count(rewards, RewardStatus::inShop, &Reward::statusId));
  const int told = std::max(std::min(seen, stillThere), paid);
  if (told != seen) State::SetJsonProperty(StateKeys::rewardNumber, told);
}

Task<void> ZoneLoader::StoreRewardsAndTarget() {
  const InitialDataSnapshot data = initialDataSnapshot;
  if (!data) co_return;
  if (data->rewards) StoreRewards(*data->rewards);

  auto goal = data->user_goal.end();
  if (UserManager::student) goal = data->user_goal.find(std::to_string(UserManager::student->id));
  int target = 0;
  if (goal != data->user_goal.end() && goal->second.goal) target = goal->second.goal->target_stars;
  else if (!zone->initialData->errorRefreshing) target = co_await State::GetDefaultTargetStars();
  else co_return;
  State::SetJsonProperty(StateKeys::targetStars, target);
}

// --- Questions and messages before the path is drawn

Task<void> ZoneLoader::ShowPrompts() {
  const BuildSettings& settings = *BuildSettings::Instance;
  buildDateLabel->object->SetActive(settings.enableBuildDateDebugLabel);
  buildDateLabel->SetText("Last built on: " + settings.buildDate);
  testGroupLabel->object->SetActive(settings.enableABTestingDebugLabel);
  if (settings.enableABTestingDebugLabel) testGroupLabel->SetText("Test Group: " + State::GetTestGroup());

  zone->ShowCreateStudentProfilePopup();
  zone->ShowLinkParentProfilePopup();
  SetCountryIfMissing();
  ShowWinterMessage();
  co_return;
}

// If the child has no country yet, uses the one from the sign-up, or lets them choose.
void ZoneLoader::SetCountryIfMissing() {
  if (!Chars::IsBlank(State::GetJsonProperty(StateKeys::countryCode))) return;
  StoredSettings::Delete("ChildDateOfBirth");
  const std::string chosen = StoredSettings::GetText("ChildCurriculum");
  if (!Chars::IsBlank(chosen)) return State::SetJsonProperty(StateKeys::countryCode, chosen);
  if (SignUpManager::Instance) SignUpManager::Instance->Show(SignUpManager::Instance->curriculumSelectionView);
}

static DateTime TodayOrTestDate() {
  const BuildSettings& settings = *BuildSettings::Instance;
  const DateTime now = Clock::Local();
  if (!settings.enableTestDateForAccessories) return now;
  return MakeDateTime(YearOf(now), settings.testMonthToUseForAccessories, settings.testDayToUseForAccessories);
}

Task<void> ZoneLoader::ShowWinterMessage() {
  co_await Until([this] { return zone->CanShowMessages(); });
  if (ProductId() > Constants::ENGLISH || State::GetJsonProperty(StateKeys::christmasHidden)) co_return;
  const DateTime date = TodayOrTestDate();
  const int today = int(Days::Today());
  if (MonthOf(date) != 12 || DayOf(date) > 24) co_return;  // only these days have a door
  if (State::GetJsonProperty("dayWinterCalendarMsgShown", "versioned", -1) == today) co_return;
  if (!FeatureFlags::ChristmasFeaturesEnabled() || !State::QuestionsAnsweredAtLeastOnceToday()) co_return;
  State::SetJsonProperty("dayWinterCalendarMsgShown", today, "versioned");
  zone->ShowMessageWhenPossible("", ProductId() == Constants::MATHS ? Terms::messageLZMathsXADayCompleted()
                                                                    : Terms::messageLZEnglishXADayCompleted());
}

Task<void> ZoneLoader::UpdateBadges() {
  const bool isFirstTime = State::GetJsonProperty(StateKeys::badges.AsStored()).IsNull();
  if (isFirstTime) co_return co_await BadgeManager::UpdateAllBadgesProgress();
  co_await BadgeManager::RemoveAllRequiredBadgeEntries();  // otherwise, last year's challenge would continue
  for (const char* family : {"ALLROUNDER", "KUDOSGIVEN", "STREAK", "TOTALSTARSEARNED"}) {
    co_await BadgeManager::UpdateBadgeProgress(family);
  }
}

// In the spelling app, forgets the current assignment if it no longer exists.
Task<void> ZoneLoader::ClearStaleSpellingAssignment() {
  if (ProductId() != Constants::SPELL || !UserManager::student) co_return;
  const int current = State::GetJsonProperty(StateKeys::currentAddedExtraId);
  const std::vector<AddedExtra> assignments = co_await QuestionDAO::Instance->GetAssignments(UserManager::student->id);
  if (std::ranges::find(assignments, current, &AddedExtra::concept_id) == assignments.end()) {
    State::RemoveJsonProperty(StateKeys::currentAddedExtraId);
  }
  if (State::GetJsonProperty(StateKeys::currentAddedExtraId) == 0) {
    State::SetJsonProperty(StateKeys::currentQuarterAddedExtras, 1);
  }
}

// --- The end of a load

Task<void> ZoneLoader::SaveStudentAndRefreshMessage() {
  if (AppDelegate::Instance) AppDelegate::Instance->UpdateStudentInDatabaseAndOnServer();
  if (auto message = zone->learningPath->messageArea->object->Get<LZMessageManager>())
    co_await message->RefreshMessage();
}

Task<void> ZoneLoader::ShowRemainingMessages() {
  auto isWords = [](const Ref<SceneObject>& node) {
    return node && node->Get<LZUpcomingExercise>()->exercise == ExerciseNames::words;
  };
  if (ProductId() == Constants::SPELL && std::ranges::none_of(zone->availableExercises, isWords)) {
    State::SetJsonProperty(StateKeys::currentQuarter, 1);
  }
  // Also check the document, because `viewToShow` is lost if the child closes the app on the results page, or starts
  // another try there and gives up.
  if (SceneParameters::viewToShow == "AppCompletion" || State::GetJsonProperty(StateKeys::appCompletionIsNews)) {
    zone->ShowMessageWhenPossible(Terms::messageTitleCongratulations(),
                                  Format(Terms::messageCompletedLastLesson(), SubjectName(ProductId())));
    SceneParameters::viewToShow.clear();
    State::SetJsonProperty(StateKeys::appCompletionIsNews, false);
  }
  WarnIfClockIsWrong();
  zone->ShowSeasonalChallengeMessage();
  co_return;
}

// Warns the child if the device's clock is wrong by more than a day, because streaks and days depend on it.
void ZoneLoader::WarnIfClockIsWrong() {
  const int64_t serverTime = initialDataSnapshot ? initialDataSnapshot->timestamp_unix : 0;
  const int64_t difference = serverTime - Clock::UnixSeconds();
  if (serverTime == 0 || std::abs(difference) <= Days::length) return;
  if (!zone->okPopup->hasBeenShown)
    zone->ShowMessageWhenPossible(Terms::titleOutOfSyncWarning(), Terms::messageOutOfSyncWarning());
  State::SetJsonProperty("localTimeDifference", difference, "universal");
  State::SetJsonProperty("dayOfLocalDifference", serverTime / Days::length, "universal");
}
