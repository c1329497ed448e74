// Prints of uncertain numbers. All return 0, also when the user has stopped the listing; 1 after a
// recorded error.
#pragma once

#include <string>
#include <vector>

namespace korvelt {

enum class DefinitionPrint { Overview, Description };
[[nodiscard]] int SDPPRI(const std::vector<std::string>& definitions, DefinitionPrint type);

[[nodiscard]] int SDVPRU(const std::vector<std::string>& values);
[[nodiscard]] int SDVPRS(const std::vector<std::string>& values);  // their safety levels

}  // namespace korvelt
