// For tests and tools that wait for a screen to come to rest. Paused and endless tweens don't count.
#pragma once

#include "engine/objects/Ref.h"

namespace Tweens {

bool IsAnyFiniteTweenRunning();
bool HasFiniteTween(const EngineObject& target);  // the same, for tweens of this target

}  // namespace Tweens
