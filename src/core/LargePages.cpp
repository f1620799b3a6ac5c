#include "core/LargePages.h"

#include <sys/mman.h>

#include <memory>

void ZR_UseLargePages(void* block, std::size_t bytes) {
  if (std::align(kLargePage, kLargePage, block, bytes)) madvise(block, bytes / kLargePage * kLargePage, MADV_HUGEPAGE);
}
