// Leaves the lesson for the questions or the main menu, and opens the form for a grown-up's report.
#include "concepts/LeaveLessonPrompt.h"
#include "concepts/scrolling/ScrollingConceptManager.h"
#include "core/BuildSettings.h"
#include "core/Deployment.h"
#include "engine/values/Clock.h"
#include "flow/session/HandshakeManager.h"
#include "state/SceneParameters.h"
#include "state/UserManager.h"
#include "state/progress/FinishedLesson.h"

void ScrollingConceptManager::LoadQuestionScene(bool showConceptFeedbackView) {
  loadQuestionsButton->SetPressable(false);
  SetInputEnabled(false);
  ttsAudioSource->SetEnabled(false);  // the page would go on reading behind the feedback view
  const bool isPreviewWithoutQuestions =
      BuildSettings::Instance->previewExtrasBuild && SceneParameters::questions.empty();
  if (isPreviewWithoutQuestions) return HandshakeManager::Instance->CloseAppWrapper();

  StoreResult();
  if (showConceptFeedbackView) conceptFeedbackView->Show(hintsUsed);  // its buttons load the questions
  else SceneParameters::LoadSceneWithExistingParameters("Questions");
}

// The questions' scene shows the stars that the child has earned here.
void ScrollingConceptManager::StoreResult() const {
  SceneParameters::conceptStars = TotalStars;
  SceneParameters::conceptMaxStars = ConceptStars;
  SceneParameters::conceptStarsOnFirstAttempt = StarsOnFirstAttempt;
  SceneParameters::conceptType = Constants::ConceptType::Scrolling;
  SceneParameters::viewToShow = "AnimatingConceptStars";
  SceneParameters::conceptTimeTaken = int(Clock::Now() - StartTime);
  FinishedLesson::Remember();
}

void ScrollingConceptManager::ShowMenu() {
  toolbox->ClearFloatingContent();
  reportButton->SetActive(Deployment::Get().hasAccounts);  // without accounts, nobody reads the reports
  menuPanel->SetActive(true);
  Input::IgnoreSecondTap();  // a second tap would close the menu
}

void ScrollingConceptManager::ExitExplanation() {
  SetInputEnabled(false);
  const Callback<> leave(this, [] { SceneParameters::LoadScene("MainMenu"); });
  const Callback<> stay(this, [this] { HideExitExplanationPopup(); });
  confirmationPopup->ShowPopup(LeaveLessonPrompt(leave, stay));
}

void ScrollingConceptManager::HideExitExplanationPopup() { SetInputEnabled(ConceptLoaded); }

void ScrollingConceptManager::ReportIssue() {
  numberPad->Hide();
  fractionNumberPad->Hide();
  const Callback<> openReport(this, [this] { reportConceptModal->ShowPopup(); });
  const bool hasNoPin = !UserManager::HasAccount();
  pinModalManager->ShowWithAction(openReport, /*onHide=*/{}, /*pinTitleText=*/{}, /*pinMessageText=*/{},
                                  /*forceParentalGate=*/hasNoPin);
}
