// The directions from which waves come to the site, by their angle in degrees, with how likely each
// is and the wave statistics that hold there.
#pragma once

#include <optional>
#include <span>
#include <string>
#include <vector>

#include "base/status.h"

namespace korvelt {

// Define the tables of the directions for analyses in the frequency domain, and of those for single
// waves of given heights; at every opening of a model.
void EFTBFD();
void EFTBDW();

// Whether two angles are the same direction: whole turns make no difference.
bool sameWaveDirection(double angle, double other, double tolerance);

struct WaveDirectionData {
  std::string text{};
  double probability = 0;
  std::string statistics = "NONE";
};

// The angles of all directions, ascending, to two decimals.
std::vector<double> EFGFDL();

// What is known of a direction; nothing when there is none. Writing creates it.
std::optional<WaveDirectionData> EFGFDR(double angle);
Status setEFGFDR(double angle, const WaveDirectionData& direction);

// Creates the direction unless it is there; what is known of it stays.
Status enterWaveDirection(double angle);

// Creates a direction with the frequencies (rad/s, ascending) for which the structure was computed,
// and the result case of each.
Status createWaveDirection(double angle, std::span<const float> frequencies,
                           std::span<const int> cases);

// The directions for which the structure was computed.
struct ComputedDirection {
  double angle = 0;
  std::vector<float> frequencies{};  // ascending
  std::vector<int> cases{};          // the result case of each frequency
};
std::vector<ComputedDirection> computedDirections();

// ---- Single waves of given heights, from the results of the structure

struct SingleWaves {
  std::string distribution{};         // "LINEAR" or "PIECEWISE"
  std::vector<double> heights{};      // descending
  std::vector<double> occurrences{};  // of waves up to each height
};

// The angles of their directions.
std::vector<double> EFGDDL();

// Those of a direction; nothing when there is none. Writing is for one that there is, and leaves
// the heights alone.
std::optional<SingleWaves> readSingleWaves(double angle);
void writeSingleWaves(double angle, const SingleWaves& waves);

}  // namespace korvelt
