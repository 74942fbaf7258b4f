// The placement assessment: finds the learning age of a new child in a few rounds of questions. Each round asks
// concepts of neighbouring ages; how well the child does moves the next one up or down.
//
//   auto first = co_await AssessmentManager::StartAssessment(age, confidence, uuid);   // stores a new record
//   // After each answer, with the running record:
//   auto next = co_await AssessmentManager::GetNextAvailableQuestion(age, record);
//   // After each round:
//   record->iterationScores.push_back(co_await AssessmentManager::CalculateIterationScore(*record));
//   // After the last one, once the record is stored:
//   Decimal kelvraAge = co_await AssessmentManager::CalculateFinalKelvraAge(true);
//
// Times tables have no placement: no rounds, no questions.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "data/records/AssessmentData.h"
#include "data/records/AssessmentParameters.h"
#include "data/records/AverageResponse.h"
#include "data/records/Question.h"
#include "engine/tasks/Task.h"

namespace AssessmentManager {

// --- Tuning (AssessmentTuning.cpp). Product 0 is the build's.
AssessmentParameters GetAssessmentParameters(int productId = 0);
// The rounds of an assessment that began at this age; 0 stands for the stored one.
int GetMaxIterations(Decimal startAge = 0);
Decimal GetMaxIterationStepSize();  // how far the age moves at most after a round of the stored assessment
// How children do on average, by concept; only concepts of the child's country. None in times tables. Kept until
// ClearConceptCache, or until a child of another country asks.
Task<std::optional<std::vector<AverageResponse>>> GetConceptDifficulties(int countryId = -1);
void ClearConceptCache();

// --- Questions (AssessmentSearch.cpp)
// Confidence is the grown-up's answer, from 1 to 5.
Decimal CalculateInitialKelvraAge(Decimal age, int difficulty);
Task<int> GetSearchDirection(Decimal age);
Task<std::optional<Question>> StartAssessment(Decimal age, int confidence, std::string uuid);
// Of the concept nearest to this age that was not asked yet. Concepts that turn out to have no question are added to
// the record's used ones. Without a record the stored one decides, and is left as it is.
Task<std::optional<Question>> GetNextAvailableQuestion(Decimal age, std::shared_ptr<AssessmentData> record = nullptr);

// The list of a round's questions: the first, and empty ones in the places of those that each answer decides.
std::vector<Question> MakeIterationQuestions(const Question& first);

// --- After the answers to a question are in the record (AssessmentSteps.cpp)
// The round's next question. None: the round is over and stored, and after the last one the child is placed.
Task<std::optional<Question>> Advance(std::shared_ptr<AssessmentData> record, int conceptId, int asked, int planned);

// --- Scores, from -1 to 1: 0 is the average child (AssessmentScores.cpp)
Task<Decimal> CalculateQuestionScore(std::vector<AssessmentResponse> answer);  // all tries at one concept
Task<Decimal> CalculateIterationScore(AssessmentData assessmentData);          // of the latest round
// Ratings here count from 0.
Decimal CalculateIterationMultiplier(Decimal iterationScore, int difficultyRating);
// Applies the rating to the score of the round that was rated last, and moves the next round.
AssessmentData UpdateLastIterationScore(AssessmentData data, int confidence);
// Of the stored assessment. Counting the round that would come next needs at least one score.
Task<Decimal> CalculateFinalKelvraAge(bool theoriseNextIteration);

}  // namespace AssessmentManager
