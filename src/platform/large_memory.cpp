#include "platform/large_memory.h"

#include <sys/mman.h>

#include <cstdlib>
#include <new>

namespace korvelt {

void FreeLargeMemory::operator()(std::int32_t* words) const { std::free(words); }

LargeMemory largeMemory(std::size_t words) {
  constexpr std::size_t largePage = std::size_t{2} << 20;
  const std::size_t bytes = (words * sizeof(std::int32_t) / largePage + 1) * largePage;
  void* memory = std::aligned_alloc(largePage, bytes);
  if (!memory) throw std::bad_alloc();
  (void)madvise(memory, bytes, MADV_HUGEPAGE);  // else in small pages
  return LargeMemory(static_cast<std::int32_t*>(memory));
}

}  // namespace korvelt
