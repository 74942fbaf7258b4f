#include "concepts/paged/PreExerciseManager.h"

#include "concepts/LeaveLessonPrompt.h"
#include "core/BuildSettings.h"
#include "data/QuestionDAO.h"
#include "engine/input/Pointer.h"
#include "engine/values/Clock.h"
#include "flow/FlowConnections.h"
#include "flow/session/HandshakeManager.h"
#include "localisation/Terms.h"
#include "state/ExerciseNames.h"
#include "state/SceneParameters.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(PreExerciseManager)

void PreExerciseManager::Start() {
  if (SceneParameters::conceptId == 0) return SceneParameters::LoadSceneWithExistingParameters("Questions");
  startTime = Clock::Now();
  AppHooks::StopReadingAloud = [lesson = conceptManager] {
    if (lesson) lesson->StopTTS();
  };
  LoadTitle();
  OpenLesson();
}

Task<void> PreExerciseManager::LoadTitle() {
  const int conceptId = SceneParameters::conceptId;
  co_await Until([] { return bool(QuestionDAO::Instance); });
  const auto taught = co_await QuestionDAO::Instance->GetConceptFromId(conceptId);
  if (taught) title->SetText(taught->title);
}

Task<void> PreExerciseManager::OpenLesson() {
  conceptManager->correctEvent = {this, [this] { EarnStar(); }};
  conceptManager->incorrectEvent = {this, [this] { ShowIncorrectStar(); }};
  const bool hasLoaded = co_await conceptManager->LoadConcept(SceneParameters::conceptId, /*isComprehension=*/false);
  if (hasLoaded) {
    for (const Ref<Group>& button : conceptManager->pageButtons) button->object->Get<Button>()->SetPressable(false);
    RefreshNavigationButtons();
    co_return;
  }

  // Without its lesson, the exercise starts straight away. A preview of a lesson may have no exercise.
  const bool hasExercise = !SceneParameters::questions.empty();
  if (!hasExercise || isLeaving) co_return;
  isLeaving = true;
  SceneParameters::LoadSceneWithExistingParameters("Questions");
}

// --- Turning pages

bool PreExerciseManager::HasNextPage() const { return conceptManager->PageIndex() + 1 < conceptManager->PageCount(); }

void PreExerciseManager::NextPressed() {
  if (HasNextPage()) ChangePage(1);
  else Finish();
}

void PreExerciseManager::ChangePage(int offset) {
  Input::IgnorePressesFor(0.3);  // a second tap would skip a page
  conceptManager->ShowPage(conceptManager->PageIndex() + offset);
  RefreshNavigationButtons();
}

void PreExerciseManager::RefreshNavigationButtons() {
  nextButton->SetInteractable(!conceptManager->CurrentPageHasStarToEarn());
  nextButton->label->SetText((HasNextPage() ? Terms::labelNext() : Terms::labelFinish()) + " >");
  previousButton->SetInteractable(conceptManager->PageIndex() > 0);
  ResizeButtons();
}

void PreExerciseManager::ResizeButtons() {
  for (const Ref<CTAButton>& button : {nextButton, previousButton})
    button->object->SetWidth(std::max(button->label->PreferredSize().x + 48, minButtonWidth));
}

// --- Leaving

// In spelling, the same lesson comes before each quarter of its words, so we only ask for feedback the first time.
static bool IsLessonFeedbackDue() {
  if (!BuildSettings::IsCurrentProduct(Constants::SPELL)) return true;
  const ExerciseKind exercise = SceneParameters::exercise;
  const bool isAddedExtra = exercise == ExerciseNames::addedExtra || exercise == ExerciseNames::addedExtraTest;
  if (exercise == ExerciseNames::words) return CurrentStateManager::GetJsonProperty(StateKeys::currentQuarter, 1) == 1;
  if (isAddedExtra) return CurrentStateManager::GetJsonProperty(StateKeys::currentQuarterAddedExtras, 1) == 1;
  return true;
}

void PreExerciseManager::Finish() {
  const bool isPreviewWithoutQuestions =
      BuildSettings::Instance->previewExtrasBuild && SceneParameters::questions.empty();
  if (isPreviewWithoutQuestions) return HandshakeManager::Instance->CloseAppWrapper();
  if (isLeaving) return;
  isLeaving = true;
  conceptManager->StopTTS();
  StoreResult();
  if (IsLessonFeedbackDue()) conceptFeedbackView->Show();
  else SceneParameters::LoadSceneWithExistingParameters("Questions");
}

