// Clamped B-splines: piecewise polynomials whose first and last `order` knots are equal.
//
// Between the bounds, the first and the last knot, a spline is a weighted mean of its coefficients,
// so one with coefficients between 0 and 1 stays there. Outside of the bounds it is 0.
#pragma once

#include <span>
#include <vector>

namespace korvelt {

struct BSpline {
  int order = 0;                     // the degree of the polynomials + 1, at most 10
  std::vector<double> knots;         // not decreasing; order + number of coefficients
  std::vector<double> coefficients;  // one for each basis function
};

// The value at x of the spline of this order with these knots and coefficients. Where all
// coefficients have one sign every digit of it is right.
double SPLVAL(int order, std::span<const double> knots, std::span<const double> coefficients,
              double x);

// The same for 1 - coefficients: 1 minus the value, but right to its own last digits.
double splineComplement(int order, std::span<const double> knots,
                        std::span<const double> coefficients, double x);

// The values at x of the `order` basis functions that aren't 0 there. Returns the place (from 0) of
// the first one, -1 for an x outside of the bounds.
int basisFunctions(int order, std::span<const double> knots, double x, std::span<double> values);

// The derivative, a spline of one order less.
BSpline derivative(const BSpline& spline);

}  // namespace korvelt
