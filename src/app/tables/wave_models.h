// What analyses need of the waves beyond their scatter diagrams: the distribution that is fitted to
// each diagram, and factors on it, on the spectra and on the spreading, which may be uncertain.
// Every scatter diagram has one record, which comes and goes with it.
#pragma once

#include <string>
#include <vector>

#include "app/tables/app_table.h"
#include "base/status.h"
#include "physics/sea/wave_climate.h"

namespace korvelt {

extern const AppTable waveModels;  // its types are those of ScatterFit

// The parameters are the twelve factors, in the order of `WaveFactors` (physics/sea/). The first
// six apply to a fitted distribution only.
inline constexpr std::size_t distributionFactors = 6;

// Chooses the distribution and leaves a message line that tells.
void setScatterFit(Record<waveModels>, ScatterFit fit);

// After factors on a diagram have been assigned: tells which of them have no effect, for want of a
// fitted distribution or of such a spectrum or spreading.
void tellWithoutEffect(Record<waveModels>, const std::vector<int>& values);

// Installs the definitions of the factors, and makes the records that diagrams lack.
Status WSSINI();

}  // namespace korvelt
