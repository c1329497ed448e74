// The frame and its fatigue points, drawn into a 3-D display that has been begun. All return 0; 1
// after a recorded error.
#pragma once

#include <string_view>

namespace korvelt {

// What a selector stands for: "ALL", or the name of one or of a set (frame/model/selections.h).
[[nodiscard]] int IMDDMM(std::string_view selector);  // members
[[nodiscard]] int IMDDJN(std::string_view selector);  // joints

// The elements of the results file.
[[nodiscard]] int IMDDSU();

// Marks the fatigue points of the frame, if the person wants to see them.
void FAPDRW();

}  // namespace korvelt
