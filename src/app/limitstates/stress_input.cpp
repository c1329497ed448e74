#include "app/limitstates/stress_input.h"

#include <cmath>

namespace korvelt {

StressRanges StressInput::ranges() const {
  return {.type = type,
          .range = range,
          .scale = std::exp(lnA),
          .shape = inverseB > 0 ? 1 / inverseB : 0,
          .cyclesPerYear = cyclesPerSecond * secondsPerYear};
}

void LSISTR(Inputs& in, StressInput& stress) {
  in.group({"stress range data", "STR"});
  const std::vector<std::string> types{"Constant", "Weibull-AB", "Sum-Rayleigh"};
  stress.type = static_cast<StressType>(in.menuOption("Stress-Type", types, 1));
  if (stress.type == StressType::Constant) {
    in.argument(stress.range, {"StressRange", "Constant stress range", "SRange",
                               positive("The stress range must be positive. It is")});
  } else if (stress.type == StressType::WeibullAB) {
    in.argument(stress.lnA, {"lnA", "log(A), A is the Weibull scale parameter", "lnA"});
    in.argument(stress.inverseB, {"1dB", "1/B, B is the Weibull shape parameter", "1dB",
                                  positive("1/B must be positive. It is")});
  }
  if (stress.type != StressType::SumRayleigh) {
    in.argument(stress.cyclesPerSecond,
                {"Nu0", "Number of load cycles per second", "nu0",
                 positive("The number of load cycles per second must be positive. It is")});
  }
  stress.sea.declare(in, stress.type == StressType::SumRayleigh ? SeaInput::Arguments::Given
                                                                : SeaInput::Arguments::None);
}

}  // namespace korvelt
