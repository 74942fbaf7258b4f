// Tweens that move, resize and rotate scene objects.
#include <cmath>

#include "engine/tweens/Tween.h"

// The target outlives its tweens, so the functions may keep its address.
template <class T>
static Tween AnimateProperty(SceneObject& o, T (SceneObject::*get)() const, void (SceneObject::*set)(T), T goal,
                             float seconds) {
  return Tweens::ValueTo<T>(o, [=, &o] { return (o.*get)(); }, [=, &o](T value) { (o.*set)(value); }, goal, seconds);
}

static Tween AnimatePropertyAxis(SceneObject& o, Vec2 (SceneObject::*get)() const, void (SceneObject::*set)(Vec2),
                                 float Vec2::* axis, float goal, float seconds) {
  auto change = [=, &o](float value) {
    Vec2 place = (o.*get)();
    place.*axis = value;
    (o.*set)(place);
  };
  return Tweens::ValueTo<float>(o, [=, &o] { return (o.*get)().*axis; }, change, goal, seconds);
}

Tween Tweens::MoveTo(SceneObject& o, Vec2 goal, float seconds) {
  return AnimateProperty(o, &SceneObject::PositionInWorldUnits, &SceneObject::SetPositionInWorldUnits, goal, seconds);
}
Tween Tweens::MoveToCanvasPosition(SceneObject& o, Vec2 goal, float seconds) {
  return AnimateProperty(o, &SceneObject::Position, &SceneObject::SetPosition, goal, seconds);
}
Tween Tweens::MoveLocalTo(SceneObject& o, Vec2 goal, float seconds) {
  return AnimateProperty(o, &SceneObject::LocalPosition, &SceneObject::SetLocalPosition, goal, seconds);
}
Tween Tweens::MoveLocalXTo(SceneObject& o, float goal, float seconds) {
  return AnimatePropertyAxis(o, &SceneObject::LocalPosition, &SceneObject::SetLocalPosition, &Vec2::x, goal, seconds);
}
Tween Tweens::MoveLocalYTo(SceneObject& o, float goal, float seconds) {
  return AnimatePropertyAxis(o, &SceneObject::LocalPosition, &SceneObject::SetLocalPosition, &Vec2::y, goal, seconds);
}
Tween Tweens::MoveAnchoredTo(SceneObject& o, Vec2 goal, float seconds) {
  return AnimateProperty(o, &SceneObject::AnchoredPosition, &SceneObject::SetAnchoredPosition, goal, seconds);
}
Tween Tweens::MoveAnchoredXTo(SceneObject& o, float goal, float seconds) {
  return AnimatePropertyAxis(o, &SceneObject::AnchoredPosition, &SceneObject::SetAnchoredPosition, &Vec2::x, goal,
                             seconds);
}
Tween Tweens::MoveAnchoredYTo(SceneObject& o, float goal, float seconds) {
  return AnimatePropertyAxis(o, &SceneObject::AnchoredPosition, &SceneObject::SetAnchoredPosition, &Vec2::y, goal,
                             seconds);
}
Tween Tweens::ScaleTo(SceneObject& o, Vec2 goal, float seconds) {
  return AnimateProperty(o, &SceneObject::Scale, &SceneObject::SetScale, goal, seconds);
}
Tween Tweens::SizeTo(SceneObject& o, Vec2 goal, float seconds) {
  return AnimateProperty(o, &SceneObject::Size, &SceneObject::SetSize, goal, seconds);
}
Tween Tweens::AnchorsTo(SceneObject& o, Vec2 min, Vec2 max, float seconds) {
  auto from = std::make_shared<std::pair<Vec2, Vec2>>();
  auto apply = [=, &o](float t) { o.SetAnchors(Lerp(from->first, min, t), Lerp(from->second, max, t)); };
  return Animate(o, [&o, from] { *from = {o.AnchorMin(), o.AnchorMax()}; }, apply, seconds);
}

static Tween Turn(SceneObject& o, std::function<float(float start)> distance, float seconds) {
  auto turn = std::make_shared<std::pair<float, float>>();  // start and distance
  return Tweens::Animate(
      o, [&o, turn, distance] { *turn = {o.Rotation(), distance(o.Rotation())}; },
      [&o, turn](float t) { o.SetRotation(turn->first + turn->second * t); }, seconds);
}
Tween Tweens::RotateTo(SceneObject& o, float degrees, float seconds) {
  return Turn(o, [degrees](float start) { return std::remainder(degrees - start, 360.f); }, seconds);
}
Tween Tweens::RotateToWithoutWrapping(SceneObject& o, float degrees, float seconds) {
  return Turn(o, [degrees](float start) { return degrees - start; }, seconds);
}
Tween Tweens::RotateBy(SceneObject& o, float degrees, float seconds) {
  return Turn(o, [degrees](float) { return degrees; }, seconds);
}

Tween Tweens::PunchRotation(SceneObject& o, float degrees, float seconds, int vibrato, float elasticity) {
  float swings = std::max(2.f, std::floor(float(vibrato) * seconds));
  auto start = std::make_shared<float>();
  auto swing = [=, &o](float t) {
    float way = t < 1 ? std::sin(t * swings * std::numbers::pi_v<float>) : 0;
    float strength = 1 - std::floor(t * swings) / swings;
    o.SetRotation(*start + degrees * strength * (way < 0 ? way * elasticity : way));
  };
  return Animate(o, [=, &o] { *start = o.Rotation(); }, swing, seconds).With(Ease::Linear);
}
