#include "travels/map/Map.h"

#include <algorithm>

#include "engine/objects/Stage.h"

COMPONENT(Map)

void Map::OnEnable() { Input::AllowSecondFinger(true); }
void Map::OnDisable() { Input::AllowSecondFinger(false); }

void Map::Update() {
  const bool isResized = Stage::Size() != screenDimensions;
  if (!isResized) return;
  SetDefaultMapScale();
  object->SetPositionInWorldUnits(GetGlobalMapPositionWithinCanvasBounds(object->PositionInWorldUnits()));
}

void Map::SetDefaultMapScale() {
  screenDimensions = Stage::Size();
  const float scaleToCoverFrame = std::max(Frame().Width() / object->Width(), Frame().Height() / object->Height());
  if (scaleToCoverFrame > 1) defaultMapScale = scaleToCoverFrame;
  if (object->Scale().x < defaultMapScale) object->SetScale(defaultMapScale);
  zoomOutButton->SetPressable(object->Scale().x > defaultMapScale);
}

// For one axis, returns the position of the map's centre that is nearest to `centre` and leaves no gap in the frame.
// The map's end has to be beyond the frame's end, and its start before the frame's start.
static float CentreWithoutGap(float centre, float halfSize, float frameStart, float frameEnd) {
  const float minCentre = frameEnd - halfSize;
  const float maxCentre = frameStart + halfSize;
  return std::min(std::max(centre, minCentre), maxCentre);
}

Vec2 Map::GetGlobalMapPositionWithinCanvasBounds(Vec2 position, float scaleFactor) const {
  const float unit = Stage::CanvasUnitsPerWorldUnit();
  const Vec2 bottomLeft = Frame().Corners()[0] / unit;
  const Vec2 topRight = Frame().Corners()[2] / unit;
  const Vec2 halfSize = object->Size() * object->Scale() * (scaleFactor / 2 / unit);
  return {CentreWithoutGap(position.x, halfSize.x, bottomLeft.x, topRight.x),
          CentreWithoutGap(position.y, halfSize.y, bottomLeft.y, topRight.y)};
}

Vec2 Map::PositionCentredOn(Vec2 place, float scale) const {
  const Vec2 centred = Frame().PositionInWorldUnits() - place * (scale / Stage::CanvasUnitsPerWorldUnit());
  return GetGlobalMapPositionWithinCanvasBounds(centred, scale / object->Scale().x);
}

// --- Zooming

float Map::ScaleAfterZoom(float zoomFactor) const {
  return std::max(defaultMapScale, std::min(object->Scale().x * zoomFactor, maxMapScale));
}

// Returns the map's position after zooming to `scale`. The centre of the canvas keeps showing the same place, unless
// that would leave a gap at the map's edge.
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
  if (!previousTouchesDistance) previousTouchesDistance = touchesDistance;
  const float change = touchesDistance - *previousTouchesDistance;
  const float enlargement = 1 + std::abs(change) * 0.05f / fivePercentScale;
  const float factor = change < 0 ? 1 / enlargement : enlargement;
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
  allowMapMoving = touches.size() < 2;  // after zooming, the map only moves again once both fingers have been lifted
  dragOffset.reset();
}

void Map::OnDrag(const PointerEvent& event) {
  if (!interactionEnabled) return;
  if (touches.size() == 1 && allowMapMoving) return Pan(event);
  if (touches.size() < 2) return;

  for (Touch& touch : touches)
    if (touch.finger == event.finger) touch.positionInWorldUnits = event.positionInWorldUnits;
  PinchZoom(Distance(touches[0].positionInWorldUnits, touches[1].positionInWorldUnits));
}

void Map::Pan(const PointerEvent& event) {
  if (!dragOffset) dragOffset = object->PositionInWorldUnits() - event.positionInWorldUnits;
  object->SetPositionInWorldUnits(GetGlobalMapPositionWithinCanvasBounds(event.positionInWorldUnits + *dragOffset));
}

void Map::OnEndDrag(const PointerEvent& event) {
  std::erase_if(touches, [&](const Touch& touch) { return touch.finger == event.finger; });
  if (touches.empty()) allowMapMoving = true;
  previousTouchesDistance.reset();
}
