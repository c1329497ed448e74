// Memory for very much data. Where the system has large pages it comes in those, which saves most
// of the time that it takes to get it.
#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>

namespace korvelt {

struct FreeLargeMemory {
  void operator()(std::int32_t* words) const;
};
using LargeMemory = std::unique_ptr<std::int32_t[], FreeLargeMemory>;

// The words hold anything. Ends like `new` when there is no memory left.
LargeMemory largeMemory(std::size_t words);

}  // namespace korvelt
