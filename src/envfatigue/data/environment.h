// What the model knows of the site: its tables and settings.
#pragma once

#include "base/banners.h"

namespace korvelt {

inline constexpr Banner seaBanner{"VERUR",      "Environment and Fatigue module", "3.5-12", "", "",
                                  " 6-OCT-2010"};

// Defines the tables of wave directions, functions, wave statistics, SN curves and
// transfer functions; at every opening of a model.
void defineSeaTables();

// Installs the settings that the model lacks. 0, or 1 when there is no room.
[[nodiscard]] int EFDINI();

}  // namespace korvelt
