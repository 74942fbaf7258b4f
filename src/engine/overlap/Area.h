// The area that an object takes up for drag and drop: plain geometry, told apart from how it looks.
//
//   <shape name="tile" area="box"/>     <image name="plate" area="circle" areaRadius="80"/>
//   if (Overlap(*tile->Get<Area>(), *slot->Get<Area>())) …
#pragma once

#include <vector>

#include "engine/drawing/graphics/Line.h"  // reads lists of points
#include "engine/objects/Component.h"
#include "engine/objects/Layouts.h"

enum class AreaForm { Box, Circle, Polygon };
void ReadFieldValue(std::string_view text, AreaForm& form);  // "box", "circle", "polygon"

class Area : public Component {
 public:
  AreaForm area = AreaForm::Box;
  // In canvas units, seen from the middle of the object's rectangle. What is not given follows the rectangle.
  Vec2 areaCentre;
  Vec2 areaSize;                  // of a box
  float areaRadius = 0;           // of a circle; else half the shorter side
  std::vector<Vec2> areaCorners;  // of a polygon, in order

  // Switched on and shown. An area that is off touches nothing.
  bool IsOn() const { return IsEnabled() && object->IsActive(); }

  // The upright box around it, in world units.
  Rect Bounds() const;
  bool Contains(Vec2 worldPoint) const;
  FIELDS(area, areaCentre, areaSize, areaRadius, areaCorners)

 private:
  friend float Distance(const Area& a, const Area& b);
  // Everything inside the corners or within the radius of them, in world units.
  struct Outline {
    std::vector<Vec2> corners;
    float radius = 0;
  };
  Outline WorldOutline() const;
  static float Distance(const Outline& a, const Outline& b);
};

// True for turned and scaled areas too; touching counts.
bool Overlap(const Area& a, const Area& b);

// In world units; negative when they overlap, the deeper the smaller.
float Distance(const Area& a, const Area& b);
