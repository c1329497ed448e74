// Prints of uncertain numbers. All return Ok, also when the user has stopped the listing; Failed
// after a recorded error.
#pragma once

#include <string>
#include <vector>

#include "base/status.h"

namespace korvelt {

enum class DefinitionPrint { Overview, Description };
Status SDPPRI(const std::vector<std::string>& definitions, DefinitionPrint type);

Status SDVPRU(const std::vector<std::string>& values);
Status SDVPRS(const std::vector<std::string>& values);  // their safety levels

}  // namespace korvelt
