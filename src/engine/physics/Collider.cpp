#include "engine/physics/Collider.h"

#include "engine/drawing/graphics/Image.h"
#include "engine/objects/Layouts.h"
#include "engine/physics/Physics.h"

COMPONENT(Collider)
ATTRIBUTE(collider, "Collider")

void ParseFieldValue(std::string_view text, ColliderShape& shape) {
  if (text == "box") shape = ColliderShape::Box;
  else if (text == "circle") shape = ColliderShape::Circle;
  else if (text == "outline") shape = ColliderShape::Outline;
  else if (text == "line") shape = ColliderShape::Line;
  else throw ValueError("'" + std::string(text) + "' is not box, circle, outline or line");
}

void Collider::Awake() {
  const bool startsDisabled = !colliderOn;
  colliderOn = true;  // or a copy would start disabled even if code has enabled this one
  if (startsDisabled) SetEnabled(false);
}

void Collider::OnEnable() { Physics::Add(*this); }

Collider::Geometry Collider::CurrentGeometry() const {
  const Rect rect = object->LocalRect();
  Geometry geometry{collider, rect};
  switch (collider) {
    case ColliderShape::Box: break;  // the object's rectangle
    case ColliderShape::Circle: {
      const float diameter = colliderRadius > 0 ? 2 * colliderRadius : std::min(rect.width, rect.height);
      const Vec2 corner = rect.Centre() - Vec2(diameter, diameter) / 2;
      geometry.box = {corner.x, corner.y, diameter, diameter};
      break;
    }
    case ColliderShape::Outline:
      if (const Ref<Image> image = object->Get<Image>()) {
        geometry.box = image->PictureRect();
        geometry.picture = image->GetPicture();
      }
      break;
    case ColliderShape::Line:
      for (Vec2 point : colliderPoints) geometry.points.push_back(rect.Centre() + point);
      break;
  }
  return geometry;
}

std::vector<ConvexPiece> Collider::Geometry::Pieces() const {
  // By default, use the whole box, because a missing picture is also drawn as a box.
  std::vector<ConvexPiece> pieces = {{{0, 0}, {1, 0}, {1, 1}, {0, 1}}};
  if (picture) pieces = NormalisedOutlinePieces(picture);
  for (ConvexPiece& piece : pieces) {
    for (Vec2& corner : piece) corner = box.Position() + corner * box.Size();
  }
  return pieces;
}

// Returns points on the edge of the shape, which together have the same bounds.
std::vector<Vec2> Collider::Geometry::EdgePoints() const {
  constexpr int circleSegments = 64;
  if (form == ColliderShape::Circle) return CirclePoints(box.Centre(), box.width / 2, circleSegments);
  if (form == ColliderShape::Line) return points;
  std::vector<Vec2> corners;
  for (const ConvexPiece& piece : Pieces()) corners.insert(corners.end(), piece.begin(), piece.end());
  return corners;
}

Rect Collider::Bounds() const {
  const Geometry geometry = CurrentGeometry();
  std::vector<Vec2> points = geometry.EdgePoints();
  if (points.empty()) points = {geometry.box.Centre()};

  const Transform toCanvas = object->LocalToCanvas();
  for (Vec2& point : points) point = toCanvas.Point(point) / Stage::CanvasUnitsPerWorldUnit();
  const auto [left, right] = std::ranges::minmax(points, {}, &Vec2::x);
  const auto [bottom, top] = std::ranges::minmax(points, {}, &Vec2::y);
  return Rect::FromEdges(left.x, bottom.y, right.x, top.y);
}
