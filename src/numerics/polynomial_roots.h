// All roots of polynomials up to the fourth degree. The leading coefficient is 1 and not passed.
// The imaginary part of a real root is exactly 0. Callers rely on the order of the roots.
#pragma once

#include <array>
#include <complex>

namespace korvelt {

using Complex = std::complex<double>;

// x^2 + p x + q, for real coefficients the larger real root or the one above the axis first.
std::array<Complex, 2> GRQUA2(double p, double q);
std::array<Complex, 2> GRQCX2(Complex p, Complex q);

// x^3 + a x^2 + b x + c. One real root: it comes first, then the pair, the root above the axis
// before the other. Three real roots: the largest, the smallest, the one between. A double root
// comes last.
std::array<Complex, 3> GRCUB3(double a, double b, double c);

// x^4 + a x^3 + b x^2 + c x + d, as the roots of two quadratic factors.
std::array<Complex, 4> GRQUA4(double a, double b, double c, double d);

}  // namespace korvelt
