#include "engine/model/set_up.h"

#include "engine/model/steps.h"

namespace korvelt {

Status readAnalysisModel(int object, const AnalysisOptions& options, AnalysisModel& model) {
  Draft draft(object, options);
  for (const auto step :
       {readEvents, readVariables, readFunctions, numberVariables, orderCalculation, findCutSets}) {
    if (const Status status = step(draft); status != Status::Ok) return status;
  }
  model = std::move(draft.model);
  return Status::Ok;
}

}  // namespace korvelt
