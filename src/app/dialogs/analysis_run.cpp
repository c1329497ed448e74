#include "app/dialogs/analysis_run.h"

#include "app/parameters/engine_objects.h"
#include "app/tables/inspections.h"
#include "base/messages.h"
#include "engine/driver/failed_run.h"

namespace korvelt {
namespace {

int refuse(const AnalysisRoutines& routines, int owner) {
  line("Cannot run", routines.kind, "analysis for", ownerName(owner));
  return failed(routines.callback);
}

// They are shown in one table, which must not mix two runs: a run that ends early leaves the
// results that it has, and one that has none leaves the old ones (failed_run.h).
void deleteResults(const AnalysisRoutines& routines, const std::vector<int>& owners) {
  for (const int each : owners)
    CMNDPD(ModelObject::Result, analysisName(ownerName(each), routines.failureResult));
  MSGCLR();
}

int runFailureAnalyses(const AnalysisRoutines& routines, RunMode mode, int owner) {
  std::vector<int> owners{owner};
  if (routines.goesOn) owners = withLaterInspections(owner);
  if (mode != RunMode::OnlyUpdate) deleteResults(routines, owners);
  for (const int each : owners)
    if (routines.failure(mode, each) != 0) return refuse(routines, each);
  return 0;
}

}  // namespace

int runAnalysis(DialogCall& call, const ChosenOwner& owner, const AnalysisRoutines& routines) {
  const FailedRunStands guard;
  if (call.has("+Fai+")) return runFailureAnalyses(routines, RunMode::Probabilistic, owner.record);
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
