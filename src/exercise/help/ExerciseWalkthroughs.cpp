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
  const bool isCompletedHere = IsStudentSettingOn(suffix);
  if (isCompletedHere) Walkthrough::MarkCompleted(id);
  return isCompletedHere;
}

}  // namespace lessons

void ExerciseWalkthroughs::SetUpWalkthroughs() {
  walkthrough->SetUpDismissAction();
  ListenToPointer(*answersStopper, PointerKind::Click, this, [this](const PointerEvent&) {
    if (!screen->showingWalkthrough) return;
    Input::IgnorePressesFor(0.3);  // a second tap would hit an answer
    walkthrough->Dismiss(false);
  });

  const bool isCompleted = lessons::SyncCompletedFlag("exampleFrame", "walkthroughexampleFrame");
  // Visitors only get a few questions, and we couldn't save that they have seen the lesson.
  const bool isForVisitors =
      BuildSettings::Instance->sampleQuestionsBuild || BuildSettings::Instance->previewExtrasBuild;
  showExampleFrameWalkthrough = !isCompleted && !isForVisitors;
}

// The drawer, or something opened from it, may still be open from the last question.
bool ExerciseWalkthroughs::IsQuestionVisible() const {
  const bool areToolsOpen = screen->toolbar->tools->object->ActiveSelf();
  return LoadingIndicator::IsHidden() && !areToolsOpen && !ModalBackdrop::Covers(*answersArea);
}

void ExerciseWalkthroughs::ShowWalkthroughsForCurrentQuestion() { questionWalkthroughs = ShowWhenQuestionVisible(); }

Routine ExerciseWalkthroughs::ShowWhenQuestionVisible() {
  co_await Until([this] { return IsQuestionVisible(); });
  if (skipButton->ActiveSelf()) {
    const bool knowsSkip = Walkthrough::IsCompleted("skipButton");
    if (!knowsSkip) AddSkipButtonWalkthroughToQueue();
    else lessons::SyncCompletedFlag("skipButton", "walkthroughlearningZone");  // for the child's other devices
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
  // In the placement, the child only gets one try, so a tap that's meant for the lesson mustn't hit an answer.
  stopperRemoval.Stop();
  answersStopper->SetActive(screen->InAssessment());
  screen->DisableAllKeypadsAndKeyboards();
}

void ExerciseWalkthroughs::EndWalkthrough() {
  const bool wasOpen = std::exchange(screen->showingWalkthrough, false);
  pulse.Stop();
  if (pulsingControl) pulsingControl->SetScale(1);
  pulsingControl = nullptr;

  if (wasOpen && answersStopper->ActiveSelf()) UncoverAnswersSoon();

  exampleResizer->EnableInput(true, true);
  exampleDragger->EnableInput(true);
  helpButton->onClick.RemoveListenersOf(walkthrough.Get());
  if (wasOpen && !screen->IsHelpMenuOpen()) screen->EnableAllKeypadsAndKeyboards();
}

// Keeps the answers covered briefly, because one may be where "Next" has just been.
void ExerciseWalkthroughs::UncoverAnswersSoon() {
  TweenSequence wait(this);
  wait.Wait(0.8f).Then(this, [this] { answersStopper->SetActive(false); });
  stopperRemoval = wait;
}

// Called when the child leaves the question, or opens the help menu or the drawer. A lesson that's open isn't marked as
// completed, so it will be shown again.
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

// The handles' discs stick out beyond the corners of the example's frame.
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

// The lesson's second step. After the first, the lesson already counts as completed for the next exercise, but in this
// one, it's shown again if the child leaves the question before the end.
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
  co_await Until(LoadingIndicator::IsHidden);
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

  // If the menu has no lesson to open, this counts as completed even if the child doesn't finish it.
  const bool hasLessonButton = screen->helpMenu->explanationButton->object->ActiveSelf();
  if (!hasLessonButton) StoredSettings::SetNumber(lessons::StudentSettingKey("helpMenuExplanation"), 1);
  showExampleFrameWalkthrough = false;  // this exercise has had its lesson
}
