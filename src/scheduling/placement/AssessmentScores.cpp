#include <algorithm>

#include "core/helpers/CollectionExtensions.h"
#include "core/helpers/ValueExtensions.h"
#include "scheduling/placement/AssessmentManager.h"
#include "state/document/CurrentStateManager.h"

namespace {

using Answers = std::vector<AssessmentResponse>;

Decimal Mean(const std::vector<Decimal>& numbers) {
  Decimal sum;
  for (Decimal number : numbers) sum += number;
  return numbers.empty() ? 0 : sum / numbers.size();
}

struct ScoreRange {
  Decimal least, most;  // values beyond these don't change the score any more
  Decimal minDivisor;   // keeps scores small if the average is close to an end
};

// Returns how far `value` is below the average: from 1 for `least` or below, to -1 for `most` or above.
Decimal ScoreAgainstAverage(Decimal average, Decimal value, const ScoreRange& range) {
  const Decimal difference = average - ToRange(value, range.least, range.most);
  if (difference == 0) return 0;
  const Decimal largestDifference = difference > 0 ? average - range.least : range.most - average;
  return difference / std::max(range.minDivisor, largestDifference);
}

// Returns a score from -1 to 1 for how quick the right attempts were.
Decimal TimeScore(const Answers& attempts, Decimal averageSeconds, const AssessmentParameters& parameters) {
  const ScoreRange seconds = {.least = parameters.pf1, .most = parameters.pf2, .minDivisor = parameters.pf7};
  std::vector<Decimal> scores;
  for (const AssessmentResponse& attempt : attempts) {
    if (attempt.correct) scores.push_back(ScoreAgainstAverage(averageSeconds, attempt.timeTaken, seconds));
  }
  return ToRange(Mean(scores), -1, 1);
}

// Returns a score from -1 to 1 for how few attempts the child needed. A question that was skipped or answered wrongly
// counts as three attempts. If the placement has asked about a concept twice, there can be several right ones.
Decimal AttemptsScore(const Answers& attempts, Decimal averageCount, const AssessmentParameters& parameters) {
  const ScoreRange counts = {.least = parameters.pf3, .most = parameters.pf4, .minDivisor = parameters.pf7};
  const bool isAllCorrect = std::ranges::all_of(attempts, &AssessmentResponse::correct);
  const Decimal count = isAllCorrect ? Decimal(attempts.size()) : 3;
  const Decimal average = ToRange(averageCount, counts.least, counts.most);
  return ToRange(ScoreAgainstAverage(average, count, counts), -1, 1);
}

// Returns a mean in which later numbers count more: the first has a weight of 1, the second of 2, and so on.
Decimal MeanWithGrowingWeights(const std::vector<Decimal>& numbers) {
  Decimal sum, weights;
  for (size_t i = 0; i < numbers.size(); ++i) {
    const size_t weight = i + 1;
    sum += weight * numbers[i];
    weights += weight;
  }
  return numbers.empty() ? 0 : sum / weights;
}

// Groups the attempts by concept, in the order in which the concepts were asked.
std::vector<Answers> ByConcept(const Answers& answers) {
  auto conceptOf = [](const Answers& group) { return group[0].conceptId; };
  std::vector<Answers> groups;
  for (const AssessmentResponse& answer : answers) {
    const auto group = std::ranges::find(groups, answer.conceptId, conceptOf);
    if (group == groups.end()) groups.push_back({answer});
    else group->push_back(answer);
  }
  return groups;
}

// Returns the age that each question was for, in the order in which they were asked. Questions for the same age only
// count once.
std::vector<Decimal> AgesOfQuestions(const Answers& answers) {
  std::vector<Decimal> ages;
  for (const AssessmentResponse& answer : answers) {
    const bool isListed = std::ranges::count(ages, answer.kelvraAge) > 0;  // all attempts at a question have its age
    if (!isListed) ages.push_back(answer.kelvraAge);
  }
  return ages;
}

// Returns the age that each round's middle question was for. A round has `ageRadius` questions on either side of it.
std::vector<Decimal> MiddleAgesOfRounds(const AssessmentData& record) {
  const std::vector<Decimal> ages = AgesOfQuestions(record.answers);
  const Decimal questionsBeforeMiddle = AssessmentManager::GetAssessmentParameters().ageRadius;
  const Decimal roundLength = AssessmentManager::GetRoundLength();
  std::vector<Decimal> middleAges;
  for (size_t round = 0; round < record.iterationScores.size(); ++round) {
    const Decimal questionsBeforeRound = round * roundLength;
    const Decimal middleIndex = questionsBeforeMiddle + questionsBeforeRound;
    middleAges.push_back(GetSafeIndex(ages, middleIndex.ToDouble()));
  }
  return middleAges;
}

}  // namespace

