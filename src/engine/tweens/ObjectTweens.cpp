// Tweens that move, resize and rotate scene objects.
#include <cmath>

#include "engine/tweens/Tween.h"

namespace {
struct ObjectProperty {
  Vec2 (SceneObject::*get)() const;
  void (SceneObject::*set)(Vec2);
};
constexpr ObjectProperty worldPosition = {&SceneObject::PositionInWorldUnits, &SceneObject::SetPositionInWorldUnits};
constexpr ObjectProperty canvasPosition = {&SceneObject::Position, &SceneObject::SetPosition};
constexpr ObjectProperty localPosition = {&SceneObject::LocalPosition, &SceneObject::SetLocalPosition};
constexpr ObjectProperty anchoredPosition = {&SceneObject::AnchoredPosition, &SceneObject::SetAnchoredPosition};
constexpr ObjectProperty localScale = {&SceneObject::Scale, &SceneObject::SetScale};
constexpr ObjectProperty actualSize = {&SceneObject::Size, &SceneObject::SetSize};

// The target outlives its tweens, so the functions may keep its address.
Tween AnimateProperty(SceneObject& object, ObjectProperty property, Vec2 goal, float seconds) {
  auto get = [=, &object] { return (object.*property.get)(); };
  auto set = [=, &object](Vec2 value) { (object.*property.set)(value); };
  return Tweens::ValueTo<Vec2>(object, get, set, goal, seconds);
}

// `axis` is &Vec2::x or &Vec2::y. The other axis can be animated at the same time.
Tween AnimateAxis(SceneObject& object, ObjectProperty property, float Vec2::* axis, float goal, float seconds) {
  auto get = [=, &object] { return (object.*property.get)().*axis; };
  auto set = [=, &object](float newValue) {
    Vec2 value = (object.*property.get)();
    value.*axis = newValue;
    (object.*property.set)(value);
  };
  return Tweens::ValueTo<float>(object, get, set, goal, seconds);
}
}  // namespace

Tween Tweens::MoveTo(SceneObject& object, Vec2 goal, float seconds) {
  return AnimateProperty(object, worldPosition, goal, seconds);
}
Tween Tweens::MoveToCanvasPosition(SceneObject& object, Vec2 goal, float seconds) {
  return AnimateProperty(object, canvasPosition, goal, seconds);
}
Tween Tweens::MoveLocalTo(SceneObject& object, Vec2 goal, float seconds) {
  return AnimateProperty(object, localPosition, goal, seconds);
}
Tween Tweens::MoveLocalXTo(SceneObject& object, float goal, float seconds) {
  return AnimateAxis(object, localPosition, &Vec2::x, goal, seconds);
}
Tween Tweens::MoveLocalYTo(SceneObject& object, float goal, float seconds) {
  return AnimateAxis(object, localPosition, &Vec2::y, goal, seconds);
}
Tween Tweens::MoveAnchoredTo(SceneObject& object, Vec2 goal, float seconds) {
  return AnimateProperty(object, anchoredPosition, goal, seconds);
}
Tween Tweens::MoveAnchoredXTo(SceneObject& object, float goal, float seconds) {
  return AnimateAxis(object, anchoredPosition, &Vec2::x, goal, seconds);
}
Tween Tweens::MoveAnchoredYTo(SceneObject& object, float goal, float seconds) {
  return AnimateAxis(object, anchoredPosition, &Vec2::y, goal, seconds);
}
Tween Tweens::ScaleTo(SceneObject& object, Vec2 goal, float seconds) {
  return AnimateProperty(object, localScale, goal, seconds);
}
Tween Tweens::SizeTo(SceneObject& object, Vec2 goal, float seconds) {
  return AnimateProperty(object, actualSize, goal, seconds);
}
Tween Tweens::AnchorsTo(SceneObject& object, Vec2 min, Vec2 max, float seconds) {
  struct Anchors {
    Vec2 min, max;
  };
  const auto start = std::make_shared<Anchors>();
  auto begin = [=, &object] { *start = {object.AnchorMin(), object.AnchorMax()}; };
  auto apply = [=, &object](float t) { object.SetAnchors(Lerp(start->min, min, t), Lerp(start->max, max, t)); };
  return Animate(object, begin, apply, seconds);
}

// `distance` returns by how many degrees to turn from a given start.
static Tween Turn(SceneObject& object, std::function<float(float start)> distance, float seconds) {
  struct Rotation {
    float start = 0, distance = 0;
  };
  const auto rotation = std::make_shared<Rotation>();
  auto begin = [=, &object] { *rotation = {object.Rotation(), distance(object.Rotation())}; };
  auto apply = [=, &object](float t) { object.SetRotation(rotation->start + rotation->distance * t); };
  return Tweens::Animate(object, begin, apply, seconds);
}
Tween Tweens::RotateTo(SceneObject& object, float degrees, float seconds) {
  return Turn(object, [degrees](float start) { return std::remainder(degrees - start, 360.f); }, seconds);
}
Tween Tweens::RotateToWithoutWrapping(SceneObject& object, float degrees, float seconds) {
  return Turn(object, [degrees](float start) { return degrees - start; }, seconds);
}
Tween Tweens::RotateBy(SceneObject& object, float degrees, float seconds) {
  return Turn(object, [degrees](float) { return degrees; }, seconds);
}

// Swings to both sides, from -1 to 1. `elasticity` is how far it goes back to the other side, from 0 to 1.
static float PunchDeflection(float t, float swings, float elasticity) {
  const float deflection = t < 1 ? std::sin(t * swings * std::numbers::pi_v<float>) : 0;
  return deflection < 0 ? deflection * elasticity : deflection;
}

Tween Tweens::PunchRotation(SceneObject& object, float degrees, float seconds, int swingsPerSecond, float elasticity) {
  const float swings = std::max(2.f, std::floor(float(swingsPerSecond) * seconds));
  const auto start = std::make_shared<float>();
  auto begin = [=, &object] { *start = object.Rotation(); };
  auto apply = [=, &object](float t) {
    const float strength = 1 - std::floor(t * swings) / swings;  // less with each swing
    object.SetRotation(*start + degrees * strength * PunchDeflection(t, swings, elasticity));
  };
  return Animate(object, begin, apply, seconds).With(Ease::Linear);
}
