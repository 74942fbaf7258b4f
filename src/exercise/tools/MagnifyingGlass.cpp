#include <algorithm>

#include "engine/input/Pointer.h"
#include "engine/objects/Stage.h"

// The lens follows the finger. Its parent is at the centre of the screen, and the lens's own centre stays on screen.
class MagnifyingGlass : public Component, public HandlesBeginDrag, public HandlesDrag {
 public:
  void OnBeginDrag(const PointerEvent& event) override { offset = object->LocalPosition() - event.pressPosition; }
  void OnDrag(const PointerEvent& event) override { MoveTo(event.position + offset); }
  void LateUpdate() override { MoveTo(object->LocalPosition()); }  // the window may have become smaller

 private:
  Vec2 offset;

  void MoveTo(Vec2 wanted) {
    const Vec2 maxOffset = Stage::Size() / 2;
    const float x = std::clamp(wanted.x, -maxOffset.x, maxOffset.x);
    const float y = std::clamp(wanted.y, -maxOffset.y, maxOffset.y);
    object->SetLocalPosition({x, y});
  }
};
COMPONENT(MagnifyingGlass)
