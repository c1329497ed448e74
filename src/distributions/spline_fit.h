// Fits a distribution function to data by a B-spline whose derivative, the density, may be asked to
// have one top. The constrained least squares problem behind it is solved in quadratic_program.h.
#pragma once

#include <span>

#include "numerics/bspline.h"

namespace korvelt {

// Given points of the distribution function: increasing values between the bounds.
struct SplineData {
  double lower = 0;
  double upper = 0;
  std::span<const double> values;
  std::span<const double> probabilities;
  std::span<const double> weights;  // all above 0
};

struct SplineOptions {
  int basisFunctions = 0;  // degrees of freedom asked for, at most 110
  // What the density does at the bounds: 0 anything, 1 it is 0, 2 it has the same value and the
  // same slope at both.
  int endCondition = 0;
  bool unimodal = false;  // the density has one top; the members below matter only then
  // The top: 4 is given; otherwise from a first fit without this wish, the mean of all its tops
  // with 1 equal weights, 2 their heights, 3 heights times curvatures.
  int topMethod = 1;
  double top = 0;
  double shape = 0;          // least curvature at the top, of the density over the unit interval
  bool extraSmooth = false;  // at most one inflection on each side
  // At each bound the density is 1 convex, 2 concave, 3 as it comes.
  int leftInflections = 1;
  int rightInflections = 1;
};

struct SplineFit {
  BSpline distribution;
  BSpline density;
  double residual = 0;  // weighted sum of squares
  double top = 0;       // for a unimodal fit, where the density has its top
  double shape = 0;     // and the curvature asked for there, halved until a density was found
};

// 0, or a code that SPLMSG explains to the user.
[[nodiscard]] int SplFitCdf(const SplineData& data, const SplineOptions& options, SplineFit& fit);

void SPLMSG(int code);

}  // namespace korvelt
