// Makes its object smaller as a whole until it fits its parent, and centres it. The size stays as laid out, so that
// what stands on it never has to care for the shape of the window:
//
//   <object stretch="64 64 304 122"> <object component="ScaledToFit" size="1792 664"> … </object> </object>
#pragma once

#include <optional>

#include "engine/objects/Component.h"

class ScaledToFit : public Component {
 public:
  void OnEnable() override { Fit(); }
  void LateUpdate() override { Fit(); }

  // Where it stands when the parent has height to spare: 0 at the bottom, 1 at the top. It is fitted at once.
  void SetLevel(float value);
  float RoomBelow() const;  // in its own units

 private:
  Vec2 fittedRoom, fittedSize;
  std::optional<float> level;

  float SpareHeight() const;

  void Fit();
};

// Below such an object: fills all the room that it was fitted to, such as a sheet that lies under it.
class FillsRoomAround : public Component {
 public:
  void LateUpdate() override;
};
