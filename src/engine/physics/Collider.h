// A shape for collisions. It belongs to the nearest RigidBody on its object or above; without one, it is fixed.
//
//   <shape name="Table" collider="box"/>                        the object's rectangle
//   <image name="ball" collider="circle"/>                      half the shorter side, unless colliderRadius="40"
//   <image name="teddy" picture="teddy" collider="outline"/>    the opaque part of the Image on the same object
//   <object name="basket" collider="line" colliderPoints="-100 80 -80 -80 80 -80 100 80"/>   open, solid on both sides
//
// `collider` must be the first of these attributes. The shape follows the object's position, size, scale and picture.
// Switch it on and off with SetEnabled, or start with colliderOn="no". For drag and drop, an Area is enough.
#pragma once

#include <vector>

#include "engine/objects/Component.h"
#include "engine/physics/PictureOutline.h"

enum class ColliderShape { Box, Circle, Outline, Line };
void ParseFieldValue(std::string_view text, ColliderShape& shape);  // "box", "circle", "outline", "line"

class Collider : public Component {
 public:
  ColliderShape collider = ColliderShape::Box;
  // In the object's own units. The points are relative to the centre of its rectangle.
  float colliderRadius = 0;
  std::vector<Vec2> colliderPoints;  // of a line; repeat the first point to close it

  // The current shape, in the object's own units, relative to its pivot.
  struct Geometry {
    ColliderShape form = ColliderShape::Box;
    Rect box;  // the bounds of the box, circle or picture
    Picture picture;
    std::vector<Vec2> points;
    bool operator==(const Geometry&) const = default;

    std::vector<ConvexPiece> Pieces() const;  // of a box or an outline
    std::vector<Vec2> EdgePoints() const;
  };
  Geometry CurrentGeometry() const;

  // Returns the axis-aligned bounding box, in world units.
  Rect Bounds() const;

  void Awake() override;
  void OnEnable() override;
  FIELDS(collider, colliderOn, colliderRadius, colliderPoints)

 private:
  bool colliderOn = true;  // only set by layout files
};
