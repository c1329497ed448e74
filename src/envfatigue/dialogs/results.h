// The dialog that makes transfer functions of the open results file.
#pragma once

#include <string_view>

namespace korvelt {

// Fills the list "SEL": the places of the superelements that have results. The program's own list
// callback of this name calls it.
int EFLSEL(std::string_view action);

// Its panel in the dialog "Create Transfer Function".
int EFRTRF(std::string_view action);

}  // namespace korvelt
