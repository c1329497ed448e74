// Numbers that the special functions, the distributions and the analyses share. Pi and its kin that
// the standard library has are in <numbers>.
#pragma once

#include <limits>
#include <numbers>

namespace korvelt {

inline constexpr double infinity = std::numeric_limits<double>::infinity();
inline constexpr double notANumber = std::numeric_limits<double>::quiet_NaN();

using std::numbers::ln2;
inline constexpr double sqrtPi = 1.7724538509055160273;
inline constexpr double sqrtHalfPi = 1.2533141373155002512;
inline constexpr double inverseSqrt2Pi = 0.39894228040143267794;
inline constexpr double logSqrt2Pi = 0.91893853320467274178;
// ln(ln 2): where the median of the Weibull and Gumbel families comes from.
inline constexpr double logLn2 = -0.36651292058166432701;
// Standard deviation times scale of the Gumbel family: pi / sqrt(6).
inline constexpr double gumbelDeviation = 1.2825498301618640955;

// Bounds that keep a computation clear of underflow and overflow, with room for a few operations.
namespace guard {
inline constexpr double tiny = 5.370036157911285e-293;
inline constexpr double logTiny = -672.9765976054405;
inline constexpr double huge = 6.949860814798508e+292;
inline constexpr double logHuge = 674.2935687869898;
inline constexpr double sqrtHuge = 2.6362588671825285e+146;
inline constexpr double epsilon = 1.110223024625157e-16;  // unit roundoff
// The gamma function neither underflows nor overflows between these arguments.
inline constexpr double gammaFrom = -170.56749727261814;
inline constexpr double gammaTo = 171.61447887172966;
}  // namespace guard

}  // namespace korvelt
