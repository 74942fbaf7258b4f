// The tours of the learning zone: one on the first visit after an exercise, and one for the first streak saver.
#include <algorithm>

#include "core/BuildSettings.h"
#include "core/helpers/StringExtensions.h"
#include "engine/storage/StoredSettings.h"
#include "engine/values/Log.h"
#include "learningzone/LearningZone.h"
#include "learningzone/path/LZUpcomingExercise.h"
#include "localisation/ILocalizationManager.h"
#include "localisation/Terms.h"
#include "state/ExerciseNames.h"
#include "state/SceneParameters.h"
#include "state/document/CurrentStateManager.h"

static bool AreWalkthroughsDisabled() {
  if (BuildSettings::Instance->disableWalkthroughs) Log::Info("Pretending to do a walkthrough...");
  return BuildSettings::Instance->disableWalkthroughs;
}

// How far a highlighted object may grow on each side. The tour dims the screen except for a small gap around the
// object.
static constexpr float pulseMargin = 18;

static void StartPulsing(SceneObject& object, float scale, const char* id) {
  const float maxScale = 1 + 2 * pulseMargin / object.Width();
  Tweens::ScaleTo(object, std::min(scale, maxScale), 0.4f).Loop(-1, true).Id(id).WhenStopped(&object, [&object] {
    object.SetScale(1);
  });
}

static Ref<Button> ButtonOf(const Ref<SceneObject>& object) { return object->GetInSubtree<Button>(true); }

void LearningZone::DismissActiveWalkthrough() {
  if (walkthrough->object->IsActive()) walkthrough->Dismiss(false);
}

// --- The first visit

Task<void> LearningZone::ShowRequiredWalkthroughs() {
  co_await Until([this] { return CanShowMessages(); });
  if (SceneParameters::navigatingFrom == "LinkParent") co_return;
  const Json completed = CurrentStateManager::GetJsonProperty(StateKeys::walkthroughsCompleted);
  if (completed.Has("learningZone")) co_return;
  // The tour was completed on this device, but the child's document doesn't say so yet.
  if (Walkthrough::IsCompleted("learningZone")) co_return Walkthrough::MarkCompleted("learningZone");
  const bool hasWorked = !completedExercises.empty() && completedExercises.back()->Get<LearningZoneActivity>();
  if (!hasWorked || AreWalkthroughsDisabled()) co_return;
  ShowLearningZoneWalkthrough();
}

void LearningZone::ShowLearningZoneWalkthrough() {
  std::vector<Ref<SceneObject>> nodes = availableExercises;
  std::erase_if(nodes, [](const Ref<SceneObject>& node) {
    return !node || node->Get<LZUpcomingExercise>()->exercise == ExerciseNames::addAnExtra;
  });
  if (nodes.empty() || !walkthrough->GetWalkthroughQueue().empty()) return;

  static constexpr char pulseId[] = "availableExercise";
  auto begin = [nodes] {
    for (const Ref<SceneObject>& node : nodes) {
      if (node) StartPulsing(*node, 1.1f, pulseId);
    }
  };
  auto end = [this] {
    Tweens::Stop(pulseId);
    ShowTargetGaugeStep();
  };
  // The path mustn't move during the tour.
  learningPath->scrollView->horizontal = false;
  walkthrough->onFinalDismiss = {this, [this] { learningPath->scrollView->horizontal = true; }};
  walkthrough->SetUpDismissAction();
  walkthrough->AddToWalkthroughQueue(
      {.id = "learningZone",
       .objectsToHighlight = nodes,
       .onDismiss = {this, end},
       .onShow = {this, begin},
       .dismissWithTouchstopper = true,
       .delayInSeconds = 1,
       .tooltipMessageText = nodes.size() > 1 ? Terms::walkthroughTapAnExercise() : Terms::walkthroughTapTheExercise(),
       .tooltipTitleText = Terms::walkthroughTitleBeginExercise()});
}

