#include "numerics/formula_functions.h"

#include <cmath>

#include "numerics/constants.h"
#include "numerics/special_functions.h"

namespace korvelt {

namespace {

enum Status { done, tooLarge, isPole, besidePole, besideGammaPole };

}  // namespace

int DGAMFL(double x, double& value) {
  value = 0;
  if (x > guard::gammaTo) return tooLarge;
  if (isGammaPole(x)) return isPole;
  value = std::tgamma(x);
  return isBesideGammaPole(x) ? besideGammaPole : done;
}

int DLNGFL(double x, double& value) {
  value = 0;
  if (isGammaPole(x)) return isPole;
  const double result = std::lgamma(x);
  if (std::isinf(result)) return tooLarge;
  value = result;
  return isBesideGammaPole(x) ? besidePole : done;
}

int DPSIFL(double x, double& value) {
  value = 0;
  if (isGammaPole(x)) return isPole;
  value = DPSI(x);
  return isBesideGammaPole(x) ? besidePole : done;
}

double DERFFL(double x) { return std::erf(x); }

double DERCFL(double x) { return std::erfc(x); }

}  // namespace korvelt
