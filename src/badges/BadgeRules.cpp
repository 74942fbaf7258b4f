// Rules for badge families that need more than a single number. Some badges can be earned again and again, and some
// depend on the content database.
#include "badges/BadgeRules.h"

#include <algorithm>

#include "badges/BadgeManager.h"
#include "core/helpers/StringExtensions.h"
#include "core/helpers/ValueExtensions.h"
#include "data/QuestionDAO.h"
#include "engine/values/Decimal.h"
#include "state/ExerciseNames.h"
#include "state/SceneParameters.h"
#include "state/document/CurrentStateManager.h"
#include "state/progress/RecordManager.h"
#include "state/progress/StreakManager.h"
#include "state/progress/TablesProgress.h"

using State = CurrentStateManager;

Json BadgeUpdate::EntryOf(int32_t badgeId) const { return BadgeManager::EntryOf(entries, badgeId); }

Task<BadgeFacts> FindBadgeFacts(std::string badgeType, std::vector<Badge> family) {
  BadgeFacts facts;
  if (badgeType.contains("STREAK")) facts.streak = StreakManager::GetCurrentStreak();

  const auto questions = QuestionDAO::Instance;
  if (!questions) co_return facts;
  if (badgeType == "MOVEXADAY") facts.concepts = co_await questions->GetAllConceptIdsAndKelvraAgesWithColumns();
  if (badgeType == "MASTEREDTIMESTABLE") {
    std::vector<int32_t> tables;
    for (const Badge& badge : family) tables.push_back(badge.valueRequired);
    facts.lastQuestionByTable = co_await questions->GetMaximumQuestionNumbersFromConceptIds(tables);
  }
  co_return facts;
}

