#include <stdexcept>

#include "data/DatabaseManager.h"
#include "data/QuestionDAO.h"
#include "engine/values/Culture.h"
#include "exercise/ExerciseManager.h"
#include "localisation/Terms.h"
#include "scheduling/placement/AssessmentManager.h"
#include "state/SceneParameters.h"
#include "state/document/CurrentStateManager.h"

// --- Answers and skips of the placement. Right and wrong look alike.

Task<std::optional<AverageResponse>> ExerciseManager::GetAverageOfConcept() {
  auto averages = co_await AssessmentManager::GetConceptDifficulties();
  if (averages)
    for (const AverageResponse& average : *averages)
      if (average.conceptId == questionData.concept_id) co_return average;
  co_return std::nullopt;
}

Task<void> ExerciseManager::MarkInAssessment(AssessmentResponse attempt) {
  if (!Leave(questionIndex)) co_return;
  auto average = co_await GetAverageOfConcept();
  if (!average) throw std::runtime_error("Concept not found");
  attempt.kelvraAge = average->kelvraAge;
  assessmentData->answers.push_back(attempt);
  co_await AdvanceAssessment(attempt);

  attempts.push_back(attempt);
  if (!attempt.correct) ++incorrectCount;
  baselineSound->Play();
  co_await FillProgressBar();
  co_await ShowNextQuestion();
}

Task<void> ExerciseManager::FillProgressBar() {
  auto progressBar = blaProgressLayout->GetBelow<BlaProgressBar>(true);
  co_await progressBar->FillProgressToNextSegment(float(questionIndex + 1) / float(questions.size()), true);
}

void ExerciseManager::AskWhetherToSkip() {
  choiceModal->ShowPopup({.title = Terms::titleSkipQuestion(),
                          .message = Terms::messageAreYouSureYouWantToSkipThisQuestion(),
                          .primaryLabel = Terms::labelYesSkip(),
                          .secondaryLabel = Terms::buttonGoBackToQuestion(),
                          .primaryRightIcon = CTAButton::ButtonIcon::ArrowRight,
                          .primaryButtonOnClick = {this, [this, question = questionIndex] {
                                                     if (question == questionIndex) SkipQuestionButton();
                                                   }}});
}

void ExerciseManager::SkipQuestionButton() { SkipQuestion(); }

Task<void> ExerciseManager::SkipQuestion() {
  if (std::exchange(isSubmitted, true) || !Leave(questionIndex)) co_return;
  if (questionIndex < int(questions.size()) - 1) incorrectSound->Play();
  co_await FillProgressBar();

  if (auto average = co_await GetAverageOfConcept()) {
    AssessmentResponse attempt{false,
                               average->kelvraAge,
                               average->timeTaken.ToWhole(),
                               questionData.concept_id,
                               true,
                               SceneParameters::exerciseAttempt};
    int missing = std::max(3 - incorrectCount, 0);
    assessmentData->answers.insert(assessmentData->answers.end(), missing, attempt);
    co_await AdvanceAssessment(attempt);
    attempts.insert(attempts.end(), missing, attempt);
  }
  incorrectCount = 3;
  skipped = true;
  co_await ShowNextQuestion();
}

// --- The step itself

Task<void> ExerciseManager::AdvanceAssessment(AssessmentResponse currentAttempt) {
  assessmentData->usedConceptIds.push_back(currentAttempt.conceptId);
  bool goesOn = questionIndex < int(questions.size()) - 1;
  if (goesOn && co_await PlaceNextAssessmentQuestion()) co_return;

  questions.resize(questionIndex + 1);  // shorter than planned only when there is nothing left to ask
  int finished = int(assessmentData->iterationScores.size());
  assessmentData->iterationScores.push_back(co_await AssessmentManager::CalculateIterationScore(*assessmentData));
  if (finished < AssessmentManager::GetMaxIterations() - 1) co_await PrepareNextIteration();
  else co_await FinishAssessment();
}

Task<bool> ExerciseManager::PlaceNextAssessmentQuestion() {
  Decimal step = AssessmentManager::GetAssessmentParameters().ageStepSize;
  Decimal age = assessmentData->iterationStartAge + step * (questionIndex + 1);
  auto next = co_await AssessmentManager::GetNextAvailableQuestion(age, assessmentData);
  if (!next) co_return false;
  assessmentData->currentConceptId = next->concept_id;
  questions[questionIndex + 1] = *next;
  co_return true;
}

static std::string PresentTimeText() { return Culture::Neutral().FormatDate(Clock::Local()); }

// The next round is another exercise: it begins with what is stored here.
Task<void> ExerciseManager::PrepareNextIteration() {
  Decimal change = assessmentData->iterationScores.back() * AssessmentManager::GetMaxIterationStepSize();
  Decimal age = assessmentData->iterationStartAge + change;
  if (auto next = co_await AssessmentManager::GetNextAvailableQuestion(age, assessmentData)) {
    assessmentData->currentConceptId = next->concept_id;
    auto concept_ = co_await QuestionDAO::Instance->GetConceptFromId(next->concept_id);
    if (concept_ && concept_->kelvra_age) assessmentData->iterationStartAge = *concept_->kelvra_age;
  }
  if (assessmentData->iterationScores.size() == 1) assessmentData->firstIterationDate = PresentTimeText();
  CurrentStateManager::SetJsonProperty(StateKeys::assessmentData, *assessmentData);
}

Task<void> ExerciseManager::FinishAssessment() {
  assessmentData->lastIterationDate = PresentTimeText();
  CurrentStateManager::SetJsonProperty(StateKeys::assessmentData, *assessmentData);
  Decimal kelvraAge = co_await AssessmentManager::CalculateFinalKelvraAge(true);

  auto set = [](const char* property, const auto& value) {
    CurrentStateManager::SetJsonProperty(property, value, "versioned");
  };
  set("kelvraAge", kelvraAge);
  set("previousAssessmentChronAge", assessmentData->chronologicalAge);
  set("previousAssessmentConfidence", assessmentData->confidence);
  set("assessmentDone", true);
  set("forcedReassessment", false);
  set("uploadAssessmentToServer", true);
  CurrentStateManager::RemoveJsonProperty(StateKeys::appCompletionMessageShown);
  set("baselineIntroductionShown", true);
  set(BuildSettings::Instance->productId == Constants::SPELL ? "revisedTimes" : "xADayCountBeforeNTW", -1);
}
