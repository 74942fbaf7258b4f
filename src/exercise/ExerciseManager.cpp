#include "exercise/ExerciseManager.h"

#include <algorithm>

#include "concepts/paged/PagedConceptManager.h"
#include "core/Constants.h"
#include "core/Util.h"
#include "core/colours/BrandColor.h"
#include "core/colours/Palette.h"
#include "core/content/AssetManager.h"
#include "data/DatabaseManager.h"
#include "data/QuestionDAO.h"
#include "engine/objects/Stage.h"
#include "engine/storage/PersistentStorage.h"
#include "engine/ui/Layout.h"
#include "engine/values/culture/Culture.h"
#include "flow/FlowConnections.h"
#include "flow/overlays/LoadingIndicator.h"
#include "flow/session/HandshakeManager.h"
#include "localisation/Terms.h"
#include "network/AnalyticsManager.h"
#include "scheduling/placement/AssessmentManager.h"
#include "state/ExerciseNames.h"
#include "state/SceneParameters.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(ExerciseManager)

bool ExerciseManager::InAssessment() const { return SceneParameters::exercise == ExerciseNames::assessment; }
bool ExerciseManager::IsCustomExercise() const { return SceneParameters::exercise.IsCustom(); }

Task<void> ExerciseManager::StartExercise() {
  questions = SceneParameters::questions;
  responses = SceneParameters::responses;
  assessmentData = std::make_shared<AssessmentData>(*CurrentStateManager::GetAssessmentData(true));
  if (questions.empty()) {
    SceneParameters::LoadSceneWithExistingParameters("Results");
    co_return;
  }

  ScopedLoadingOverlay cover({}, false, LoadingIndicator::GetDefaultQuestionLoadingMessages());
  ScopedLoadingHold hold;
  helpMenu->object->SetActive(false);
  exerciseWalkthroughs->SetUpWalkthroughs();
  SetUpButtons();
  SetUpStarSlots();
  SetUpConceptStars();
  blaProgressLayout->SetActive(InAssessment());
  if (InAssessment()) {
    auto progressBar = blaProgressLayout->GetInSubtree<BlaProgressBar>(true);
    progressBar->InitialiseProgressBar(AssessmentManager::GetMaxIterations(),
                                       int(assessmentData->iterationScores.size()));
  }
  if (BuildSettings::Instance->sampleQuestionsBuild) {
    auto first = co_await QuestionDAO::Instance->GetConceptFromId(questions.front().concept_id);
    if (first && first->kelvra_age) firstSampleQuestionAge = float(first->kelvra_age->ToDouble());
  }

  PreloadQuestionImages();
  // Waits five seconds at most. On a slow network, the rest loads while the child is answering.
  co_await Util::AwaitWithTimeOut(this, [load = PreloadQuestionAudio()] { return !load.IsRunning(); }, 5);
  co_await ShowNextQuestion();
  exerciseLoaded = true;
}

void ExerciseManager::SetUpButtons() {
  toolbar->Initialise();
  toolbar->object->SetActive(!BuildSettings::Instance->sampleQuestionsBuild);
  helpButton->onClick.Add(this, [this] {
    helpMenu->ShowHint();
    AnalyticsManager::LogEvent("select_content", "content_type", "Help Button");
  });
  skipButton->SetActive(InAssessment());
  skipButton->Get<Button>()->onClick.Add(this, [this] { ConfirmSkip(); });

  cheatButton->object->SetActive(BuildSettings::Instance->enableCheatButton);
  cheatButton->onClick.Add(this, [this] {
    cheatButton->SetPressable(false);
    CheckAnswer(true);
  });
  questionAndConceptDebugLabel->object->SetActive(BuildSettings::Instance->enableQuestionAndConceptDebugLabel);
  AppHooks::StopReadingAloud = [screen = Ref<ExerciseManager>(this)] {
    if (!screen) return;
    screen->StopTTSCoRoutineIfRunning();
    for (const Ref<PagedConceptManager>& lesson : Stage::Scene().GetAllInSubtree<PagedConceptManager>())
      lesson->StopTTS();
  };
}

// Shows a slot for each question. If the exercise is played again, the stars that were earned before are already there.
void ExerciseManager::SetUpStarSlots() {
  starGroup->Parent()->SetActive(!InAssessment());
  for (int i = 0; i < int(starGroup->ChildCount()); ++i) {
    Ref<SceneObject> slot = starGroup->Child(i);
    slot->SetActive(i < int(questions.size()));
    if (i < int(responses.size()) && responses[i].IsCorrectOnFirstAttempt()) ShowStar(i, "star");
  }
}

