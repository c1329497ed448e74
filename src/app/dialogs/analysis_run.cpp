#include "app/dialogs/analysis_run.h"

#include "app/tables/inspections.h"
#include "base/messages.h"
#include "engine/driver/failed_run.h"

namespace korvelt {
namespace {

int refuse(const AnalysisRoutines& routines, int owner) {
  line("Cannot run", routines.kind, "analysis for", ownerName(owner));
  return failed(routines.callback);
}

int runFailureAnalyses(const AnalysisRoutines& routines, RunMode mode, int owner) {
  std::vector<int> owners{owner};
  if (routines.goesOn) owners = withLaterInspections(owner);
  for (const int each : owners) {
    if (routines.failure(mode, each) != 0) return refuse(routines, each);
  }
  return 0;
}

}  // namespace

int runAnalysis(DialogCall& call, const ChosenOwner& owner, const AnalysisRoutines& routines) {
  const FailedRunStands guard;
  if (call.has("+Fai+")) {
    return runFailureAnalyses(routines, RunMode::Probabilistic, owner.record);
  }
  RunMode mode = RunMode::OnlyUpdate;
  if (call.has("+Mod+")) {
    if (runFailureAnalyses(routines, mode, owner.record) != 0) return 1;
  } else {
    std::string type;
    if (!call.get("Type", "Type of " + routines.kind + " analysis", type)) return 1;
    mode = type == "Deterministic" ? RunMode::Deterministic : RunMode::Probabilistic;
  }
  return routines.lifeTime(mode, owner.record) == 0 ? 0 : refuse(routines, owner.record);
}

}  // namespace korvelt
