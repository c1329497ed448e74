// The course of a run: prepared, analysed for every step of its parameter study, stored.
#pragma once

#include <string_view>

#include "engine/driver/run.h"

namespace korvelt {

// `object` is how people know what is analysed, `record` the event or the variable that was made of
// the request. Returns what PIRUN returns.
[[nodiscard]] int DRPRDI(const AnalysisRequest& request, std::string_view object, int record);

// The same from the state that the current result keeps.
[[nodiscard]] int restartRun(std::string_view object);

}  // namespace korvelt
