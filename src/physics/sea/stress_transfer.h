// The stress that waves cause at a fatigue point, as a function of wave frequency and direction.
#pragma once

#include <complex>
#include <span>
#include <vector>

namespace korvelt {

// What one transfer function gives for one wave direction, per metre of wave amplitude.
struct DirectionResponse {
  std::vector<double> frequencies;  // rad/s, ascending
  std::vector<std::complex<double>> values;
};

// The transfer functions that hold for sea states of about this height and period.
struct StressLinearisation {
  double hs = 0, tz = 0;                                  // not used when there is only one
  std::vector<std::vector<DirectionResponse>> responses;  // [coefficient][wave direction]
};

enum class TransferInterpolation { Linear = 1, Quadratic, Cubic };  // as in "TRF-Interpol"

struct StressTransfer {
  TransferInterpolation interpolation = TransferInterpolation::Linear;
  std::vector<double> coefficientFactors;  // on the SCF or influence coefficient of each force
  std::vector<StressLinearisation> linearisations;
};

}  // namespace korvelt
