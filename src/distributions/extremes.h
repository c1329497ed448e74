// A variable that is the largest (n > 1) or the smallest (n < -1) of |n| independent values, seen
// from one of them: for the largest Phi(z) = Phi(plain)^n, for the smallest the same holds for the
// upper tails. `plain` is the standard normal fractile of the one value, z that of the extreme.
#pragma once

namespace korvelt {

inline bool isExtreme(int extreme) { return extreme > 1 || extreme < -1; }

double plainFractileOfExtreme(int extreme, double z);
inline double plainFractile(int extreme, double z) {
  return isExtreme(extreme) ? plainFractileOfExtreme(extreme, z) : z;
}
double extremeFractile(int extreme, double plain);

// d plain / dz where both belong together.
double plainFractileSlope(int extreme, double z, double plain);

}  // namespace korvelt
