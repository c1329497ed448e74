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

// The numbers of the choices are those that stand in the input of a spline variable.
struct SplineOptions {
  int basisFunctions = 0;  // degrees of freedom asked for, at most 110

  // The density at the bounds: anything; 0; the same value and the same slope at both.
  enum : int { freeEnds, zeroEnds, equalEnds };
  int endCondition = freeEnds;

  bool unimodal = false;  // the density has one top; the members below matter only then

  // The top is the mean of all tops of a first fit without this wish, with equal weights, their
  // heights, or heights times curvatures; or it is given.
  enum : int { meanTop = 1, meanTopByHeight, meanTopByCurvature, givenTop };
  int topMethod = meanTop;
  double top = 0;

  double shape = 0;          // least curvature at the top, of the density over the unit interval
  bool extraSmooth = false;  // at most one inflection on each side

  // How the density bends at each bound.
  enum : int { convex = 1, concave, anyBend };
  int leftInflections = convex;
  int rightInflections = convex;
};

struct SplineFit {
  BSpline distribution;
  BSpline density;
  double residual = 0;  // weighted sum of squares
  double top = 0;       // for a unimodal fit, where the density has its top
  double shape = 0;     // and the curvature asked for there, halved until a density was found
};

// Why there is no fit.
enum class SplineFault {
  None,  // there is one
  TooManyBasisFunctions,
  BadTopMethod,
  BadLeftInflections,
  BadRightInflections,
  BadBasisFunctions,
  BadShape,
  ValuesNotIncreasing,
  BadWeights,
  BadTop,
  NoSolution,
  Inaccurate,
  UnimodalNeedsZeroEnds,
  OutsideBothBounds,
  OutsideLowerBound,
  OutsideUpperBound,
};

[[nodiscard]] SplineFault SplFitCdf(const SplineData& data, const SplineOptions& options,
                                    SplineFit& fit);

// Explains it to the user.
void SPLMSG(SplineFault fault);

}  // namespace korvelt
