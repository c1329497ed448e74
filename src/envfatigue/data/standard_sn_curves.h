// SN curves of published design standards.
#pragma once

#include <string_view>

#include "base/status.h"
#include "physics/sn/thickness.h"

namespace korvelt {

// Gives a new model all of them.
Status EFSNLB();

// Whether it is one of those whose standard corrects for the thickness; their thicknesses are in m.
bool EFSNST(std::string_view name);

// The thickness correction of any curve of the model, for a frame with so many length units in a
// metre. Only what a standard curve brought with it is in metres; what a person entered has the
// frame's unit.
Status thicknessCorrectionFor(std::string_view name, double unitsPerMetre,
                              ThicknessCorrection& correction);

}  // namespace korvelt
