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
  const Decimal ageChange = record->iterationScores.back() * GetMaxIterationStepSize();
  const Decimal nextAge = record->iterationStartAge + ageChange;
  if (const auto nextQuestion = co_await GetNextAvailableQuestion(nextAge, record)) {
    record->currentConceptId = nextQuestion->concept_id;
    const auto nextConcept = co_await QuestionDAO::Instance->GetConceptFromId(nextQuestion->concept_id);
    if (nextConcept && nextConcept->kelvra_age) record->iterationStartAge = *nextConcept->kelvra_age;
  }
  const bool wasFirstRound = record->iterationScores.size() == 1;
  if (wasFirstRound) record->firstIterationDate = CurrentTimeText();
  CurrentStateManager::SetJsonProperty(StateKeys::assessmentData, *record);
}

static Task<void> FinishAssessment(std::shared_ptr<AssessmentData> record) {
  record->lastIterationDate = CurrentTimeText();
  CurrentStateManager::SetJsonProperty(StateKeys::assessmentData, *record);
  const Decimal kelvraAge = co_await CalculateFinalKelvraAge(/*theoriseNextIteration=*/true);

  auto set = [](const char* property, const auto& value) {
    CurrentStateManager::SetJsonProperty(property, value, productSection);
  };
  CurrentStateManager::SetJsonProperty(StateKeys::kelvraAge, kelvraAge);
  set("previousAssessmentChronAge", record->chronologicalAge);
  set("previousAssessmentConfidence", record->confidence);
  CurrentStateManager::SetJsonProperty(StateKeys::assessmentDone, true);
  set("forcedReassessment", false);
  set("uploadAssessmentToServer", true);
  CurrentStateManager::RemoveJsonProperty(StateKeys::appCompletionMessageShown);
  set("baselineIntroductionShown", true);

  // With -1, the child first gets new words or a new concept, and only then practises.
  const bool isSpelling = BuildSettings::IsCurrentProduct(Constants::SPELL);
  set(isSpelling ? "revisedTimes" : "xADayCountBeforeNTW", -1);
}

Task<std::optional<Question>> Advance(std::shared_ptr<AssessmentData> record, int conceptId, int asked, int planned) {
  record->usedConceptIds.push_back(conceptId);
  if (asked < planned) {
    const Decimal nextAge = record->iterationStartAge + GetAssessmentParameters().ageStepSize * asked;
    const auto nextQuestion = co_await GetNextAvailableQuestion(nextAge, record);
    if (nextQuestion) {
      record->currentConceptId = nextQuestion->concept_id;
      co_return nextQuestion;
    }
  }

  // The round is over, because all its questions have been asked, or because there are none left.
  const int roundIndex = int(record->iterationScores.size());
  record->iterationScores.push_back(co_await CalculateIterationScore(*record));
  const int lastRoundIndex = GetMaxIterations() - 1;
  if (roundIndex < lastRoundIndex) co_await PrepareNextIteration(record);
  else co_await FinishAssessment(record);
  co_return std::nullopt;
}

}  // namespace AssessmentManager
