// The stress that waves cause at a fatigue point, as a function of wave frequency and direction.
#pragma once

#include <complex>
#include <span>
#include <vector>

#include "base/status.h"

namespace korvelt {

// What one transfer function gives for one wave direction, per metre of wave amplitude.
struct DirectionResponse {
  std::vector<double> frequencies{};  // rad/s, ascending
  std::vector<std::complex<double>> values{};
};

// Whether they have the same frequencies, but for rounding.
bool sameFrequencies(const DirectionResponse& first, const DirectionResponse& second);

// The transfer functions that hold for sea states of about this height and period.
struct StressLinearisation {
  double hs = 0, tz = 0;                                    // not used when there is only one
  std::vector<std::vector<DirectionResponse>> responses{};  // [coefficient][wave direction]
};

enum class TransferInterpolation { Linear = 1, Quadratic, Cubic };  // as in "TRF-Interpol"

struct StressTransfer {
  TransferInterpolation interpolation = TransferInterpolation::Linear;
  std::vector<double> coefficientFactors{};  // on the SCF or influence coefficient of each force
  std::vector<StressLinearisation> linearisations{};

  const DirectionResponse& firstResponse() const {
    return linearisations.front().responses.front().front();
  }
  std::span<const double> frequencies() const { return firstResponse().frequencies; }
};

// Whether there is a response for every coefficient and each of `directions` wave directions, all
// at the same frequencies. Fails, with message lines.
Status checkStressTransfer(const StressTransfer& transfer, std::size_t directions);

// The stress amplitude at every frequency for waves from one direction.
void LSVTRA(const StressTransfer& transfer, int linearisation, int direction,
            std::span<const double> coefficients, std::vector<double>& amplitudes);

}  // namespace korvelt
