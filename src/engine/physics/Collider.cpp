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
  if (!std::exchange(colliderOn, true)) SetEnabled(false);
}

void Collider::OnEnable() { Physics::Add(*this); }

Collider::Geometry Collider::CurrentGeometry() const {
  Rect rect = object->LocalRect();
  Geometry figure{collider, rect};
  auto around = [&](Vec2 size) {
    Vec2 corner = rect.Centre() + colliderCentre - size / 2;
    return Rect{corner.x, corner.y, size.x, size.y};
  };
  switch (collider) {
    case ColliderShape::Box: figure.box = around(colliderSize == Vec2() ? rect.Size() : colliderSize); break;
    case ColliderShape::Circle: {
      float across = colliderRadius > 0 ? 2 * colliderRadius : std::min(rect.width, rect.height);
      figure.box = around({across, across});
      break;
    }
    case ColliderShape::Outline:
      if (Ref<Image> image = object->Get<Image>()) {
        figure.box = image->PictureRect();
        figure.picture = image->GetPicture();
      }
      break;
    case ColliderShape::Line:
      for (Vec2 point : colliderPoints) figure.points.push_back(rect.Centre() + point);
      break;
  }
  return figure;
}

std::vector<ConvexPiece> Collider::Geometry::Pieces() const {
  // By default, use the whole box, because a missing picture is also drawn as a box.
  std::vector<ConvexPiece> pieces = {{{0, 0}, {1, 0}, {1, 1}, {0, 1}}};
  if (picture) pieces = NormalisedOutlinePieces(picture);
  for (ConvexPiece& piece : pieces)
    for (Vec2& corner : piece) corner = box.Position() + corner * box.Size();
  return pieces;
}

Rect Collider::Bounds() const {
  Geometry figure = CurrentGeometry();
  std::vector<Vec2> points = figure.points;
  if (collider == ColliderShape::Circle) points = CirclePoints(figure.box.Centre(), figure.box.width / 2, 64);
  else if (collider != ColliderShape::Line)
    for (const ConvexPiece& piece : figure.Pieces()) points.insert(points.end(), piece.begin(), piece.end());
  if (points.empty()) points = {figure.box.Centre()};

  Transform toCanvas = object->LocalToCanvas();
  for (Vec2& point : points) point = toCanvas.Point(point) / Stage::CanvasUnitsPerWorldUnit();
  auto [left, right] = std::ranges::minmax(points, {}, &Vec2::x);
  auto [bottom, top] = std::ranges::minmax(points, {}, &Vec2::y);
  return Rect::FromEdges(left.x, bottom.y, right.x, top.y);
}
