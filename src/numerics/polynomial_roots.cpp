#include "numerics/polynomial_roots.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace korvelt {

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
  const Complex root = std::sqrt(h * h - q);
  return {root - h, -h - root};
}

std::array<Complex, 3> GRCUB3(double a, double b, double c) {
  const double scale = std::max({std::abs(a), std::sqrt(std::abs(b)), std::cbrt(std::abs(c))});
  if (scale == 0) return {};
  a /= scale;
  b = b / scale / scale;  // a power of the scale may underflow
  c = c / scale / scale / scale;

  // y^3 + p y + q with y = x / scale + a / 3
  const double p = b - a * a / 3;
  const double q = a * a * a * (2.0 / 27) - b * a / 3 + c;
  const double discriminant = (q / 2) * (q / 2) + (p / 3) * (p / 3) * (p / 3);
  std::array<Complex, 3> roots{};
  if (discriminant > 0) {  // Cardano; the cube roots u > v have the product -p / 3
    const double root = std::sqrt(discriminant);
    double u, v;
    if (q <= 0) {
      u = std::cbrt(-q / 2 + root);
      v = -p / (3 * u);
    } else {
      v = std::cbrt(-q / 2 - root);
      u = -p / (3 * v);
    }
    const double y = -q / (u * u + v * v + p / 3);  // u + v
    const double height = std::numbers::sqrt3 / 2 * (u - v);
    roots = {Complex(y), Complex(-y / 2, height), Complex(-y / 2, -height)};
  } else if (discriminant < 0) {
    const double radius = std::sqrt(std::abs(p) / 3);
    const double cosine = std::clamp(-q / (2 * std::abs(p) * radius / 3), -1.0, 1.0);
    const double c1 = std::cos(std::acos(cosine) / 3);
    const double s1 = std::sqrt(1 - c1 * c1) * std::numbers::sqrt3;
    roots = {2 * radius * c1, -(c1 + s1) * radius, (s1 - c1) * radius};
  } else if (p != 0) {
    roots = {3 * q / p, -1.5 * q / p, -1.5 * q / p};
  }
  for (Complex& root : roots) root = {(root.real() - a / 3) * scale, root.imag() * scale};
  return roots;
}

std::array<Complex, 4> GRQUA4(double a, double b, double c, double d) {
  const double scale = std::max({std::abs(a), std::sqrt(std::abs(b)), std::cbrt(std::abs(c)),
                                 std::sqrt(std::sqrt(std::abs(d)))});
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
