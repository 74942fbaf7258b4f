// Scales its centred object down until it fits the parent. The object's size stays as in the layout, so its content
// needn't adapt to the shape of the window:
//
//   <object stretch="64 64 304 122"> <object component="ScaledToFit" size="1792 664"> … </object> </object>
#pragma once

#include <optional>

#include "engine/objects/Component.h"

class ScaledToFit : public Component {
 public:
  void OnEnable() override { Fit(); }
  void LateUpdate() override { Fit(); }

  // Sets where the object is if the parent has spare height: 0 is the bottom, 1 the top. Takes effect immediately.
  void SetLevel(float value);
  float RoomBelow() const;  // free height below the object, in its own units

 private:
  Vec2 fittedRoom, fittedSize;
  std::optional<float> level;

  float SpareHeight() const;

  void Fit();
};

// For an object inside a ScaledToFit, such as the sheet behind its content. Makes that object fill the whole parent of
// the ScaledToFit.
class FillsAvailableSpace : public Component {
 public:
  void LateUpdate() override;
};