// The questions' scene shows the stars that the child has earned here.
void PreExerciseManager::StoreResult() const {
  const int totalStars = conceptManager->TotalStars();
  const int mistakes = conceptManager->GetNumberOfIncorrectEventsTriggered();
  SceneParameters::conceptType = Constants::ConceptType::Paged;
  SceneParameters::conceptStars = starsEarned;
  SceneParameters::conceptMaxStars = totalStars;
  SceneParameters::conceptStarsOnFirstAttempt = std::max(0, totalStars - mistakes);
  SceneParameters::viewToShow = "AnimatingConceptStars";
  SceneParameters::conceptTimeTaken = int(Clock::Now() - startTime);
}

// If there are stars to lose, asks for confirmation, because the exit button is next to the speaker, which young
// children tap all the time.
void PreExerciseManager::ExitPressed() {
  const bool hasStarsToLose = starsEarned > 0 && !BuildSettings::Instance->previewExtrasBuild;
  if (!hasStarsToLose) return ReturnToLearningZone();
  const Callback<> leave(this, [this] { ReturnToLearningZone(); });
  confirmationPopup->ShowPopup(LeaveLessonPrompt(leave));
}

void PreExerciseManager::ReturnToLearningZone() {
  if (BuildSettings::Instance->previewExtrasBuild || isLeaving) return;
  isLeaving = true;
  SceneParameters::LoadScene("MainMenu");
}

// --- Stars

void PreExerciseManager::EarnStar() {
  const float fadeTime = conceptManager->tooltip->fadeTime;
  ++starsEarned;
  RefreshNavigationButtons();

  starAnimation.Stop();
  conceptManager->canvas->catchesTouches = false;  // a tap on the star mustn't reach an answer behind it
  incorrectStar->SetOpacity(0);
  PrepareStar();

  constexpr float dimmed = 0.8f;
  constexpr float flightTime = 1;
  auto appear = [this] {
    starIcon->SetActive(true);
    starCollected->Play();
  };
  starAnimation = TweenSequence(this)
                      .Append(Tweens::FadeTo(*starOverlay, dimmed, fadeTime))
                      .Call(this, appear)
                      .Wait(0.5f)
                      .Append(Tweens::ScaleTo(*starIcon, 0.1f, flightTime))
                      .Join(Tweens::MoveToCanvasPosition(*starIcon, starCounter->Position(), flightTime))
                      .Call(this, [this] { OnStarAnimationEnded(); })
                      .Append(Tweens::FadeTo(*starOverlay, 0, fadeTime))
                      .Call(this, [this] { starOverlay->object->SetActive(false); });
}

// The star starts in the middle of the screen, and is hidden until the page has been dimmed.
void PreExerciseManager::PrepareStar() {
  starOverlay->SetOpacity(0);
  starOverlay->object->SetActive(true);
  starIcon->SetActive(false);
  starIcon->SetLocalPosition({});
  starIcon->SetScale(0.3f);
}

void PreExerciseManager::OnStarAnimationEnded() {
  conceptManager->canvas->catchesTouches = true;
  starCounter->SetActive(true);
  starCounter->GetInSubtree<Text>()->SetText("+" + std::to_string(starsEarned));
  starIcon->SetActive(false);
  conceptManager->ShowTooltip(Terms::tooltipCorrect(), PagedConceptManager::TooltipStyles::CORRECT);
}

void PreExerciseManager::ShowIncorrectStar() {
  if (starAnimation.IsRunning()) return;  // the last star, or the last mistake, is still being shown
  const ConceptTooltip& bubble = *conceptManager->tooltip;
  conceptManager->ShowTooltip(Terms::tooltipIncorrect(), PagedConceptManager::TooltipStyles::INCORRECT);
  starAnimation = TweenSequence(this)
                      .Append(Tweens::FadeTo(*incorrectStar, 1, bubble.fadeTime))
                      .Wait(bubble.displayTime)
                      .Append(Tweens::FadeTo(*incorrectStar, 0, bubble.fadeTime));
}
