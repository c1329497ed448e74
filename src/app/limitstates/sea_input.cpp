#include "app/limitstates/sea_input.h"

#include "database/records.h"

namespace korvelt {

void declareSeaOptions(Inputs& in) {
  constexpr int mostStatistics = 36;
  for (int i = 1; i <= mostStatistics; ++i) {
    const std::string diagram = "WST" + std::to_string(i);
    in.textOption(diagram + "-Name", "Unknown");
    in.menuOption(diagram + "-Dist", {"None", "Lognormal", "Fang-Hogben"}, 1);
  }
  in.integerOption("Infl-Record", noRecord);
  in.menuOption("Infl-Type", {"SCF", "Influence"}, 1);
  in.integerOption("Infl-Number", 0);
  in.menuOption("TRF-Interpol", {"Linear", "Quadratic", "Cubic"}, 1);
  in.menuOption("TRF-TypLin", {"Wave-Height", "Stochastic"}, 1);
  in.integerOption("TRF-NumLin", 0);
}

}  // namespace korvelt
