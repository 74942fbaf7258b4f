// Controls when freed memory is returned to the system. Getting it back is slow, and every frame allocates and frees
// one large block for the whole screen.
#pragma once

namespace Memory {

void RetainFreedMemory();  // except for very large blocks
// Scenes leave gaps of all sizes in the heap. If the gaps add up to more than this, returns them to the system.
void TrimHeapIfGapsExceed(int megabytes);

}  // namespace Memory
