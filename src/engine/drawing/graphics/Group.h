// A Group affects its object and everything below it. A Mask only affects what is below its object.
#pragma once

#include "engine/drawing/graphics/Visual.h"

class Group : public Visual {
 public:
  Group() : Visual(Role::Group) {}

  bool interactable = true;    // if false, buttons and fields in the group can't be used
  bool catchesTouches = true;  // if false, touches go through to whatever is behind

  // The group fades as a whole, so overlapping parts don't show through each other.
  float Opacity() const { return opacity; }
  void SetOpacity(float value) { Change(opacity, std::clamp(value, 0.f, 1.f)); }

  FIELDS(opacity, interactable, catchesTouches)

 private:
  float opacity = 1;
};

// Clips everything below to the convex outline of the graphic on the same object, or to its rectangle. The graphic
// itself may be disabled. Parts that are clipped can't be touched either.
class Mask : public Visual {
 public:
  Mask() : Visual(Role::Mask) {}
  bool mask = true;                   // off: doesn't clip
  std::vector<Vec2> Outline() const;  // in local units
  bool Shows(Vec2 canvasPoint) const;
  FIELDS(mask)
};
