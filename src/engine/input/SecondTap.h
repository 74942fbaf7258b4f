// For what stays in its place: a second tap on it does nothing, while its neighbour can be tapped at once. For all else
// there is Input::IgnoreSecondTap.
#pragma once

#include "engine/objects/SceneObject.h"

namespace Input {
void IgnoreSecondTapOn(const Ref<SceneObject>& object);
}  // namespace Input
