#include "engine/ui/Drawer.h"

#include "engine/objects/Layouts.h"
#include "engine/tweens/Ease.h"

COMPONENT(Drawer)
ELEMENT(drawer, "Drawer", "Group")

// Returns how far the drawer moves from its open position to just outside its parent.
Vec2 Drawer::ClosedOffset() const {
  if (!object->Parent()) return {};
  const Rect parentRect = object->Parent()->LocalRect();
  const Rect ownRect = object->LocalRect();
  const Vec2 openPosition = object->LocalPosition() - shift;
  switch (edge) {
    case DrawerEdge::Left: return {parentRect.Left() - ownRect.Right() - openPosition.x, 0};
    case DrawerEdge::Right: return {parentRect.Right() - ownRect.Left() - openPosition.x, 0};
    case DrawerEdge::Top: return {0, parentRect.Top() - ownRect.Bottom() - openPosition.y};
    case DrawerEdge::Bottom: return {0, parentRect.Bottom() - ownRect.Top() - openPosition.y};
  }
  return {};
}

void Drawer::ApplyVisibility(float visibility) {
  const Vec2 shiftBefore = shift;
  shift = ClosedOffset() * (1 - ApplyEase(Ease::OutCubic, visibility));
  object->SetAnchoredPosition(object->AnchoredPosition() + shift - shiftBefore);
}
