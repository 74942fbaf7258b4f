#include "ui/Slider.h"

#include <algorithm>
#include <cmath>

COMPONENT(Slider)

void Slider::SetRange(float newMinimum, float newMaximum) {
  minimum = newMinimum;
  maximum = newMaximum;
  SetValue(value);
}

void Slider::SetWholeSteps(bool on) {
  wholeSteps = on;
  SetValue(value);
}

void Slider::SetValue(float newValue) {
  if (std::isnan(newValue)) newValue = minimum;
  newValue = std::clamp(wholeSteps ? std::round(newValue) : newValue, minimum, std::max(minimum, maximum));
  bool isNew = std::exchange(value, newValue) != newValue;
  PlaceHandle();
  if (isNew) onChange.Call(value);
}

// Sets anchors instead of a position, so that the handle is in the right place at any width.
void Slider::PlaceHandle() {
  float part = FractionAt(value);
  handle->object->SetAnchors({part, handle->object->AnchorMin().y}, {part, handle->object->AnchorMax().y});
  if (fill) fill->SetAnchors(fill->AnchorMin(), {part, fill->AnchorMax().y});
}

float Slider::FractionAt(float someValue) const {
  return maximum > minimum ? (someValue - minimum) / (maximum - minimum) : 0;
}

Vec2 Slider::PositionOfValue(float someValue) const {
  Rect way = track->LocalRect();
  return track->LocalToCanvas().Point({way.x + FractionAt(someValue) * way.width, way.Centre().y});
}

float Slider::ValueAt(Vec2 canvasPosition) const {
  Rect way = track->LocalRect();
  return minimum + (track->CanvasToLocal(canvasPosition).x - way.x) / way.width * (maximum - minimum);
}

// Remembers how far the finger is from the middle of the handle, so that the handle doesn't jump to the finger.
void Slider::OnPointerDown(const PointerEvent& event) {
  bool isOnHandle = event.hit && event.hit->IsInSubtreeOf(*handle->object);
  grip = isOnHandle ? value - ValueAt(event.position) : 0;
  if (!isOnHandle) SetValue(ValueAt(event.position));
}

void Slider::OnDrag(const PointerEvent& event) {
  onDrag.Call();
  SetValue(ValueAt(event.position) + grip);
}
