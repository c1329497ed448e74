#include "app/dialogs/analysis_run.h"

#include "base/messages.h"

namespace korvelt {

int runAnalysis(DialogCall& call, const ChosenOwner& owner, const AnalysisRoutines& routines) {
  int status = 0;
  if (call.has("+Mod+")) {
    status = routines.failure(RunMode::OnlyUpdate, owner.record);
    if (status == 0) status = routines.lifeTime(RunMode::OnlyUpdate, owner.record);
  } else if (call.has("+Fai+")) {
    status = routines.failure(RunMode::Probabilistic, owner.record);
  } else {
    std::string type;
    if (!call.get("Type", "Type of " + routines.kind + " analysis", type)) return 1;
    status = routines.lifeTime(
        type == "Deterministic" ? RunMode::Deterministic : RunMode::Probabilistic, owner.record);
  }
  if (status == 0) return 0;
  line("Cannot run", routines.kind, "analysis for", owner.name);
  return failed(routines.callback);
}

}  // namespace korvelt
