// The sea states that a wave climate consists of: every cell of every direction's scatter diagram.
#pragma once

#include <vector>

#include "base/status.h"
#include "physics/sea/scatter_fit.h"
#include "physics/sea/wave_climate.h"

namespace korvelt {

// Sea states of one period and spectrum shape respond alike, but for their height.
struct SeaPeriod {
  double tz = 0;
  int shape = 0;       // index into the climate's shapes
  int statistics = 0;  // whose factors the shape has
};

// What comes from one direction with one spreading function.
struct SeaSpreading {
  int spreading = 0;  // index into the climate's spreadings
  int direction = 0;
  int statistics = 0;
  std::vector<double> weights;  // of every direction; not used for a power of cosine
};

struct SeaState {
  double hs = 0, tz = 0;
  double probability = 0;  // of a fitted one: that of its direction
  int statistics = 0;
  int fittedPoint = -1;  // index into the probabilities of the fitted grid; -1: not fitted
  int period = 0;        // index into SeaStates::periods
  int spreading = 0;     // index into SeaStates::spreadings
};

struct SeaStates {
  std::vector<SeaState> states;
  std::vector<SeaPeriod> periods;
  std::vector<SeaSpreading> spreadings;
  std::vector<ScatterGrid> grids;  // one for each statistics; empty where nothing is fitted
};

// Puts the sea states of all directions together, without the calm ones. Fails, with
// message lines, when there is no direction or too much of anything.
Status LSISEA(const WaveClimate& climate, SeaStates& seaStates);

}  // namespace korvelt
