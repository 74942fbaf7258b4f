// Rules for maths and English. After a certain number of X-a-days, which are the daily exercise, the child gets
// something else: New This Week, which is a new concept, or a power-up, which repeats an old one.
#include <algorithm>
#include <numeric>
#include <set>

#include "core/BuildSettings.h"
#include "core/Util.h"
#include "engine/values/Log.h"
#include "scheduling/today/LearningZoneManager.h"
#include "state/ExerciseNames.h"
#include "state/document/CurrentStateManager.h"
#include "state/progress/Days.h"
#include "state/progress/WorkRecordManager.h"

static int StoredCount(const char* counter) { return CurrentStateManager::GetJsonProperty(counter, "versioned", 0); }

// --- New This Week and X-a-day

Task<bool> LearningZoneManager::IsNewThisWeekEnabled() {
  if (!CurrentStateManager::IsAssessmentDone()) co_return false;
  const Ages ages = co_await GetAges(4);
  if (ages.none) co_return false;
  if (ages.IsAtHighest() && CurrentStateManager::GetJsonProperty(StateKeys::appCompletionMessageShown)) {
    co_return false;
  }
  const int xADays = StoredCount("xADayCountBeforeNTW");
  if (xADays == -1) co_return true;  // the placement has just ended
  if (!ages.IsAtLowest() && xADays < co_await GetRequiredForNTW()) co_return false;
  co_return !co_await IsPowerUpEnabled();
}

// Even when New This Week or a power-up is due, X-a-day stays available until the child has done more than required.
Task<bool> LearningZoneManager::IsXADayEnabled() {
  if (!CurrentStateManager::IsAssessmentDone()) co_return false;
  const Ages ages = co_await GetAges(4);
  if (ages.none || ages.IsAtLowest()) co_return false;
  if (co_await IsNewThisWeekEnabled()) {
    const int xADays = StoredCount("xADayCountBeforeNTW");
    if (xADays < 0 || xADays > co_await GetRequiredForNTW()) co_return false;
  }
  if (!co_await IsPowerUpEnabled()) co_return true;
  co_return StoredCount("xADayCountBeforePU") <= co_await GetRequiredForPU();
}

static int ClampToInt(Decimal value, Decimal lowest, Decimal highest) {
  return int(std::max(lowest, std::min(value, highest)).ToInt64());
}

// Returns how many X-a-days come before New This Week. There are more if the child is ahead of their age, is young,
// plays a lot or makes many mistakes.
Task<int> LearningZoneManager::GetRequiredForNTW() {
  const XADayParameters tuning = GetXADayParameters();
  const Ages ages = co_await GetAges(4);
  if (ages.none) co_return int(tuning.J.ToInt64());

  Decimal searchAge = ages.learning;
  if (BuildSettings::Instance->isDevelopmentEnabled) {
    Concepts concepts = co_await GetConcepts();
    Decimal below;
    for (const Concept& concept_ : *concepts)
      if (concept_.kelvra_age && *concept_.kelvra_age < ages.learning) below = std::max(below, *concept_.kelvra_age);
    if (below > 0) searchAge = below;
  }
  const int nearestConcept = co_await GetNearestConceptIdFromKelvraAge(searchAge);
  const auto mistakes = CurrentStateManager::GetConceptMistakes();
  auto nearest = mistakes.find(nearestConcept);
  const int mistakeCount = nearest == mistakes.end() ? 0 : nearest->second.mistakeCount;

  const int64_t birth = CurrentStateManager::GetJsonProperty(StateKeys::dateOfBirth);
  const Decimal realAge = birth == 0 ? ages.lowest : Decimal(Days::Now() - birth) / 31536000;

  const Decimal dueToAge = std::clamp(tuning.A * (ages.learning - realAge), Decimal(0), std::max(tuning.B, Decimal(0)));
  const Decimal dueToEarlyYears = std::max(Decimal(0), tuning.C * (tuning.D - ages.learning));
  const Decimal dueToOveruse = std::max(Decimal(0), StoredCount("starsThisWeek") / tuning.E - tuning.F);
  const Decimal dueToMistakes = std::max(Decimal(0), (mistakeCount + tuning.G) / tuning.H);
  const Decimal needed = (dueToAge + dueToEarlyYears + dueToOveruse + dueToMistakes).Floor() + 1;
  const int total = ClampToInt(needed, Decimal(tuning.I.ToInt64()), Decimal(tuning.J.ToInt64()));

  if (BuildSettings::Instance->isDevelopmentEnabled && BuildSettings::Instance->logExerciseScheduling) {
    Log::Info("NTW due to age: {}", dueToAge);
    Log::Info("NTW due to EY: {}", dueToEarlyYears);
    Log::Info("NTW due to overuse: {}", dueToOveruse);
    Log::Info("NTW due to mistakes: {}", dueToMistakes);
    Log::Info("NTW needed total: {}", total);
  }
  co_return total;
}

// --- Power-up: a concept just below the child's age, in which they have made mistakes

// Returns the concepts that can't have a power-up now: those of the last three power-ups, and those of assignments done
// in the last four weeks.
static std::set<int> ConceptsWithoutPowerUp() {
  std::vector<int> powerUps = CurrentStateManager::GetJsonPropertyList(StateKeys::powerUpsCompleted);
  if (powerUps.size() > 3) {
    powerUps.erase(powerUps.begin(), powerUps.end() - 3);
    CurrentStateManager::SetJsonProperty(StateKeys::powerUpsCompleted, powerUps);
  }
  std::set<int> concepts(powerUps.begin(), powerUps.end());
  for (const Json& day : CurrentStateManager::GetJsonPropertyList(StateKeys::workDuringWeek)) {
    for (const Json& exercise : day["exercises"].Items()) {
      const auto kind = ExerciseKind::WithId(exercise.Get("exerciseTypeId", 0));
      if (kind.IsAssignment() && kind != ExerciseNames::addedExtraQuestionOnly)
        concepts.insert(exercise.Get("topic", 0));
    }
  }
  return concepts;
}

Task<bool> LearningZoneManager::IsPowerUpEnabled() {
  if (BuildSettings::Instance->productId >= Constants::TABLES) co_return false;
  if (StoredCount("xADayCountBeforePU") < co_await GetRequiredForPU()) co_return false;

  const std::set<int> excluded = ConceptsWithoutPowerUp();
  const Decimal learningAge = CurrentStateManager::GetJsonProperty(StateKeys::kelvraAge);
  const Concepts concepts = co_await GetConcepts();
  const auto mistakes = CurrentStateManager::GetConceptMistakes();
  co_return std::ranges::any_of(*concepts, [&](const Concept& concept_) {
    if (!concept_.kelvra_age || !mistakes.contains(concept_.id) || excluded.contains(concept_.id)) return false;
    return *concept_.kelvra_age < learningAge && learningAge - *concept_.kelvra_age < 1;
  });
}

Task<int> LearningZoneManager::GetRequiredForPU() {
  const int product = std::clamp(BuildSettings::Instance->productId, 1, 2);
  const auto tuning = Util::LoadJson<PowerUpParameters>("PowerUpParameters", product);
  std::vector<int> counts;
  for (auto& [concept_, mistakes] : CurrentStateManager::GetConceptMistakes()) counts.push_back(mistakes.mistakeCount);
  std::ranges::sort(counts, std::greater());
  counts.resize(std::min(counts.size(), size_t(std::max(tuning.A, 0))));
  const int sum = std::accumulate(counts.begin(), counts.end(), 0);
  co_return tuning.B + std::clamp(tuning.C - sum, 0, std::max(tuning.C - tuning.B, 0));
}
