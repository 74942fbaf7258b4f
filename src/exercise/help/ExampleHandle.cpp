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
  constexpr float discReach = 32;  // radius of the disc at the frame's corner
  const Rect tab = exerciseManager->toolbar->tab->object->CanvasBounds();
  const Vec2 half = Frame().Size() * scale * 0.5f;
  const bool isAboveTab = std::abs(middle.x - half.x - tab.Centre().x) < tab.width / 2 + discReach;
  return {middle.x, isAboveTab ? std::max(middle.y, tab.Top() + discReach + half.y) : middle.y};
}

void ExampleAreaDragger::OnBeginDrag(const PointerEvent& event) {
  dragOffset = Frame().Position() - event.pressPosition;
  if (enableInput && exerciseManager->showingWalkthrough) exerciseManager->walkthrough->Dismiss(false);
}

void ExampleAreaDragger::OnDrag(const PointerEvent& event) {
  if (enableInput && event.hit)
    Frame().SetPosition(PositionClearOfTab(InScreenBounds(event.position + dragOffset), Frame().Scale().x));
}

Vec2 ExampleAreaDragger::InScreenBounds(Vec2 middle) const {
  const Vec2 lowest = (Frame().Size() + Vec2(40, 40)) * 0.5f * Frame().WorldScale().x, highest = Stage::Size() - lowest;
  return {std::min(std::max(middle.x, lowest.x), highest.x), std::min(std::max(middle.y, lowest.y), highest.y)};
}
