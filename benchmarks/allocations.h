// Counts what a benchmark takes from the heap. To be included by one source of a program.
#pragma once

#include <cstdint>
#include <cstdlib>
#include <new>

static std::int64_t allocations = 0;

// Not inlined, or g++ takes malloc and free for a pair that doesn't match.
[[gnu::noinline]] void* operator new(std::size_t size) {
  ++allocations;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }
