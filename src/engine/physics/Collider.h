// A shape that bodies bump into. It belongs to the nearest RigidBody on its object or above; without one it is fixed.
//
//   <shape name="Table" collider="box"/>                        the object's rectangle, unless colliderSize="200 40"
//   <image name="ball" collider="circle"/>                      half the shorter side, unless colliderRadius="40"
//   <image name="teddy" picture="teddy" collider="outline"/>    what is opaque in the Image on the same object
//   <object name="basket" collider="line" colliderPoints="-100 80 -80 -80 80 -80 100 80"/>   open, hard on both sides
//
// `collider` comes first among these attributes. The shape follows the object's place, size, scale and picture.
// Switch it with SetEnabled, or begin with colliderOn="no". For drag and drop an Area is enough.
#pragma once

#include <vector>

#include "engine/drawing/graphics/Line.h"  // reads lists of points
#include "engine/objects/Component.h"
#include "engine/physics/PictureOutline.h"

enum class ColliderForm { Box, Circle, Outline, Line };
void ReadFieldValue(std::string_view text, ColliderForm& form);  // "box", "circle", "outline", "line"

class Collider : public Component {
 public:
  ColliderForm collider = ColliderForm::Box;
  // In the object's own units, seen from the middle of its rectangle.
  Vec2 colliderCentre;  // of a box or a circle
  Vec2 colliderSize;
  float colliderRadius = 0;
  std::vector<Vec2> colliderPoints;  // of a line; the first one again closes it

  // The shape as it is now, in the object's own units around its pivot.
  struct Figure {
    ColliderForm form = ColliderForm::Box;
    Rect box;  // the box itself, or what the circle or the picture fills
    Picture picture;
    std::vector<Vec2> points;
    bool operator==(const Figure&) const = default;

    std::vector<ConvexPiece> Pieces() const;  // of a box or an outline
  };
  Figure CurrentFigure() const;

  // The upright box around it, in world units.
  Rect Bounds() const;

  void Awake() override;
  void OnEnable() override;
  FIELDS(collider, colliderOn, colliderCentre, colliderSize, colliderRadius, colliderPoints)

 private:
  bool colliderOn = true;  // in the layout file
};
