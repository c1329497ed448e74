// The settings that all parts of the program share: display, drawing, graphs, plots, print, files
// and titles. Which ones there are, and what their values mean, stands in standard_settings.cpp.
#pragma once

#include <string_view>

#include "base/banners.h"

namespace korvelt {

inline constexpr Banner settingsBanner{"DALIB", "DS Auxiliary library", "1.5-05", "",
                                       "",      " 6-OCT-2010"};

// Installs them; to be called at every opening of a model. Plots, listings and results files are
// named after the model's prefix and name until the person says otherwise. A status other than 0:
// there was no room.
[[nodiscard]] int DASTDS(std::string_view modelPrefix, std::string_view modelName,
                         const Banner& program, int databaseUnit);

// Copies the options of the run that stand for settings, such as /PLOT-COLOUR, into them; to be
// called after the settings were installed.
void DAOPTS();

}  // namespace korvelt
