// How the weld beside a crack at a fatigue point magnifies its stress intensity.
#pragma once

#include "app/tables/app_table.h"

namespace korvelt {

extern const AppTable weldEffects;

enum class WeldEffectType { None = 1, Pd6493, KJointFit, GeneralData, NormalisedData };

// Installs the setting of the group and the definitions of its parameters.
[[nodiscard]] int CGWINI();

}  // namespace korvelt
