#include "exercise/help/ExerciseWalkthroughs.h"

#include "engine/input/Pointer.h"
#include "engine/storage/StoredSettings.h"
#include "engine/tasks/Waits.h"
#include "engine/values/Clock.h"
#include "exercise/ExerciseManager.h"
#include "flow/overlays/LoadingIndicator.h"
#include "localisation/Terms.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"
#include "ui/dialogs/ModalBackdrop.h"

COMPONENT(ExerciseWalkthroughs)

namespace lessons {

static std::string StudentSettingKey(const std::string& suffix) {
  return (UserManager::student ? std::to_string(UserManager::student->id) : "") + suffix;
}
static bool IsStudentSettingOn(const std::string& suffix) {
  return StoredSettings::GetNumber(StudentSettingKey(suffix)) == 1;
}
static bool IsCompletedInDocument(const std::string& id) {
  return CurrentStateManager::GetJsonProperty(StateKeys::walkthroughsCompleted).Has(id);
}

// Returns true if the lesson has been completed. If only this device knows, saves that to the child's state, so that
// their other devices know about it, too.
static bool SyncCompletedFlag(const std::string& id, const std::string& suffix) {
  if (IsCompletedInDocument(id)) return true;
  if (IsStudentSettingOn(suffix)) Walkthrough::MarkCompleted(id);
  return IsStudentSettingOn(suffix);
}

static bool IsLoadingIndicatorHidden() {
  return !LoadingIndicator::Instance || !LoadingIndicator::Instance->IsShowing();
}

}  // namespace lessons

void ExerciseWalkthroughs::SetUpWalkthroughs() {
  walkthrough->SetUpDismissAction();
  ListenToPointer(*answersStopper, PointerKind::Click, this, [this](const PointerEvent&) {
    if (!screen->showingWalkthrough) return;
    Input::IgnorePressesFor(0.3);  // a second tap would hit an answer
    walkthrough->Dismiss(false);
  });
  // Visitors only get a few questions, and we couldn't save that they have seen the lesson.
  const BuildSettings& build = *BuildSettings::Instance;
  showExampleFrameWalkthrough = !lessons::SyncCompletedFlag("exampleFrame", "walkthroughexampleFrame") &&
                                !build.sampleQuestionsBuild && !build.previewExtrasBuild;
}

// The drawer, or something opened from it, may still be open from the last question.
bool ExerciseWalkthroughs::IsQuestionVisible() const {
  return lessons::IsLoadingIndicatorHidden() && !ModalBackdrop::Covers(*answersArea) &&
         !screen->toolbar->tools->object->ActiveSelf();
}

void ExerciseWalkthroughs::ShowWalkthroughsForCurrentQuestion() { questionWalkthroughs = ShowWhenQuestionVisible(); }

Routine ExerciseWalkthroughs::ShowWhenQuestionVisible() {
  co_await Until([this] { return IsQuestionVisible(); });
  if (skipButton->ActiveSelf()) {
    if (Walkthrough::IsCompleted("skipButton")) lessons::SyncCompletedFlag("skipButton", "walkthroughlearningZone");
    else AddSkipButtonWalkthroughToQueue();
  }
  if (exampleResizer->object->IsActive() && showExampleFrameWalkthrough) AddExampleFrameTapResizeWalkthroughToQueue();
}

// --- While a lesson is open

bool ExerciseWalkthroughs::IsExampleWalkthroughOpen() const {
  return screen->showingWalkthrough && showExampleFrameWalkthrough;
}

int ExerciseWalkthroughs::TakeWalkthroughSeconds() { return std::exchange(excessTimeTaken, 0); }

void ExerciseWalkthroughs::BeginWalkthrough(SceneObject& control, float pulseScale) {
  screen->showingWalkthrough = true;
  pulsingControl = &control;
  pulse = Tweens::ScaleTo(control, pulseScale, 0.4f).Loop(-1, true);
  stopperRemoval.Stop();
  answersStopper->SetActive(screen->InAssessment());
  screen->DisableAllKeypadsAndKeyboards();
}

void ExerciseWalkthroughs::EndWalkthrough() {
  pulse.Stop();
  // Keeps the answers covered briefly, because one may be where "Next" has just been. In the placement, the child only
  // gets one try.
  if (screen->showingWalkthrough && answersStopper->ActiveSelf()) {
    TweenSequence wait(this);
    wait.Wait(0.8f).Then(this, [this] { answersStopper->SetActive(false); });
    stopperRemoval = wait;
  }
  if (pulsingControl) std::exchange(pulsingControl, nullptr)->SetScale(1);
  exampleResizer->EnableInput(true, true);
  exampleDragger->EnableInput(true);
  helpButton->onClick.RemoveListenersOf(walkthrough.Get());
  if (std::exchange(screen->showingWalkthrough, false) && !screen->IsHelpMenuOpen())
    screen->EnableAllKeypadsAndKeyboards();
}

