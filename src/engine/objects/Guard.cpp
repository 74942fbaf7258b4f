#include "engine/objects/Guard.h"

#include "engine/objects/Component.h"
#include "engine/values/Log.h"

std::string PathAndClassName(const EngineObject& owner) {
  if (auto* component = dynamic_cast<const Component*>(&owner)) {
    const std::string path = component->object ? component->object->Path() : "a destroyed object";
    return path + " (" + std::string(component->Class().name) + ")";
  }
  if (auto* object = dynamic_cast<const SceneObject*>(&owner)) return object->Path();
  return "an unknown owner";
}

void LogError(const EngineObject& owner, const std::exception& error) {
  Log::Error("{}: {}", PathAndClassName(owner), error.what());
}
