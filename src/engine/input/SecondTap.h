// For what stays in its place: a second tap on it does nothing, while its neighbour can be tapped at once. For all else
// there is Input::IgnoreSecondTap.
#pragma once

#include "engine/objects/SceneObject.h"

namespace Input {
// Each second tap would undo the first. Where each tap counts, as on a "+1", only one that comes too soon to be meant
// may be lost: within a quarter of a second.
void IgnoreSecondTapOn(const Ref<SceneObject>& object, double within = 0.45);
}  // namespace Input
