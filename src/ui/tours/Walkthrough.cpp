#include "ui/tours/Walkthrough.h"

#include "core/BuildSettings.h"
#include "engine/objects/Stage.h"
#include "engine/storage/StoredSettings.h"
#include "engine/ui/Layout.h"
#include "engine/values/Log.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(Walkthrough)

static constexpr float marginAroundHighlight = 20;

// --- Finished steps

static std::string SettingKey(const std::string& id) {
  const std::string child = UserManager::student ? std::to_string(UserManager::student->id) : "";
  return child + "walkthrough" + id;
}

bool Walkthrough::IsCompleted(const std::string& id) {
  const bool isKnownToDevice = StoredSettings::GetNumber(SettingKey(id)) != 0;
  return isKnownToDevice || CurrentStateManager::GetJsonProperty(StateKeys::walkthroughsCompleted).Has(id);
}

void Walkthrough::MarkCompleted(const std::string& id) {
  Json completed = CurrentStateManager::GetJsonProperty(StateKeys::walkthroughsCompleted);
  if (!completed.IsObject()) completed = Json::Object();
  completed.Set(id, true);
  CurrentStateManager::SetJsonProperty(StateKeys::walkthroughsCompleted, completed);
  UserManager::SaveStudentSoon();
}

// --- The queue

void Walkthrough::SetUpDismissAction() {
  dismissAction = {this, [this] { Dismiss(/*fadeOut=*/false); }};
}

void Walkthrough::AddToWalkthroughQueue(WalkthroughItem item) {
  if (BuildSettings::Instance->disableWalkthroughs) return Log::Info("Pretending to do a walkthrough...");
  if (item.objectsToHighlight.empty()) return;
  if (!item.nextAction) item.nextAction = dismissAction;
  walkthroughQueue.push_back(std::move(item));
  const bool isFirst = walkthroughQueue.size() == 1;
  if (isFirst) ShowNextWalkthrough(/*resetOverlay=*/true);
}

void Walkthrough::Dismiss(bool fadeOut) {
  if (walkthroughQueue.empty()) return;
  const WalkthroughItem finished = walkthroughQueue.front();
  if (!finished.id.empty()) {
    MarkCompleted(finished.id);
    StoredSettings::SetNumber(SettingKey(finished.id), 1);  // on the device, in case the child's document is lost
  }
  EndStep(finished, fadeOut);
}

void Walkthrough::CancelAll() {
  delay.Stop();
  overlaySequence.Stop();
  walkthroughQueue.clear();
  object->SetActive(false);
}

// `onDismiss` may queue the next step, so it's called before the queue is checked.
void Walkthrough::EndStep(const WalkthroughItem& step, bool fadeOut) {
  delay.Stop();
  overlaySequence.Stop();
  if (fadeOut) FadeOut();
  else object->SetActive(false);

  step.onDismiss.Call();
  const bool wasCancelled = walkthroughQueue.empty();  // by the callback
  if (wasCancelled) return;
  walkthroughQueue.pop_front();
  if (walkthroughQueue.empty()) return onFinalDismiss.Call();
  // Without a pause, the panels slide straight from this step's cut-out to the next one.
  const bool followsAtOnce = walkthroughQueue.front().delayInSeconds == 0;
  ShowNextWalkthrough(/*resetOverlay=*/!followsAtOnce);
}

void Walkthrough::FadeOut() {
  auto group = object->GetOrAdd<Group>();
  fading = Tweens::Number(*group, group->Opacity(), 0, 0.3f, [group](float opacity) { group->SetOpacity(opacity); });
  fading.Then(this, [this] { object->SetActive(false); });
}

// --- A step

// Puts the panels at the edges, with the cut-out around the whole screen.
void Walkthrough::MoveOverlayOffScreen() {
  overlayLeft->SetAnchors({0, 0}, {0, 1});
  overlayRight->SetAnchors({1, 0}, {1, 1});
  overlayTop->SetAnchors({0, 1}, {1, 1});
  overlayBottom->SetAnchors({0, 0}, {1, 0});
  roundCorners->SetAnchors({0, 0}, {1, 1});
}

void Walkthrough::ShowNextWalkthrough(bool resetOverlay) {
  fading.Stop();
  object->SetActive(true);
  object->GetOrAdd<Group>()->SetOpacity(1);
  if (resetOverlay) MoveOverlayOffScreen();
  tooltip->object->SetActive(false);
  touchStopper->object->SetActive(true);
  touchStopper->onClick.RemoveAllListeners();
  animationTime = 0.5f;
  screenDimensions = Stage::Size();

  TweenSequence wait(this);
  wait.Wait(walkthroughQueue.front().delayInSeconds).Then(this, [this] { BeginStep(); });
  delay = wait;
}

