// Handles touches that the system cancels, because they were a palm or a system gesture. They end as if the finger had
// slid off everything, so they click nothing. A drag ends where the finger last was.
#pragma once

#include <cstdint>

namespace Input {

void ReportPointerCancelled(int finger);

// The platform code calls this, with SDL's finger id, just before SDL reports the cancelled touch as a lifted finger.
void ReportTouchCancelled(int64_t sdlFingerId);

}  // namespace Input