// Adds a step about a button. It ends when the child presses that button or the one in the speech bubble, which does
// the same.
void LearningZone::AddButtonStep(WalkthroughItem step, Ref<SceneObject> highlighted, float pulseScale,
                                 Callback<> onComplete) {
  const Ref<Button> button = ButtonOf(highlighted);
  const std::string pulseId = highlighted->name;
  auto listener = std::make_shared<ListenerId>();  // shared, because `begin` sets it and `end` needs it
  auto begin = [=, this] {
    *listener = button->onClick.Add(this, [this] { walkthrough->Dismiss(false); });
    StartPulsing(*highlighted, pulseScale, pulseId.c_str());
  };
  auto end = [=] {
    Tweens::Stop(pulseId);
    if (button) button->onClick.Remove(*listener);  // the button may have been destroyed since
    onComplete.Call();
  };

  step.tooltipTarget = highlighted;
  step.objectsToHighlight = {highlighted};
  step.tooltipArrowDirection = Tooltip::ArrowDirection::Left;
  step.nextAction = {this, [=] { button->Press(); }};
  step.onShow = {this, begin};
  step.onDismiss = {this, end};
  walkthrough->AddToWalkthroughQueue(step);
}

void LearningZone::ShowTargetGaugeStep() {
  targetOverviewButton->SetActive(true);
  AddButtonStep({.id = "learningZone",
                 .tooltipMessageText = Terms::walkthroughTargetGauge(),
                 .tooltipTitleText = Terms::walkthroughTitleTargetGauge()},
                targetOverviewButton, 1.05f, {this, [this] { ShowMenuStepAfterTarget(); }});
  DismissStepWhenDialogOpens();
}

// Ends the step if the child opens a dialog, because the dialog would be dimmed and behind the speech bubble.
Task<void> LearningZone::DismissStepWhenDialogOpens() {
  co_await Until([this] { return IsDialogOpen() || walkthrough->GetWalkthroughQueue().empty(); });
  DismissActiveWalkthrough();
}

// The previous step has usually opened the weekly target. Waits until that dialog has been closed.
Task<void> LearningZone::ShowMenuStepAfterTarget() {
  co_await NextFrame();  // the tap that ended the step may only open the dialog later in this frame
  co_await Until([this] { return CanShowMessages(); });
  const std::string term = "walkthroughOpenMainMenuExistingUser" + FirstToUpper(CurrentStateManager::GetProduct());
  AddButtonStep({.id = "learningZone",
                 .tooltipMessageText = ILocalizationManager::GetTranslation(term),
                 .tooltipTitleText = Terms::walkthroughTitleOpenMainMenu()},
                mainMenuButton->object, 1.2f, {});
  DismissStepWhenDialogOpens();
}

// --- The first streak saver

void LearningZone::ShowStreakSaverWalkthroughIfRequired() {
  if (AreWalkthroughsDisabled()) return;
  if (CurrentStateManager::GetJsonProperty(StateKeys::walkthroughsCompleted).Has("streakSaverPopup")) return;
  targetOverviewPopup->inStreakSaverWalkthrough = true;
  targetOverviewPopup->Show();
  Walkthrough::MarkCompleted("streakSaverPopup");  // only show it once, however it ends
  walkthrough->SetUpDismissAction();
  AddButtonStep({.id = "streakSaverPopup",
                 .delayInSeconds = 1,
                 .tooltipMessageText = Terms::messageYourStreakWillBeActivatedWhenYouTakeABreak(),
                 .tooltipTitleText = Terms::titleSaveYourStreak()},
                targetOverviewPopup->streakSaverButton->object, 1.1f, {});
  DismissStepWhenTargetCloses();
}

// Ends the step when the weekly target is closed, for example by a tap next to it. If the step continued, the speech
// bubble would point at nothing.
Task<void> LearningZone::DismissStepWhenTargetCloses() {
  co_await Until([this] { return targetOverviewPopup->object->IsActive(); });
  co_await Until([this] { return !targetOverviewPopup->object->IsActive(); });
  const auto& steps = walkthrough->GetWalkthroughQueue();
  if (!steps.empty() && steps.front().id == "streakSaverPopup") walkthrough->Dismiss(false);
}
