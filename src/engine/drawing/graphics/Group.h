// Groups and masks act on everything below their object.
#pragma once

#include "engine/drawing/graphics/Visual.h"

class Group : public Visual {
 public:
  Group() : Visual(Role::Group) {}

  bool takesPresses = true;    // off: buttons and fields below can't be used
  bool catchesTouches = true;  // off: touches go through to what lies behind

  // The group fades as one picture.
  float Opacity() const { return opacity; }
  void SetOpacity(float value) { Change(opacity, std::clamp(value, 0.f, 1.f)); }

  FIELDS(opacity, takesPresses, catchesTouches)

 private:
  float opacity = 1;
};

// Cuts everything below to the convex outline of the graphic on the same object, or to its rectangle.
// The graphic itself may be switched off. Where nothing is seen, nothing can be touched.
class Mask : public Visual {
 public:
  Mask() : Visual(Role::Mask) {}
  bool mask = true;                   // off: cuts nothing
  std::vector<Vec2> Outline() const;  // in local units
  bool Shows(Vec2 canvasPoint) const;
  FIELDS(mask)
};
