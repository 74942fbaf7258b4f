// The tweens of a scene object's rectangle.
#include <cmath>

#include "engine/tweens/Tween.h"

static Edges Lerp(const Edges& a, const Edges& b, float t) {
  return {Lerp(a.left, b.left, t), Lerp(a.right, b.right, t), Lerp(a.top, b.top, t), Lerp(a.bottom, b.bottom, t)};
}

// The target outlives its tweens, so the functions may keep its address.
Tween Tweens::MoveTo(SceneObject& o, Vec2 goal, float seconds) {
  return ValueTo<Vec2>(o, [&o] { return o.WorldPosition(); }, [&o](Vec2 p) { o.SetWorldPosition(p); }, goal, seconds);
}
Tween Tweens::MoveToCanvas(SceneObject& o, Vec2 goal, float seconds) {
  return ValueTo<Vec2>(o, [&o] { return o.Position(); }, [&o](Vec2 p) { o.SetPosition(p); }, goal, seconds);
}
Tween Tweens::MoveLocalTo(SceneObject& o, Vec2 goal, float seconds) {
  return ValueTo<Vec2>(o, [&o] { return o.LocalPosition(); }, [&o](Vec2 p) { o.SetLocalPosition(p); }, goal, seconds);
}
Tween Tweens::MoveLocalXTo(SceneObject& o, float goal, float seconds) {
  return ValueTo<float>(o, [&o] { return o.LocalPosition().x; }, [&o](float x) { o.SetLocalPosition({x, o.LocalPosition().y}); }, goal, seconds);
}
Tween Tweens::MoveLocalYTo(SceneObject& o, float goal, float seconds) {
  return ValueTo<float>(o, [&o] { return o.LocalPosition().y; }, [&o](float y) { o.SetLocalPosition({o.LocalPosition().x, y}); }, goal, seconds);
}
Tween Tweens::MoveAnchoredTo(SceneObject& o, Vec2 goal, float seconds) {
  return ValueTo<Vec2>(o, [&o] { return o.AnchoredPosition(); }, [&o](Vec2 p) { o.SetAnchoredPosition(p); }, goal, seconds);
}
Tween Tweens::MoveAnchoredXTo(SceneObject& o, float goal, float seconds) {
  return ValueTo<float>(o, [&o] { return o.AnchoredPosition().x; }, [&o](float x) { o.SetAnchoredPosition({x, o.AnchoredPosition().y}); }, goal, seconds);
}
Tween Tweens::MoveAnchoredYTo(SceneObject& o, float goal, float seconds) {
  return ValueTo<float>(o, [&o] { return o.AnchoredPosition().y; }, [&o](float y) { o.SetAnchoredPosition({o.AnchoredPosition().x, y}); }, goal, seconds);
}
Tween Tweens::ScaleTo(SceneObject& o, Vec2 goal, float seconds) {
  return ValueTo<Vec2>(o, [&o] { return o.Scale(); }, [&o](Vec2 s) { o.SetScale(s); }, goal, seconds);
}
Tween Tweens::SizeTo(SceneObject& o, Vec2 goal, float seconds) {
  return ValueTo<Vec2>(o, [&o] { return o.Size(); }, [&o](Vec2 s) { o.SetSize(s); }, goal, seconds);
}
Tween Tweens::OffsetsTo(SceneObject& o, Edges goal, float seconds) {
  return ValueTo<Edges>(o, [&o] { return o.Offsets(); }, [&o](Edges e) { o.SetOffsets(e); }, goal, seconds);
}
Tween Tweens::AnchorsTo(SceneObject& o, Vec2 min, Vec2 max, float seconds) {
  auto from = std::make_shared<std::pair<Vec2, Vec2>>();
  return Animate(o, [&o, from] { *from = {o.AnchorMin(), o.AnchorMax()}; },
                 [&o, from, min, max](float t) { o.SetAnchors(Lerp(from->first, min, t), Lerp(from->second, max, t)); }, seconds);
}

static Tween Turn(SceneObject& o, std::function<float(float start)> distance, float seconds) {
  auto turn = std::make_shared<std::pair<float, float>>();  // start and distance
  return Tweens::Animate(o, [&o, turn, distance] { *turn = {o.Rotation(), distance(o.Rotation())}; },
                         [&o, turn](float t) { o.SetRotation(turn->first + turn->second * t); }, seconds);
}
Tween Tweens::RotateTo(SceneObject& o, float degrees, float seconds) {
  return Turn(o, [degrees](float start) { return std::remainder(degrees - start, 360.f); }, seconds);
}
Tween Tweens::RotateThrough(SceneObject& o, float degrees, float seconds) {
  return Turn(o, [degrees](float start) { return degrees - start; }, seconds);
}
Tween Tweens::RotateBy(SceneObject& o, float degrees, float seconds) {
  return Turn(o, [degrees](float) { return degrees; }, seconds);
}
