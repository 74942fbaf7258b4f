#include "engine/values/Memory.h"

#include <cstdlib>
#ifdef __GLIBC__
#include <malloc.h>
#endif

void Memory::KeepWhatIsFreed() {
#ifdef __GLIBC__
  mallopt(M_MMAP_THRESHOLD, 12 << 20);
  mallopt(M_TRIM_THRESHOLD, 1 << 30);
  mallopt(M_TOP_PAD, 4 << 20);
#endif
}

void Memory::ReturnWhatIsFree() {
#ifdef __GLIBC__
  malloc_trim(0);
#endif
}
