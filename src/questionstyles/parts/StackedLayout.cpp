#include "questionstyles/parts/StackedLayout.h"

#include <utility>

COMPONENT(StackedLayout)

namespace {
struct Place {
  Vec2 anchorMin, anchorMax, pivot, position, size;

  explicit Place(const SceneObject& object)
      : anchorMin(object.AnchorMin()),
        anchorMax(object.AnchorMax()),
        pivot(object.Pivot()),
        position(object.AnchoredPosition()),
        size(object.SizeDelta()) {}
  void Give(SceneObject& object) const {
    object.SetAnchors(anchorMin, anchorMax);
    object.SetPivot(pivot);
    object.SetSizeDelta(size);
    object.SetAnchoredPosition(position);
  }
};
}  // namespace

// Each placeholder swaps positions with its part, so that the part can go back later.
void StackedLayout::SetInUse(bool inUse) {
  if (std::exchange(isInUse, inUse) == inUse) return;
  for (const Ref<SceneObject>& place : object->Children()) {
    SceneObject& part = *object->Parent()->Find(place->name);
    const Place next(*place), last(part);
    next.Give(part);
    last.Give(*place);
  }
  if (onChange) onChange.Call(inUse);
}
