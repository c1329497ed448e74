// Names of results. The application finds those of its own by what their names hold ("-SNFail"),
// and asks after each command whether there are any: no answer walks all results twice.
#pragma once

#include <string_view>

namespace korvelt {

// Whether the name of any result holds this text in capitals.
bool isInResultNames(std::string_view text);

// To be called by everybody who gives a result a name.
void noteResultName(std::string_view name);

}  // namespace korvelt
