// Tweens that change how things look.
#include "engine/animation/YAxisRotation.h"
#include "engine/drawing/graphics/Graphic.h"
#include "engine/drawing/graphics/Group.h"
#include "engine/tweens/Tween.h"

// The target outlives its tweens, so the functions may keep its address.
template <class T>
static Tween OpacityTo(T& target, float opacity, float seconds) {
  return Tweens::ValueTo<float>(
      target, [&target] { return target.Opacity(); }, [&target](float value) { target.SetOpacity(value); }, opacity,
      seconds);
}

Tween Tweens::FadeTo(Graphic& graphic, float opacity, float seconds) { return OpacityTo(graphic, opacity, seconds); }
Tween Tweens::FadeTo(Group& group, float opacity, float seconds) { return OpacityTo(group, opacity, seconds); }

Tween Tweens::ColorTo(Graphic& graphic, Color goal, float seconds) {
  return ValueTo<Color>(
      graphic, [&graphic] { return graphic.GetColor(); }, [&graphic](Color value) { graphic.SetColor(value); }, goal,
      seconds);
}

Tween Tweens::RotateAboutYTo(SceneObject& object, float degrees, float seconds) {
  const Ref<YAxisRotation> rotation = object.GetOrAdd<YAxisRotation>();
  return ValueTo<float>(
      object, [rotation] { return rotation->Degrees(); }, [rotation](float value) { rotation->SetDegrees(value); },
      degrees, seconds);
}

Tween Tweens::RotateAboutYBy(SceneObject& object, float degrees, float seconds) {
  const Ref<YAxisRotation> rotation = object.GetOrAdd<YAxisRotation>();
  const auto start = std::make_shared<float>();
  auto begin = [=] { *start = rotation->Degrees(); };
  auto apply = [=](float t) { rotation->SetDegrees(*start + degrees * t); };
  return Animate(object, begin, apply, seconds);
}
