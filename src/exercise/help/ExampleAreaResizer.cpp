#include "exercise/help/ExampleAreaResizer.h"

#include <algorithm>

#include "engine/tasks/Waits.h"
#include "exercise/ExerciseManager.h"
#include "localisation/Terms.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(ExampleAreaResizer)

static constexpr float resizingTime = 0.2f;

float ExampleAreaResizer::StartScale() const { return exerciseManager->exampleFramePosition->Scale().x; }

// Returns where the frame's centre has to be at this scale, so that its top right corner stays in place.
Vec2 ExampleAreaResizer::PositionAtScale(float scale) const {
  return Frame().LocalPosition() + Frame().Size() * (Frame().Scale().x - scale) * 0.5f;
}

void ExampleAreaResizer::MarkAsEnlarged(bool enlarged) {
  isEnlarged = enlarged;
  iconImage->SetPicture(enlarged ? shrinkSprite : growSprite);
}

// If the tooltip is open, it stays open, and says what a tap does now.
void ExampleAreaResizer::ResetResizeImage() {
  offsetAtFullSize = {};
  MarkAsEnlarged(false);
  UpdateToolTipText();
}

void ExampleAreaResizer::EnableInput(bool drag, bool tap) {
  enableDragToResize = drag;
  enableTapToResize = tap;
  if (!drag) touchStopper->SetActive(false);
}

// --- By a tap

void ExampleAreaResizer::ResizeOnClick() {
  if (!enableTapToResize) return;
  if (isEnlarged) ReturnToStartSize();
  else ExpandToMaxSize();
}

// Returns 0 at the start size and 1 at the full size.
float ExampleAreaResizer::GrowthFraction() const { return (Frame().Scale().x - StartScale()) / (1 - StartScale()); }

void ExampleAreaResizer::SetCurrentOffset(Vec2 offset) {
  offsetAtFullSize = GrowthFraction() > 0 ? offset / GrowthFraction() : Vec2();
}

// The frame's top right corner doesn't move, apart from the offset that keeps the frame on screen. That offset grows
// and shrinks with the frame, so the frame never leaves the screen, and a second tap can take over at any point.
Tween ExampleAreaResizer::ResizeTo(float scale) {
  exerciseManager->walkthrough->object->SetActive(false);
  Tweens::StopTweensOf(Frame());

  Vec2 position = PositionAtScale(scale) - CurrentOffset();  // with the top right corner in its usual place
  const bool isGrowing = scale > StartScale();
  if (isGrowing) {
    const Vec2 positionOnScreen = Frame().Position() + position - Frame().LocalPosition();
    offsetAtFullSize = OffsetOntoScreen(positionOnScreen, scale);
    position += offsetAtFullSize;
  }
  Tweens::MoveLocalTo(Frame(), position, resizingTime);
  return Tweens::ScaleTo(Frame(), scale, resizingTime);
}

void ExampleAreaResizer::ExpandToMaxSize() {
  MarkAsEnlarged(true);
  HideToolTipImmediately();
  ResizeTo(1).Then(this, [this] {
    ShowToolTip(GetToolTipLocalization(/*makeBigger=*/false), /*isNewExample=*/false);
    exerciseManager->walkthrough->Dismiss(false);
  });
}

void ExampleAreaResizer::ReturnToStartSize() {
  MarkAsEnlarged(false);
  HideToolTip(/*endingWalkthrough=*/true);
  ResizeTo(StartScale()).Then(this, [this] { exerciseManager->walkthrough->Dismiss(false); });
}

// Returns how far to move a frame with this centre and scale so that all of it is on the screen, with a small margin.
// It only grows to the left and downwards, so these are the only edges to check.
Vec2 ExampleAreaResizer::OffsetOntoScreen(Vec2 middle, float scale) const {
  constexpr float halfWithMargin = 0.52f;  // of the frame's size
  const Vec2 size = Frame().Size() * scale;
  const bool isBeyondLeft = middle.x < size.x / 2;
  const bool isBeyondBottom = middle.y < size.y / 2;
  Vec2 middleOnScreen = middle;
  if (isBeyondLeft) middleOnScreen.x = size.x * halfWithMargin;
  if (isBeyondBottom) middleOnScreen.y = size.y * halfWithMargin;
  return PositionClearOfTab(middleOnScreen, scale) - middle;
}

// --- By a drag

void ExampleAreaResizer::OnBeginDrag(const PointerEvent&) {
  if (!enableDragToResize) return;
  Tweens::StopTweensOf(Frame());
  touchStopper->SetActive(true);
  constexpr int topRight = 2;
  oppositeCorner = Frame().Corners()[topRight];
  if (exerciseManager->showingWalkthrough) exerciseManager->walkthrough->object->SetActive(false);
}

