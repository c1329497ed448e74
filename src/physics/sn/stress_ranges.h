#pragma once

namespace korvelt {

inline constexpr double secondsPerYear = 365 * 24 * 60 * 60.0;

// The numbers are those of the menu entries of the function option.
enum class StressType { Constant = 1, WeibullAB, SumRayleigh };

// The stress ranges of the load cycles at a point, in the long term.
struct StressRanges {
  StressType type = StressType::Constant;
  double range = 0;  // Constant
  double scale = 0;  // WeibullAB: a range is above s with the probability exp(-(s / scale)^shape)
  double shape = 0;
  double cyclesPerYear = 0;

  bool operator==(const StressRanges&) const = default;
};

}  // namespace korvelt
