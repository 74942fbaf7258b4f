#include "travels/map/Map.h"

#include <algorithm>

#include "engine/objects/Stage.h"

COMPONENT(Map)

void Map::OnEnable() { Input::AllowSecondFinger(true); }
void Map::OnDisable() { Input::AllowSecondFinger(false); }

void Map::Update() {
  if (Stage::Size() == screenDimensions) return;
  SetDefaultMapScale();
  object->SetPositionInWorldUnits(GetGlobalMapPositionWithinCanvasBounds(object->PositionInWorldUnits(), 1));
}

void Map::SetDefaultMapScale() {
  screenDimensions = Stage::Size();
  const float covering = std::max(Frame().Width() / object->Width(), Frame().Height() / object->Height());
  if (covering > 1) defaultMapScale = covering;
  if (object->Scale().x < defaultMapScale) object->SetScale(defaultMapScale);
  zoomOutButton->SetPressable(object->Scale().x > defaultMapScale);
}

Vec2 Map::GetGlobalMapPositionWithinCanvasBounds(Vec2 position, float scaleFactor) const {
  const float unit = Stage::CanvasUnitsPerWorldUnit();
  const Vec2 bottomLeft = Frame().Corners()[0] / unit, topRight = Frame().Corners()[2] / unit;
  const Vec2 half = object->Size() * object->Scale() * (scaleFactor / 2 / unit);
  return {std::min(std::max(position.x, topRight.x - half.x), bottomLeft.x + half.x),
          std::min(std::max(position.y, topRight.y - half.y), bottomLeft.y + half.y)};
}

Vec2 Map::PositionCentredOn(Vec2 place, float scale) const {
  const Vec2 centred = Frame().PositionInWorldUnits() - place * (scale / Stage::CanvasUnitsPerWorldUnit());
  return GetGlobalMapPositionWithinCanvasBounds(centred, scale / object->Scale().x);
}

// --- Zooming

float Map::ScaleAfterZoom(float zoomFactor) const {
  return std::max(defaultMapScale, std::min(object->Scale().x * zoomFactor, maxMapScale));
}

// Returns the map's position after zooming to `scale`. The centre of the canvas keeps showing the same place.
Vec2 Map::PositionAtScale(float scale) const {
  const float ratio = scale / object->Scale().x;
  const Vec2 middle = Frame().PositionInWorldUnits();
  return GetGlobalMapPositionWithinCanvasBounds(middle + (object->PositionInWorldUnits() - middle) * ratio, ratio);
}

void Map::UpdateZoomButtonsForScale(float scale) {
  constexpr float rounding = 0.002f;  // 1.5 × 0.667 is not quite 1
  zoomOutButton->SetPressable(scale > defaultMapScale + rounding);
  zoomInButton->SetPressable(scale < maxMapScale);
}

void Map::Zoom(float scaleFactor) {
  if (!interactionEnabled) return;
  const float scale = ScaleAfterZoom(scaleFactor);
  UpdateZoomButtonsForScale(scale);
  Tweens::StopTweensOf(*object);
  Tweens::MoveTo(*object, PositionAtScale(scale), 0.25f).With(Ease::Linear);
  Tweens::ScaleTo(*object, scale, 0.25f).With(Ease::Linear);
}

void Map::PinchZoom(float touchesDistance) {
  const float previous = previousTouchesDistance.value_or(touchesDistance);
  float factor = 1 + std::abs(touchesDistance - previous) * 0.05f / fivePercentScale;
  if (touchesDistance < previous) factor = 1 / factor;
  if (factor > 0.99f && factor < 1.01f) return;  // wait until small changes add up

  const float scale = ScaleAfterZoom(factor);
  UpdateZoomButtonsForScale(scale);
  object->SetPositionInWorldUnits(PositionAtScale(scale));
  object->SetScale(scale);
  previousTouchesDistance = touchesDistance;
}

// --- Fingers

void Map::OnBeginDrag(const PointerEvent& event) {
  std::erase_if(touches, [&](const Touch& touch) { return touch.finger == event.finger; });
  if (touches.size() < 2) touches.push_back({event.finger, event.positionInWorldUnits});
  allowMapMoving = touches.size() < 2;
  dragOffset.reset();
}

void Map::OnDrag(const PointerEvent& event) {
  if (!interactionEnabled) return;
  if (touches.size() == 1 && allowMapMoving) return Pan(event);
  if (touches.size() < 2) return;
  for (Touch& touch : touches)
    if (touch.finger == event.finger) touch.positionInWorldUnits = event.positionInWorldUnits;
  const float distance = Distance(touches[0].positionInWorldUnits, touches[1].positionInWorldUnits);
  if (previousTouchesDistance) PinchZoom(distance);
  else previousTouchesDistance = distance;
}

void Map::Pan(const PointerEvent& event) {
  if (!dragOffset) dragOffset = object->PositionInWorldUnits() - event.positionInWorldUnits;
  object->SetPositionInWorldUnits(GetGlobalMapPositionWithinCanvasBounds(event.positionInWorldUnits + *dragOffset, 1));
}

void Map::OnEndDrag(const PointerEvent& event) {
  std::erase_if(touches, [&](const Touch& touch) { return touch.finger == event.finger; });
  if (touches.empty()) allowMapMoving = true;
  previousTouchesDistance.reset();
}
