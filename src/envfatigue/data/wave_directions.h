// The directions from which waves come to the site, by their angle in degrees, with how likely each
// is and the wave statistics that hold there.
#pragma once

#include <span>
#include <string>
#include <vector>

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

// Reading returns -1 without a message when there is no such direction. Writing creates it; -1
// after a message when there is no room.
[[nodiscard]] int EFGFDR(double angle, WaveDirectionData& direction);
[[nodiscard]] int setEFGFDR(double angle, const WaveDirectionData& direction);

// Creates the direction unless it is there; what is known of it stays.
[[nodiscard]] int enterWaveDirection(double angle);

// Creates a direction with the frequencies (rad/s, ascending) for which the structure was computed,
// and the result case of each. -1 after a message when there is no room.
[[nodiscard]] int createWaveDirection(double angle, std::span<const float> frequencies,
                                      std::span<const int> cases);

// The directions for which the structure was computed.
struct ComputedDirection {
  double angle = 0;
  std::vector<float> frequencies{};
  std::vector<int> cases{};  // the result case of each frequency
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

// Return -1 without a message when there is no such direction. Writing leaves the heights alone.
[[nodiscard]] int readSingleWaves(double angle, SingleWaves& waves);
[[nodiscard]] int writeSingleWaves(double angle, const SingleWaves& waves);

}  // namespace korvelt
