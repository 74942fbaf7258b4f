#include "engine/physics/Collider.h"

#include "engine/drawing/graphics/Image.h"
#include "engine/objects/Layouts.h"
#include "engine/physics/Physics.h"

COMPONENT(Collider)
ATTRIBUTE(collider, "Collider")

void ReadFieldValue(std::string_view text, ColliderForm& form) {
  if (text == "box") form = ColliderForm::Box;
  else if (text == "circle") form = ColliderForm::Circle;
  else if (text == "outline") form = ColliderForm::Outline;
  else if (text == "line") form = ColliderForm::Line;
  else throw ValueError("'" + std::string(text) + "' is not box, circle, outline or line");
}

void Collider::Awake() {
  if (!std::exchange(colliderOn, true)) SetEnabled(false);
}

void Collider::OnEnable() { Physics::Add(*this); }

Collider::Figure Collider::CurrentFigure() const {
  Rect rect = object->LocalRect();
  Figure figure{collider, rect};
  auto around = [&](Vec2 size) {
    Vec2 corner = rect.Centre() + colliderCentre - size / 2;
    return Rect{corner.x, corner.y, size.x, size.y};
  };
  switch (collider) {
    case ColliderForm::Box: figure.box = around(colliderSize == Vec2() ? rect.Size() : colliderSize); break;
    case ColliderForm::Circle: {
      float across = colliderRadius > 0 ? 2 * colliderRadius : std::min(rect.width, rect.height);
      figure.box = around({across, across});
      break;
    }
    case ColliderForm::Outline:
      if (Ref<Image> image = object->Get<Image>()) {
        figure.box = image->PictureRect();
        figure.picture = image->GetPicture();
      }
      break;
    case ColliderForm::Line:
      for (Vec2 point : colliderPoints) figure.points.push_back(rect.Centre() + point);
      break;
  }
  return figure;
}

std::vector<ConvexPiece> Collider::Figure::Pieces() const {
  // By default, use the whole box, because a missing picture is also drawn as a box.
  std::vector<ConvexPiece> pieces = {{{0, 0}, {1, 0}, {1, 1}, {0, 1}}};
  if (picture) pieces = PictureOutline(picture);
  for (ConvexPiece& piece : pieces)
    for (Vec2& corner : piece) corner = box.Position() + corner * box.Size();
  return pieces;
}

Rect Collider::Bounds() const {
  Figure figure = CurrentFigure();
  std::vector<Vec2> points = figure.points;
  if (collider == ColliderForm::Circle) points = CirclePoints(figure.box.Centre(), figure.box.width / 2, 64);
  else if (collider != ColliderForm::Line)
    for (const ConvexPiece& piece : figure.Pieces()) points.insert(points.end(), piece.begin(), piece.end());
  if (points.empty()) points = {figure.box.Centre()};

  Transform toCanvas = object->ToCanvas();
  for (Vec2& point : points) point = toCanvas.Point(point) / Stage::WorldUnit();
  auto [left, right] = std::ranges::minmax(points, {}, &Vec2::x);
  auto [bottom, top] = std::ranges::minmax(points, {}, &Vec2::y);
  return Rect::FromEdges(left.x, bottom.y, right.x, top.y);
}
