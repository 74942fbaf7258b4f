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

// Each concept has one question that's used to find a new child's level.
Task<std::optional<Question>> AssessmentQuestion(int conceptId) {
  int number = 10, product = BuildSettings::Instance->productId;
  if (product == Constants::ENGLISH) number = 11;
  if (product == Constants::SPELL) {
    number = co_await QuestionDAO::Instance->GetMaximumQuestionNumberFromConceptId(conceptId);
  }
  auto question = co_await QuestionDAO::Instance->GetQuestionFromConceptIdAndQuestionNumber(conceptId, number);
  if (question && product == Constants::SPELL && question->StyleCode() == "ftrace") {
    question->b.clear();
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
  auto nearest = std::ranges::min_element(concepts, {}, distance);

  Averages order = {*nearest}, older(nearest + 1, concepts.end()), younger(concepts.begin(), nearest);
  std::ranges::reverse(younger);
  for (const Averages& side : {direction > 0 ? older : younger, direction > 0 ? younger : older}) {
    order.insert(order.end(), side.begin(), side.end());
  }
  return order;
}

}  // namespace

Decimal AssessmentManager::CalculateInitialKelvraAge(Decimal age, int difficulty) {
  Decimal estimate = age - GetAssessmentParameters().da1 * (5 - difficulty) * age;
  auto previousAge = CurrentStateManager::GetJsonProperty(StateKeys::previousAge);
  return previousAge == 0 ? estimate : (estimate + previousAge) * Decimal(0.5);
}

Task<int> AssessmentManager::GetSearchDirection(Decimal age) {
  auto ages = (co_await QuestionDAO::Instance->GetMaximumAndMinimumKelvraAges()).value_or(KelvraAgeRange());
  co_return age < (ages.min + ages.max) * Decimal(0.5) ? 1 : -1;
}

Task<std::optional<Question>> AssessmentManager::StartAssessment(Decimal age, int confidence, std::string uuid) {
  AssessmentParameters parameters = GetAssessmentParameters();
  AssessmentData record;
  record.chronologicalAge = age;
  record.confidence = confidence;
  record.startAge = CalculateInitialKelvraAge(age, confidence);
  record.startDate = Culture::Invariant().FormatDate(Clock::Local());
  record.searchDirection = co_await GetSearchDirection(record.startAge);
  record.uuid = uuid;

  // Start the first round below the estimate, so that the estimate is in the middle of the round. The round starts at
  // the age of an existing concept.
  Decimal youngest = std::min(Decimal(16), record.startAge - parameters.ageRadius * parameters.ageStepSize);
  if (auto first = co_await GetNextAvailableQuestion(youngest)) {
    auto learned = co_await QuestionDAO::Instance->GetConceptFromId(first->concept_id);
    if (learned) record.iterationStartAge = learned->kelvra_age.value_or(0);
  }
  CurrentStateManager::SetJsonProperty(StateKeys::assessmentData, record);
  CurrentStateManager::SetJsonProperty(StateKeys::assessmentDone, false);
  co_return co_await GetNextAvailableQuestion(record.iterationStartAge);
}

Task<std::optional<Question>> AssessmentManager::GetNextAvailableQuestion(Decimal age,
                                                                          std::shared_ptr<AssessmentData> record) {
  if (!record) record = std::make_shared<AssessmentData>(*CurrentStateManager::GetAssessmentData(true));
  Averages all = (co_await GetConceptDifficulties()).value_or(Averages());
  std::vector<int32_t>& used = record->usedConceptIds;
  auto isNew = [&](const AverageResponse& learned) { return std::ranges::count(used, learned.conceptId) == 0; };

  // If the child has seen all concepts, one is repeated, because without a question, the placement would never end.
  for (const Averages& concepts : {ListQuery::Where(all, isNew), all}) {
    for (const AverageResponse& learned : InSearchOrder(concepts, age, record->searchDirection)) {
      if (auto question = co_await AssessmentQuestion(learned.conceptId)) co_return question;
      if (isNew(learned)) used.push_back(learned.conceptId);
    }
  }
  co_return std::nullopt;
}

std::vector<Question> AssessmentManager::MakeIterationQuestions(const Question& first) {
  std::vector<Question> questions = {first};
  Decimal length = 2 * GetAssessmentParameters().ageRadius + 1;
  while (questions.size() < length) questions.emplace_back();
  return questions;
}