// Returns the area around all highlighted objects, with a margin, as fractions of the screen.
static Rect CutOutAround(const std::vector<Ref<SceneObject>>& objects) {
  const Vec2 screen = Stage::Size();
  float left = 1, bottom = 1, right = 0, top = 0;
  for (const Ref<SceneObject>& object : objects) {
    const Vec2 margin = object->CanvasScale() * marginAroundHighlight;
    for (Vec2 corner : object->Corners()) {
      left = std::min(left, (corner.x - margin.x) / screen.x);
      bottom = std::min(bottom, (corner.y - margin.y) / screen.y);
      right = std::max(right, (corner.x + margin.x) / screen.x);
      top = std::max(top, (corner.y + margin.y) / screen.y);
    }
  }
  // Leave out what is beyond the edges of the screen.
  return Rect::FromEdges(std::max(0.f, left), std::max(0.f, bottom), std::min(1.f, right), std::min(1.f, top));
}

void Walkthrough::BeginStep() {
  const bool isShown = AlignStep(/*fadeIn=*/true);
  if (!isShown) return;
  const Callback<> onShow = walkthroughQueue.front().onShow;  // a copy, because it may end the step
  onShow.Call();
}

// Puts the overlay and the bubble around the highlighted objects. A redraw of the screen may have destroyed some of
// them. If none are left, returns false, and ends the step without marking it as done, so that it's shown another time.
bool Walkthrough::AlignStep(bool fadeIn) {
  WalkthroughItem& step = walkthroughQueue.front();
  std::erase_if(step.objectsToHighlight, [](const Ref<SceneObject>& highlighted) { return !highlighted; });
  if (step.objectsToHighlight.empty()) {
    EndStep(WalkthroughItem(step), /*fadeOut=*/false);
    return false;
  }

  LayoutNow(Stage::Scene());
  const Rect cutOut = CutOutAround(step.objectsToHighlight);
  AnimateOverlayAround(cutOut);
  ShowTooltipAt(cutOut, step, fadeIn);
  return true;
}

// Slides in four dark panels around the cut-out. The left and right ones are as high as the screen, and the others fit
// between them.
void Walkthrough::AnimateOverlayAround(const Rect& cutOut) {
  const float left = cutOut.Left(), right = cutOut.Right();
  const float bottom = cutOut.Bottom(), top = cutOut.Top();
  TweenSequence frame(this);
  frame.Append(Tweens::AnchorsTo(*overlayLeft, {0, 0}, {left, 1}, animationTime));
  frame.Join(Tweens::AnchorsTo(*overlayRight, {right, 0}, {1, 1}, animationTime));
  frame.Join(Tweens::AnchorsTo(*overlayTop, {left, top}, {right, 1}, animationTime));
  frame.Join(Tweens::AnchorsTo(*overlayBottom, {left, 0}, {right, bottom}, animationTime));
  frame.Join(Tweens::AnchorsTo(*roundCorners, {left, bottom}, {right, top}, animationTime));
  frame.Then(this, [this] { UpdateTouchStopper(); });
  overlaySequence = frame;
}

// Until the panels are in place, the touch stopper takes all touches. Then it only stays for steps that end with a tap
// anywhere.
void Walkthrough::UpdateTouchStopper() {
  const bool endsWithTapAnywhere = walkthroughQueue.front().dismissWithTouchstopper;
  touchStopper->onClick.RemoveAllListeners();
  if (endsWithTapAnywhere) touchStopper->onClick.Add(this, [this] { Dismiss(/*fadeOut=*/false); });
  else touchStopper->object->SetActive(false);
}

void Walkthrough::ShowTooltipAt(const Rect& cutOut, const WalkthroughItem& step, bool fadeIn) {
  Ref<SceneObject> target = step.tooltipTarget;
  Ref<SceneObject> temporaryTarget;  // covers everything that is highlighted
  if (!target) {
    temporaryTarget = SceneObject::Create("Highlight", object.Get());
    temporaryTarget->SetAnchors({cutOut.Left(), cutOut.Bottom()}, {cutOut.Right(), cutOut.Top()});
    temporaryTarget->SetSizeDelta({});
    temporaryTarget->SetAnchoredPosition({});
    target = temporaryTarget;
  }
  tooltip->ShowTooltip(target, step.tooltipArrowDirection, step.tooltipMessageText, step.tooltipTitleText, fadeIn,
                       step.nextAction, step.showNextButton);
  if (temporaryTarget) Destroy(*temporaryTarget);  // the bubble is in place by now
}

// If the device is rotated or the window is resized, the panels follow within the remaining animation time. They're
// updated for three frames, because a screen is only laid out at the end of a frame, and its content a frame later.
void Walkthrough::Update() {
  constexpr int framesUntilLaidOut = 3;
  if (screenDimensions != Stage::Size()) framesToRealign = framesUntilLaidOut;
  if (framesToRealign == 0) return;
  --framesToRealign;
  screenDimensions = Stage::Size();
  if (walkthroughQueue.empty() || delay.IsRunning()) return;

  const bool isAnimating = overlaySequence.IsRunning();
  animationTime = isAnimating ? std::max(0.f, animationTime - overlaySequence.Elapsed()) : 0;
  overlaySequence.Stop();
  AlignStep(/*fadeIn=*/false);
}
