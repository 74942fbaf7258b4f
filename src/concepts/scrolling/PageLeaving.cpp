// Leaves the lesson for the questions or the main menu, and opens the form for a grown-up's report.
#include "concepts/LeaveLessonPrompt.h"
#include "concepts/scrolling/ScrollingConceptManager.h"
#include "core/BuildSettings.h"
#include "core/Deployment.h"
#include "engine/values/Clock.h"
#include "flow/session/HandshakeManager.h"
#include "state/SceneParameters.h"
#include "state/UserManager.h"

void ScrollingConceptManager::LoadQuestionScene(bool showConceptFeedbackView) {
  loadQuestionsButton->SetPressable(false);
  SetInputEnabled(false);
  if (BuildSettings::Instance->previewExtrasBuild && SceneParameters::questions.empty())
    return HandshakeManager::Instance->CloseAppWrapper();

  SceneParameters::conceptStars = TotalStars;
  SceneParameters::conceptMaxStars = ConceptStars;
  SceneParameters::conceptStarsOnFirstAttempt = StarsOnFirstAttempt;
  SceneParameters::conceptType = Constants::ConceptType::Scrolling;
  SceneParameters::viewToShow = "AnimatingConceptStars";
  SceneParameters::conceptTimeTaken = int(Clock::Now() - StartTime);
  if (showConceptFeedbackView) conceptFeedbackView->Show(hintsUsed);
  else SceneParameters::LoadSceneWithExistingParameters("Questions");
}

void ScrollingConceptManager::ShowMenu() {
  toolbox->ClearFloatingContent();
  // Without accounts, nobody reads the reports.
  menuPanel->Find("card/reportButton")->SetActive(Deployment::Get().hasAccounts);
  menuPanel->SetActive(true);
  Input::IgnoreSecondTap();  // a second tap would close the menu
}

void ScrollingConceptManager::ExitExplanation() {
  SetInputEnabled(false);
  const Callback<> stay(this, [this] { HideExitExplanationPopup(); });
  confirmationPopup->ShowPopup(LeaveLessonPrompt({this, [] { SceneParameters::LoadScene("MainMenu"); }}, stay));
}

void ScrollingConceptManager::HideExitExplanationPopup() { SetInputEnabled(ConceptLoaded); }

void ScrollingConceptManager::ReportIssue() {
  numberPad->Hide();
  fractionNumberPad->Hide();
  const bool hasNoPin = !UserManager::HasAccount();
  pinModalManager->ShowWithAction({this, [this] { reportConceptModal->ShowPopup(); }}, {}, {}, {}, hasNoPin);
}
