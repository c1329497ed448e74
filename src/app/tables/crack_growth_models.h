// The law by which a crack grows at a fatigue point, or after a repair.
#pragma once

#include "app/tables/app_table.h"

namespace korvelt {

extern const AppTable crackGrowthModels;

enum class CrackGrowthType { None = 1, Paris1Dim, Paris2Dim, Shang };

// Whether cycles below a stress intensity do no damage; "DK0" is the parameter.
bool hasThreshold(int crackGrowthModel);
void setThreshold(int crackGrowthModel, bool on);

// Installs the settings of the analyses and the definitions of the parameters.
[[nodiscard]] int CGMINI();

}  // namespace korvelt
