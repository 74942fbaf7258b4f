// Rules for maths and English. After a certain number of X-a-days, which are the daily exercise, the child gets
// something else: New This Week, which is a new concept, or a power-up, which repeats an old one.
#include <algorithm>
#include <numeric>

#include "core/BuildSettings.h"
#include "core/Util.h"
#include "engine/values/Log.h"
#include "scheduling/exercises/ExerciseBuilders.h"
#include "scheduling/today/LearningZoneManager.h"
#include "state/document/CurrentStateManager.h"
#include "state/progress/Days.h"

static int StoredCount(const char* counter) { return CurrentStateManager::GetJsonProperty(counter, productSection, 0); }

// --- New This Week and X-a-day

// Returns how many X-a-days the child has done since the last New This Week, or -1 right after the placement.
static int XADaysSinceNTW() { return StoredCount("xADayCountBeforeNTW"); }
static bool HasPlacementJustEnded() { return XADaysSinceNTW() == -1; }

Task<bool> LearningZoneManager::IsNewThisWeekEnabled() {
  if (!CurrentStateManager::IsAssessmentDone()) co_return false;
  const Ages ages = co_await GetAges(/*fallbackLearningAge=*/4);
  if (ages.none) co_return false;
  if (ages.HasLearntEverything()) co_return false;

  if (HasPlacementJustEnded()) co_return true;
  const int xADays = XADaysSinceNTW();
  if (!ages.IsAtLowest() && xADays < co_await GetRequiredForNTW()) co_return false;
  co_return !co_await IsPowerUpEnabled();
}

// Even when New This Week or a power-up is due, X-a-day stays available until the child has done more than required.
// But right after the placement, New This Week comes first.
Task<bool> LearningZoneManager::IsXADayEnabled() {
  if (!CurrentStateManager::IsAssessmentDone()) co_return false;
  const Ages ages = co_await GetAges(/*fallbackLearningAge=*/4);
  if (ages.none || ages.IsAtLowest()) co_return false;
  if (co_await IsNewThisWeekEnabled()) {
    const int xADays = XADaysSinceNTW();
    if (HasPlacementJustEnded() || xADays > co_await GetRequiredForNTW()) co_return false;
  }
  if (!co_await IsPowerUpEnabled()) co_return true;
  co_return StoredCount("xADayCountBeforePU") <= co_await GetRequiredForPU();
}

static int ClampToInt(Decimal value, Decimal lowest, Decimal highest) {
  return int(std::max(lowest, std::min(value, highest)).ToInt64());
}

// Returns the highest age of a concept below this age, or the same age if there's none.
static Decimal NextLowerConceptAge(const std::vector<Concept>& concepts, Decimal age) {
  Decimal lowerAge;
  for (const Concept& candidate : concepts) {
    if (candidate.kelvra_age && *candidate.kelvra_age < age) lowerAge = std::max(lowerAge, *candidate.kelvra_age);
  }
  return lowerAge > 0 ? lowerAge : age;
}

static int MistakeCount(int conceptId) {
  const auto allMistakes = CurrentStateManager::GetConceptMistakes();
  const auto mistakes = allMistakes.find(conceptId);
  return mistakes == allMistakes.end() ? 0 : mistakes->second.mistakeCount;
}

// Returns the child's mistakes in the concept closest to their learning age, or in development builds, in the one
// below.
Task<int> LearningZoneManager::GetMistakesAtLevel(Decimal learningAge) {
  Decimal searchAge = learningAge;
  if (BuildSettings::Instance->isDevelopmentEnabled) {
    const Concepts concepts = co_await GetConcepts();
    searchAge = NextLowerConceptAge(*concepts, learningAge);
  }
  const int nearestConceptId = co_await GetNearestConceptIdFromKelvraAge(searchAge);
  co_return MistakeCount(nearestConceptId);
}

