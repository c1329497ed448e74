// The course of a run: prepared, analysed for every step of its parameter study, stored.
#pragma once

#include <string_view>

#include "engine/basis/options.h"

namespace korvelt {

// `object` is how people know what is analysed, `record` an event or a variable. Returns what PIRUN
// returns.
[[nodiscard]] int DRPRDI(RunType run, std::string_view object, int record, bool checkOnly);

// The same from the state that the current result keeps.
[[nodiscard]] int restartRun(std::string_view object);

}  // namespace korvelt
