#include "questionstyles/parts/StackedLayout.h"

#include <utility>

COMPONENT(StackedLayout)

namespace {
struct RectanglePlacement {
  Vec2 anchorMin, anchorMax, pivot, position, size;

  explicit RectanglePlacement(const SceneObject& object)
      : anchorMin(object.AnchorMin()),
        anchorMax(object.AnchorMax()),
        pivot(object.Pivot()),
        position(object.AnchoredPosition()),
        size(object.SizeDelta()) {}
  void ApplyTo(SceneObject& object) const {
    object.SetAnchors(anchorMin, anchorMax);
    object.SetPivot(pivot);
    object.SetSizeDelta(size);
    object.SetAnchoredPosition(position);
  }
};
}  // namespace

// Each placeholder swaps positions with its part, so that the part can go back later.
void StackedLayout::SetInUse(bool inUse) {
  if (isInUse == inUse) return;
  isInUse = inUse;
  for (const Ref<SceneObject>& placeholder : object->Children()) {
    SceneObject& part = *object->Parent()->Find(placeholder->name);
    const RectanglePlacement newPlacement(*placeholder);
    const RectanglePlacement oldPlacement(part);
    newPlacement.ApplyTo(part);
    oldPlacement.ApplyTo(*placeholder);
  }
  if (onChange) onChange.Call(inUse);
}
