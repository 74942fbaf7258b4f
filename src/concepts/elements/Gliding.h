// Animates objects on the lesson page, which may scroll while they are moving.
#pragma once

#include "core/Constants.h"
#include "engine/objects/Stage.h"
#include "engine/tweens/Tween.h"

// As fast as DONaturalMove, but moves to a position relative to the parent.
inline Tween GlideOnPage(SceneObject& object, Vec2 localPlace) {
  float worldUnits = Distance(object.LocalPosition(), localPlace) / Stage::WorldUnit();
  return Tweens::MoveLocalTo(object, localPlace, std::min<float>(0.1f * worldUnits, Constants::naturalMoveTime));
}

inline Tween GlideOnPage(SceneObject& object, const SceneObject& target) {
  return GlideOnPage(object, target.PointTo(*object.Parent(), {}));
}
