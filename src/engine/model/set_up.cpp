#include "engine/model/set_up.h"

#include "engine/model/steps.h"

namespace korvelt {

Status readAnalysisModel(const SetUpRequest& request, AnalysisModel& model) {
  constexpr Status (*steps[])(Draft&) = {
      readEvents,
      readVariables,
      addProcessTimes,
      groupVariables,
      addTimeDerivatives,
      nestVariables,
      findMeasured,
      readFunctions,
      warnOfCorners,
      numberVariables,
      connectInnerAnalyses,
      orderCalculation,
      checkRandomVariables,
      findSensitivities,
      readStudies,
      groupImportance,
      readStartingPoints,
      readSearchLimits,
      readSamplingDensities,
      readStrata,
      readDeterministicPoint,
      readStepRules,
      findCutSets,
      checkMethod,
      numberSubproblems,
  };
  Draft draft(request);
  for (const auto step : steps)
    if (const Status status = step(draft); status != Status::Ok) return status;
  model = std::move(draft.model);
  return Status::Ok;
}

}  // namespace korvelt