// Called when the child has given an answer during the lesson, or has opened the help menu or the drawer. The lesson
// isn't marked as completed, so it will be shown again.
void ExerciseWalkthroughs::CancelWalkthroughs() {
  questionWalkthroughs.Stop();
  helpWalkthrough.Stop();
  walkthrough->CancelAll();
  EndWalkthrough();
}

// --- Skip. The time spent on its lesson doesn't count as time spent on the question.

void ExerciseWalkthroughs::AddSkipButtonWalkthroughToQueue() {
  auto end = [this] {
    excessTimeTaken += int(Clock::Now() - timeWalkthroughStarted);
    EndWalkthrough();
  };
  auto begin = [this] {
    timeWalkthroughStarted = Clock::Now();
    BeginWalkthrough(*skipButton, 1.1f);
  };
  walkthrough->AddToWalkthroughQueue({.id = "skipButton",
                                      .objectsToHighlight = {skipButton},
                                      .onDismiss = {this, end},
                                      .onShow = {this, begin},
                                      .dismissWithTouchstopper = true,
                                      .tooltipMessageText = Terms::walkthroughSkipButton(),
                                      .tooltipTitleText = Terms::walkthroughTitleSkipButton()});
}

// --- The worked example

// The knobs stick out beyond the corners of the example's frame.
std::vector<Ref<SceneObject>> ExerciseWalkthroughs::ExampleWithHandles() const {
  return {exampleFrame, exampleResizer->disc, exampleDragger->disc};
}

void ExerciseWalkthroughs::AddExampleFrameTapResizeWalkthroughToQueue() {
  auto end = [this] {
    EndWalkthrough();
    AddExampleFrameDragWalkthroughToQueue();
  };
  auto begin = [this] {
    BeginWalkthrough(*exampleResizer->object, 1.2f);
    exampleResizer->EnableInput(false, true);
    exampleDragger->EnableInput(false);
    helpButton->onClick.Add(walkthrough.Get(), [this] { CancelWalkthroughs(); });  // or the lesson would cover the help
  };
  walkthrough->AddToWalkthroughQueue({.id = "exampleFrame",
                                      .tooltipTarget = exampleResizer->disc,
                                      .objectsToHighlight = ExampleWithHandles(),
                                      .onDismiss = {this, end},
                                      .onShow = {this, begin},
                                      .tooltipMessageText = Terms::walkthroughExampleFrameClickArrow(),
                                      .tooltipTitleText = Terms::walkthroughTitleExampleFrame()});
}

void ExerciseWalkthroughs::AddExampleFrameDragWalkthroughToQueue() {
  auto end = [this] {
    showExampleFrameWalkthrough = false;
    EndWalkthrough();
  };
  auto begin = [this] {
    BeginWalkthrough(*exampleDragger->object, 1.2f);
    exampleResizer->EnableInput(false, false);
    helpButton->onClick.Add(walkthrough.Get(), [this] { CancelWalkthroughs(); });  // or the lesson would cover the help
  };
  walkthrough->AddToWalkthroughQueue({.id = "exampleFrame",
                                      .tooltipTarget = exampleDragger->disc,
                                      .objectsToHighlight = ExampleWithHandles(),
                                      .onDismiss = {this, end},
                                      .onShow = {this, begin},
                                      .tooltipMessageText = Terms::walkthroughExampleFrameMovePicture(),
                                      .tooltipTitleText = Terms::walkthroughTitleExampleFrameMove()});
}

// --- Help. Opening the help menu ends its lesson.

void ExerciseWalkthroughs::ShowHelpWalkthroughIfRequired() {
  if (lessons::SyncCompletedFlag("helpMenuExplanation", "helpMenuExplanation")) return;
  help->SetActive(true);
  helpWalkthrough = ShowHelpMenuWalkthrough();
}

Routine ExerciseWalkthroughs::ShowHelpMenuWalkthrough() {
  co_await Until(lessons::IsLoadingIndicatorHidden);
  if (screen->questionData.question_type == "ws") co_return;
  helpButton->onClick.Add(walkthrough.Get(), [this] { walkthrough->Dismiss(false); });
  walkthrough->AddToWalkthroughQueue({.id = "helpMenuExplanation",
                                      .tooltipTarget = helpButton->object,
                                      .objectsToHighlight = {help},
                                      .nextAction = {this, [this] { helpButton->Press(); }},
                                      .onDismiss = {this, [this] { EndWalkthrough(); }},
                                      .onShow = {this, [this] { BeginWalkthrough(*helpButton->object, 1.2f); }},
                                      .delayInSeconds = 0.1f,
                                      .tooltipMessageText = Terms::walkthroughOpenHint(),
                                      .tooltipTitleText = Terms::walkthroughTitleOpenHelpOptions()});
  if (!screen->helpMenu->explanationButton->object->ActiveSelf())
    StoredSettings::SetNumber(lessons::StudentSettingKey("helpMenuExplanation"), 1);
  showExampleFrameWalkthrough = false;
}
