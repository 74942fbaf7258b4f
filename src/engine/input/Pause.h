// For a screen that changes under the hands of somebody who is still busy with the last one, and that counts what they
// do: for this long, a finger that goes down and a key do nothing.
#pragma once

namespace Input {

void PauseFor(double seconds);
bool IgnoresKeys();  // see IgnoresPressAt for the finger

// For the frame loop: so long has the last frame taken on the wall. People go by that, also where frames are long and
// game time falls behind.
void PassPauses(double seconds);

}  // namespace Input
