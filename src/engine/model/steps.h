// The steps of the set-up in their order; set_up.cpp goes through them. Each returns Failed after
// messages that name what is wrong.
#pragma once

#include "engine/model/draft.h"

namespace korvelt {

// ---- On the draft

Status readEvents(Draft& draft);
Status readVariables(Draft& draft);  // and gives events the numbers of their variables
Status addProcessTimes(Draft& draft);
Status groupVariables(Draft& draft);  // that are correlated, or belong to a generated distribution
Status addTimeDerivatives(Draft& draft);
Status nestVariables(Draft& draft);
Status findMeasured(Draft& draft);
Status readFunctions(Draft& draft);
Status warnOfCorners(Draft& draft);  // where the method needs derivatives

// Sorts the variables. From here on their numbers are final.
Status numberVariables(Draft& draft);

// ---- On the sorted model

Status connectInnerAnalyses(Draft& draft);
Status orderCalculation(Draft& draft);  // and lays out V and Z
Status checkRandomVariables(Draft& draft);

Status findSensitivities(Draft& draft);
Status readStudies(Draft& draft);
Status groupImportance(Draft& draft);
Status readStartingPoints(Draft& draft);
Status readSearchLimits(Draft& draft);
Status readSamplingDensities(Draft& draft);
Status readStrata(Draft& draft);
Status readDeterministicPoint(Draft& draft);
Status readStepRules(Draft& draft);  // of a discrete process

Status findCutSets(Draft& draft);
Status checkMethod(Draft& draft);

// Leaves out the outer loop unless there is one.
Status numberSubproblems(Draft& draft);

}  // namespace korvelt
