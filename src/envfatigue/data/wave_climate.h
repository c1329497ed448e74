// The sea of the model as analyses take it (physics/sea/wave_climate.h).
#pragma once

#include <span>
#include <string>

#include "base/status.h"
#include "physics/sea/wave_climate.h"

namespace korvelt {

inline constexpr std::size_t mostUsedStatistics = 36;  // and as many wave directions

// A scatter diagram that an analysis has factors for, and what is fitted to it.
struct UsedStatistics {
  std::string name;
  ScatterFit fit = ScatterFit::None;
};

// Reads the wave directions of these angles with their scatter diagrams, spectra and spreading
// functions. The climate's statistics and the given ones have the same order. Every direction with
// waves needs a scatter diagram that is among the given ones.
Status readWaveClimate(std::span<const double> angles, std::span<const UsedStatistics> used,
                       WaveClimate& climate);

}  // namespace korvelt