void ExerciseManager::ShowStar(int question, const std::string& picture) {
  if (question >= maxQuestionCount) return;
  Ref<Image> slot = starGroup->Child(question)->Get<Image>();
  slot->SetColor(Palette::surface);  // only empty slots are tinted
  Util::LoadSpriteToImage(picture, slot);
}

// Shows the stars that the child has earned in the lesson. If the child has come straight from there, the stars first
// fly to their badge.
void ExerciseManager::SetUpConceptStars() {
  std::string stars = "+" + std::to_string(SceneParameters::conceptStars);
  conceptStarOverlay->SetActive(false);
  conceptStarsDisplay->SetActive(SceneParameters::conceptStars > 0);
  conceptStarsDisplay->GetInSubtree<Text>(true)->SetText(stars);
  if (SceneParameters::conceptStars <= 0 || SceneParameters::lastScene != "ConceptExplanation") return;

  LayoutNow(*conceptStarsDisplay);
  conceptStarOverlay->SetActive(true);
  conceptStarToAnimate->GetInSubtree<Text>(true)->SetText(stars);
  Ref<SceneObject> icon = conceptStarsDisplay->Find("Icon");
  icon->SetActive(false);
  Vec2 badge = conceptStarsDisplay->CanvasCentre();
  TweenSequence(this)
      .Wait(1)
      .Append(Tweens::MoveToCanvasPosition(*conceptStarToAnimate, badge, 2))
      .Call(this, [this, icon] {
        conceptStarOverlay->SetActive(false);
        icon->SetActive(true);
        SceneParameters::viewToShow.clear();
      });
}

void ExerciseManager::ShowResults() {
  SceneParameters::responses = responses;
  if (HandshakeManager::Instance)
    HandshakeManager::Instance->NotifyExerciseHasEnded(
        SceneParameters::exercise.Name(),
        int(std::ranges::count_if(responses, &QuestionResponse::IsCorrectOnFirstAttempt)), int(responses.size()));
  RequestPersistentStorage();
  SceneParameters::LoadSceneWithExistingParameters(InAssessment() ? "ResultsBaseline"
                                                   : BuildSettings::Instance->sampleQuestionsBuild
                                                       ? "ResultsSampleContent"
                                                       : "Results");
}

// If the child has just answered the current question correctly, that answer still counts.
void ExerciseManager::EndEarly() {
  if (!TryLeaveQuestion(questionIndex)) RecordResponse();
  ShowResults();
}

void ExerciseManager::Quit() {
  AssessmentManager::ClearConceptCache();
  AssetManager::ReleaseQuestionSprites();
  AssetManager::ReleaseQuestionAudio();
  if (BuildSettings::Instance->previewExtrasBuild) return;

  if (SceneParameters::exercise != ExerciseNames::sampleQuestions || !CurrentStateManager::currentState.IsNull()) {
    SceneParameters::LoadScene("MainMenu");
    return;
  }
  bool isKnown = UserManager::parent || (UserManager::student && UserManager::student->class_id);
  SceneParameters::LoadScene(isKnown ? "MainMenu" : "Login", {.navigatingFrom = "SampleQuestions"});
}

void ExerciseManager::SetTheme(int productId) {
  if (productId == -1) return;
  questionLabel->SetBold(true);
  questionLabel->SetColor(Palette::surface);
  background->SetColor(BrandColor::GetBackgroundColor(productId));
}

void ExerciseManager::SetTheme(int productId, const std::string& defaultQuestionText) {
  SetTheme(productId);
  bool hasOwnText = BuildSettings::IsCurrentProduct(Constants::SPELL) && !questionData.b.empty();
  SetQuestionText(hasOwnText ? questionData.b : defaultQuestionText);
}

// Tells the child that clips are missing, but doesn't replace another dialog, which may be the child's only way to
// continue. One may have opened by now, because it can take seconds to find out that the network is down.
void ExerciseManager::ShowMissingClipsPopup() {
  if (!choiceModal->object->ActiveSelf()) ShowIconPopup(Terms::messageFeatureUnavailableOffline(), {}, false);
}

void ExerciseManager::ShowIconPopup(const std::string& title, Callback<> onClick, bool ignoreBackgroundOnClick) {
  choiceModal->ShowPopup({.title = title,
                          .primaryLabel = Terms::buttonContinue(),
                          .icon = Culture::Invariant().Lower(Util::GetProduct()) + "IconLeft",
                          .primaryButtonOnClick = onClick,
                          .closeButtonOnClick = onClick,
                          .ignoreBackgroundOnClick = ignoreBackgroundOnClick});
}
