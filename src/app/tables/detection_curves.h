#pragma once

#include "base/status.h"

namespace korvelt {

// Makes the usual curves of the probability of detection that the model lacks: variables of the
// engine, named PODL-..., for the length in mm of the shortest crack that an inspection finds.
Status installDetectionCurves();

}  // namespace korvelt
