#include "numerics/formula_functions.h"

#include <cmath>

#include "numerics/constants.h"
#include "numerics/special_functions.h"

namespace korvelt {

GammaArgument DGAMFL(double x, double& value) {
  value = 0;
  if (x > guard::gammaTo) return GammaArgument::TooLarge;
  if (isGammaPole(x)) return GammaArgument::Pole;
  value = std::tgamma(x);
  return isBesideGammaPole(x) ? GammaArgument::BesidePole : GammaArgument::Good;
}

GammaArgument DLNGFL(double x, double& value) {
  value = 0;
  if (isGammaPole(x)) return GammaArgument::Pole;
  const double result = std::lgamma(x);
  if (std::isinf(result)) return GammaArgument::TooLarge;
  value = result;
  return isBesideGammaPole(x) ? GammaArgument::BesidePole : GammaArgument::Good;
}

GammaArgument DPSIFL(double x, double& value) {
  value = 0;
  if (isGammaPole(x)) return GammaArgument::Pole;
  value = DPSI(x);
  return isBesideGammaPole(x) ? GammaArgument::BesidePole : GammaArgument::Good;
}

double DERFFL(double x) { return std::erf(x); }

double DERCFL(double x) { return std::erfc(x); }

}  // namespace korvelt
