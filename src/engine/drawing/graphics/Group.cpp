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
  return OutlineOf({object->LocalRect()}, /*cornerSegments=*/1);
}

bool Mask::Shows(Vec2 canvasPoint) const {
  if (!mask || !IsEnabled()) return true;
  const bool isEmpty = object->LocalRect().Size() == Vec2();
  if (isEmpty) return false;  // an outline without a size has no outside

  const Vec2 point = object->CanvasToLocal(canvasPoint);
  const std::vector<Vec2> outline = Outline();
  for (size_t i = 0; i < outline.size(); i++) {
    const Vec2 a = outline[i];
    const Vec2 b = outline[(i + 1) % outline.size()];
    const bool isOutside = Cross(b - a, point - a) < 0;
    if (isOutside) return false;
  }
  return true;
}
