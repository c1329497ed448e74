// What the waves at the site and the force data of a point contribute to the variable of an
// analysis.
#include <algorithm>
#include <cmath>

#include "app/limitstates/function_model.h"
#include "app/tables/force_data.h"
#include "app/tables/wave_models.h"
#include "base/messages.h"
#include "base/refusal.h"
#include "base/trace.h"
#include "envfatigue/data/wave_climate.h"
#include "envfatigue/data/wave_directions.h"

namespace korvelt {
namespace {

// The diagrams of the directions from which waves come, in the order of their first direction.
Status findDiagrams(std::vector<std::string>& diagrams) {
  const std::vector<double> angles = EFGFDL();
  if (angles.size() > mostUsedStatistics)
    return refuse("Too many wave directions:", angles.size(), ". Max", mostUsedStatistics,
                  "directions allowed.");
  double total = 0;
  for (const double angle : angles) {
    const std::optional<WaveDirectionData> direction = EFGFDR(angle);
    if (!direction) return refuse("Cannot access data for wave direction:", angle);
    total += direction->probability;
    if (!(direction->probability > 0)) continue;
    const std::string& name = direction->statistics;
    if (name.empty() || name == "NONE" || name == "$NONE") {
      line("No wave statistics assigned to direction:", angle);
      line("which has positive probability.");
      return Status::Failed;
    }
    if (std::ranges::find(diagrams, name) == diagrams.end()) diagrams.push_back(name);
  }
  if (diagrams.empty()) {
    line("No scatter diagrams assigned to directions");
    line("with positive probability");
    return Status::Failed;
  }
  if (std::abs(total - 1) > 1e-4) {
    line("The wave direction probabilities do not");
    line("sum to one. Their sum is", total);
    return Status::Failed;
  }
  return Status::Ok;
}

Status refuseWaves() {
  return failed("WSSLSI", "Cannot access stochastic values for wave statistics");
}

}  // namespace

Status WSSLSI(FunctionModel& model, UseOfWaves use) {
  const Traced trace("WSSLSI", use);
  constexpr std::string_view fits[] = {"None", "Lognormal", "Fang-Hogben"};
  std::vector<std::string> diagrams;
  if (use == UseOfWaves::All && findDiagrams(diagrams) != Status::Ok) return refuseWaves();
  const std::size_t used = diagrams.size();
  diagrams.resize(mostUsedStatistics);
  for (std::size_t i = 0; i < diagrams.size(); ++i) {
    const std::string number = std::to_string(i + 1);
    model.option("WST" + number + "-Name", diagrams[i]);
    if (i >= used) continue;
    const auto waveModel = recordOf<waveModels>(diagrams[i]);
    const int fit = waveModel.type();
    if (fit == 0) {
      line("Wave statistics:", diagrams[i], "does not exist.");
      return refuseWaves();
    }
    model.option("WST" + number + "-Dist", fits[fit - 1]);
    model.record("WSS" + number, waveModel);
  }
  return Status::Ok;
}

Status FSILSI(FunctionModel& model, const Weld& weld) {
  const auto record = ISPLNK<forceData>(weld);
  const Traced trace("FSILSI", record);
  if (!record.exists() || record.is(ForceDataType::None)) {
    line("No force data assigned to", record.name());
    return failed("FSILSI", "Assign it SCFs or influence coefficients first.");
  }
  const std::vector<ForceFunctions> functions = FSILIN(record);
  if (functions.empty()) {
    line("No transfer functions assigned to", record.name());
    return failed("FSILSI", "Assign it transfer functions first.");
  }
  const bool isStochastic = linearisation(record) == Linearisation::Stochastic;
  model.record("FSI", record);
  model.option("Infl-Record", record);
  model.option("Infl-Type", record.is(ForceDataType::Scf) ? "SCF" : "Influence");
  model.option("Infl-Number", static_cast<int>(FSIVAL(record).factors.size()));
  model.option("TRF-Interpol", get(forceSettings.interpolation));
  model.option("TRF-TypLin", isStochastic ? "Stochastic" : "Wave-Height");
  model.option("TRF-NumLin", static_cast<int>(functions.size()));
  return Status::Ok;
}

}  // namespace korvelt
