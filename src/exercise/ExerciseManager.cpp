#include "exercise/ExerciseManager.h"

#include <algorithm>

#include "concepts/paged/PagedConceptManager.h"
#include "concepts/scrolling/around/ReadingPage.h"
#include "core/Constants.h"
#include "core/Util.h"
#include "core/colours/BrandColor.h"
#include "core/colours/Palette.h"
#include "data/QuestionDAO.h"
#include "engine/objects/Stage.h"
#include "engine/storage/PersistentStorage.h"
#include "engine/ui/Layout.h"
#include "engine/values/culture/Culture.h"
#include "exercise/ExerciseAssets.h"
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

  ScopedLoadingOverlay cover({}, /*isModal=*/false, LoadingIndicator::GetDefaultQuestionLoadingMessages());
  ScopedLoadingHold hold;  // otherwise, the scene load would hide the overlay before the first question is ready
  helpMenu->object->SetActive(false);
  exerciseWalkthroughs->SetUpWalkthroughs();
  SetUpButtons();
  ListenToStopReading();
  SetUpStarSlots();
  SetUpConceptStars();
  SetUpProgressBar();

  if (BuildSettings::Instance->sampleQuestionsBuild) co_await FindAgeOfSampleQuestions();
  PreloadQuestionImages();
  // Waits five seconds at most. On a slow network, the rest loads while the child is answering.
  co_await Util::AwaitWithTimeOut(this, [load = PreloadQuestionAudio()] { return !load.IsRunning(); }, 5);
  co_await ShowNextQuestion();
  exerciseLoaded = true;
}

// We don't know a visitor's age, so the first question's decides if questions are read aloud automatically.
Task<void> ExerciseManager::FindAgeOfSampleQuestions() {
  const auto firstConcept = co_await QuestionDAO::Instance->GetConceptFromId(questions.front().concept_id);
  if (firstConcept && firstConcept->kelvra_age) firstSampleQuestionAge = float(firstConcept->kelvra_age->ToDouble());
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
}

// Lets the web page around the app stop the reading. Stopping only the sounds wouldn't be enough, because the reading
// would go on with the next clip.
void ExerciseManager::ListenToStopReading() {
  AppHooks::StopReadingAloud = [screen = Ref<ExerciseManager>(this)] {
    if (!screen) return;
    screen->StopTTSCoRoutineIfRunning();
    // A lesson may be open in the help menu.
    for (const Ref<PagedConceptManager>& lesson : Stage::Scene().GetAllInSubtree<PagedConceptManager>())
      lesson->StopTTS();
    for (const Ref<ReadingPage>& lesson : Stage::Scene().GetAllInSubtree<ReadingPage>()) lesson->StopReading();
  };
}

void ExerciseManager::SetUpProgressBar() {
  blaProgressLayout->SetActive(InAssessment());
  if (!InAssessment()) return;
  const Ref<BlaProgressBar> progressBar = blaProgressLayout->GetInSubtree<BlaProgressBar>(true);
  const int finishedRounds = int(assessmentData->iterationScores.size());
  progressBar->InitialiseProgressBar(AssessmentManager::GetMaxIterations(), finishedRounds);
}

bool ExerciseManager::WasCorrectBefore(int question) const {
  return question < int(responses.size()) && responses[question].IsCorrectOnFirstAttempt();
}

// Shows a slot for each question. If the exercise is played again, the stars that were earned before are already there.
void ExerciseManager::SetUpStarSlots() {
  starGroup->Parent()->SetActive(!InAssessment());
  for (int i = 0; i < int(starGroup->ChildCount()); ++i) {
    const bool hasQuestion = i < int(questions.size());
    starGroup->Child(i)->SetActive(hasQuestion);
    if (WasCorrectBefore(i)) ShowStar(i, "star");
  }
}

void ExerciseManager::ShowStar(int question, const std::string& picture) {
  if (question >= maxQuestionCount) return;
  Ref<Image> slot = starGroup->Child(question)->Get<Image>();
  slot->SetColor(Palette::surface);  // only empty slots are tinted
  Util::LoadSpriteToImage(picture, slot);
}

// Shows the stars that the child has earned in the lesson. If the child has come straight from a paged lesson, the
// stars first fly to their badge.
void ExerciseManager::SetUpConceptStars() {
  const bool hasStars = SceneParameters::conceptStars > 0;
  const std::string starCount = "+" + std::to_string(SceneParameters::conceptStars);
  conceptStarOverlay->SetActive(false);
  conceptStarsDisplay->SetActive(hasStars);
  conceptStarsDisplay->GetInSubtree<Text>(true)->SetText(starCount);
  const bool comesFromLesson = SceneParameters::lastScene == "ConceptExplanation";
  if (hasStars && comesFromLesson) FlyConceptStarsToBadge(starCount);
}

