#include "numerics/root_search.h"

#include <cmath>
#include <limits>

#include "numerics/constants.h"

namespace korvelt {

double BRZERO(double a, double b, FunctionRef<double(double)> f, double tolerance) {
  if (!std::isfinite(a) || !std::isfinite(b)) return notANumber;
  const double fa = f(a);
  return YZEROR(a, fa, b, f(b), f, tolerance);
}

// Brent's method: bisection, and interpolation as long as it does better. The zero lies between b,
// the best point so far, and c; a is the point before b.
double YZEROR(double a, double fa, double b, double fb, FunctionRef<double(double)> f,
              double tolerance) {
  constexpr double epsilon = std::numeric_limits<double>::epsilon();
  double c = a, fc = fa;
  double step = b - a, stepBefore = step;
  for (;;) {
    if (std::abs(fc) < std::abs(fb)) {
      a = b;
      b = c;
      c = a;
      fa = fb;
      fb = fc;
      fc = fa;
    }
    const double least = 2 * epsilon * std::abs(b) + 0.5 * tolerance;
    const double half = 0.5 * c - 0.5 * b;
    if (!(std::abs(half) > least) || fb == 0) return b;  // also when something isn't a number

    double p = 0, q = 0;
    if (std::abs(stepBefore) >= least && std::abs(fa) > std::abs(fb)) {
      const double s = fb / fa;
      if (a == c) {  // a straight line through two points
        p = 2 * half * s;
        q = 1 - s;
      } else {  // an inverse parabola through three
        const double u = fa / fc, v = fb / fc;
        p = s * (2 * half * u * (u - v) - (b - a) * (v - 1));
        q = (u - 1) * (v - 1) * (s - 1);
      }
      if (p > 0) q = -q;
      p = std::abs(p);
    }
    if (q != 0 && 2 * p < 3 * half * q - std::abs(least * q) &&
        p < std::abs(0.5 * stepBefore * q)) {
      stepBefore = step;
      step = p / q;
    } else {
      step = stepBefore = half;
    }
    a = b;
    fa = fb;
    b += std::abs(step) > least ? step : std::copysign(least, half);
    fb = f(b);
    if (fb * std::copysign(1.0, fc) > 0) {  // the zero is between the last two points
      c = a;
      fc = fa;
      step = stepBefore = b - a;
    }
  }
}

}  // namespace korvelt
