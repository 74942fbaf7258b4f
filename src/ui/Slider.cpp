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
  if (wholeSteps) newValue = std::round(newValue);
  newValue = std::clamp(newValue, minimum, std::max(minimum, maximum));
  const bool isNew = newValue != value;
  value = newValue;
  PlaceHandle();
  if (isNew) onChange.Call(value);
}

// Sets anchors instead of a position, so that the handle is in the right place at any width.
void Slider::PlaceHandle() {
  const float fraction = FractionAt(value);
  handle->object->SetAnchors({fraction, handle->object->AnchorMin().y}, {fraction, handle->object->AnchorMax().y});
  if (fill) fill->SetAnchors(fill->AnchorMin(), {fraction, fill->AnchorMax().y});
}

float Slider::FractionAt(float someValue) const {
  return maximum > minimum ? (someValue - minimum) / (maximum - minimum) : 0;
}

Vec2 Slider::PositionOfValue(float someValue) const {
  const Rect box = track->LocalRect();
  const float x = box.Left() + FractionAt(someValue) * box.width;
  return track->LocalToCanvas().Point({x, box.Centre().y});
}

float Slider::ValueAt(Vec2 canvasPosition) const {
  const Rect box = track->LocalRect();
  const float fraction = (track->CanvasToLocal(canvasPosition).x - box.Left()) / box.width;
  return minimum + fraction * (maximum - minimum);
}

// Remembers how far the finger is from the middle of the handle, so that the handle doesn't jump to the finger.
void Slider::OnPointerDown(const PointerEvent& event) {
  const float touchedValue = ValueAt(event.position);
  const bool isOnHandle = event.hit && event.hit->IsInSubtreeOf(*handle->object);
  grip = isOnHandle ? value - touchedValue : 0;
  if (!isOnHandle) SetValue(touchedValue);
}

void Slider::OnDrag(const PointerEvent& event) {
  onDrag.Call();
  SetValue(ValueAt(event.position) + grip);
}
