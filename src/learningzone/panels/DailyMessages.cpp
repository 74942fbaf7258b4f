#include "learningzone/panels/DailyMessages.h"

#include <algorithm>

#include "core/helpers/StringExtensions.h"
#include "engine/storage/StoredSettings.h"
#include "engine/text/TextMarks.h"
#include "engine/values/Clock.h"
#include "engine/values/Random.h"
#include "learningzone/panels/ChallengeSeason.h"
#include "learningzone/panels/LZMessageManager.h"
#include "localisation/Terms.h"
#include "scheduling/placement/AssessmentManager.h"
#include "state/SceneParameters.h"
#include "state/UserManager.h"
#include "state/progress/StreakManager.h"

namespace DailyMessages {

using State = CurrentStateManager;

static int Product() { return BuildSettings::Instance->productId; }

// Returns the child's name, or an empty string if only "Guest" is stored, which isn't a name to call anyone by.
static std::string ChildName() {
  if (UserManager::student && UserManager::student->first_name) return UserManager::DisplayName();
  const std::string stored = StoredSettings::GetText("ChildFirstName");
  return stored == "Guest" ? "" : EscapeMarks(stored);
}

// Replaces %s or %s1 with the child's name. Fill in all other placeholders first.
static std::string InsertChildName(const std::string& text) {
  return FormatWithName(Chars::ReplaceAll(text, "%s1", "%s"), ChildName());
}

static std::string RewardWorldName() {
  if (Product() == Constants::ENGLISH) return Terms::labelTravels();
  if (Product() == Constants::TABLES) return Terms::labelPanda();
  if (Product() == Constants::SPELL) return Terms::labelWizard();

  const std::string pet = Culture::Invariant().Lower(State::GetJsonProperty(StateKeys::pet, "robot"));
  if (pet.contains("coach")) return Terms::labelCoach();
  if (pet.contains("robot")) return Terms::labelRobot();
  return Terms::labelPet();
}

std::string PlacementMessage() {
  if (Product() == Constants::TABLES) return Terms::messageLetsStartSelfAssessment();
  const int finishedRounds = int(State::GetAssessmentData(true)->iterationScores.size());
  if (finishedRounds == 0) return Terms::labelStartCalibration();

  const int roundsLeft = AssessmentManager::GetMaxIterations() - finishedRounds;
  if (roundsLeft == 1) return Terms::messageBaselineExerciseRemaining();
  return Format(Terms::messageBaselineExercisesRemaining(), roundsLeft);
}

Message MissedDayMessage() {
  const int streak = StreakManager::GetStreakData().Get("currentStreak", 0);
  const bool hasMissedYesterday = StreakManager::GetDaysSinceLastWork() == 2;
  if (!hasMissedYesterday || streak < 2) return {};
  return Format(Terms::messageYouDidntKelvraYesterday(), streak);
}

// --- Challenges

struct Reminder {
  std::string type, date = {};
};

// Returns nothing if the child isn't registered, and it's too late for that.
static std::optional<Reminder> ChooseChallengeReminder(const ChallengeSeason& season, const Json& badge) {
  const DateTime now = Clock::Local();
  const bool isRegistrationOver = now > season.registrationEnd;
  const bool isRegistered = badge.Get("registered", false);
  if (!isRegistered) {
    if (now <= season.firstReminderEnd) return Reminder{"ChallengeRegister"};
    if (isRegistrationOver) return {};
    return Reminder{"ChallengeRegisterReminder", season.Term("date", "ChallengeRegisterEnd")};
  }

  if (isRegistrationOver) return Reminder{"ChallengeReminder", season.Term("date", "ChallengeEnd")};
  const bool isHalfway = badge.Get("starsEarned", 0) > season.starsRequired / 2;
  return Reminder{isHalfway ? "ChallengeHalfway" : "ChallengeProgress"};
}

// Returns an empty object if the child has no badge for this challenge yet.
static Json BadgeOfSeason(const ChallengeSeason& season) {
  for (const Json& badge : State::GetJsonPropertyList(StateKeys::badges)) {
    const bool isOfSeason = std::ranges::count(season.badgeIds, badge.Get("id", 0)) > 0;
    if (isOfSeason) return badge;
  }
  return Json::Object();
}

Message TakeChallengeMessage() {
  const ChallengeSeason season = ChallengeSeason::Nearest();
  const DateTime now = Clock::Local();
  const bool isRunning = now >= season.start && now <= season.end;
  if (!ChallengeSeason::AreMessagesEnabled() || !isRunning || !UserManager::ChildAndParent()) return {};

  const Json badge = BadgeOfSeason(season);
  const auto reminder = ChooseChallengeReminder(season, badge);
  const bool isAchieved = badge.Has("achieved");
  if (isAchieved || !reminder || LZMessageManager::WasMessageShownToday(reminder->type)) return {};

  LZMessageManager::SetMessageShownToday(reminder->type);
  return Format(ILocalizationManager::GetTranslation("avatarMessage" + reminder->type),
                {{"%c", season.Term("title", "Challenge")}, {"%d", reminder->date}});
}

// --- Other occasions

Message TakeMessageFromLastScene(std::initializer_list<const char*> types) {
  const bool hasMessage = std::ranges::count(types, SceneParameters::mainMenuMessageType) > 0;
  if (!hasMessage) return {};
  SceneParameters::mainMenuMessageType.clear();
  return std::exchange(SceneParameters::mainMenuMessage, "");
}

static bool HasProperty(const char* property) { return !State::GetJsonProperty(property, productSection).IsNull(); }

// In maths, the child chooses a pet, a coach or a robot first, and then dresses it.
static Message UndressedPetMessage() {
  const auto pet = State::GetJsonPropertyAs<std::optional<std::string>>(StateKeys::pet);
  const bool hasChosen = pet.has_value();
  if (!hasChosen) return InsertChildName(Terms::learningZoneIncompleteRobot());  // robots are the default
  if (HasProperty("accessoryIsOnScreen")) return {};

  if (pet->contains("Pet")) return InsertChildName(Terms::learningZoneIncompletePet());
  if (pet->contains("Coach")) return InsertChildName(Terms::learningZoneIncompleteCoach());
  return pet->contains("Robot") ? InsertChildName(Terms::learningZoneIncompleteRobot()) : "";
}

Message UnusedRewardWorldMessage() {
  if (Product() == Constants::MATHS) return UndressedPetMessage();
  const bool hasUsedWorld = HasProperty(Product() == Constants::ENGLISH ? "countriesVisited" : "accessoryIsOnScreen");
  if (hasUsedWorld) return {};

  if (Product() == Constants::ENGLISH) return InsertChildName(Terms::learningZoneNoSouvenirs());
  if (Product() == Constants::TABLES) return InsertChildName(Terms::learningZoneIncompletePanda());
  return InsertChildName(Terms::learningZoneWizardLevelOne());
}

Message MissingLearningAgeMessage() {
  if (Product() == Constants::TABLES || State::GetJsonProperty(StateKeys::kelvraAge) != 0) return {};
  return InsertChildName(Terms::messageTargetNeedsCalculating());
}

// --- The weekly target

static std::string RandomWording(const std::string& wordings, const std::string& moreWordings = "") {
  return LZMessageManager::GetRandomMessage(
      LZMessageManager::GetAllAlternativeMessages(wordings + "\n" + moreWordings));
}

static std::string AmberZoneWording(bool needsOneStar, bool friendsAreUnlocked) {
  using namespace Terms;
  const std::string wordings = needsOneStar ? messageTargetInAmberZoneSingularAlt() : messageTargetInAmberZoneAlt();
  if (!friendsAreUnlocked) return RandomWording(wordings);
  return RandomWording(
      wordings, needsOneStar ? messageTargetInAmberZoneFriendsSingularAlt() : messageTargetInAmberZoneFriendsAlt());
}

Task<std::string> TargetMessage(bool friendsAreUnlocked) {
  using namespace Terms;
  const std::string status = co_await State::GetTargetStatus();
  if (status == "Overuse") co_return InsertChildName(messageStudentOverusing());

  std::string wording;
  int starsNeeded = 0;
  if (status == "Green") {
    const std::string friendsWordings = friendsAreUnlocked ? messageTargetInGreenZoneFriendsAlt() : "";
    wording = RandomWording(messageTargetInGreenZoneAlt(), friendsWordings);
  } else if (status == "Amber" || Product() == Constants::TABLES) {  // in times tables, the next goal is always green
    starsNeeded = co_await State::StarsRequiredToReachGreenZone();
    wording = AmberZoneWording(starsNeeded == 1, friendsAreUnlocked);
  } else {
    starsNeeded = co_await State::StarsRequiredToReachAmberZone();
    wording = RandomWording(starsNeeded == 1 ? messageTargetInRedZoneSingular() : messageTargetInRedZone());
  }
  co_return InsertChildName(Format(wording, {{"%s2", RewardWorldName()}, {"%d", starsNeeded}}));
}

std::string NoTargetMessage() {
  const std::string wordings[] = {Terms::messageDefaultNoTarget(), Terms::messageDefaultNoTarget2(),
                                  Terms::messageDefaultNoTargetPet()};
  const std::string& wording = wordings[Random::Whole(0, 3)];
  return InsertChildName(Format(wording, {{"%p", RewardWorldName()}}));
}

}  // namespace DailyMessages
