// Finds where a function of one variable has a minimum, without its derivatives.
#pragma once

#include "base/function_ref.h"
#include "numerics/constants.h"

namespace korvelt {

// A minimum of f between a and b (a <= b), to within `tolerance` (above 0) and rounding. The last
// value that was asked for lies that near to it, too.
double YFMINR(double a, double b, FunctionRef<double(double)> f, double tolerance);

// The same for a function that falls at first: f(a) is known, and only values below it count, so
// that the search goes back towards a as long as there are none. Ends after `maxCalls` values.
double FMINRC(double a, double valueAtA, double b, FunctionRef<double(double)> f, double tolerance,
              int maxCalls);

// The search behind both, for those who cannot hand over a function:
//
//   MinimumSearch search(a, b);
//   while (search.take(valueAt(search.point()), tolerance)) {}
//   use(search.best());
class MinimumSearch {
 public:
  MinimumSearch() = default;
  MinimumSearch(double a, double b, double valueAtA = infinity);

  double point() const { return u_; }  // where the next value is needed
  double best() const { return x_; }

  // Takes the value at point(). False when the minimum is found; point() then stays.
  bool take(double value, double tolerance);

 private:
  void sort(double value);
  bool tryParabola(double least, double middle);

  double a_ = 0, b_ = 0;          // the minimum lies between them
  double x_ = 0, w_ = 0, v_ = 0;  // the best points so far, the best one first
  double fx_ = 0, fw_ = 0, fv_ = 0;
  double u_ = 0;
  double step_ = 0, stepBefore_ = 0;
  double ceiling_ = infinity;
  bool isFirst_ = true;
};

}  // namespace korvelt
