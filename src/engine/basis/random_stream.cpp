#include "engine/basis/random_stream.h"

#include <chrono>
#include <cmath>
#include <random>
#include <utility>

#include "numerics/constants.h"

namespace korvelt {

RandomSeeds RNDCLK() {
  const std::uint64_t now = std::chrono::system_clock::now().time_since_epoch().count();
  RandomSeeds seeds;
  std::seed_seq{static_cast<std::uint32_t>(now), static_cast<std::uint32_t>(now >> 32)}.generate(
      seeds.begin(), seeds.end());
  return seeds;
}

double RandomStream::RNDUNI() {
  auto& [first, second, third] = seeds_;
  // An addition in which what is carried out of the top bit comes back as 99; that can carry again,
  // but only once. Without a branch: half of all sums carry, and no processor can foresee which.
  std::uint64_t sum = std::uint64_t{first} + second;
  sum = (sum & 0xFFFFFFFF) + 99 * (sum >> 32);
  sum += 99 * (sum >> 32);
  first = std::exchange(second, static_cast<std::uint32_t>(sum));
  third = 129 * third + 907633385;
  return (second ^ third) * 0x1p-32;
}

// The method of Box and Muller.
double RandomStream::RNDNOR() {
  if (held_) return *std::exchange(held_, std::nullopt);
  double radius = RNDUNI();
  // 0 has no logarithm; half of the smallest other number stands for it.
  if (radius == 0) radius = 0x1p-33;
  radius = std::sqrt(-2 * std::log(radius));
  const double angle = 2 * std::numbers::pi * RNDUNI();
  held_ = radius * std::sin(angle);
  return radius * std::cos(angle);
}

}  // namespace korvelt
