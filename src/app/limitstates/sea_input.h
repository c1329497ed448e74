#pragma once

#include "app/limitstates/inputs.h"

namespace korvelt {

// The options that say which scatter diagrams, stress concentration factors and transfer functions
// a function uses. All functions with stress ranges have them, whatever their stress type.
void declareSeaOptions(Inputs& in);

}  // namespace korvelt