Task<Decimal> AssessmentManager::CalculateQuestionScore(Answers answer) {
  const auto averages = (co_await GetConceptDifficulties()).value_or(std::vector<AverageResponse>());
  const AssessmentParameters parameters = GetAssessmentParameters();
  const Decimal age = answer.at(0).kelvraAge;
  const auto average = TryFind(averages, [&](const AverageResponse& entry) { return entry.kelvraAge == age; });

  const Decimal timeScore = TimeScore(answer, average.timeTaken, parameters);
  const Decimal attemptsScore = AttemptsScore(answer, average.attempts, parameters);
  const Decimal timeWeight = parameters.pf5, attemptsWeight = parameters.pf6;
  co_return (timeWeight * timeScore + attemptsWeight * attemptsScore) / (timeWeight + attemptsWeight);
}

Task<Decimal> AssessmentManager::CalculateIterationScore(AssessmentData assessmentData) {
  const std::vector<Answers> groups = ByConcept(assessmentData.answers);
  const size_t roundLength = GetRoundLength().ToInt64();
  const size_t firstOfRound = groups.size() - std::min(roundLength, groups.size());
  std::vector<Decimal> scores;
  for (size_t i = firstOfRound; i < groups.size(); ++i) scores.push_back(co_await CalculateQuestionScore(groups[i]));
  co_return Mean(scores);
}

Decimal AssessmentManager::CalculateIterationMultiplier(Decimal iterationScore, int ratingIndex) {
  if (iterationScore < -1 || iterationScore > 1) return 1;
  const AssessmentParameters parameters = GetAssessmentParameters();
  const Decimal half(0.5);
  if (iterationScore < -half) return GetSafeIndex(parameters.lowestPerformance, ratingIndex);
  if (iterationScore < 0) return GetSafeIndex(parameters.lowPerformance, ratingIndex);
  if (iterationScore < half) return GetSafeIndex(parameters.highPerformance, ratingIndex);
  return GetSafeIndex(parameters.highestPerformance, ratingIndex);
}

AssessmentData AssessmentManager::UpdateLastIterationScore(AssessmentData data, int ratingIndex) {
  const size_t ratedRounds = data.iterationDifficultyRatings.size();
  if (ratedRounds == 0 || ratedRounds > data.iterationScores.size()) return data;

  Decimal& score = data.iterationScores[ratedRounds - 1];
  const Decimal oldScore = score;
  score *= CalculateIterationMultiplier(oldScore, ratingIndex);
  data.iterationStartAge += (score - oldScore) * GetMaxIterationStepSize();
  return data;
}

Task<Decimal> AssessmentManager::CalculateFinalKelvraAge(bool theoriseNextIteration) {
  const AssessmentData record = *CurrentStateManager::GetAssessmentData(true);
  std::vector<Decimal> middleAges = MiddleAgesOfRounds(record);
  if (theoriseNextIteration && !middleAges.empty()) {
    const Decimal change = GetMaxIterationStepSize() * co_await CalculateIterationScore(record);
    middleAges.push_back(middleAges.back() + change);
  }

  // The child starts slightly below the level that the placement has found.
  const Decimal lowestAge = GetAssessmentParameters().ra1;
  const Decimal startAge = MeanWithGrowingWeights(middleAges).Round(2) - Decimal(0.2);
  co_return std::max(lowestAge, startAge);
}
