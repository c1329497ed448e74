// Spectral moments of a response to waves. The response spectrum is the wave spectrum times the
// squared amplitude of the transfer function, so each moment is a weighted sum of these squares.
// The weights belong to one wave spectrum of significant wave height 1 m; others scale with the
// height squared.
#pragma once

#include <span>
#include <vector>

#include "base/status.h"
#include "physics/sea/stress_transfer.h"
#include "physics/sea/wave_climate.h"

namespace korvelt {

struct ResponseMoments {
  double m0 = 0, m2 = 0;
};

struct MomentWeights {
  std::vector<double> m0, m2;

  ResponseMoments operator()(std::span<const double> squares) const;
};

// The weights for a spectrum S(w) ~ w^-l exp(-b w^-n) with the mean zero-crossing period tz.
// Between the frequencies the squares are interpolated and the spectrum is integrated exactly;
// above the last one they fall off like w^-n. Frequencies that do not rise get no weight. Fails,
// with message lines, for an interpolation or a spectrum that there is not.
Status GAMCAD(std::span<const double> frequencies, TransferInterpolation interpolation, double tz,
              double l, double n, MomentWeights& weights);

// S(w) = level / w^5 exp(-1.25 (w / peak)^-4) gamma^r, r = exp(-(w / peak - 1)^2 / (2 sigma^2)).
struct JonswapSpectrum {
  double peak;   // frequency
  double level;  // alpha g^2
  SpectrumShape shape;

  double operator()(double frequency) const;
};

// The JONSWAP spectrum of significant wave height 1 m and mean zero-crossing period tz.
JonswapSpectrum EFSPEC(double tz, const SpectrumShape& shape);

// What a JONSWAP spectrum is integrated on: even steps from the first to the last frequency.
std::vector<double> jonswapGrid(std::span<const double> frequencies);

// The squares of amplitudes that are interpolated linearly from `frequencies` to the grid.
void EFRSPC(std::span<const double> frequencies, std::span<const double> amplitudes,
            std::span<const double> grid, std::span<double> squares);

// The weights on the grid, by the trapezoidal rule.
void EFSMOM(std::span<const double> grid, const JonswapSpectrum& spectrum, MomentWeights& weights);

}  // namespace korvelt
