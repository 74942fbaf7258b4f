// Decides what comes after an answer in the placement: the next question, the next round, or the result.
#include "core/BuildSettings.h"
#include "data/QuestionDAO.h"
#include "engine/values/Clock.h"
#include "engine/values/culture/Culture.h"
#include "scheduling/placement/AssessmentManager.h"
#include "state/document/CurrentStateManager.h"

namespace AssessmentManager {

static std::string CurrentTimeText() { return Culture::Invariant().FormatDate(Clock::Local()); }

// The next round is a separate exercise, which starts with the data stored here.
static Task<void> PrepareNextIteration(std::shared_ptr<AssessmentData> record) {
  Decimal change = record->iterationScores.back() * GetMaxIterationStepSize();
  Decimal age = record->iterationStartAge + change;
  if (auto next = co_await GetNextAvailableQuestion(age, record)) {
    record->currentConceptId = next->concept_id;
    auto concept_ = co_await QuestionDAO::Instance->GetConceptFromId(next->concept_id);
    if (concept_ && concept_->kelvra_age) record->iterationStartAge = *concept_->kelvra_age;
  }
  if (record->iterationScores.size() == 1) record->firstIterationDate = CurrentTimeText();
  CurrentStateManager::SetJsonProperty(StateKeys::assessmentData, *record);
}

static Task<void> FinishAssessment(std::shared_ptr<AssessmentData> record) {
  record->lastIterationDate = CurrentTimeText();
  CurrentStateManager::SetJsonProperty(StateKeys::assessmentData, *record);
  Decimal kelvraAge = co_await CalculateFinalKelvraAge(true);

  auto set = [](const char* property, const auto& value) {
    CurrentStateManager::SetJsonProperty(property, value, "versioned");
  };
  CurrentStateManager::SetJsonProperty(StateKeys::kelvraAge, kelvraAge);
  set("previousAssessmentChronAge", record->chronologicalAge);
  set("previousAssessmentConfidence", record->confidence);
  CurrentStateManager::SetJsonProperty(StateKeys::assessmentDone, true);
  set("forcedReassessment", false);
  set("uploadAssessmentToServer", true);
  CurrentStateManager::RemoveJsonProperty(StateKeys::appCompletionMessageShown);
  set("baselineIntroductionShown", true);
  set(BuildSettings::IsCurrentProduct(Constants::SPELL) ? "revisedTimes" : "xADayCountBeforeNTW", -1);
}

Task<std::optional<Question>> Advance(std::shared_ptr<AssessmentData> record, int conceptId, int asked, int planned) {
  record->usedConceptIds.push_back(conceptId);
  if (asked < planned) {
    Decimal age = record->iterationStartAge + GetAssessmentParameters().ageStepSize * asked;
    if (auto next = co_await GetNextAvailableQuestion(age, record)) {
      record->currentConceptId = next->concept_id;
      co_return next;
    }
  }
  int finished = int(record->iterationScores.size());
  record->iterationScores.push_back(co_await CalculateIterationScore(*record));
  if (finished < GetMaxIterations() - 1) co_await PrepareNextIteration(record);
  else co_await FinishAssessment(record);
  co_return std::nullopt;
}

}  // namespace AssessmentManager
