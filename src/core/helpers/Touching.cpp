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

// Without an Area, objects that are within 15 units count as touching. In a question scene, that is nearly the whole
// screen, so a missing Area is easily overlooked.
static void WarnOfMissingArea(const SceneObject& object) {
  static std::set<std::string> warned;
  if (!BuildSettings::Instance->isDevelopmentEnabled || !warned.insert(object.Path()).second) return;
  Log::Warning("{} has no Area, so everything within 15 units counts as touching it", object.Path());
}

bool Intersects(const SceneObject& a, const SceneObject& b) {
  Ref<Area> areaA = a.Get<Area>(), areaB = b.Get<Area>();
  if (areaA && areaB) return areaA->IsOn() && areaB->IsOn() && areaA->Bounds().Overlaps(areaB->Bounds());
  WarnOfMissingArea(areaA ? b : a);
  return IsOver(a, b, 15);
}

bool IsPointWithinObjectBounds(Vec2 point, const SceneObject& object) {
  Ref<Area> area = object.Get<Area>();
  Vec2 lowest = area ? area->Bounds().Position() : object.Corners()[0] / Stage::CanvasUnitsPerWorldUnit();
  Vec2 highest = area ? lowest + area->Bounds().Size() : object.Corners()[2] / Stage::CanvasUnitsPerWorldUnit();
  return point.x > lowest.x && point.x < highest.x && point.y > lowest.y && point.y < highest.y;
}

Vec2 TouchPosition() { return Input::PointerPosition(); }
Vec2 TouchWorldPosition() { return TouchPosition() / Stage::CanvasUnitsPerWorldUnit(); }

}  // namespace Util
