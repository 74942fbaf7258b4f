// Ignores taps and keys that are probably an accident, because children often tap twice, or are still tapping when the
// screen changes.
#pragma once

#include "engine/objects/SceneObject.h"

namespace Input {

// Ignores new taps and keys for a while. Use this for a screen that appears while the child may still be tapping on the
// previous one. Otherwise, a stray tap could count, for example as an answer.
void IgnoreInputFor(double seconds);

// Ignores fingers that go down within this time, except on `exempt` and its descendants. Use it where an accidental
// second tap would do harm, even in a different place.
void IgnorePressesFor(double seconds, const Ref<SceneObject>& exempt = {});

// Ignores a second tap only where the last finger was.
void IgnoreSecondTap();
// Ignores a second tap on this object, but not on its neighbours. Only use this for objects that stay in place. For all
// others, use IgnoreSecondTap.
void IgnoreSecondTapOn(const Ref<SceneObject>& object);

bool IgnoresPressAt(Vec2 position);
bool IgnoresKeys();

// Called by the frame loop with the real length of the last frame. Game time would be wrong here, because it falls
// behind when frames are long.
void AdvanceIgnoreInputTimers(double seconds);

}  // namespace Input
