// How the energy of a sea state is shared between the wave directions of a site.
#pragma once

#include <span>
#include <vector>

#include "base/status.h"
#include "physics/sea/wave_climate.h"

namespace korvelt {

// The shares of cos^power around directions[main], for any power from 0 on: each direction stands
// for the angles up to half way to its neighbours, and none for those beyond 90 degrees. Angles are
// in radians; the shares add up to 1.
void EFSPRD(std::span<const double> directions, int main, double power,
            std::vector<double>& weights);

// The same around any angle, which need not be one of the directions.
void cosineShares(std::span<const double> directions, double mainAngle, double power,
                  std::vector<double>& weights);

// The shares of the other kinds; they add up to 1, too. Fails, with a warning shown, when
// not every relative direction of the spreading is just one of the directions; the weights are then
// those that were found.
Status EFDMAT(const WaveSpreading& spreading, std::span<const double> directions, int main,
              std::vector<double>& weights);

}  // namespace korvelt
