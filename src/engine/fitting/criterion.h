// What a fit makes small: for observations the negative mean log-likelihood, for fractiles the mean
// square of what lies between them and the distribution.
#pragma once

#include <span>
#include <vector>

#include "engine/fitting/sample.h"

namespace korvelt {

enum class FitKind { Fractiles = 1, Observations = 2, Moments = 3 };

// How far a fractile is from the distribution.
enum class FractileMeasure {
  Normal,  // in standard normal fractiles
  Value,   // in the values themselves
  Scaled   // in values, with the distribution's own deviation as the unit
};

struct FitSample {
  FitKind kind = FitKind::Observations;
  FractileMeasure measure = FractileMeasure::Normal;
  std::vector<double> x;        // ascending
  std::vector<double> z;        // of fractiles: the standard normal fractile of each
  std::vector<double> weights;  // their sum is 1
  WeightedMoments moments;
};

// About `count` of the points, the outermost among them, that stand for all: for a first look.
FitSample thinned(const FitSample& points, std::size_t count);

// Observations of these families may lie right on the lower bound: the density is neither 0 nor
// infinite there.
bool mayLieOnBound(int family);

// Infinite where the values give no distribution, or one that rules out a point.
double fitCriterion(const FitSample& points, int family, int sequence,
                    std::span<const double> values);

}  // namespace korvelt
