// The area of an object for drag and drop. It is plain geometry, and doesn't depend on how the object looks.
//
//   <shape name="tile" area="box"/>     <image name="plate" area="circle" areaRadius="80"/>
//   if (Overlap(*tile->Get<Area>(), *slot->Get<Area>())) …
#pragma once

#include <vector>

#include "engine/objects/Component.h"
#include "engine/objects/Layouts.h"

enum class AreaShape { Box, Circle, Polygon };
void ParseFieldValue(std::string_view text, AreaShape& shape);  // "box", "circle", "polygon"

class Area : public Component {
 public:
  AreaShape area = AreaShape::Box;
  // In the object's local units, relative to the middle of its rectangle. Anything not set follows the rectangle.
  Vec2 areaCentre;
  Vec2 areaSize;                  // of a box
  float areaRadius = 0;           // of a circle; 0: half the shorter side
  std::vector<Vec2> areaCorners;  // of a polygon, in order

  // Returns true if the area is enabled and its object is visible. Otherwise, it overlaps nothing.
  bool IsOn() const { return IsEnabled() && object->IsActive(); }

  // Returns the axis-aligned bounding box, in world units.
  Rect Bounds() const;
  bool Contains(Vec2 pointInWorldUnits) const;
  FIELDS(area, areaCentre, areaSize, areaRadius, areaCorners)

 private:
  friend float Distance(const Area& a, const Area& b);
  // The area in world units: everything inside the corners, or within `radius` of them.
  struct Outline {
    std::vector<Vec2> corners;
    float radius = 0;
  };
  Outline WorldOutline() const;
  std::vector<Vec2> LocalCorners() const;
  static float Distance(const Outline& a, const Outline& b);
};

// Also works for rotated and scaled areas. Areas that touch count as overlapping.
bool Overlap(const Area& a, const Area& b);

// Returns the distance in world units. If the areas overlap, this is negative: minus the depth of the overlap.
float Distance(const Area& a, const Area& b);
