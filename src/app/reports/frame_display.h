// The frame and its fatigue points, drawn into a 3-D display that has been begun. They return Ok,
// or Failed after a recorded error.
#pragma once

#include <string_view>

#include "base/status.h"

namespace korvelt {

// What a selector stands for: "ALL", or the name of one or of a set (frame/model/selections.h).
Status IMDDMM(std::string_view selector);  // members
Status IMDDJN(std::string_view selector);  // joints

// The elements of the results file.
Status IMDDSU();

// Marks the fatigue points of the frame, if the person wants to see them.
void FAPDRW();

}  // namespace korvelt
