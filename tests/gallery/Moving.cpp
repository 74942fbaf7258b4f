// What the gallery's pages "Physics" and "Animation" need beside their layout files.
#include "engine/drawing/graphics/GreyOut.h"
#include "engine/input/Pointer.h"
#include "engine/physics/RigidBody.h"
#include "engine/tweens/Tween.h"

// Follows the finger; a body falls from where it is let go.
class GalleryDragged : public Component, public HandlesBeginDrag, public HandlesDrag, public HandlesEndDrag {
 public:
  void OnBeginDrag(const PointerEvent&) override { SetBody(BodyKind::Kinematic); }
  void OnDrag(const PointerEvent& event) override { object->SetPosition(event.position); }
  void OnEndDrag(const PointerEvent&) override { SetBody(BodyKind::Dynamic); }

 private:
  void SetBody(BodyKind kind) {
    Ref<RigidBody> rigid = object->Get<RigidBody>();
    if (!rigid) return;
    rigid->body = kind;
    rigid->Halt();
  }
};
COMPONENT(GalleryDragged)

enum class GalleryTrick { Punch, Upright, Grey };

class GalleryPerformer : public Component {
 public:
  GalleryTrick trick = GalleryTrick::Punch;

  void OnEnable() override { TweenSequence(this).Append(MakeTween()).Wait(0.5f).Loop(-1, trick == GalleryTrick::Grey); }
  void OnDisable() override { Tweens::StopBelow(*object); }
  FIELDS(trick)

 private:
  Tween MakeTween() {
    if (trick == GalleryTrick::Punch) return Tweens::PunchRotation(*object, 16, 0.5f);
    if (trick == GalleryTrick::Upright) return Tweens::TurnUprightBy(*object, 360, 2);
    return object->Get<GreyOut>()->FactorTo(0, 1.5f);
  }
};
COMPONENT(GalleryPerformer)