namespace {

void AddToHistory(Json entry, const std::string& key, const std::string& when) {
  entry.GetOrAddObject("achievedHistory").Set(key, when);
}

bool Complete(Json entry) {
  entry.Set("progress", 100);
  return true;
}

// --- Days in a row

// Adds the child's longest streak to the badge's history, if it was long enough.
void AddLongestStreakToHistory(const Badge& badge, Json entry, BadgeUpdate& update) {
  const Json record = RecordManager::GetRecordEntry("longestStreak", productSection);
  const bool wasLongEnough = record.Get("value", 0) >= badge.valueRequired;
  if (!wasLongEnough) return;
  const DateTime day = FromUnixSeconds(record.Get<int64_t>("date", 0));
  AddToHistory(entry, "1", Culture::Invariant().FormatDate(day));
  ++update.newlyAchieved;  // it was earned in the past, but may only now open the next badge
}

// The badge is earned each time the child's streak reaches the required number of days.
bool JudgeStreak(const Badge& badge, Json entry, BadgeUpdate& update) {
  const bool wasHeld = entry.Has("achieved");
  const bool isLongEnough = UpdateThresholdProgress(entry, update.facts.streak, badge.valueRequired);
  if (!isLongEnough) {
    entry.Remove("achieved");  // set again when this function next returns true
    // The child may have had a long enough streak before the app had badges.
    const bool wasNeverEarned = !entry.Has("achievedHistory");
    if (wasNeverEarned) AddLongestStreakToHistory(badge, entry, update);
    return false;
  }
  if (wasHeld) return false;
  const size_t timesEarned = entry["achievedHistory"].Size() + 1;
  AddToHistory(entry, std::to_string(timesEarned), update.now);
  return true;
}

// Returns the number of whole weeks. All badges of a family share one counter, which goes up at most once a day.
int CountWeeks(const char* counter, Json entry, const BadgeUpdate& update, bool isWholeWeek) {
  const int weeks = State::GetJsonProperty(counter, productSection, 0);
  if (!isWholeWeek) return weeks;

  const bool hasCountedToday = std::ranges::any_of(update.family, [&](const Badge& badge) {
    return update.EntryOf(badge.id).Get("dateProgressed", "") == update.today;
  });
  entry.Set("dateProgressed", update.today);
  if (hasCountedToday) return weeks;
  State::SetJsonProperty(counter, weeks + 1, productSection);
  return weeks + 1;
}

constexpr int sunday = 0, monday = 1, friday = 5, saturday = 6;
constexpr int weekdaysPerWeek = 5, daysPerWeekend = 2;

// Returns how many days the child has worked since Monday, without missing one.
int WeekdaysWorked(const BadgeUpdate& update) {
  const bool isWeekday = update.weekday >= monday && update.weekday <= friday;
  const bool hasWorkedSinceMonday = isWeekday && update.facts.streak >= update.weekday;
  return hasWorkedSinceMonday ? update.weekday : 0;
}

int WeekendDaysWorked(const BadgeUpdate& update) {
  if (update.weekday == saturday && update.facts.streak >= 1) return 1;
  if (update.weekday == sunday && update.facts.streak >= 2) return 2;
  return 0;
}

// The first badge counts the days of this week, and the others count whole weeks.
bool JudgeWeekdays(const Badge& badge, Json entry, BadgeUpdate& update) {
  const int days = WeekdaysWorked(update);
  const bool isFirst = badge.id == BadgeManager::firstWeekdayStreakBadgeId;
  if (isFirst) return UpdateThresholdProgress(entry, days, weekdaysPerWeek * badge.valueRequired);
  const bool isWholeWeek = days == weekdaysPerWeek;
  const int weeks = CountWeeks("weekdayStreakCount", entry, update, isWholeWeek);
  return UpdateThresholdProgress(entry, weeks, badge.valueRequired);
}

// The first badge counts the days of this weekend, and the others count whole weekends.
bool JudgeWeekends(const Badge& badge, Json entry, BadgeUpdate& update) {
  const int days = WeekendDaysWorked(update);
  const bool isFirst = badge.id == BadgeManager::firstWeekendStreakBadgeId;
  if (isFirst) return UpdateThresholdProgress(entry, days, daysPerWeekend * badge.valueRequired);
  const bool isWholeWeekend = days == daysPerWeekend;
  const int weekends = CountWeeks("weekendStreakCount", entry, update, isWholeWeekend);
  return UpdateThresholdProgress(entry, weekends, badge.valueRequired);
}

// --- Exercises

// The badge is earned by playing the tricky questions until only a certain number is left, but only once a month.
bool JudgeTrickyQuestions(const Badge& badge, Json entry, BadgeUpdate& update) {
  const std::string month = update.today.substr(0, 7);
  const bool isEarnedThisMonth = entry["achievedHistory"].Has(month);
  if (isEarnedThisMonth) return false;

  entry.Remove("achieved");
  const int questionsBefore = entry.Get("progress", 0);  // this family stores the number of questions left
  const int questionsLeft = int(State::GetJsonProperty(StateKeys::trickyQuestions.AsStored()).Size());
  entry.Set("progress", questionsLeft);

  const bool hasJustReachedTarget = questionsBefore > badge.valueRequired && questionsLeft <= badge.valueRequired;
  const bool isPlayingThem = SceneParameters::exercise == ExerciseNames::trickyQuestions;
  if (!hasJustReachedTarget || !isPlayingThem) return false;
  AddToHistory(entry, month, update.now);
  return true;
}

// The questions make up 90 % of the progress. Accurate answers add the last 10 %.
bool JudgeTimesTable(const Badge& badge, Json entry, BadgeUpdate& update) {
  const int tableNumber = badge.valueRequired;
  const Json table = State::GetJsonProperty(StateKeys::timesTablesData)[std::to_string(tableNumber)];
  if (table.Get("mastered", false)) return Complete(entry);

  const auto lastQuestion = update.facts.lastQuestionByTable.find(tableNumber);
  const int questionCount = lastQuestion == update.facts.lastQuestionByTable.end() ? 0 : lastQuestion->second;
  const int questionReached = std::min(table.Get("question", 0), questionCount);
  const int questionShare = BadgeManager::GetPercentage(float(questionReached) * 0.9f, float(questionCount));
  const int accuracyBonus = TableAnswers(table).AreAccurate() ? 10 : 0;
  entry.Set("progress", accuracyBonus + questionShare);
  return false;
}

// The badge is earned when the child moves on from this number of questions a day. Until then, the progress shows how
// many of the concepts in that age range the child has passed.
bool JudgeXADay(const Badge& badge, Json entry, BadgeUpdate& update) {
  const Decimal age = Decimal::Parse(State::GetJsonPropertyAs<std::string>(StateKeys::kelvraAge), 0);
  const int questionsADay = badge.valueRequired;
  const BadgeManager::XADayBand band = BadgeManager::GetLowerAndUpperXADayThresholdBounds(questionsADay);
  const bool hasMovedOn = band.upper && age >= *band.upper;
  const bool knowsEverything = !band.upper && State::GetJsonProperty(StateKeys::appCompletionMessageShown);
  if (hasMovedOn || knowsEverything) return Complete(entry);

  int inBand = 0, passed = 0;
  for (const Concept& candidate : update.facts.concepts) {
    if (!candidate.kelvra_age || !band.Contains(*candidate.kelvra_age)) continue;
    ++inBand;
    if (*candidate.kelvra_age < age) ++passed;
  }
  if (inBand > 0) entry.Set("progress", BadgeManager::GetPercentage(float(passed), float(inBand)));
  return false;
}

// --- Game levels, which count once for each arithmetic operation

bool JudgeGameLevels(const Badge& badge, Json entry, BadgeUpdate& update) {
  static const std::map<std::string, std::string> games = {
      {"BAKERYBLASTLEVEL", "cakeGame"}, {"MATHSEXPLOSIONLEVEL", "bombGame"}, {"MONKEYMANIALEVEL", "monkeyGame"}};
  const std::string& game = games.at(badge.typeTag);
  bool isEarned = false;
  int bestLevel = 0;
  for (const std::string operation : {"Plus", "Minus", "Multiply", "Divide"}) {
    const std::string key = Util::LowerString(operation);
    const int level = State::GetJsonProperty(game + operation + "HighestLevel", "maths", 0);
    const bool hasCounted = entry["achievedHistory"].Has(key);
    const bool countsNow = !hasCounted && level >= badge.valueRequired;
    if (countsNow) {
      AddToHistory(entry, key, update.now);
      isEarned = true;
    }
    bestLevel = std::max(bestLevel, hasCounted ? badge.valueRequired : level);  // an earned badge stays at 100 %
  }
  UpdateThresholdProgress(entry, bestLevel, badge.valueRequired);
  return isEarned;
}

// --- Other rules

bool JudgeAllRounder(const Badge& badge, Json entry, BadgeUpdate&) {
  constexpr int productCount = 4;
  int products = 0;
  for (StateSection section : productSections) {
    const int stars = State::GetJsonProperty(StateKeys::totalStarsEarned.In(section));
    if (stars >= badge.valueRequired) ++products;
  }
  return UpdateThresholdProgress(entry, products, productCount);
}

bool JudgeWinterCalendar(const Badge& badge, Json entry, BadgeUpdate&) {
  const int doors = int(State::GetJsonProperty(StateKeys::adventDoors).Size());
  entry.Set("progress", BadgeManager::GetPercentage(float(doors), float(badge.valueRequired)));
  return doors >= badge.valueRequired;
}

// The challenge lasts two weeks. For each, the child's document has a flag that says if they reached their target.
bool JudgeBackToSchool(const Badge& badge, Json entry, BadgeUpdate&) {
  const auto [firstWeekFlag, secondWeekFlag] = BadgeManager::GetDateAppropriateBackToSchoolUserJsonValue();
  const bool reachedFirstTarget = State::GetJsonProperty(firstWeekFlag, productSection, false);
  const bool reachedSecondTarget = State::GetJsonProperty(secondWeekFlag, productSection, false);

  constexpr int percentPerWeek = 50;
  const int progress = percentPerWeek * (int(reachedFirstTarget) + int(reachedSecondTarget));
  entry.Set("progress", progress);
  return progress >= badge.valueRequired;
}

bool LeaveToBackend(const Badge&, Json, BadgeUpdate&) { return false; }

bool JudgeByMeasure(const Badge& badge, Json entry, BadgeUpdate&) {
  return UpdateThresholdProgress(entry, MeasureOf(badge.typeTag)(), badge.valueRequired);
}

const std::map<std::string, BadgeRule> rules = {
    {"STREAK", JudgeStreak},
    {"WEEKDAYSTREAK", JudgeWeekdays},
    {"WEEKENDSTREAK", JudgeWeekends},
    {"CLEARTRICKYQUESTIONS", JudgeTrickyQuestions},
    {"MASTEREDTIMESTABLE", JudgeTimesTable},
    {"MOVEXADAY", JudgeXADay},
    {"ALLROUNDER", JudgeAllRounder},
    {"WINTERCHALLENGE", JudgeWinterCalendar},
    {"BAKERYBLASTLEVEL", JudgeGameLevels},
    {"MATHSEXPLOSIONLEVEL", JudgeGameLevels},
    {"MONKEYMANIALEVEL", JudgeGameLevels},
    {"BACKTOSCHOOL", JudgeBackToSchool},
    {"SPRINGCHALLENGE", LeaveToBackend},
    {"SUMMERCHALLENGE", LeaveToBackend},
    {"AUTUMNCOMPETITION", LeaveToBackend},
};

}  // namespace

BadgeRule RuleOf(const std::string& badgeType) {
  if (auto found = rules.find(badgeType); found != rules.end()) return found->second;
  return MeasureOf(badgeType) ? JudgeByMeasure : nullptr;
}
