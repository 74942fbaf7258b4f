// Animates objects on the lesson page, which may scroll while they are moving.
#pragma once

#include "core/Constants.h"
#include "engine/objects/Stage.h"
#include "engine/tweens/Tween.h"

// Moves as fast as DONaturalMove, but to a position relative to the object's parent.
inline Tween GlideOnPage(SceneObject& object, Vec2 localPosition) {
  const float worldUnits = Distance(object.LocalPosition(), localPosition) / Stage::CanvasUnitsPerWorldUnit();
  const float seconds = std::min<float>(0.1f * worldUnits, Constants::naturalMoveTime);
  return Tweens::MoveLocalTo(object, localPosition, seconds);
}

inline Tween GlideOnPage(SceneObject& object, const SceneObject& target) {
  return GlideOnPage(object, target.ConvertPointTo(*object.Parent(), {}));
}
