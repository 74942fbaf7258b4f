// How the face of a button sinks onto its darker base, with all that stands on it.
#pragma once

#include "engine/ui/Groups.h"

namespace PressedLook {

inline constexpr float time = 0.08f;

int DepthOf(const SceneObject& face);  // how far it stands above the base
void Show(SceneObject& face, Row& content, int depth, bool pressed, bool atOnce = false);

}  // namespace PressedLook
