// The steps of the set-up in their order; set_up.cpp goes through them. Each returns Failed after
// messages that name what is wrong.
#pragma once

#include "engine/model/draft.h"

namespace korvelt {

// ---- On the draft

Status readEvents(Draft& draft);
Status readVariables(Draft& draft);  // and gives events the numbers of their variables
Status readFunctions(Draft& draft);

// Sorts the variables. From here on their numbers are final, and those of subproblems too.
Status numberVariables(Draft& draft);

// ---- On the numbered model

Status orderCalculation(Draft& draft);  // and lays out V and Z
Status findCutSets(Draft& draft);

}  // namespace korvelt
