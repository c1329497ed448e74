#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

#include "base/refusal.h"
#include "distributions/distribution.h"
#include "distributions/extremes.h"
#include "distributions/families.h"
#include "distributions/family_formulas.h"
#include "distributions/input_steps.h"
#include "distributions/library_messages.h"
#include "distributions/tables.h"

namespace korvelt {

namespace {

// The change that the differences below make in fractiles and, times a scale, in input values.
constexpr double smallStep = 1e-5;

bool areFinite(std::span<const double> values) {
  return std::ranges::all_of(values, [](double value) { return std::isfinite(value); });
}

// dx/dz of a single value for a family without a formula: from the density, and by a difference for
// the steps of a discrete family.
Status slopeWithoutFormula(const Distribution& distribution, double z, double x, double& dxdz) {
  const FamilyRoutines& routines = distribution.routines();
  if (DISPRP(distribution.family(), FamilyProperty::Discrete)) {
    double above = 0, below = 0;
    if (routines.vtz(distribution.parameters(), z + smallStep, above) == ValuePlace::None ||
        routines.vtz(distribution.parameters(), z - smallStep, below) == ValuePlace::None)
      return Status::Failed;
    dxdz = (above - below) / (2 * smallStep);
    return Status::Ok;
  }
  return slopeFromDensity(routines.ddi, distribution.parameters(), z, x, dxdz);
}

// For each value of a matrix sequence the change that moves a coordinate by about its standard
// deviation.
std::vector<double> matrixScales(int sequence, std::span<const double> input) {
  const std::vector<double> deviations = coordinateDeviations(sequence, input);
  const std::size_t n = deviations.size();
  std::vector<double> scales;
  if (sequence == sequence::correlationsDeviationsMeans) {
    scales.assign(n * (n - 1) / 2, 1.0);
    scales.insert(scales.end(), n, 0.0);  // each deviation tells itself how large it is
  } else {
    for (std::size_t i = 0; i < n; ++i)
      for (std::size_t j = i; j < n; ++j) scales.push_back(deviations[i] * deviations[j]);
  }
  scales.insert(scales.end(), deviations.begin(), deviations.end());  // of the means
  return scales;
}

// The same for any input; 0 where only the value itself tells how large it is.
std::vector<double> inputScales(const Distribution& distribution) {
  const std::span<const double> input = distribution.input();
  const int sequence = distribution.sequence();
  if (isMatrixSequence(sequence)) return matrixScales(sequence, input);
  std::vector<double> scales(input.size());
  double deviation = 0;  // stays so when there is none
  if (sequence == sequence::splineInput) {
    deviation = (input[1] - input[0]) / 6;
    // The values of the data, behind the bounds and the number of points.
    std::fill_n(scales.begin() + 3, static_cast<std::ptrdiff_t>(std::round(input[2])), deviation);
  } else {
    (void)DISMOM(distribution, Moment::Deviation, deviation);
  }
  std::span<const int> parameters;
  (void)DISPM(sequence, parameters);
  for (std::size_t i = 0; i < parameters.size(); ++i) {
    switch (parameters[i]) {
      case parameter::mean:
      case parameter::mostLikely:
      case parameter::lowerBound:
      case parameter::upperBound:
        scales[i] = deviation;
        break;
      case parameter::thirdCentralMoment:
        scales[i] = deviation * deviation * deviation;
        break;
      case parameter::skewness:
        scales[i] = 1;
        break;
    }
  }
  return scales;
}

// The derivatives of x to the input values by central differences, or one-sided ones at the edge of
// what the family accepts.
Status differentiateInput(const Distribution& distribution, std::span<const double> z,
                          std::span<const double> x, std::span<const int> positions,
                          std::span<double> dxdp) {
  const std::vector<double> steps = inputSteps(distribution);
  std::vector<double> input(distribution.input().begin(), distribution.input().end());
  std::vector<double> above(x.size()), below(x.size());
  // Sets `values` to what they are with another input value i, and returns that; where there are no
  // values for it, both are the given ones.
  const auto tryInput = [&](int i, double other, std::vector<double>& values) {
    const double given = std::exchange(input[i], other);
    Distribution changed;
    DISATR(changed, distribution.extreme());
    const bool isPossible = DISPAR(distribution.family(), distribution.sequence(), input, changed,
                                   Report::Off) == Status::Ok &&
                            DISVTZ(changed, z, values, Report::Off) == Status::Ok;
    input[i] = given;
    if (isPossible) return other;
    std::ranges::copy(x, values.begin());
    return given;
  };
  for (std::size_t k = 0; k < positions.size(); ++k) {
    const int i = positions[k] - 1;
    const double upper = tryInput(i, input[i] + steps[i], above);
    const double lower = tryInput(i, input[i] - steps[i], below);
    if (!(upper > lower)) {
      reportWithParameters(LibraryMessage::NoValueFromFractile, distribution, z[0]);
      return refuseAt(Level::Note,
                      "Cannot calculate derivative of Fractile wrt. V and/or Parameter");
    }
    for (std::size_t j = 0; j < x.size(); ++j)
      dxdp[k * x.size() + j] = (above[j] - below[j]) / (upper - lower);
  }
  return Status::Ok;
}

}  // namespace

std::vector<double> inputSteps(const Distribution& distribution) {
  std::vector<double> steps = inputScales(distribution);
  for (std::size_t i = 0; i < steps.size(); ++i) {
    const double size = std::max(std::abs(distribution.input()[i]), steps[i]);
    steps[i] = smallStep * (size > 0 ? size : 1);
  }
  return steps;
}

Status DISZVP(const Distribution& distribution, double z, double x, double& dxdz) {
  if (!isOneDimensional(distribution, "DISZVP", Report::On)) return Status::Failed;
  if (std::isnan(z) || std::isnan(x)) return Status::Failed;
  const double plain = plainFractile(distribution.extreme(), z);
  double slope = 0;
  const DerivativeRoutine* routine = distribution.routines().zvp;
  const Status status = routine ? routine({distribution.sequence(), distribution.input(),
                                           distribution.parameters(), plain, x},
                                          &slope, {}, {})
                                : slopeWithoutFormula(distribution, plain, x, slope);
  if (status != Status::Ok) return status;
  slope *= plainFractileSlope(distribution.extreme(), z, plain);
  if (!std::isfinite(slope)) return Status::Failed;
  dxdz = slope;
  return Status::Ok;
}

Status DISZVP(const Distribution& distribution, std::span<const double> z,
              std::span<const double> x, std::span<double> dxdz, std::span<const int> positions,
              std::span<double> dxdp) {
  if (distribution.family() == 0 && !isOneDimensional(distribution, "DISZVP", Report::On))
    return Status::Failed;
  const auto n = static_cast<std::size_t>(distribution.dimension());
  const auto count = static_cast<int>(distribution.input().size());
  if (z.size() != n || x.size() != n || (!dxdz.empty() && dxdz.size() != n * n) ||
      dxdp.size() != n * positions.size() ||
      !std::ranges::all_of(positions, [&](int i) { return i >= 1 && i <= count; }))
    return Status::Failed;
  if (!areFinite(z) || !areFinite(x)) return Status::Failed;

  if (!dxdz.empty()) {
    if (distribution.family() == family::multiNormal)
      MNOZVP(distribution.parameters(), dxdz);
    else if (DISZVP(distribution, z[0], x[0], dxdz[0]) != Status::Ok)
      return Status::Failed;
  }
  if (positions.empty()) return Status::Ok;
  const DerivativeRoutine* routine = distribution.routines().zvp;
  const Status status =
      routine ? routine({distribution.sequence(), distribution.input(), distribution.parameters(),
                         plainFractile(distribution.extreme(), z[0]), x[0]},
                        nullptr, positions, dxdp)
              : differentiateInput(distribution, z, x, positions, dxdp);
  return areFinite(dxdp) ? status : Status::Failed;
}

}  // namespace korvelt
