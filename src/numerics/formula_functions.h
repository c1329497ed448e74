// Special functions for formulas that users write: a bad argument is told apart, so that the
// formula's own message can name it. The value is set in any case, to 0 where there is none.
#pragma once

namespace korvelt {

enum class GammaArgument {
  Good,
  TooLarge,
  Pole,        // 0 or a negative integer
  BesidePole,  // so close that the value is right only to half its digits
};

// Gamma(x), ln |Gamma(x)| and digamma.
[[nodiscard]] GammaArgument DGAMFL(double x, double& value);
[[nodiscard]] GammaArgument DLNGFL(double x, double& value);
[[nodiscard]] GammaArgument DPSIFL(double x, double& value);

// Error function and its complement, which have no bad arguments.
double DERFFL(double x);
double DERCFL(double x);

}  // namespace korvelt
