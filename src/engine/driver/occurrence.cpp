#include <algorithm>
#include <cmath>

#include "base/messages.h"
#include "engine/driver/run.h"
#include "engine/system/limit_state_curvature.h"
#include "numerics/vectors.h"

namespace korvelt {

Occurrence occurrenceOf(std::string_view event) {
  constexpr int all = 5;
  const HiddenMessages quiet(all);
  std::unique_ptr<Analysis> analysis;
  if (DRPREP(RunType::Probability, PDFIRE(ModelObject::Event, event), analysis) != Status::Ok)
    return Occurrence::Somewhere;
  Evaluator& system = analysis->system();
  std::vector<double> v(system.problem().vSize), slope(v.size());
  if (system.problem().events.size() != 1 || system.evaluate(v, Report::Off) != Status::Ok ||
      system.gradient(0, slope) != Status::Ok)
    return Occurrence::Somewhere;
  const double atMedians = system.limitState(0);
  const double steepness = DNRM2(slope);
  if (!(steepness > 0)) return Occurrence::Somewhere;

  // As far as one coordinate alone would get to its bound. The limit state may have no value there.
  double toBound = systemSearch(*analysis).bound / steepness;
  if (atMedians > 0) toBound = -toBound;
  bool isSeen = false;
  for (const double part : {0.25, 0.5, 1.0}) {
    std::ranges::transform(slope, v.begin(), [&](double each) { return part * toBound * each; });
    if (system.evaluate(v, Report::Off) != Status::Ok) continue;
    if (system.limitState(0) * atMedians <= 0) return Occurrence::Somewhere;
    isSeen = true;
  }
  if (!isSeen) return Occurrence::Somewhere;
  return atMedians > 0 ? Occurrence::Nowhere : Occurrence::Everywhere;
}

}  // namespace korvelt
