// DISLLP, which every value of a Weibull, Gumbel or Rayleigh variable starts from. The formula
// takes an error function and two logarithms. But it is a smooth function of one variable, so where
// fractiles usually lie it comes from Taylor series around the middles of narrow cells. They are
// made once, when the program starts.
#include <array>
#include <cmath>

#include "distributions/standard_normal.h"

namespace korvelt {

namespace {

double formula(double z) {
  // Above 37 ln Phi(z) is -(1 - Phi(z)), which may be below the smallest double.
  return z > 37 ? DISLNP(-z) : std::log(-DISLNP(z));
}

constexpr int terms = 10;  // the next one is below 1e-17
constexpr int cellsPerUnit = 8;
constexpr int reach = 9;

using Series = std::array<double, terms>;

// The series around z for an argument that counts in cells. With u = phi / Phi, whose derivative is
// -u (z + u), the derivative of l = ln Phi is u and that of ln(-l) is v = u / l.
Series seriesAround(double z) {
  Series u{DISMRT(z)}, l{DISLNP(z)}, v{}, result{formula(z)};
  double power = 1;
  for (int k = 0; k + 1 < terms; ++k) {
    double square = 0, product = 0;
    for (int i = 0; i <= k; ++i) square += u[i] * u[k - i];
    for (int i = 1; i <= k; ++i) product += l[i] * v[k - i];
    v[k] = (u[k] - product) / l[0];
    u[k + 1] = -(z * u[k] + (k > 0 ? u[k - 1] : 0) + square) / (k + 1);
    l[k + 1] = u[k] / (k + 1);
    power /= cellsPerUnit;
    result[k + 1] = v[k] / (k + 1) * power;
  }
  return result;
}

const std::array cells = [] {
  std::array<Series, 2 * reach * cellsPerUnit> all;
  for (std::size_t i = 0; i < all.size(); ++i)
    all[i] = seriesAround((static_cast<double>(i) + 0.5) / cellsPerUnit - reach);
  return all;
}();

}  // namespace

double DISLLP(double z) {
  const double inCells = z * cellsPerUnit;
  const double place = inCells + reach * cellsPerUnit;
  if (!(place >= 0 && place < cells.size())) return formula(z);
  const int cell = static_cast<int>(place);
  const Series& c = cells[cell];
  const double t = inCells - (cell - reach * cellsPerUnit + 0.5);  // `place` is rounded
  // In pairs, which the processor computes side by side.
  const double t2 = t * t, t4 = t2 * t2;
  const double high = (c[4] + c[5] * t) + (c[6] + c[7] * t) * t2 + (c[8] + c[9] * t) * t4;
  return c[0] + (c[1] * t + (c[2] + c[3] * t) * t2 + high * t4);
}

}  // namespace korvelt
