// Transfer functions from the open results file: how one result of a node or element answers waves.
#pragma once

#include <string>
#include <string_view>

#include "base/status.h"
#include "fefiles/result_definitions.h"

namespace korvelt {

// Nodes and elements by their internal numbers, components and points from 0.
struct ResultChoice {
  ResultKind kind = ResultKind::Force;
  int object = 0, component = 0, point = 0;
};

// Creates the function from all waves of the current superelement, whose directions become wave
// directions of the model.
Status EFRTRC(std::string_view name, std::string_view description, const ResultChoice& choice);

}  // namespace korvelt
