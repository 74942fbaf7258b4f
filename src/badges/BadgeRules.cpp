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

using State = CurrentStateManager;

Json BadgeUpdate::EntryOf(int32_t badgeId) const { return BadgeManager::EntryOf(entries, badgeId); }

Task<BadgeFacts> FindBadgeFacts(std::string badgeType, std::vector<Badge> family) {
  BadgeFacts facts;
  if (badgeType.contains("STREAK")) facts.streak = StreakManager::GetCurrentStreak();
  auto questions = QuestionDAO::Instance;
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

// Adds the child's longest streak to the badge's history, if it was long enough. This is for children who had that
// streak before the app had badges.
void RememberLongestStreak(const Badge& badge, Json entry, BadgeUpdate& update) {
  const Json record = RecordManager::GetRecordEntry("longestStreak", "versioned");
  if (entry.Has("achievedHistory") || record.Get("value", 0) < badge.valueRequired) return;
  const DateTime day = FromUnixSeconds(record.Get<int64_t>("date", 0));
  AddToHistory(entry, "1", Culture::Invariant().FormatDate(day));
  ++update.newlyAchieved;
}

// The badge is earned each time the child's streak reaches the required number of days.
bool JudgeStreak(const Badge& badge, Json entry, BadgeUpdate& update) {
  const bool wasHeld = entry.Has("achieved");
  if (!UpdateThresholdProgress(entry, update.facts.streak, badge.valueRequired)) {
    entry.Remove("achieved");
    RememberLongestStreak(badge, entry, update);
    return false;
  }
  if (wasHeld) return false;
  AddToHistory(entry, std::to_string(entry["achievedHistory"].Size() + 1), update.now);
  return true;
}

// Returns the number of whole weeks. All badges of a family share one counter, which goes up at most once a day.
int CountWeeks(const char* counter, Json entry, const BadgeUpdate& update, bool isWholeWeek) {
  int weeks = State::GetJsonProperty(counter, "versioned", 0);
  auto countedToday = [&](const Json& one) { return one.Get("dateProgressed", "") == update.today; };
  if (!isWholeWeek || countedToday(entry)) return weeks;

  auto isCounted = [&](const Badge& badge) { return countedToday(update.EntryOf(badge.id)); };
  if (std::ranges::none_of(update.family, isCounted)) State::SetJsonProperty(counter, ++weeks, "versioned");
  entry.Set("dateProgressed", update.today);
  return weeks;
}

// The first badge counts the days of this week, and the others count whole weeks.
bool JudgeWeekdays(const Badge& badge, Json entry, BadgeUpdate& update) {
  const int friday = 5;
  if (badge.id == BadgeManager::firstWeekdayStreakBadgeId) {
    const bool isWeekday = update.weekday >= 1 && update.weekday <= friday;
    return UpdateThresholdProgress(entry, isWeekday && update.facts.streak >= update.weekday ? update.weekday : 0,
                                   5 * badge.valueRequired);
  }
  const bool isWholeWeek = update.weekday == friday && update.facts.streak >= 5;
  return UpdateThresholdProgress(entry, CountWeeks("weekdayStreakCount", entry, update, isWholeWeek),
                                 badge.valueRequired);
}

bool JudgeWeekends(const Badge& badge, Json entry, BadgeUpdate& update) {
  const bool isSaturday = update.weekday == 6, isSunday = update.weekday == 0;
  if (badge.id == BadgeManager::firstWeekendStreakBadgeId) {
    const int days = isSunday && update.facts.streak >= 2 ? 2 : isSaturday && update.facts.streak >= 1 ? 1 : 0;
    return UpdateThresholdProgress(entry, days, 2 * badge.valueRequired);
  }
  const bool isWholeWeekend = isSunday && update.facts.streak >= 2;
  return UpdateThresholdProgress(entry, CountWeeks("weekendStreakCount", entry, update, isWholeWeekend),
                                 badge.valueRequired);
}

// --- Exercises

// The badge is earned by playing the tricky questions until only a certain number is left, but only once a month.
bool JudgeTrickyQuestions(const Badge& badge, Json entry, BadgeUpdate& update) {
  const std::string month = update.today.substr(0, 7);
  if (entry["achievedHistory"].Has(month)) return false;
  entry.Remove("achieved");
  const int before = entry.Get("progress", 0);
  const int left = int(State::GetJsonProperty(StateKeys::trickyQuestions.AsStored()).Size());
  entry.Set("progress", left);
  if (before <= badge.valueRequired || left > badge.valueRequired) return false;
  if (SceneParameters::exercise != ExerciseNames::trickyQuestions) return false;
  AddToHistory(entry, month, update.now);
  return true;
}

bool JudgeTimesTable(const Badge& badge, Json entry, BadgeUpdate& update) {
  const Json table = State::GetJsonProperty(StateKeys::timesTablesData)[std::to_string(badge.valueRequired)];
  if (table.Get("mastered", false)) return Complete(entry);

  int correct = 0, answered = 0;
  for (auto answers : {"accuracyLearn", "accuracy60sPrev", "accuracy60sLast"}) {
    correct += table[answers].Get("correct", 0);
    answered += table[answers].Get("answered", 0);
  }
  const int bonus = correct * 10 > answered * 9 ? 10 : 0;
  auto found = update.facts.lastQuestionByTable.find(badge.valueRequired);
  const int questions = found == update.facts.lastQuestionByTable.end() ? 0 : found->second;
  const int question = std::min(table.Get("question", 0), questions);
  entry.Set("progress", bonus + BadgeManager::GetPercentage(float(question) * 0.9f, float(questions)));
  return false;
}

// The badge is earned when the child moves on from this number of questions a day. Until then, the progress shows how
// many of the concepts in that age range the child has passed.
bool JudgeXADay(const Badge& badge, Json entry, BadgeUpdate& update) {
  const Decimal age = Decimal::Parse(State::GetJsonPropertyAs<std::string>(StateKeys::kelvraAge), 0);
  const auto band = BadgeManager::GetLowerAndUpperXADayThresholdBounds(badge.valueRequired);
  const bool knowsAll = !band.upper && State::GetJsonProperty(StateKeys::appCompletionMessageShown);
  if (knowsAll || (band.upper && age >= *band.upper)) return Complete(entry);

  int all = 0, behind = 0;
  for (const Concept& one : update.facts.concepts) {
    if (!one.kelvra_age || !band.Contains(*one.kelvra_age)) continue;
    ++all;
    behind += *one.kelvra_age < age;
  }
  if (all > 0) entry.Set("progress", BadgeManager::GetPercentage(float(behind), float(all)));
  return false;
}

// --- Game levels, which count once for each arithmetic operation

bool JudgeGameLevels(const Badge& badge, Json entry, BadgeUpdate& update) {
  static const std::map<std::string, std::string> games = {
      {"BAKERYBLASTLEVEL", "cakeGame"}, {"MATHSEXPLOSIONLEVEL", "bombGame"}, {"MONKEYMANIALEVEL", "monkeyGame"}};
  const std::string game = games.at(badge.typeTag);
  bool isEarned = false;
  int best = 0;
  for (const std::string operation : {"Plus", "Minus", "Multiply", "Divide"}) {
    const std::string key = Util::LowerString(operation);
    int level = State::GetJsonProperty(game + operation + "HighestLevel", "maths", 0);
    if (entry["achievedHistory"].Has(key)) {
      level = badge.valueRequired;
    } else if (level >= badge.valueRequired) {
      AddToHistory(entry, key, update.now);
      isEarned = true;
    }
    best = std::max(best, level);
  }
  UpdateThresholdProgress(entry, best, badge.valueRequired);
  return isEarned;
}

// --- Other rules

bool JudgeAllRounder(const Badge& badge, Json entry, BadgeUpdate&) {
  int products = 0;
  for (StateSection section : productSections)
    products += State::GetJsonProperty(StateKeys::totalStarsEarned.In(section)) >= badge.valueRequired;
  return UpdateThresholdProgress(entry, products, 4);
}

bool JudgeWinterCalendar(const Badge& badge, Json entry, BadgeUpdate&) {
  const int doors = int(State::GetJsonProperty(StateKeys::adventDoors).Size());
  entry.Set("progress", BadgeManager::GetPercentage(float(doors), float(badge.valueRequired)));
  return doors >= badge.valueRequired;
}

bool JudgeBackToSchool(const Badge& badge, Json entry, BadgeUpdate&) {
  const auto [first, second] = BadgeManager::GetDateAppropriateBackToSchoolUserJsonValue();
  int progress = 0;
  for (const std::string& week : {first, second})
    progress += CurrentStateManager::GetJsonProperty(week, "versioned", false) ? 50 : 0;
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
