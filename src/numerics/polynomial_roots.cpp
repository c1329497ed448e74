#include "numerics/polynomial_roots.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace korvelt {
namespace {

// The one below a positive `size`, or 0. To divide by it rounds nothing.
double powerOfTwo(double size) { return size == 0 ? 0 : std::scalbn(1.0, std::ilogb(size)); }

}  // namespace

std::array<Complex, 2> GRQUA2(double p, double q) {
  const double h = p / 2;
  const double discriminant = h * h - q;
  if (discriminant < 0) {
    const double height = std::sqrt(-discriminant);
    return {Complex(-h, height), Complex(-h, -height)};
  }
  // The root of larger size has no cancellation; the product of the two is q.
  const double far = -(h + std::copysign(std::sqrt(discriminant), h));
  const double near = far == 0 ? 0 : q / far;
  return {std::max(far, near), std::min(far, near)};
}

std::array<Complex, 2> GRQCX2(Complex p, Complex q) {
  const Complex h = p / 2.0;
  // Adding 0 turns -0 into 0: below the real axis the square root would have the other sign.
  const Complex root = std::sqrt(h * h - q + Complex(0, 0));
  return {root - h, -h - root};
}

// Kahan's way: Newton's method for the real root that is farthest from the mean of the three, then
// a quadratic for the other two. The closed formulas lose roots that are small beside the largest.
std::array<Complex, 3> GRCUB3(double a, double b, double c) {
  const double scale =
      powerOfTwo(std::max({std::abs(a), std::sqrt(std::abs(b)), std::cbrt(std::abs(c))}));
  if (scale == 0) return {};
  a /= scale;
  b = b / scale / scale;  // a power of the scale may underflow
  c = c / scale / scale / scale;

  const auto value = [&](double x) { return ((x + a) * x + b) * x + c; };
  const auto slope = [&](double x) { return (3 * x + 2 * a) * x + b; };
  double x = -a / 3;  // the mean of the roots
  if (const double middle = value(x); middle != 0) {
    // The start lies beyond the root: from there every step comes nearer and none passes it.
    const double side = std::copysign(1.0, middle);
    const double fall = std::max(-slope(x), 0.0);
    double next = x - side * 1.324718 * std::max(std::cbrt(std::abs(middle)), std::sqrt(fall));
    do {
      x = next;
      next = x - value(x) / slope(x);
    } while (side * next > side * x && slope(next) > 0);
  }

  // The others solve x^2 + p x + q. Of the two ways to p and q take the one without cancellation.
  double p = a + x;
  double q = p * x + b;
  if (x * x > std::abs(q)) {
    q = -c / x;
    p = (q - b) / x;
  }
  const auto [first, second] = GRQUA2(p, q);
  std::array<Complex, 3> roots = {x, first, second};
  if (first.imag() == 0 && first != second) {
    std::array real = {x, first.real(), second.real()};
    std::sort(real.begin(), real.end());
    roots = {real[2], real[0], real[1]};
  }
  for (Complex& root : roots) root *= scale;
  return roots;
}

std::array<Complex, 4> GRQUA4(double a, double b, double c, double d) {
  const double scale =
      powerOfTwo(std::max({std::abs(a), std::sqrt(std::abs(b)), std::cbrt(std::abs(c)),
                           std::sqrt(std::sqrt(std::abs(d)))}));
  if (scale == 0) return {};
  a /= scale;
  b = b / scale / scale;
  c = c / scale / scale / scale;
  d = d / scale / scale / scale / scale;

  // z^4 + p z^2 + q z + r with z = x / scale + a / 4
  const double p = b - 0.375 * a * a;
  const double q = (0.125 * a * a - 0.5 * b) * a + c;
  const double r = (0.0625 * a * b - 0.25 * c) * a + (d - 3.0 / 256 * a * a * a * a);

  // Ferrari: (z^2 + s z + y + m) (z^2 - s z + y - m) with s^2 = 2y - p, m^2 = y^2 - r and
  // 2 s m = -q. The smaller of s and m follows from the larger: its own square has lost digits.
  const double y = GRCUB3(-p / 2, -r, (p * r - q * q / 4) / 2)[0].real();
  double s2 = 2 * y - p;
  double m2 = y * y - r;
  if (s2 * m2 < 0) (std::abs(s2) >= std::abs(m2) ? m2 : s2) = 0;

  std::array<Complex, 2> first, second;
  if (s2 >= 0 && m2 >= 0) {
    double s, m;
    if (s2 >= m2) {
      s = std::sqrt(s2);
      m = s == 0 ? 0 : -q / (2 * s);
    } else {
      m = q > 0 ? -std::sqrt(m2) : std::sqrt(m2);
      s = std::abs(q / (2 * m));
    }
    first = GRQUA2(s, y + m);
    second = GRQUA2(-s, y - m);
  } else {
    const double s = std::sqrt(std::abs(s2));
    const double m = q < 0 ? -std::sqrt(std::abs(m2)) : std::sqrt(std::abs(m2));
    first = GRQCX2(Complex(0, s), Complex(y, m));
    second = GRQCX2(Complex(0, -s), Complex(y, -m));
  }
  std::array<Complex, 4> roots = {first[0], first[1], second[0], second[1]};
  for (Complex& root : roots) root = {(root.real() - a / 4) * scale, root.imag() * scale};
  return roots;
}

}  // namespace korvelt
