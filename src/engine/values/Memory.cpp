#include "engine/values/Memory.h"

#include <fstream>
#ifdef __GLIBC__
#include <malloc.h>
#include <unistd.h>
#endif

void Memory::RetainFreedMemory() {
#ifdef __GLIBC__
  mallopt(M_MMAP_THRESHOLD, 12 << 20);
  mallopt(M_TRIM_THRESHOLD, 1 << 30);
  mallopt(M_TOP_PAD, 4 << 20);
#endif
}

void Memory::TrimHeapIfGapsExceed([[maybe_unused]] int megabytes) {
#ifdef __GLIBC__
  size_t all = 0, present = 0, ofFiles = 0;  // pages
  if (!(std::ifstream("/proc/self/statm") >> all >> present >> ofFiles)) return;
  const struct mallinfo2 heap = mallinfo2();
  if ((present - ofFiles) * getpagesize() > heap.uordblks + heap.hblkhd + (size_t(megabytes) << 20)) malloc_trim(0);
#endif
}
