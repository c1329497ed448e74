#pragma once

#include <vector>

#include "ui/dialogs/dialog_callback.h"

namespace korvelt {

// Reads the item "Time" of a dialog, points in time that a person has typed, and sorts them. False
// after a recorded error: they must differ, and there may be `most`.
[[nodiscard]] bool readTimes(DialogCall& call, std::size_t most, std::vector<double>& times);

}  // namespace korvelt