void ExampleAreaResizer::OnDrag(const PointerEvent& event) {
  if (!IsResizing()) return;

  const Vec2 wantedSize = oppositeCorner - event.position;
  const float widthScale = std::abs(wantedSize.x) / Frame().Width();
  const float heightScale = std::abs(wantedSize.y) / Frame().Height();
  const float scale = std::min(std::max({widthScale, heightScale, StartScale()}), 1.f);
  Frame().SetLocalPosition(PositionAtScale(scale));
  Frame().SetScale(scale);
  MarkAsEnlarged(scale > StartScale());
  UpdateToolTipText();
}

void ExampleAreaResizer::OnEndDrag(const PointerEvent& event) {
  // If the handle can only be tapped, a drag that ends on it counts as a tap.
  const bool endsOnHandle = event.hit && event.hit->IsInSubtreeOf(*object);
  if (!enableDragToResize && endsOnHandle) return ResizeOnClick();
  if (!IsResizing()) return;
  touchStopper->SetActive(false);

  const Vec2 position = Frame().Position();
  const Vec2 offset = OffsetOntoScreen(position, Frame().Scale().x);
  SetCurrentOffset(offset);
  if (offset != Vec2()) Tweens::MoveToCanvasPosition(Frame(), position + offset, resizingTime);
  if (exerciseManager->showingWalkthrough) exerciseManager->walkthrough->Dismiss(false);
}

// If the handle is hidden during a drag, OnEndDrag isn't called.
void ExampleAreaResizer::OnDisable() {
  if (touchStopper) touchStopper->SetActive(false);
  if (toolTip) HideToolTipImmediately();
}

// --- The tooltip. From the age of 8, children don't see it again once it has told them how to shrink the frame.

std::string ExampleAreaResizer::GetToolTipLocalization(bool makeBigger) {
  return makeBigger ? Terms::labelTapToMakeBigger() : Terms::labelTapToMakeSmaller();
}

void ExampleAreaResizer::UpdateToolTipText() {
  toolTip->GetInSubtree<Text>(true)->SetText(GetToolTipLocalization(!isEnlarged));
}

void ExampleAreaResizer::ShowToolTip(const std::string& message, bool isNewExample) {
  HideToolTipImmediately();
  if (isNewExample) toolTipWalkthroughEnded = false;
  const bool isYoung = CurrentStateManager::GetActualAge() < 8;
  const bool knowsToolTip = CurrentStateManager::GetJsonProperty("exampleFrameToolTipShown", productSection, false);
  const bool needsToolTip = isYoung || !knowsToolTip;
  // Until the child has completed the lesson about the frame, the lesson explains the handle.
  const bool hadLesson = CurrentStateManager::GetJsonProperty(StateKeys::walkthroughsCompleted).Has("exampleFrame");
  if (!needsToolTip || !hadLesson || toolTipWalkthroughEnded) return;

  toolTip->GetInSubtree<Text>(true)->SetText(message);
  toolTipShowing = ShowToolTipFor(isYoung ? 10 : 5);
  const bool hasJustEnlarged = !isNewExample;
  if (hasJustEnlarged && !knowsToolTip)
    CurrentStateManager::SetJsonProperty("exampleFrameToolTipShown", true, productSection);
}

Routine ExampleAreaResizer::ShowToolTipFor(float seconds) {
  toolTip->SetScale(0);
  toolTip->SetActive(true);
  co_await Seconds(1);
  co_await Tweens::ScaleTo(*toolTip, 1.1f, 0.2f);
  co_await Tweens::ScaleTo(*toolTip, 1, 0.1f);
  co_await Seconds(seconds);
  co_await Tweens::ScaleTo(*toolTip, 0, 0.2f);
  toolTip->SetActive(false);
}

void ExampleAreaResizer::HideToolTip(bool endingWalkthrough) {
  if (!toolTip->ActiveSelf()) return;
  toolTipShowing.Stop();
  Tweens::StopTweensOf(*toolTip);
  Tweens::ScaleTo(*toolTip, 0, 0.2f).Then(this, [this] { toolTip->SetActive(false); });
  toolTipWalkthroughEnded |= endingWalkthrough;
}

void ExampleAreaResizer::HideToolTipImmediately() {
  toolTipShowing.Stop();
  Tweens::StopTweensOf(*toolTip);
  toolTip->SetActive(false);
}

void ExampleAreaResizer::LateUpdate() {
  ExampleHandle::LateUpdate();
  if (!toolTip->ActiveSelf()) return;
  Vec2 position = toolTipPositionGuide->Position();
  // In a short window, a large frame could push the tooltip off screen.
  position.y = std::max(position.y, toolTip->Height() / 2);
  const bool hasMoved = Distance(toolTip->Position(), position) > 0.01f;  // more than a rounding error
  if (hasMoved) toolTip->SetPosition(position);
}
