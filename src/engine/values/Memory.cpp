#include "engine/values/Memory.h"

#include <fstream>
#ifdef __GLIBC__
#include <malloc.h>
#include <unistd.h>
#endif

void Memory::RetainFreedMemory() {
#ifdef __GLIBC__
  constexpr int megabyte = 1 << 20;
  mallopt(M_MMAP_THRESHOLD, 12 * megabyte);    // larger blocks are returned as soon as they are freed
  mallopt(M_TRIM_THRESHOLD, 1024 * megabyte);  // how much free memory the end of the heap can keep
  mallopt(M_TOP_PAD, 4 * megabyte);            // how much more than needed the heap takes each time it grows
#endif
}

void Memory::TrimHeapIfGapsExceed([[maybe_unused]] int megabytes) {
#ifdef __GLIBC__
  size_t totalPages = 0, residentPages = 0, filePages = 0;
  const bool isRead = bool(std::ifstream("/proc/self/statm") >> totalPages >> residentPages >> filePages);
  if (!isRead) return;

  const struct mallinfo2 heap = mallinfo2();
  const size_t occupiedBytes = (residentPages - filePages) * getpagesize();
  const size_t usedBytes = heap.uordblks + heap.hblkhd;  // small and very large blocks that haven't been freed
  const size_t allowedGaps = size_t(megabytes) << 20;
  if (occupiedBytes > usedBytes + allowedGaps) malloc_trim(0);
#endif
}
