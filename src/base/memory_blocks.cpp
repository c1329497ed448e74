#include "base/memory_blocks.h"

#include <algorithm>
#include <cstring>
#include <memory>
#include <new>
#include <unordered_map>

namespace korvelt {
namespace {

struct Block {
  std::unique_ptr<char[]> storage;
  std::size_t bytes;
};

// By the address at which the block begins for its caller.
std::unordered_map<std::uintptr_t, Block>& blocks() {
  static std::unordered_map<std::uintptr_t, Block> all;
  return all;
}

template <class Element>
std::uintptr_t address(const Element* base, std::ptrdiff_t index) {
  return reinterpret_cast<std::uintptr_t>(base) +
         static_cast<std::uintptr_t>(index) * sizeof(Element);
}

template <class Element>
std::ptrdiff_t allocate(std::size_t count, const Element* base) {
  constexpr std::size_t size = sizeof(Element);
  if (count == 0 || count > PTRDIFF_MAX / size - 1) return 0;
  // One element more, so that the block can begin whole elements away from the base.
  std::unique_ptr<char[]> storage(new (std::nothrow) char[(count + 1) * size]);
  if (!storage) return 0;
  const auto from = reinterpret_cast<std::uintptr_t>(base);
  const auto start = reinterpret_cast<std::uintptr_t>(storage.get());
  const std::uintptr_t begin = start + (from - start) % size;
  blocks()[begin] = {std::move(storage), count * size};
  return static_cast<std::ptrdiff_t>(begin - from) / static_cast<std::ptrdiff_t>(size);
}

template <class Element>
void release(const Element* base, std::ptrdiff_t& index) {
  if (index != 0) blocks().erase(address(base, index));
  index = 0;
}

}  // namespace

std::ptrdiff_t HMALLD(std::size_t count, const double* base) { return allocate(count, base); }
std::ptrdiff_t HMALLI(std::size_t count, const std::int32_t* base) { return allocate(count, base); }
std::ptrdiff_t HMALLB(std::size_t count, const char* base) { return allocate(count, base); }

void HMFRED(const double* base, std::ptrdiff_t& index) { release(base, index); }
void HMFREI(const std::int32_t* base, std::ptrdiff_t& index) { release(base, index); }
void HMFREB(const char* base, std::ptrdiff_t& index) { release(base, index); }

int HMREAI(std::size_t count, const std::int32_t* base, std::ptrdiff_t& index) {
  constexpr int noMemory = 9999;
  std::ptrdiff_t longer = 0;
  if (count > 0) {
    longer = allocate(count, base);
    if (longer == 0) return noMemory;
    const auto old = index == 0 ? blocks().end() : blocks().find(address(base, index));
    if (old != blocks().end())
      std::memcpy(reinterpret_cast<void*>(address(base, longer)),
                  reinterpret_cast<const void*>(old->first),
                  std::min(old->second.bytes, count * sizeof(std::int32_t)));
  }
  release(base, index);
  index = longer;
  return 0;
}

}  // namespace korvelt
