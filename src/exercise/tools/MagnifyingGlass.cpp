#include <algorithm>

#include "engine/input/Pointer.h"
#include "engine/objects/Stage.h"

// The lens follows the finger. Its parent is at the centre of the screen, and the lens's own centre stays on screen.
class MagnifyingGlass : public Component, public HandlesBeginDrag, public HandlesDrag {
 public:
  void OnBeginDrag(const PointerEvent& event) override { offset = object->LocalPosition() - event.pressPosition; }

  void OnDrag(const PointerEvent& event) override {
    const Vec2 place = event.position + offset, most = Stage::Size() / 2;
    object->SetLocalPosition({std::clamp(place.x, -most.x, most.x), std::clamp(place.y, -most.y, most.y)});
  }

 private:
  Vec2 offset;
};
COMPONENT(MagnifyingGlass)
