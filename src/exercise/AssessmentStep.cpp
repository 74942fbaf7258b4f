#include <stdexcept>

#include "exercise/ExerciseManager.h"
#include "localisation/Terms.h"
#include "scheduling/placement/AssessmentManager.h"
#include "state/SceneParameters.h"

// --- Answers and skipped questions in the placement. Right and wrong answers look the same to the child.

// Always finds an average in practice, because the placement only asks about concepts that have one.
Task<std::optional<AverageResponse>> ExerciseManager::GetAverageOfConcept() {
  const auto averages = co_await AssessmentManager::GetConceptDifficulties();
  if (!averages) co_return std::nullopt;
  for (const AverageResponse& average : *averages) {
    if (average.conceptId == questionData.concept_id) co_return average;
  }
  co_return std::nullopt;
}

Task<void> ExerciseManager::RecordAssessmentAttempt(AssessmentResponse attempt) {
  const bool isLeaving = TryStartLeavingQuestion(questionIndex);
  if (!isLeaving) co_return;

  const auto average = co_await GetAverageOfConcept();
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
  auto skip = [this, question = questionIndex] {
    if (question == questionIndex) SkipQuestionButton();
  };
  choiceModal->ShowPopup({.title = Terms::titleSkipQuestion(),
                          .message = Terms::messageAreYouSureYouWantToSkipThisQuestion(),
                          .primaryLabel = Terms::labelYesSkip(),
                          .secondaryLabel = Terms::buttonGoBackToQuestion(),
                          .primaryRightIcon = CTAButton::ButtonIcon::ArrowRight,
                          .primaryButtonOnClick = {this, skip}});
}

void ExerciseManager::SkipQuestionButton() { SkipQuestion(); }

// Records the attempts that the child has left as wrong ones, each with the average time.
Task<void> ExerciseManager::RecordSkippedAttempts() {
  const auto average = co_await GetAverageOfConcept();
  if (!average) co_return;

  const AssessmentResponse skippedAttempt = {.correct = false,
                                             .kelvraAge = average->kelvraAge,
                                             .timeTaken = average->timeTaken.ToInt64(),
                                             .conceptId = questionData.concept_id,
                                             .skipped = true,
                                             .exerciseAttempt = SceneParameters::exerciseAttempt};
  const int attemptsLeft = std::max(maxAttempts - incorrectCount, 0);
  assessmentData->answers.insert(assessmentData->answers.end(), attemptsLeft, skippedAttempt);
  co_await AdvanceAssessment(skippedAttempt);
  attempts.insert(attempts.end(), attemptsLeft, skippedAttempt);
}

// A skipped question counts like one that was answered wrongly three times.
Task<void> ExerciseManager::SkipQuestion() {
  if (isSubmitted) co_return;
  isSubmitted = true;
  const bool isLeaving = TryStartLeavingQuestion(questionIndex);
  if (!isLeaving) co_return;

  const bool isLastQuestion = questionIndex >= int(questions.size()) - 1;
  if (!isLastQuestion) incorrectSound->Play();
  co_await AdvanceProgressBar();

  co_await RecordSkippedAttempts();
  exerciseWalkthroughs->TakeWalkthroughSeconds();  // discard it, as the average time doesn't include lessons
  incorrectCount = maxAttempts;
  skipped = true;
  co_await ShowNextQuestion();
}

Task<void> ExerciseManager::AdvanceAssessment(AssessmentResponse currentAttempt) {
  const int askedCount = questionIndex + 1;
  const auto nextQuestion =
      co_await AssessmentManager::Advance(assessmentData, currentAttempt.conceptId, askedCount, int(questions.size()));
  if (nextQuestion) questions[askedCount] = *nextQuestion;  // until now, this was an empty slot
  else questions.resize(askedCount);  // this only ends the round early if there is nothing left to ask
}
