#include <cmath>

#include "core/Util.h"
#include "engine/input/Pointer.h"
#include "engine/objects/Stage.h"

namespace Util {

float GetDistanceBetween(const SceneObject& a, const SceneObject& b) {
  return Distance(a.WorldPosition(), b.WorldPosition());
}

bool IsOver(const SceneObject& a, const SceneObject& b, float radius) { return GetDistanceBetween(a, b) < radius; }

bool Intersects(const SceneObject& a, const SceneObject& b) { return IsOver(a, b, 15); }  // Not built yet: areas

Vec2 TouchPosition() { return Input::PointerPosition(); }
Vec2 TouchWorldPosition() { return TouchPosition() / Stage::WorldUnit(); }

}  // namespace Util
