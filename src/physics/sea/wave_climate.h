// The sea at one site, as plain numbers: what a model says of its wave directions, scatter
// diagrams, spectra and spreading functions. Angles are in radians, heights in m, periods in s.
#pragma once

#include <string>
#include <vector>

namespace korvelt {

// S(w) ~ w^-l exp(-b w^-n), where l = 5 and n = 4 make a Pierson-Moskowitz spectrum. With n = 0 it
// is a JONSWAP spectrum of the other three numbers.
struct SpectrumShape {
  double l = 5, n = 4;
  double gamma = 0;               // how much the peak stands out
  double sigmaA = 0, sigmaB = 0;  // its width below and above the peak frequency

  bool operator==(const SpectrumShape&) const = default;
};

// How the energy of a sea state spreads around its main direction.
struct WaveSpreading {
  enum class Kind { None, CosinePower, Table };

  Kind kind = Kind::None;  // all of it goes in the main direction
  std::string name{};      // for messages
  double power = 0;  // CosinePower: of cos, over the half circle; with 0 all directions are equal
  std::vector<double> directions{}, weights{};  // Table; the directions count from the main one
};

struct ScatterCell {
  double hs = 0;  // significant wave height
  double tz = 0;  // mean zero-crossing period
  double probability = 0;
  int shape = 0;      // index into WaveClimate::shapes
  int spreading = 0;  // index into WaveClimate::spreadings
};

enum class ScatterFit { None = 1, Lognormal, FangHogben };  // as in the options "WST...-Dist"

struct WaveStatistics {
  ScatterFit fit = ScatterFit::None;  // of a joint distribution, which then replaces the cells
  std::vector<ScatterCell> cells{};
};

// From directions that are less probable than this no waves come: they need no statistics.
inline constexpr double leastDirectionProbability = 0.0001;

struct WaveDirection {
  double angle = 0;
  double probability = 0;
  int statistics = -1;  // index into WaveClimate::statistics
};

struct WaveClimate {
  std::vector<SpectrumShape> shapes{};
  std::vector<WaveSpreading> spreadings{};
  std::vector<WaveStatistics> statistics{};  // each with factors of its own (SeaFactors)
  std::vector<WaveDirection> directions{};
};

}  // namespace korvelt
