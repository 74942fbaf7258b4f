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
  return pet.contains("coach") ? Terms::labelCoach() : pet.contains("robot") ? Terms::labelRobot() : Terms::labelPet();
}

std::string PlacementMessage() {
  if (Product() == Constants::TABLES) return Terms::messageLetsStartSelfAssessment();
  const int played = int(State::GetAssessmentData(true)->iterationScores.size());
  if (played == 0) return Terms::labelStartCalibration();
  const int left = AssessmentManager::GetMaxIterations() - played;
  return left == 1 ? Terms::messageBaselineExerciseRemaining()
                   : Format(Terms::messageBaselineExercisesRemaining(), left);
}

Message MissedDayMessage() {
  const int streak = StreakManager::GetStreakData().Get("currentStreak", 0);
  if (StreakManager::GetDaysSinceLastWork() != 2 || streak < 2) return {};
  return Format(Terms::messageYouDidntKelvraYesterday(), streak);
}

// --- Challenges

struct Reminder {
  std::string type, date = {};
};

static std::optional<Reminder> ChooseChallengeReminder(const ChallengeSeason& season, const Json& badge) {
  const DateTime now = Clock::Local();
  if (badge.Get("registered", false)) {
    if (now > season.registrationEnd) return Reminder{"ChallengeReminder", season.Term("date", "ChallengeEnd")};
    return Reminder{badge.Get("starsEarned", 0) > season.starsRequired / 2 ? "ChallengeHalfway" : "ChallengeProgress"};
  }
  if (now <= season.firstReminderEnd) return Reminder{"ChallengeRegister"};
  if (now > season.registrationEnd) return {};
  return Reminder{"ChallengeRegisterReminder", season.Term("date", "ChallengeRegisterEnd")};
}

Message ChallengeMessage() {
  const ChallengeSeason season = ChallengeSeason::Nearest();
  const DateTime now = Clock::Local();
  if (!ChallengeSeason::AreMessagesEnabled() || now < season.start || now > season.end ||
      !UserManager::ChildAndParent())
    return {};

  const auto badges = State::GetJsonPropertyList(StateKeys::badges);
  const auto entry = std::ranges::find_if(
      badges, [&](const Json& one) { return std::ranges::count(season.badgeIds, one.Get("id", 0)) > 0; });
  const Json badge = entry == badges.end() ? Json::Object() : *entry;
  const auto reminder = ChooseChallengeReminder(season, badge);
  if (badge.Has("achieved") || !reminder || LZMessageManager::WasMessageShownToday(reminder->type)) return {};
  LZMessageManager::SetMessageShownToday(reminder->type);
  return Format(ILocalizationManager::GetTranslation("avatarMessage" + reminder->type),
                {{"%c", season.Term("title", "Challenge")}, {"%d", reminder->date}});
}

// --- Other occasions

Message TakeMessageFromLastScene(std::initializer_list<const char*> types) {
  if (std::ranges::count(types, SceneParameters::mainMenuMessageType) == 0) return {};
  SceneParameters::mainMenuMessageType.clear();
  return std::exchange(SceneParameters::mainMenuMessage, "");
}

Message UnusedRewardWorldMessage() {
  const auto pet = State::GetJsonPropertyAs<std::optional<std::string>>(StateKeys::pet);
  if (Product() == Constants::MATHS && !pet) return InsertChildName(Terms::learningZoneIncompleteRobot());
  const char* marker = Product() == Constants::ENGLISH ? "countriesVisited" : "accessoryIsOnScreen";
  if (!State::GetJsonProperty(marker, "versioned").IsNull()) return {};

  if (Product() == Constants::ENGLISH) return InsertChildName(Terms::learningZoneNoSouvenirs());
  if (Product() == Constants::TABLES) return InsertChildName(Terms::learningZoneIncompletePanda());
  if (Product() == Constants::SPELL) return InsertChildName(Terms::learningZoneWizardLevelOne());
  if (pet->contains("Pet")) return InsertChildName(Terms::learningZoneIncompletePet());
  if (pet->contains("Coach")) return InsertChildName(Terms::learningZoneIncompleteCoach());
  return pet->contains("Robot") ? InsertChildName(Terms::learningZoneIncompleteRobot()) : "";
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

Task<std::string> TargetMessage(bool friendsAreUnlocked) {
  using namespace Terms;
  const std::string status = co_await State::GetTargetStatus();
  if (status == "Overuse") co_return InsertChildName(messageStudentOverusing());

  std::string text;
  int needed = 0;
  if (status == "Green") {
    text = RandomWording(messageTargetInGreenZoneAlt(), friendsAreUnlocked ? messageTargetInGreenZoneFriendsAlt() : "");
  } else if (status == "Amber" || Product() == Constants::TABLES) {
    needed = co_await State::StarsRequiredToReachGreenZone();
    const std::string ofFriends =
        needed == 1 ? messageTargetInAmberZoneFriendsSingularAlt() : messageTargetInAmberZoneFriendsAlt();
    text = RandomWording(needed == 1 ? messageTargetInAmberZoneSingularAlt() : messageTargetInAmberZoneAlt(),
                         friendsAreUnlocked ? ofFriends : "");
  } else {
    needed = co_await State::StarsRequiredToReachAmberZone();
    text = RandomWording(needed == 1 ? messageTargetInRedZoneSingular() : messageTargetInRedZone());
  }
  co_return InsertChildName(Format(text, {{"%s2", RewardWorldName()}, {"%d", needed}}));
}

std::string NoTargetMessage() {
  const std::string texts[] = {Terms::messageDefaultNoTarget(), Terms::messageDefaultNoTarget2(),
                               Terms::messageDefaultNoTargetPet()};
  return InsertChildName(Format(texts[Random::Whole(0, 3)], {{"%p", RewardWorldName()}}));
}

}  // namespace DailyMessages
