// Ignores new taps and keys for a while. Use this for a screen that appears while the child may still be tapping on the
// previous one. Otherwise, a stray tap could count, for example as an answer.
#pragma once

namespace Input {

void IgnoreInputFor(double seconds);
bool IgnoresKeys();  // for fingers, see IgnoresPressAt

// Called by the frame loop with the real length of the last frame. Game time would be wrong here, because it falls
// behind when frames are long.
void AdvanceIgnoreInputTimers(double seconds);

}  // namespace Input
