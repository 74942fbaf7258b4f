#include "engine/ui/Drawer.h"

#include "engine/objects/Layouts.h"
#include "engine/tweens/Ease.h"

COMPONENT(Drawer)
ELEMENT(drawer, "Drawer", "Group")

// Returns how far the drawer moves from its open position to just outside its parent.
Vec2 Drawer::ClosedOffset() const {
  if (!object->Parent()) return {};
  Rect room = object->Parent()->LocalRect(), own = object->LocalRect();
  Vec2 place = object->LocalPosition() - shift;
  switch (edge) {
    case DrawerEdge::Left: return {room.Left() - own.Right() - place.x, 0};
    case DrawerEdge::Right: return {room.Right() - own.Left() - place.x, 0};
    case DrawerEdge::Top: return {0, room.Top() - own.Bottom() - place.y};
    case DrawerEdge::Bottom: return {0, room.Bottom() - own.Top() - place.y};
  }
  return {};
}

void Drawer::Look(float visibility) {
  Vec2 before = shift;
  shift = ClosedOffset() * (1 - ApplyEase(Ease::OutCubic, visibility));
  object->SetAnchoredPosition(object->AnchoredPosition() + shift - before);
}
