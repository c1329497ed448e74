// Blocks of memory that a caller addresses as elements of an array of its own: element k of the
// block is array[index + k], from k = 0. An index of 0 means that there is no block. New code
// uses containers.
#pragma once

#include <cstddef>
#include <cstdint>

namespace korvelt {

// Gets a block of `count` elements and returns its index, 0 when there is no memory.
std::ptrdiff_t HMALLD(std::size_t count, const double* base);
std::ptrdiff_t HMALLI(std::size_t count, const std::int32_t* base);
std::ptrdiff_t HMALLB(std::size_t count, const char* base);

// Give a block back and set its index to 0.
void HMFRED(const double* base, std::ptrdiff_t& index);
void HMFREI(const std::int32_t* base, std::ptrdiff_t& index);
void HMFREB(const char* base, std::ptrdiff_t& index);

// Changes the length of a block and keeps its contents; none yet: a new one, count 0: given back.
// Status 9999 when there is no memory: the block stays as it was.
[[nodiscard]] int HMREAI(std::size_t count, const std::int32_t* base, std::ptrdiff_t& index);

}  // namespace korvelt