void ExerciseManager::FlyConceptStarsToBadge(const std::string& starCount) {
  LayoutNow(*conceptStarsDisplay);
  conceptStarOverlay->SetActive(true);
  conceptStarToAnimate->GetInSubtree<Text>(true)->SetText(starCount);
  const Ref<SceneObject> badgeIcon = conceptStarsDisplay->Find("Icon");
  badgeIcon->SetActive(false);
  const Vec2 badgePosition = conceptStarsDisplay->CanvasCentre();
  auto land = [this, badgeIcon] {
    conceptStarOverlay->SetActive(false);
    badgeIcon->SetActive(true);
  };
  // The lesson has set this to "AnimatingConceptStars", which the results would otherwise pass on to the main menu.
  auto clearViewToShow = [] { SceneParameters::viewToShow.clear(); };
  TweenSequence(this)
      .Wait(1)
      .Append(Tweens::MoveToCanvasPosition(*conceptStarToAnimate, badgePosition, 2))
      .Call(this, land)
      .Call(this, clearViewToShow);
}

void ExerciseManager::ShowResults() {
  SceneParameters::responses = responses;
  if (HandshakeManager::Instance) {
    const auto correctCount = std::ranges::count_if(responses, &QuestionResponse::IsCorrectOnFirstAttempt);
    HandshakeManager::Instance->NotifyExerciseHasEnded(SceneParameters::exercise.Name(), int(correctCount),
                                                       int(responses.size()));
  }
  RequestPersistentStorage();  // there's work worth keeping now

  std::string scene = "Results";
  if (InAssessment()) scene = "ResultsBaseline";
  else if (BuildSettings::Instance->sampleQuestionsBuild) scene = "ResultsSampleContent";
  SceneParameters::LoadSceneWithExistingParameters(scene);
}

// If the child has just answered the current question correctly, that answer still counts.
void ExerciseManager::EndEarly() {
  if (SceneParameters::sceneLoading) return;  // a second tap would count the unanswered question as correct
  const bool isUnanswered = TryStartLeavingQuestion(questionIndex);
  if (!isUnanswered) RecordResponse();
  ShowResults();
}

void ExerciseManager::Quit() {
  ReleaseExerciseAssets();
  if (BuildSettings::Instance->previewExtrasBuild) return;  // it has no main menu

  const bool isSignedIn = !CurrentStateManager::currentState.IsNull();
  const bool isVisitor = SceneParameters::exercise == ExerciseNames::sampleQuestions && !isSignedIn;
  if (!isVisitor) {
    SceneParameters::LoadScene("MainMenu");
    return;
  }
  const bool hasParentOrSchool = UserManager::parent || !UserManager::NoSchool();
  SceneParameters::LoadScene(hasParentOrSchool ? "MainMenu" : "Login", {.navigatingFrom = "SampleQuestions"});
}

void ExerciseManager::SetTheme(int productId) {
  if (productId == -1) return;
  questionLabel->SetBold(true);
  questionLabel->SetColor(Palette::surface);
  background->SetColor(BrandColor::GetBackgroundColor(productId));
}

void ExerciseManager::SetTheme(int productId, const std::string& defaultQuestionText) {
  SetTheme(productId);
  const bool hasOwnText = BuildSettings::IsCurrentProduct(Constants::SPELL) && !questionData.b.empty();
  SetQuestionText(hasOwnText ? questionData.b : defaultQuestionText);
}

// Tells the child that clips are missing, but doesn't replace another dialog, which may be the child's only way to
// continue. One may have opened by now, because it can take seconds to find out that the network is down.
void ExerciseManager::ShowMissingClipsPopup() {
  const bool isDialogOpen = choiceModal->object->ActiveSelf();
  if (!isDialogOpen) ShowIconPopup(Terms::messageFeatureUnavailableOffline(), {}, /*ignoreBackgroundOnClick=*/false);
}

void ExerciseManager::ShowIconPopup(const std::string& title, Callback<> onClick, bool ignoreBackgroundOnClick) {
  choiceModal->ShowPopup({.title = title,
                          .primaryLabel = Terms::buttonContinue(),
                          .icon = Culture::Invariant().Lower(Util::GetProduct()) + "IconLeft",
                          .primaryButtonOnClick = onClick,
                          .closeButtonOnClick = onClick,
                          .ignoreBackgroundOnClick = ignoreBackgroundOnClick});
}
