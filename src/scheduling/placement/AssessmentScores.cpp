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

// Returns how far `value` is below the average: from 1 for `least` or below, to -1 for `most` or above.
Decimal ScoreAgainstAverage(Decimal average, Decimal value, Decimal least, Decimal most, Decimal minDivisor) {
  Decimal difference = average - ToRange(value, least, most);
  if (difference == 0) return 0;
  return difference / std::max(minDivisor, difference > 0 ? average - least : most - average);
}

// Groups the attempts by concept, in the order in which the concepts were asked.
std::vector<Answers> ByConcept(const Answers& answers) {
  std::vector<Answers> groups;
  for (const AssessmentResponse& answer : answers) {
    auto group = std::ranges::find(groups, answer.conceptId, [](const Answers& tries) { return tries[0].conceptId; });
    if (group == groups.end()) groups.push_back({answer});
    else group->push_back(answer);
  }
  return groups;
}

}  // namespace

Task<Decimal> AssessmentManager::CalculateQuestionScore(Answers answer) {
  auto averages = (co_await GetConceptDifficulties()).value_or(std::vector<AverageResponse>());
  AssessmentParameters p = GetAssessmentParameters();
  Decimal age = answer.at(0).kelvraAge;
  auto average = TryFind(averages, [&](const AverageResponse& entry) { return entry.kelvraAge == age; });

  std::vector<Decimal> times;
  for (const AssessmentResponse& attempt : answer) {
    if (attempt.correct)
      times.push_back(ScoreAgainstAverage(average.timeTaken, attempt.timeTaken, p.pf1, p.pf2, p.pf7));
  }
  bool allCorrect = times.size() == answer.size();
  Decimal attempts = allCorrect ? Decimal(answer.size()) : 3;
  Decimal averageAttempts = ToRange(average.attempts, p.pf3, p.pf4);

  Decimal timeScore = ToRange(Mean(times), -1, 1);
  Decimal attemptsScore = ToRange(ScoreAgainstAverage(averageAttempts, attempts, p.pf3, p.pf4, p.pf7), -1, 1);
  co_return (p.pf5 * timeScore + p.pf6 * attemptsScore) / (p.pf5 + p.pf6);
}

Task<Decimal> AssessmentManager::CalculateIterationScore(AssessmentData assessmentData) {
  std::vector<Answers> groups = ByConcept(assessmentData.answers);
  size_t length = (2 * GetAssessmentParameters().ageRadius + 1).ToInt64();
  std::vector<Decimal> scores;
  for (size_t i = groups.size() - std::min(length, groups.size()); i < groups.size(); ++i) {
    scores.push_back(co_await CalculateQuestionScore(groups[i]));
  }
  co_return Mean(scores);
}

Decimal AssessmentManager::CalculateIterationMultiplier(Decimal iterationScore, int difficultyRating) {
  if (iterationScore < -1 || iterationScore > 1) return 1;
  AssessmentParameters parameters = GetAssessmentParameters();
  const Decimal half(0.5);
  const std::vector<Decimal>& multipliers = iterationScore < -half  ? parameters.lowestPerformance
                                            : iterationScore < 0    ? parameters.lowPerformance
                                            : iterationScore < half ? parameters.highPerformance
                                                                    : parameters.highestPerformance;
  return GetSafeIndex(multipliers, difficultyRating);
}

AssessmentData AssessmentManager::UpdateLastIterationScore(AssessmentData data, int confidence) {
  size_t ratings = data.iterationDifficultyRatings.size();
  if (ratings == 0 || ratings > data.iterationScores.size()) return data;
  Decimal& score = data.iterationScores[ratings - 1];
  Decimal before = score;
  score *= CalculateIterationMultiplier(before, confidence);
  data.iterationStartAge += (score - before) * GetMaxIterationStepSize();
  return data;
}

Task<Decimal> AssessmentManager::CalculateFinalKelvraAge(bool theoriseNextIteration) {
  AssessmentParameters parameters = GetAssessmentParameters();
  AssessmentData record = *CurrentStateManager::GetAssessmentData(true);
  std::vector<Decimal> ages;
  for (const AssessmentResponse& answer : record.answers) {
    if (std::ranges::count(ages, answer.kelvraAge) == 0) ages.push_back(answer.kelvraAge);
  }

  // The age in the middle of each round.
  std::vector<Decimal> middle;
  for (size_t round = 0; round < record.iterationScores.size(); ++round) {
    Decimal place = parameters.ageRadius + round * (2 * parameters.ageRadius + 1);
    middle.push_back(GetSafeIndex(ages, place.ToDouble()));
  }
  if (theoriseNextIteration && !middle.empty()) {
    middle.push_back(middle.back() + GetMaxIterationStepSize() * co_await CalculateIterationScore(record));
  }

  // Later rounds count more, with weights of 1, 2, 3 and so on.
  Decimal sum, weights;
  for (size_t i = 0; i < middle.size(); ++i) {
    sum += (i + 1) * middle[i];
    weights += i + 1;
  }
  Decimal mean = middle.empty() ? 0 : sum / weights;
  co_return std::max(parameters.ra1, mean.Round(2) - Decimal(0.2));
}
