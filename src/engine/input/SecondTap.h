// Ignores a second tap on this object, but not on its neighbours. Only use this for objects that stay in place. For all
// others, use Input::IgnoreSecondTap.
#pragma once

#include "engine/objects/SceneObject.h"

namespace Input {
void IgnoreSecondTapOn(const Ref<SceneObject>& object);
}  // namespace Input
