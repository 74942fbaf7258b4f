// What the gallery needs besides its layout files: tabs that switch pages, and things that never stop moving.
#include "engine/drawing/graphics/Group.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/text/Text.h"
#include "engine/tweens/Tween.h"
#include "engine/ui/Drawer.h"
#include "engine/widgets/Toggle.h"

class GalleryTab : public Component, public HandlesPointerClick {
 public:
  Ref<SceneObject> page;
  void Awake() override {
    auto toggle = object->Get<Toggle>();
    page->SetActive(toggle->IsOn());
    toggle->onChange.Add(this, [this](bool on) { page->SetActive(on); });
  }
  void OnPointerClick(const PointerEvent&) override { object->GetInParents<Drawer>()->Hide(); }
  FIELDS(page)
};
COMPONENT(GalleryTab)

// Moves a dot back and forth along its lane.
class GalleryLane : public Component {
 public:
  Ref<SceneObject> dot;
  Ease ease = Ease::Linear;
  void OnEnable() override {
    dot->SetAnchoredPosition({});
    Tweens::MoveAnchoredXTo(*dot, dot->Parent()->Width() - dot->Width(), 1.5f).With(ease).Loop(-1, true);
  }
  void OnDisable() override { Tweens::StopTweensOf(*dot); }
  FIELDS(dot, ease)
};
COMPONENT(GalleryLane)

enum class GalleryMotion { Move, Turn, ShortWay, Scale, Size, Anchors, Colour, Opacity, Fill, Number, Sequence };

class GalleryMover : public Component {
 public:
  Ref<Image> part;
  GalleryMotion motion = GalleryMotion::Move;

  void OnEnable() override {
    SceneObject& target = *part->object;
    if (motion == GalleryMotion::Sequence) PlaySequence(target);
    else MakeTween(target).Loop(-1, /*pingPong=*/true);
  }
  void OnDisable() override { Tweens::StopTweensOf(*part->object); }
  FIELDS(part, motion)

 private:
  Tween MakeTween(SceneObject& target) {
    switch (motion) {
      case GalleryMotion::Move: return Tweens::MoveAnchoredTo(target, {100, 40}, 1);
      case GalleryMotion::Turn: return Tweens::RotateBy(target, 360, 2);
      case GalleryMotion::ShortWay: return Tweens::RotateTo(target, 300, 1);
      case GalleryMotion::Scale: return Tweens::ScaleTo(target, 1.4f, 1);
      case GalleryMotion::Size: return Tweens::SizeTo(target, {240, 80}, 1);
      case GalleryMotion::Anchors: return Tweens::AnchorsTo(target, {0.8f, 0.7f}, {0.8f, 0.7f}, 1);
      case GalleryMotion::Colour: {
        auto getColor = [this] { return part->GetColor(); };
        auto setColor = [this](Color color) { part->SetColor(color); };
        return Tweens::ValueTo<Color>(target, getColor, setColor, Color::Hex(0xFDB912), 1);
      }
      case GalleryMotion::Opacity: {
        auto group = target.GetOrAdd<Group>();
        return Tweens::Number(target, 1, 0, 1, [group](float opacity) { group->SetOpacity(opacity); });
      }
      case GalleryMotion::Fill: return Tweens::Number(target, 0, 1, 1, [this](float fill) { part->SetFill(fill); });
      default: {
        auto text = target.GetInDirectChild<Text>();
        return Tweens::Number(target, 0, 100, 2, [text](float number) { text->SetText(std::to_string(int(number))); });
      }
    }
  }
  void PlaySequence(SceneObject& target) {
    TweenSequence(this)
        .Append(Tweens::MoveAnchoredXTo(target, 100, 0.5f))
        .Join(Tweens::RotateBy(target, -90, 0.5f))
        .Wait(0.25f)
        .Append(Tweens::MoveAnchoredXTo(target, -100, 0.5f).With(Ease::OutBounce))
        .Join(Tweens::RotateBy(target, 90, 0.5f))
        .Loop(-1);
  }
};
COMPONENT(GalleryMover)
