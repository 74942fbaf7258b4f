#include <algorithm>

#include "core/BuildSettings.h"
#include "core/Util.h"
#include "core/helpers/CollectionExtensions.h"
#include "data/QuestionDAO.h"
#include "engine/values/culture/Culture.h"
#include "scheduling/placement/AssessmentManager.h"
#include "state/document/CurrentStateManager.h"

namespace {

using Averages = std::vector<AverageResponse>;

// Each concept has one question that's used to find a new child's level: number 11 in English, the last one in
// spelling, and number 10 in maths.
Task<std::optional<Question>> AssessmentQuestion(int conceptId) {
  const bool isSpelling = BuildSettings::IsCurrentProduct(Constants::SPELL);
  int number = BuildSettings::IsCurrentProduct(Constants::ENGLISH) ? 11 : 10;
  if (isSpelling) number = co_await QuestionDAO::Instance->GetMaximumQuestionNumberFromConceptId(conceptId);

  auto question = co_await QuestionDAO::Instance->GetQuestionFromConceptIdAndQuestionNumber(conceptId, number);
  // In the spelling app, the child writes words from memory instead of tracing them.
  if (question && isSpelling && question->StyleCode() == "ftrace") {
    question->b.clear();  // its own instruction is about tracing
    question->question_type = "lcwc";
  }
  co_return question;
}

// Returns the concept closest to the age, followed by the concepts for older children and then those for younger ones.
// If `direction` isn't positive, the younger ones come first.
Averages InSearchOrder(Averages concepts, Decimal age, int direction) {
  if (concepts.empty()) return {};
  concepts = ListQuery::OrderBy(concepts, &AverageResponse::kelvraAge);
  auto distance = [&](const AverageResponse& learned) { return (learned.kelvraAge - age).Abs(); };
  const auto nearest = std::ranges::min_element(concepts, {}, distance);
  const Averages older(nearest + 1, concepts.end());
  Averages younger(concepts.begin(), nearest);
  std::ranges::reverse(younger);

  const bool isOlderFirst = direction > 0;
  const Averages& second = isOlderFirst ? older : younger;
  const Averages& last = isOlderFirst ? younger : older;
  Averages order = {*nearest};
  order.insert(order.end(), second.begin(), second.end());
  order.insert(order.end(), last.begin(), last.end());
  return order;
}

// Returns the age at which the first round starts. It's below the estimate, so that the estimate is in the middle of
// the round, and it's the age of an existing concept.
Task<Decimal> FirstRoundAge(Decimal estimate) {
  const AssessmentParameters parameters = AssessmentManager::GetAssessmentParameters();
  const Decimal maxAge = 16;
  const Decimal age = std::min(maxAge, estimate - parameters.ageRadius * parameters.ageStepSize);
  const auto question = co_await AssessmentManager::GetNextAvailableQuestion(age);
  if (!question) co_return 0;
  const auto firstConcept = co_await QuestionDAO::Instance->GetConceptFromId(question->concept_id);
  co_return firstConcept ? firstConcept->kelvra_age.value_or(0) : 0;
}

}  // namespace

Decimal AssessmentManager::CalculateInitialKelvraAge(Decimal age, int confidence) {
  constexpr int highestConfidence = 5;
  const Decimal shareForEachStep = GetAssessmentParameters().da1;
  const Decimal estimate = age - shareForEachStep * (highestConfidence - confidence) * age;
  const auto previousAge = CurrentStateManager::GetJsonProperty(StateKeys::previousAge);
  if (previousAge == 0) return estimate;
  return (estimate + previousAge) * Decimal(0.5);
}

// Returns 1 if the search should try older concepts first, and -1 for younger ones. It goes towards the middle of all
// ages.
Task<int> AssessmentManager::GetSearchDirection(Decimal age) {
  const auto ages = (co_await QuestionDAO::Instance->GetMaximumAndMinimumKelvraAges()).value_or(KelvraAgeRange());
  const Decimal middleAge = (ages.min + ages.max) * Decimal(0.5);
  co_return age < middleAge ? 1 : -1;
}

Task<std::optional<Question>> AssessmentManager::StartAssessment(Decimal age, int confidence, std::string uuid) {
  AssessmentData record;
  record.chronologicalAge = age;
  record.confidence = confidence;
  record.startAge = CalculateInitialKelvraAge(age, confidence);
  record.startDate = Culture::Invariant().FormatDate(Clock::Local());
  record.searchDirection = co_await GetSearchDirection(record.startAge);
  record.uuid = uuid;
  record.iterationStartAge = co_await FirstRoundAge(record.startAge);

  CurrentStateManager::SetJsonProperty(StateKeys::assessmentData, record);
  CurrentStateManager::SetJsonProperty(StateKeys::assessmentDone, false);
  co_return co_await GetNextAvailableQuestion(record.iterationStartAge);
}

Task<std::optional<Question>> AssessmentManager::GetNextAvailableQuestion(Decimal age,
                                                                          std::shared_ptr<AssessmentData> record) {
  if (!record) record = std::make_shared<AssessmentData>(*CurrentStateManager::GetAssessmentData(true));
  std::vector<int32_t>& usedIds = record->usedConceptIds;
  auto isNew = [&](const AverageResponse& learned) { return std::ranges::count(usedIds, learned.conceptId) == 0; };
  const Averages allConcepts = (co_await GetConceptDifficulties()).value_or(Averages());
  const Averages newConcepts = ListQuery::Where(allConcepts, isNew);

  // If the child has seen all concepts, one is repeated, because without a question, the placement would never end.
  for (const Averages& candidates : {newConcepts, allConcepts}) {
    for (const AverageResponse& candidate : InSearchOrder(candidates, age, record->searchDirection)) {
      if (auto question = co_await AssessmentQuestion(candidate.conceptId)) co_return question;
      if (isNew(candidate)) usedIds.push_back(candidate.conceptId);  // it has no question, so don't try it again
    }
  }
  co_return std::nullopt;
}

std::vector<Question> AssessmentManager::MakeIterationQuestions(const Question& first) {
  const Decimal roundLength = GetRoundLength();
  std::vector<Question> questions = {first};
  while (questions.size() < roundLength) questions.emplace_back();  // chosen later, depending on the answers
  return questions;
}
