// Fits a distribution function to data by a B-spline whose derivative, the density, may be asked to
// have one top. The constrained least squares problem behind it is solved in quadratic_program.h.
#pragma once

#include <span>
#include <vector>

namespace korvelt {

// Clamped: the first and the last `order` knots are equal.
struct BSpline {
  int order = 0;
  std::vector<double> knots;         // order + number of coefficients
  std::vector<double> coefficients;  // one for each basis function
};

// The value at x of the spline of this order with these knots and coefficients.
double SPLVAL(int order, std::span<const double> knots, std::span<const double> coefficients,
              double x);

// Given points of the distribution function: increasing values between the bounds.
struct SplineData {
  double lower = 0;
  double upper = 0;
  std::span<const double> values;
  std::span<const double> probabilities;
  std::span<const double> weights;  // all above 0
};

struct SplineOptions {
  int basisFunctions = 0;  // degrees of freedom asked for
  int endCondition = 0;    // 0 none; 1, 2: conditions on the density at the bounds
  bool unimodal = false;   // the density has one top; the members below matter only then
  int topMethod = 1;       // how the top is found: 1 to 3; 4: it is given
  double top = 0;          // the given top
  double shape = 0;        // least curvature at the top, not negative
  bool extraSmooth = false;
  int leftInflections = 1;   // 1 to 3
  int rightInflections = 1;  // 1 to 3
};

struct SplineFit {
  BSpline distribution;
  BSpline density;
  double residual = 0;  // weighted sum of squares
  double top = 0;       // where the density has its top, for a unimodal fit
};

// 0, or a negative code that SPLMSG explains to the user.
[[nodiscard]] int SplFitCdf(const SplineData& data, const SplineOptions& options, SplineFit& fit);

void SPLMSG(int code);

}  // namespace korvelt
