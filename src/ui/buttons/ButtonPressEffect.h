// Makes the face of a button sink onto its darker base, together with its content.
#pragma once

#include "engine/ui/Groups.h"

namespace ButtonPressEffect {

inline constexpr float time = 0.08f;

int DepthOf(const SceneObject& face);  // how far the face is above the base
void Show(SceneObject& face, Row& content, int depth, bool pressed, bool atOnce = false);

}  // namespace ButtonPressEffect
