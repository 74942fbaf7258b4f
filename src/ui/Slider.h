// A handle that the child drags along a track, or moves by tapping the track.
//
//   <use template="ui/Slider" name="slider" maximum="12" wholeSteps="yes" drag="OnDrag" endDrag="OnEndDrag"/>
//
// The track runs from the minimum to the maximum. The handle's picture, size, scale and vertical position can be
// changed freely. While disabled, the slider ignores touches.
#pragma once

#include "engine/drawing/graphics/Image.h"
#include "engine/input/Pointer.h"

class Slider : public Component, public HandlesPointerDown, public HandlesDrag, public HandlesEndDrag {
 public:
  Ref<SceneObject> track;
  Ref<Image> handle;              // a child of the track
  OptionalRef<SceneObject> fill;  // also a child of the track, from its left end to the handle

  Event<float> onChange;  // called for changes by the child or by code
  Event<> onDrag;         // at every move, before the value changes
  Event<> onEndDrag;

  float Minimum() const { return minimum; }
  float Maximum() const { return maximum; }
  void SetRange(float newMinimum, float newMaximum);
  void SetMaximum(float newMaximum) { SetRange(minimum, newMaximum); }
  float Value() const { return value; }
  void SetValue(float newValue);                // clamped to the range
  void SetWholeSteps(bool on);                  // turning them on rounds the value
  Vec2 PositionOfValue(float someValue) const;  // on the canvas

  void Awake() override { SetValue(value); }
  void OnPointerDown(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override { onEndDrag.Call(); }

  FIELDS(track, handle, fill, onChange, onDrag, onEndDrag, minimum, maximum, value, wholeSteps)
  ACTIONS(SetValue, SetWholeSteps)

 private:
  float minimum = 0, maximum = 1, value = 0;
  bool wholeSteps = false;
  float grip = 0;  // how far the handle's middle is from the finger, as a difference in value

  float FractionAt(float someValue) const;
  float ValueAt(Vec2 canvasPosition) const;
  void PlaceHandle();
};
