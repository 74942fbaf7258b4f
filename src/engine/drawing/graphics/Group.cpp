#include "engine/drawing/graphics/Group.h"

#include "engine/drawing/graphics/Graphic.h"
#include "engine/objects/Layouts.h"

COMPONENT(Group)
COMPONENT(Mask)
ATTRIBUTE(opacity, "Group")
ATTRIBUTE(interactable, "Group")
ATTRIBUTE(mask, "Mask")

std::vector<Vec2> Mask::Outline() const {
  if (Ref<Graphic> graphic = object->Get<Graphic>()) return graphic->ConvexOutline();
  return OutlineOf({object->LocalRect()}, 1);
}

bool Mask::Shows(Vec2 canvasPoint) const {
  if (!mask || !IsEnabled()) return true;
  Vec2 point = object->CanvasToLocal(canvasPoint);
  auto outline = Outline();
  for (size_t i = 0; i < outline.size(); i++) {
    Vec2 a = outline[i], b = outline[(i + 1) % outline.size()];
    if (Cross(b - a, point - a) < 0) return false;
  }
  return object->LocalRect().Size() != Vec2();
}
