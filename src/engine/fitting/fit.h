// Fits the distributions of the library to data.
//
//   std::vector<FitParameter> parameters{{.isFitted = true}, {.isFitted = true}, {.value = 0}};
//   std::vector<double> values;
//   if (DISFEN(family::weibull, sequence::alphaBetaLow,
//              {.kind = FitKind::Observations, .values = x, .weights = counts}, parameters,
//              values) != Status::Ok)
//     return Status::Failed;
//
// fit.cpp checks and dispatches; parameter_search.h finds the parameters that make the criterion
// (criterion.h) least; moment_values.h has the formulas behind fits by moments and start values;
// plotted_bound.h two families whose lower bound no likelihood can tell.
#pragma once

#include <optional>
#include <span>
#include <vector>

#include "base/status.h"
#include "engine/fitting/criterion.h"
#include "engine/fitting/sample.h"

namespace korvelt {

struct FitParameter {
  bool isFitted = false;
  double value = 0;  // that it keeps when it is not fitted
  std::optional<double> start = {}, lower = {}, upper = {};
};

struct FitData {
  FitKind kind = FitKind::Observations;
  std::vector<double> values;         // ascending
  std::vector<double> probabilities;  // of fractiles
  std::vector<double> weights;        // or how often a value was observed
  WeightedMoments moments = {};       // for a fit by moments
};

// Fits a family to data, with one parameter for each value of the input sequence. Fails
// where the data cannot be fitted, or what is given contradicts itself; `values` is untouched.
Status DISFEN(int family, int sequence, const FitData& data,
              std::span<const FitParameter> parameters, std::vector<double>& values);

}  // namespace korvelt
