// The probabilistic engine as a program of its own: on models that hold nothing but its variables,
// events and results, with a description of menus that names CBMPRB at the start and at the end
// (examples/engine-menus.txt).
#pragma once

#include <string_view>

#include "app/model.h"
#include "base/status.h"

namespace korvelt {

// Opens or creates such a model, and tells what it holds and how it will be analysed.
Status PIOPDB(std::string_view prefix, std::string_view name, ModelStatus status);

// Files the callback of the start-up dialog and the exit of such a description.
void fileEngineProgram();

}  // namespace korvelt
