#include <stdexcept>

#include "data/DatabaseManager.h"
#include "data/QuestionDAO.h"
#include "engine/values/culture/Culture.h"
#include "exercise/ExerciseManager.h"
#include "localisation/Terms.h"
#include "scheduling/placement/AssessmentManager.h"
#include "state/SceneParameters.h"
#include "state/document/CurrentStateManager.h"

// --- Answers and skipped questions in the placement. Right and wrong answers look the same to the child.

Task<std::optional<AverageResponse>> ExerciseManager::GetAverageOfConcept() {
  auto averages = co_await AssessmentManager::GetConceptDifficulties();
  if (averages)
    for (const AverageResponse& average : *averages)
      if (average.conceptId == questionData.concept_id) co_return average;
  co_return std::nullopt;
}

Task<void> ExerciseManager::RecordAssessmentAttempt(AssessmentResponse attempt) {
  if (!TryLeaveQuestion(questionIndex)) co_return;
  auto average = co_await GetAverageOfConcept();
  if (!average) throw std::runtime_error("Concept not found");
  attempt.kelvraAge = average->kelvraAge;
  assessmentData->answers.push_back(attempt);
  attempts.push_back(attempt);
  if (!attempt.correct) ++incorrectCount;
  baselineSound->Play();
  co_await AdvanceProgressBar();
  // Call this after the animation. Otherwise, if the app was closed during the animation, a finished round would never
  // earn its stars.
  co_await AdvanceAssessment(attempt);
  co_await ShowNextQuestion();
}

Task<void> ExerciseManager::AdvanceProgressBar() {
  auto progressBar = blaProgressLayout->GetInSubtree<BlaProgressBar>(true);
  co_await progressBar->FillProgressToNextSegment(float(questionIndex + 1) / float(questions.size()), true);
}

void ExerciseManager::ConfirmSkip() {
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
  if (std::exchange(isSubmitted, true) || !TryLeaveQuestion(questionIndex)) co_return;
  if (questionIndex < int(questions.size()) - 1) incorrectSound->Play();
  co_await AdvanceProgressBar();

  if (auto average = co_await GetAverageOfConcept()) {
    AssessmentResponse attempt{false,
                               average->kelvraAge,
                               average->timeTaken.ToInt64(),
                               questionData.concept_id,
                               true,
                               SceneParameters::exerciseAttempt};
    int missing = std::max(3 - incorrectCount, 0);
    assessmentData->answers.insert(assessmentData->answers.end(), missing, attempt);
    co_await AdvanceAssessment(attempt);
    attempts.insert(attempts.end(), missing, attempt);
  }
  exerciseWalkthroughs->TakeWalkthroughSeconds();  // discard it, as the average time doesn't include lessons
  incorrectCount = 3;
  skipped = true;
  co_await ShowNextQuestion();
}

Task<void> ExerciseManager::AdvanceAssessment(AssessmentResponse currentAttempt) {
  auto next = co_await AssessmentManager::Advance(assessmentData, currentAttempt.conceptId, questionIndex + 1,
                                                  int(questions.size()));
  if (next) questions[questionIndex + 1] = *next;
  else questions.resize(questionIndex + 1);  // this only ends the round early if there is nothing left to ask
}
