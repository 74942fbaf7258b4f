#include "exercise/help/ReportQuestion.h"

#include "exercise/ExerciseManager.h"
#include "localisation/Terms.h"

COMPONENT(ReportQuestion)

void ReportQuestion::ShowPopup() {
  questionIndex = exerciseManager->questionIndex;
  ShowForm({.id = exerciseManager->questionData.id,
            .send = &NetworkManager::ReportQuestion,
            .stateProperty = "reportedQuestions",
            .idsName = "questionIds",
            .title = Terms::messageReportQuestion(),
            .offlineMessage = Terms::messageReportQuestionErrorOffline(),
            .errorMessage = Terms::messageReportQuestionError(),
            .thanksTitle = Terms::titleThankYouForReportingThisQuestion(),
            .remainsMessage = Terms::messageQuestionWillRemainInKelvra()});
  exerciseManager->DisableAllKeypadsAndKeyboards();
}

void ReportQuestion::OnDisable() {
  ReportForm::OnDisable();
  if (exerciseManager) exerciseManager->EnableAllKeypadsAndKeyboards();
}

void ReportQuestion::ConfirmationPressed() {
  object->SetActive(false);
  if (!exerciseManager->IsQuestionActive(questionIndex)) return;
  if (exerciseManager->InAssessment()) {
    exerciseManager->SkipQuestion();
    return;
  }
  exerciseManager->SetIncorrectStar();
  constexpr int rightAtThirdAttempt = 2;  // costs less than a question that was never right
  exerciseManager->incorrectCount = rightAtThirdAttempt;
  exerciseManager->LoadNextQuestion(questionIndex);
}
