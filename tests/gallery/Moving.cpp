// The code behind the gallery's pages "Physics" and "Animation".
#include "engine/drawing/graphics/GreyOut.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/input/Pointer.h"
#include "engine/physics/RigidBody.h"
#include "engine/tasks/Waits.h"
#include "engine/tweens/Tween.h"

// Follows the finger. When it's let go, an object with a body falls.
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

enum class GalleryTrick { Punch, Upright, Grey, Fade, Colour };

class GalleryPerformer : public Component {
 public:
  GalleryTrick trick = GalleryTrick::Punch;

  void OnEnable() override {
    const bool endsWhereItBegan = trick == GalleryTrick::Punch || trick == GalleryTrick::Upright;
    TweenSequence(this).Append(MakeTween()).Wait(0.5f).Loop(-1, !endsWhereItBegan);
  }
  void OnDisable() override { Tweens::StopInSubtree(*object); }
  FIELDS(trick)

 private:
  Tween MakeTween() {
    if (trick == GalleryTrick::Punch) return Tweens::PunchRotation(*object, 16, 0.5f);
    if (trick == GalleryTrick::Upright) return Tweens::RotateAboutYBy(*object, 360, 2);
    if (trick == GalleryTrick::Fade) return Tweens::FadeTo(*object->Get<Graphic>(), 0.1f, 1);
    if (trick == GalleryTrick::Colour) return Tweens::ColorTo(*object->Get<Graphic>(), Color::Hex(0xFDB912), 1);
    return object->Get<GreyOut>()->TweenFactorTo(0, 1.5f);
  }
};
COMPONENT(GalleryPerformer)

// Starts moving, and turns back before it arrives.
class GalleryTurningBack : public Component {
 public:
  void Awake() override { home = object->AnchoredPosition(); }
  void OnEnable() override { Play(); }
  void OnDisable() override { Tweens::StopTweensOf(*object); }

 private:
  Routine Play() {
    for (;;) {
      object->SetAnchoredPosition(home);
      Tween move = Tweens::MoveAnchoredXTo(*object, home.x + 300, 1.5f).With(Ease::Linear).Keep();
      co_await Seconds(1);
      move.PlayBackwards();
      co_await Seconds(1.5);
      move.Stop();
    }
  }

  Vec2 home;
};
COMPONENT(GalleryTurningBack)
