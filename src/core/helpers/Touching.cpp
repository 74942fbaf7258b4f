#include <set>

#include "core/BuildSettings.h"
#include "core/Util.h"
#include "engine/input/Pointer.h"
#include "engine/objects/Stage.h"
#include "engine/overlap/Area.h"
#include "engine/values/Log.h"

namespace Util {

float GetDistanceBetween(const SceneObject& a, const SceneObject& b) {
  return Distance(a.PositionInWorldUnits(), b.PositionInWorldUnits());
}

bool IsOver(const SceneObject& a, const SceneObject& b, float radius) { return GetDistanceBetween(a, b) < radius; }

static constexpr float maxDistanceWithoutArea = 15;

// Without an Area, objects count as touching if they are near each other. In a question scene, that is nearly the whole
// screen, so a missing Area is easily overlooked.
static void WarnOfMissingArea(const SceneObject& object) {
  static std::set<std::string> warnedPaths;
  if (!BuildSettings::Instance->isDevelopmentEnabled) return;
  const bool isNew = warnedPaths.insert(object.Path()).second;
  if (!isNew) return;
  Log::Warning("{} has no Area, so everything within {} units counts as touching it", object.Path(),
               maxDistanceWithoutArea);
}

bool Intersects(const SceneObject& a, const SceneObject& b) {
  const Ref<Area> areaA = a.Get<Area>();
  const Ref<Area> areaB = b.Get<Area>();
  if (areaA && areaB) return areaA->IsOn() && areaB->IsOn() && areaA->Bounds().Overlaps(areaB->Bounds());
  WarnOfMissingArea(areaA ? b : a);
  return IsOver(a, b, maxDistanceWithoutArea);
}

struct BoundsInWorldUnits {
  Vec2 bottomLeft, topRight;
};

static BoundsInWorldUnits BoundsOf(const SceneObject& object) {
  const Ref<Area> area = object.Get<Area>();
  if (area) return {area->Bounds().Position(), area->Bounds().Position() + area->Bounds().Size()};
  const auto corners = object.Corners();  // clockwise, from the bottom left
  return {corners[0] / Stage::CanvasUnitsPerWorldUnit(), corners[2] / Stage::CanvasUnitsPerWorldUnit()};
}

bool IsPointWithinObjectBounds(Vec2 point, const SceneObject& object) {
  const auto [bottomLeft, topRight] = BoundsOf(object);
  return point.x > bottomLeft.x && point.x < topRight.x && point.y > bottomLeft.y && point.y < topRight.y;
}

Vec2 TouchPosition() { return Input::PointerPosition(); }
Vec2 TouchWorldPosition() { return TouchPosition() / Stage::CanvasUnitsPerWorldUnit(); }

}  // namespace Util