// Returns how many X-a-days come before New This Week. There are more if the child is ahead for their age, still has a
// low learning age, plays a lot or makes many mistakes. XADayParameters explains the tuning values.
Task<int> LearningZoneManager::GetRequiredForNTW() {
  constexpr int64_t secondsPerYear = 365 * Days::length;
  const auto [perYearAhead, maxDueToAge, perEarlyYear, endOfEarlyYears, starsForOne, freeStarUnits, extraMistakes,
              mistakesForOne, lowestTotal, highestTotal] = GetXADayParameters();
  const Ages ages = co_await GetAges(/*fallbackLearningAge=*/4);
  if (ages.none) co_return int(highestTotal.ToInt64());

  const int mistakeCount = co_await GetMistakesAtLevel(ages.learning);
  const int64_t birth = CurrentStateManager::GetJsonProperty(StateKeys::dateOfBirth);
  const Decimal realAge = birth == 0 ? ages.lowest : Decimal(Days::Now() - birth) / secondsPerYear;

  const Decimal zero = 0;
  const Decimal yearsAhead = ages.learning - realAge;
  const Decimal dueToAge = std::clamp(perYearAhead * yearsAhead, zero, std::max(maxDueToAge, zero));
  const Decimal dueToEarlyYears = std::max(zero, perEarlyYear * (endOfEarlyYears - ages.learning));
  const Decimal dueToOveruse = std::max(zero, StoredCount("starsThisWeek") / starsForOne - freeStarUnits);
  const Decimal dueToMistakes = std::max(zero, (mistakeCount + extraMistakes) / mistakesForOne);
  const Decimal needed = (dueToAge + dueToEarlyYears + dueToOveruse + dueToMistakes).Floor() + 1;
  const int total = ClampToInt(needed, Decimal(lowestTotal.ToInt64()), Decimal(highestTotal.ToInt64()));

  if (BuildSettings::Instance->isDevelopmentEnabled && BuildSettings::Instance->logExerciseScheduling) {
    Log::Info("NTW due to age: {}", dueToAge);
    Log::Info("NTW due to EY: {}", dueToEarlyYears);
    Log::Info("NTW due to overuse: {}", dueToOveruse);
    Log::Info("NTW due to mistakes: {}", dueToMistakes);
    Log::Info("NTW needed total: {}", total);
  }
  co_return total;
}

// --- Power-up: a concept just below the child's age, which they have practised before

// Forgets all power-ups but the last three, so that the concepts of the others can be repeated again.
static void ForgetOldPowerUps() {
  constexpr size_t maxKept = 3;
  std::vector<int> powerUps = CurrentStateManager::GetJsonPropertyList(StateKeys::powerUpsCompleted);
  if (powerUps.size() <= maxKept) return;
  powerUps.erase(powerUps.begin(), powerUps.end() - maxKept);
  CurrentStateManager::SetJsonProperty(StateKeys::powerUpsCompleted, powerUps);
}

Task<bool> LearningZoneManager::IsPowerUpEnabled() {
  const bool hasPowerUps =
      BuildSettings::IsCurrentProduct(Constants::MATHS) || BuildSettings::IsCurrentProduct(Constants::ENGLISH);
  if (!hasPowerUps) co_return false;
  if (StoredCount("xADayCountBeforePU") < co_await GetRequiredForPU()) co_return false;

  ForgetOldPowerUps();
  const Decimal learningAge = CurrentStateManager::GetJsonProperty(StateKeys::kelvraAge);
  const Concepts concepts = co_await GetConcepts();
  co_return ExerciseBuilders::ConceptToRepeat(*concepts, learningAge).has_value();
}

Task<int> LearningZoneManager::GetRequiredForPU() {
  const int product = BuildSettings::IsCurrentProduct(Constants::MATHS) ? Constants::MATHS : Constants::ENGLISH;
  const auto [consideredConcepts, minXADays, maxXADays] =
      Util::LoadJson<PowerUpParameters>("PowerUpParameters", product);
  std::vector<int> mistakeCounts;
  for (const auto& [conceptId, mistakes] : CurrentStateManager::GetConceptMistakes())
    mistakeCounts.push_back(mistakes.mistakeCount);
  std::ranges::sort(mistakeCounts, std::greater());
  const size_t consideredCount = std::max(consideredConcepts, 0);
  mistakeCounts.resize(std::min(mistakeCounts.size(), consideredCount));

  // The more mistakes, the sooner the power-up comes.
  const int sum = std::accumulate(mistakeCounts.begin(), mistakeCounts.end(), 0);
  const int maxExtraXADays = std::max(maxXADays - minXADays, 0);
  co_return minXADays + std::clamp(maxXADays - sum, 0, maxExtraXADays);
}
