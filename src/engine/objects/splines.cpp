#include "engine/objects/splines.h"

#include <algorithm>
#include <cmath>

#include "distributions/tables.h"

namespace korvelt {
namespace {

using Accuracy = SplineDistribution::Accuracy;
using Tails = SplineDistribution::Tails;

// Places of the options in their list.
constexpr std::size_t unimodalAt = 1, tailsAt = 8, accuracyAt = 9, weightedAt = 10;

// How freely the density may bend: with the accuracy it grows from a few degrees of freedom to more
// than there are points. Conditions on both tails take two of them, so with 4 the points would
// count for nothing.
int degreesOfFreedom(int points, const SplineDistribution& spline) {
  const bool isBound = spline.tails != Tails::Free;
  const int most = points + (spline.unimodal ? 5 : isBound ? 4 : 2);
  const int fewest = spline.unimodal ? 6 : isBound ? std::min(6, most) : 4;
  if (spline.accuracy == Accuracy::High) return most;
  return spline.accuracy == Accuracy::Medium ? (most + fewest) / 2 : fewest;
}

std::vector<double> optionsOf(const SplineDistribution& spline) {
  const int points = static_cast<int>(spline.fractiles.size());
  // Between the choices of the engineer stand the library's for the top of a unimodal density.
  std::vector<double> options{
      static_cast<double>(degreesOfFreedom(points, spline)), 0, 2, 0.1, 0, 3, 3, 0, 0, 0, 0};
  options[unimodalAt] = spline.unimodal ? 1 : 0;
  options[tailsAt] = static_cast<int>(spline.unimodal ? Tails::Vanishing : spline.tails);
  options[accuracyAt] = static_cast<int>(spline.accuracy);
  options[weightedAt] = spline.weights.size() == spline.fractiles.size() ? 1 : 0;
  return options;
}

}  // namespace

VariableDefinition splineDefinition(const SplineDistribution& spline) {
  return {.type = std::string(variableType::spline),
          .reference = std::string(DISNAM(family::spline)),
          .sequence = sequence::splineInput,
          .inputs = {spline.lower, spline.upper},
          .fractiles = spline.fractiles,
          .probabilities = spline.probabilities,
          .weights = spline.weights,
          .options = optionsOf(spline)};
}

SplineDistribution splineOf(int variable) {
  SplineDistribution spline;
  const GivenInputs bounds = inputsOf(variable);
  if (bounds.size() == 2) {
    spline.lower = bounds[0].value_or(InputValue());
    spline.upper = bounds[1].value_or(InputValue());
  }
  spline.fractiles = get(variable, variableRecord.fractiles);
  spline.probabilities = get(variable, variableRecord.probabilities);
  spline.weights = get(variable, variableRecord.weights);
  const std::vector<double> options = get(variable, variableRecord.splineOptions);
  if (options.size() <= weightedAt) return spline;
  const auto choice = [&options](std::size_t place, auto first, auto last) {
    const double stored = std::clamp<double>(options[place], int(first), int(last));
    return static_cast<decltype(first)>(std::lround(stored));
  };
  spline.unimodal = choice(unimodalAt, 0, 1) == 1;
  spline.tails = choice(tailsAt, Tails::Free, Tails::Equal);
  spline.accuracy = choice(accuracyAt, Accuracy::Low, Accuracy::High);
  return spline;
}

std::vector<double> splineSpecification(const std::vector<double>& fractiles,
                                        const std::vector<double>& probabilities,
                                        const std::vector<double>& weights,
                                        const std::vector<double>& options) {
  std::vector<double> result{static_cast<double>(fractiles.size())};
  const auto append = [&result](const std::vector<double>& values) {
    result.insert(result.end(), values.begin(), values.end());
  };
  append(fractiles);
  append(probabilities);
  append(weights.size() == fractiles.size() ? weights : std::vector<double>(fractiles.size(), 1.0));
  append(options);
  return result;
}

std::vector<double> splineSpecification(int variable) {
  return splineSpecification(
      get(variable, variableRecord.fractiles), get(variable, variableRecord.probabilities),
      get(variable, variableRecord.weights), get(variable, variableRecord.splineOptions));
}

}  // namespace korvelt
