// The placement assessment finds a new child's learning age in a few rounds of questions. Each round covers concepts
// for neighbouring ages. Depending on how well the child does, the next round is harder or easier.
//
//   auto first = co_await AssessmentManager::StartAssessment(age, confidence, uuid);   // stores a new record
//   // After each answer, which must already be in the running record:
//   auto next = co_await AssessmentManager::Advance(record, conceptId, askedCount, plannedCount);
//
// The times tables app has no placement, so there are no rounds and no questions.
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

// --- Tuning (AssessmentTuning.cpp). Product 0 means the build's own.
AssessmentParameters GetAssessmentParameters(int productId = 0);
// Returns the number of rounds in an assessment that starts at this age. 0 means the stored assessment's age.
int GetMaxIterations(Decimal startAge = 0);
Decimal GetRoundLength();           // how many questions a round has
Decimal GetMaxIterationStepSize();  // how much the age can change after a round of the stored assessment
// Returns children's average results for each concept in the child's country, or nothing in times tables. The results
// are cached until ClearConceptCache, or until they are needed for another country.
Task<std::optional<std::vector<AverageResponse>>> GetConceptDifficulties(int countryId = -1);
void ClearConceptCache();

// --- Questions (AssessmentSearch.cpp)
// `confidence` is the grown-up's rating of the child's confidence, from 1 to 5.
Decimal CalculateInitialKelvraAge(Decimal age, int confidence);
Task<int> GetSearchDirection(Decimal age);
Task<std::optional<Question>> StartAssessment(Decimal age, int confidence, std::string uuid);
// Returns a question about the concept closest to this age that hasn't been asked yet. Concepts without a question are
// marked as used in the record. Without a record, uses the stored one, but doesn't change it.
Task<std::optional<Question>> GetNextAvailableQuestion(Decimal age, std::shared_ptr<AssessmentData> record = nullptr);

// Returns a round's questions: the first one, followed by empty ones. Each of these is chosen once the one before it
// has been answered.
std::vector<Question> MakeIterationQuestions(const Question& first);

// --- After the answers to a question have been recorded (AssessmentSteps.cpp)
// Returns the round's next question. If there is none, the round is over and has been stored, and after the last round,
// the child has been placed.
Task<std::optional<Question>> Advance(std::shared_ptr<AssessmentData> record, int conceptId, int asked, int planned);

// --- Scores, from -1 to 1: 0 is the average child (AssessmentScores.cpp)
Task<Decimal> CalculateQuestionScore(std::vector<AssessmentResponse> answer);  // all attempts at one concept
Task<Decimal> CalculateIterationScore(AssessmentData assessmentData);          // of the latest round
// `ratingIndex` says how the child found the round: from 0, very hard, to 4, very easy.
Decimal CalculateIterationMultiplier(Decimal iterationScore, int ratingIndex);
// Applies the rating to the score of the last rated round, and adjusts the age at which the next one starts.
AssessmentData UpdateLastIterationScore(AssessmentData data, int ratingIndex);
// Returns the child's learning age according to the stored assessment. If `theoriseNextIteration` is true, also counts
// the round that would come next.
Task<Decimal> CalculateFinalKelvraAge(bool theoriseNextIteration);

}  // namespace AssessmentManager
