// A touch that the device takes back was no tap: a child's palm, or a gesture of the system. It ends as if the finger
// had slid away from everything, but a drag ends where it was.
#pragma once

#include <cstdint>

struct PointerEvent;

namespace Input {

void PointerTakenBack(int finger);

// Asked where the end of a gesture is an answer, or a tap that slides.
bool IsTakenBack(const PointerEvent& event);

// SDL takes it for a lifted finger. Whoever knows better says so just before, with SDL's id.
void TouchIsTakenBack(int64_t id);

}  // namespace Input
