#include "exercise/help/ExampleAreaResizer.h"

#include <algorithm>

#include "engine/tasks/Waits.h"
#include "exercise/ExerciseManager.h"
#include "localisation/Terms.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(ExampleAreaResizer)

float ExampleAreaResizer::StartScale() const { return exerciseManager->exampleFramePosition->Scale().x; }

Vec2 ExampleAreaResizer::PositionAtScale(float scale) const {
  return Frame().LocalPosition() + Frame().Size() * (Frame().Scale().x - scale) * 0.5f;
}

void ExampleAreaResizer::MarkAsEnlarged(bool enlarged) {
  isEnlarged = enlarged;
  iconImage->SetPicture(enlarged ? shrinkSprite : growSprite);
}

// If the tooltip is open, it stays open, and says what a tap does now.
void ExampleAreaResizer::ResetResizeImage() {
  pushed = {};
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
  if (enableTapToResize) isEnlarged ? ReturnToStartSize() : ExpandToMaxSize();
}

// Returns 0 at the start size and 1 at the full size.
float ExampleAreaResizer::GrowthFraction() const { return (Frame().Scale().x - StartScale()) / (1 - StartScale()); }

// The frame's top right corner doesn't move, apart from the push that keeps the frame on screen. The push grows and
// shrinks with the frame, so the frame never leaves the screen, and a second tap can take over at any point.
Tween ExampleAreaResizer::ResizeTo(float scale) {
  exerciseManager->walkthrough->object->SetActive(false);
  Tweens::StopTweensOf(Frame());
  Vec2 place = PositionAtScale(scale) - pushed * GrowthFraction();
  if (scale > StartScale()) {
    pushed = OffsetOntoScreen(Frame().Position() + place - Frame().LocalPosition(), scale);
    place += pushed;
  }
  Tweens::MoveLocalTo(Frame(), place, 0.2f);
  return Tweens::ScaleTo(Frame(), scale, 0.2f);
}

void ExampleAreaResizer::ExpandToMaxSize() {
  MarkAsEnlarged(true);
  HideToolTipImmediately();
  ResizeTo(1).Then(this, [this] {
    ShowToolTip(GetToolTipLocalization(false), false);
    exerciseManager->walkthrough->Dismiss(false);
  });
}

void ExampleAreaResizer::ReturnToStartSize() {
  MarkAsEnlarged(false);
  HideToolTip(true);
  ResizeTo(StartScale()).Then(this, [this] { exerciseManager->walkthrough->Dismiss(false); });
}

// The frame only grows to the left and downwards, so these are the only edges to check.
Vec2 ExampleAreaResizer::OffsetOntoScreen(Vec2 middle, float scale) const {
  const Vec2 size = Frame().Size() * scale;
  const Vec2 onScreen(middle.x < size.x / 2 ? size.x * 0.52f : middle.x,
                      middle.y < size.y / 2 ? size.y * 0.52f : middle.y);
  return PositionClearOfTab(onScreen, scale) - middle;
}

// --- By a drag

void ExampleAreaResizer::OnBeginDrag(const PointerEvent&) {
  if (!enableDragToResize) return;
  Tweens::StopTweensOf(Frame());
  touchStopper->SetActive(true);
  oppositeCorner = Frame().Corners()[2];
  if (exerciseManager->showingWalkthrough) exerciseManager->walkthrough->object->SetActive(false);
}

void ExampleAreaResizer::OnDrag(const PointerEvent& event) {
  if (!touchStopper->ActiveSelf()) return;
  const Vec2 span = oppositeCorner - event.position;
  const float wanted =
      std::max({std::abs(span.x) / Frame().Width(), std::abs(span.y) / Frame().Height(), StartScale()});
  const float scale = std::min(wanted, 1.f);
  Frame().SetLocalPosition(PositionAtScale(scale));
  Frame().SetScale(scale);
  MarkAsEnlarged(scale > StartScale());
  UpdateToolTipText();
}

// If the handle can only be tapped, a drag that ends on it counts as a tap.
void ExampleAreaResizer::OnEndDrag(const PointerEvent& event) {
  if (!enableDragToResize && event.hit && event.hit->IsInSubtreeOf(*object)) return ResizeOnClick();
  if (!touchStopper->ActiveSelf()) return;
  touchStopper->SetActive(false);
  const Vec2 middle = Frame().Position(), push = OffsetOntoScreen(middle, Frame().Scale().x);
  pushed = GrowthFraction() > 0 ? push / GrowthFraction() : Vec2();
  if (push != Vec2()) Tweens::MoveToCanvasPosition(Frame(), middle + push, 0.2f);
  if (exerciseManager->showingWalkthrough) exerciseManager->walkthrough->Dismiss(false);
}

// If the handle is hidden during a drag, OnEndDrag isn't called.
void ExampleAreaResizer::OnDisable() {
  if (touchStopper) touchStopper->SetActive(false);
  if (toolTip) HideToolTipImmediately();
}

// --- The tooltip. From the age of 8, children who have enlarged the frame once don't see it again.

std::string ExampleAreaResizer::GetToolTipLocalization(bool makeBigger) {
  return makeBigger ? Terms::labelTapToMakeBigger() : Terms::labelTapToMakeSmaller();
}

void ExampleAreaResizer::UpdateToolTipText() {
  toolTip->GetInSubtree<Text>(true)->SetText(GetToolTipLocalization(!isEnlarged));
}

void ExampleAreaResizer::ShowToolTip(const std::string& message, bool startingWalkthrough) {
  HideToolTipImmediately();
  if (startingWalkthrough) toolTipWalkthroughEnded = false;
  const bool isYoung = CurrentStateManager::GetActualAge() < 8;
  const bool wasShown = CurrentStateManager::GetJsonProperty("exampleFrameToolTipShown", "versioned", false);
  const bool hadLesson = CurrentStateManager::GetJsonProperty(StateKeys::walkthroughsCompleted).Has("exampleFrame");
  if ((wasShown && !isYoung) || toolTipWalkthroughEnded || !hadLesson) return;

  toolTip->GetInSubtree<Text>(true)->SetText(message);
  toolTipShowing = ShowToolTipFor(isYoung ? 10 : 5);
  if (!startingWalkthrough && !wasShown)
    CurrentStateManager::SetJsonProperty("exampleFrameToolTipShown", true, "versioned");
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
  Vec2 place = toolTipPositionGuide->Position();
  place.y = std::max(place.y, toolTip->Height() / 2);  // in a short window, a large frame could push it off screen
  if (toolTip->ActiveSelf() && Distance(toolTip->Position(), place) > 0.01f) toolTip->SetPosition(place);
}
