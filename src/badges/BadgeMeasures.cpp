// Defines what most badge families count, with one line for each family.
#include <algorithm>
#include <set>

#include "badges/BadgeManager.h"
#include "badges/BadgeRules.h"
#include "core/helpers/StringExtensions.h"
#include "state/document/CurrentStateManager.h"
#include "state/progress/RecordManager.h"
#include "state/progress/WorkRecordManager.h"

namespace {

using State = CurrentStateManager;

int Number(const std::string& member, StateSection section = productSection) {
  return State::GetJsonProperty(member, section, 0);
}
int Count(const char* member, StateSection section) { return int(State::GetJsonProperty(member, section).Size()); }
int DayCount(const char* badgeType) { return Number(badgeType + ("DayCount" + FirstToUpper(State::GetProduct()))); }

int ExerciseCount(const char* counters, ExerciseKind exercise) {
  return State::GetJsonProperty(counters, productSection).Get(std::to_string(exercise.Id()), 0);
}
int Finished(ExerciseKind exercise) { return ExerciseCount("exercisesCompletedByTypeId", exercise); }
int Perfect(ExerciseKind exercise) { return ExerciseCount("exercisesCompletedPerfectlyByTypeId", exercise); }

// --- The robot and its accessories

std::set<std::string> OwnedRobotItems() {
  const Json items = State::GetJsonProperty(StateKeys::accessoriesPurchased.In("maths"));
  std::set<std::string> names;
  for (const auto& [name, owned] : items.Members()) names.insert(name);
  for (const Json& name : items.Items()) names.insert(name.As<std::string>());  // some documents have a list here
  return names;
}

// Counts the torso and the limbs that the child has, however many versions of each they own. "arms12" is a left arm,
// because even numbers are on the left.
int RobotParts() {
  static const Pattern limb("(arms|hands|legs|feet)[0-9]*([0-9])");  // finds the kind and the last digit
  static const Pattern torso("bodyParts[0-9]+");
  std::set<std::string> parts;
  for (const std::string& name : OwnedRobotItems()) {
    if (const auto match = limb.Find(name)) {
      const bool isRight = ParseInt((*match)[2]) % 2 != 0;
      parts.insert((isRight ? "right " : "left ") + (*match)[1]);
    } else if (torso.IsFoundIn(name)) {
      parts.insert("torso");
    }
  }
  return int(parts.size());
}

int RobotAccessories() {
  static const Pattern bodyPart("(arms|legs|hands|feet|bodyParts)[0-9]+");
  return int(std::ranges::count_if(OwnedRobotItems(), [](auto& name) { return !bodyPart.IsFoundIn(name); }));
}

// Returns how many potions the child has bought. Older versions only stored how much is left of each potion, in tenths.
// Mixed potions, which have a C in their names, don't count.
int PotionsBought() {
  constexpr int unknown = -1;
  const int storedCount = State::GetJsonProperty(StateKeys::potionsPurchasedCount, unknown);
  if (storedCount != unknown) return storedCount;

  int count = 0;
  for (const auto& [name, tenths] : State::GetJsonProperty("potionsOwned", "spell").Members()) {
    const bool isMixed = name.contains('C');
    if (!isMixed) count += (tenths.As(0) + 9) / 10;  // rounds up, because part of the last one may be used
  }
  // Store the number now, because it can't be worked out any more once potions are used up.
  State::SetJsonProperty(StateKeys::potionsPurchasedCount, count);
  return count;
}

const std::map<std::string, BadgeMeasure> measures = {
    {"TOTALSTARSEARNED", [] { return Number("totalStarsEarned"); }},
    {"KUDOSGIVEN", [] { return Number("eventsLiked"); }},

    {"EARLYBIRD", [] { return DayCount("earlyBird"); }},
    {"NOONTIDE", [] { return DayCount("noontide"); }},
    {"AFTERNOONTEA", [] { return DayCount("afternoonTea"); }},
    {"HAWKEYE", [] { return DayCount("hawkeye"); }},
    {"SECRETAGENT", [] { return DayCount("secretAgent"); }},
    {"NEWSFLASH", [] { return DayCount("newsFlash"); }},

    {"NEWTHISWEEKSCOMPLETED", [] { return Finished("newThisWeek"); }},
    {"NEWWORDSCOMPLETED", [] { return Finished("wordsTest"); }},
    {"POWERUPSCOMPLETED", [] { return Finished("powerUp"); }},
    {"OLYMPICGOLDADAY", [] { return Perfect("xADay"); }},
    {"OLYMPICGOLDNEWTHISWEEK", [] { return Perfect("newThisWeek"); }},
    {"OLYMPICGOLDREVISE", [] { return Perfect("revise"); }},
    {"OLYMPICGOLDPOWERUP", [] { return Perfect("powerUp"); }},
    {"OLYMPICGOLDCHALLENGE", [] { return Perfect("challenge"); }},
    {"OLYMPICGOLDLEARN", [] { return Perfect("learn"); }},
    {"OLYMPICGOLDNEWWORDS", [] { return Perfect("words") + Perfect("wordsTest"); }},

    {"HUNGRYDONKEYSTARS", [] { return Number("starsEarnedHungryDonkey", "maths"); }},
    {"WORDSEARCHSTARS", [] { return Number("starsEarnedWordsearch", "english"); }},
    {"XWORDSSTARS", [] { return Number("starsEarnedXWords", "english"); }},
    {"SPACEMANSTARS", [] { return Number("starsEarnedSpaceman", "spell"); }},
    {"SIXTYSECONDHIGHSCORE", [] { return RecordManager::GetRecord<int>("best60Score", "tables"); }},
    {"MUDDLEHIGHSCORE",
     [] {
       return std::max(RecordManager::GetRecord<int>("muddleHighestPointsRelaxed", "spell"),
                       RecordManager::GetRecord<int>("muddleHighestPointsTimed", "spell"));
     }},

    {"ROBOTBUILDER", RobotParts},
    {"ACCESSORIESMATHS", RobotAccessories},
    {"ACCESSORIESTABLES", [] { return Count("accessoriesPurchased", "tables"); }},
    {"SOUVENIRSPURCHASED", [] { return Count("souvenirsPurchased", "english"); }},
    {"COUNTRIESVISITED", [] { return Count("countriesVisited", "english"); }},
    {"POTIONSPURCHASED", PotionsBought},
    {"WIZARDTRANSFORMATIONS", [] { return Count("wizardsTransformedInto", "spell"); }},
};

}  // namespace

BadgeMeasure MeasureOf(const std::string& badgeType) {
  auto found = measures.find(badgeType);
  return found == measures.end() ? nullptr : found->second;
}

bool UpdateThresholdProgress(Json entry, int measure, int threshold) {
  const int counted = std::min(measure, threshold);
  entry.Set("progress", BadgeManager::GetPercentage(float(counted), float(threshold)));
  return measure >= threshold;
}
