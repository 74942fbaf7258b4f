// When freed memory goes back to the system. Fetching it again is slow, and each screen is one large batch that is
// made and freed in every frame.
#pragma once

namespace Memory {

void KeepWhatIsFreed();  // from now on, but for very large blocks
// Scenes leave gaps of all sizes behind. They are returned once they hold more than this.
void ReturnGapsAbove(int megabytes);

}  // namespace Memory
