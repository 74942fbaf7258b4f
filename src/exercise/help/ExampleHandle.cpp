#include "exercise/help/ExampleHandle.h"

#include <algorithm>

#include "engine/objects/Stage.h"
#include "exercise/ExerciseManager.h"

COMPONENT(ExampleHandle)
COMPONENT(ExampleAreaDragger)

void ExampleHandle::LateUpdate() {
  const float scale = 1 / Frame().Scale().x;
  if (knob->Scale().x == scale) return;
  knob->SetScale(scale);
  object->SetSize(knob->Size() * scale);
}

Vec2 ExampleHandle::PositionClearOfTab(Vec2 middle, float scale) const {
  constexpr float discRadius = 32;  // the disc at the frame's corner sticks out
  const Rect tab = exerciseManager->toolbar->tab->object->CanvasBounds();
  const Vec2 halfSize = Frame().Size() * scale * 0.5f;
  const float leftEdge = middle.x - halfSize.x;
  const bool isHandleAboveTab = std::abs(leftEdge - tab.Centre().x) < tab.width / 2 + discRadius;
  if (!isHandleAboveTab) return middle;

  const float lowestY = tab.Top() + discRadius + halfSize.y;
  return {middle.x, std::max(middle.y, lowestY)};
}

void ExampleAreaDragger::OnBeginDrag(const PointerEvent& event) {
  dragOffset = Frame().Position() - event.pressPosition;
  if (enableInput && exerciseManager->showingWalkthrough) exerciseManager->walkthrough->Dismiss(false);
}

void ExampleAreaDragger::OnDrag(const PointerEvent& event) {
  if (!enableInput || !event.hit) return;
  const Vec2 middle = InScreenBounds(event.position + dragOffset);
  Frame().SetPosition(PositionClearOfTab(middle, Frame().Scale().x));
}

Vec2 ExampleAreaDragger::InScreenBounds(Vec2 middle) const {
  const Vec2 sizeWithMargin = Frame().Size() + Vec2(40, 40);
  const Vec2 lowest = sizeWithMargin * 0.5f * Frame().CanvasScale().x;
  const Vec2 highest = Stage::Size() - lowest;
  // Not std::clamp, because the frame may be larger than the screen.
  return {std::min(std::max(middle.x, lowest.x), highest.x), std::min(std::max(middle.y, lowest.y), highest.y)};
}
