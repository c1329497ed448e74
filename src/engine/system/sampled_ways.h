// Directions in which samples of lines run, and along which observations are integrated. In each of
// them only one number changes, however it is correlated with others.
//
// The lines are those of the failure. Hardly any would meet a size that was measured of a former
// crack, before a repair: so this counts along a number of that crack alone, together with all else
// that depends on this number. Where that serves less, all observations count along the lines.
#pragma once

#include <cstddef>
#include <vector>

#include "engine/system/observed_event.h"

namespace korvelt {

enum class FormerCracks { HaveOwnWays, AlongLines };

// That of the lines: along the number on which the failure depends most, if they cross its limit
// state once. It occurs behind that place. Else the direction is 0, and lines are points.
struct CrossedWay {
  std::vector<double> direction = {};
  double steepness = -1;
};
Status chooseWay(Evaluator& system, const LimitSurface& failure,
                 const std::vector<ObservedEvent>& observations, FormerCracks formerCracks,
                 CrossedWay& way);

// Those along which observations count: `all` begins with that of the lines, and `of` tells the
// place there for each observation.
struct ObservedWays {
  std::vector<std::vector<double>> all = {};
  std::vector<std::size_t> of = {};
};
Status chooseWays(Evaluator& system, const LimitSurface& failure,
                  const std::vector<ObservedEvent>& observations, FormerCracks formerCracks,
                  const std::vector<double>& ofLines, ObservedWays& ways);

// A size was measured that has numbers on which the failure doesn't depend.
bool isOfFormerCrack(const Evaluator& system, const LimitSurface& failure,
                     const ObservedEvent& observation);

bool dependsOn(const Evaluator& system, const ObservedEvent& observation, Numbers way);

}  // namespace korvelt
