// Random numbers of the simulations. The same seeds give the same numbers, on every machine.
#pragma once

#include <array>
#include <cstdint>
#include <optional>

namespace korvelt {

using RandomSeeds = std::array<std::uint32_t, 3>;

inline constexpr RandomSeeds defaultSeeds{699570728, 398267609, 1044576128};

// Seeds from the date and the time.
RandomSeeds RNDCLK();

// Everything that the next number depends on: a copy goes on with the same numbers.
class RandomStream {
 public:
  explicit RandomStream(const RandomSeeds& seeds = defaultSeeds) : seeds_(seeds) {}

  // A number from 0 up to, but never equal to, 1.
  double RNDUNI();

  // A standard normal deviate. Deviates are made in pairs from two uniform numbers; the second one
  // is held for the next call.
  double RNDNOR();

  // What a result stores, so that it can be continued.
  struct State {
    RandomSeeds seeds;
    std::optional<double> held;
  };
  State state() const { return {seeds_, held_}; }
  explicit RandomStream(const State& state) : seeds_(state.seeds), held_(state.held) {}

 private:
  RandomSeeds seeds_;
  std::optional<double> held_;
};

}  // namespace korvelt
