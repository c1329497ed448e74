// The law by which a crack grows at a fatigue point, or after a repair.
#pragma once

#include <string>

#include "app/tables/app_table.h"
#include "base/status.h"
#include "database/setting_groups.h"

namespace korvelt {

extern const AppTable crackGrowthModels;

enum class CrackGrowthType { None = 1, Paris1Dim, Paris2Dim, Shang };

// How the probability of failure is analysed and shown.
inline constinit const struct CrackGrowthSettings : SettingGroup {
  Setting<int> steps{*this, "CGM NUM STEP", 10};                    // times until
  Setting<std::string> until{*this, "CGM END TIME", "Inspection"};  // the next one, or End of life
  Setting<std::string> method{*this, "CGM ANAL MET", "FORM"};       // or SORM, Default
  Setting<bool> importance{*this, "CGM IMP FACT", false};
  Setting<bool> sensitivities{*this, "CGM PAR SENS", false};
  Setting<int> mostInspections{*this, "CGM MAX NEVE", 200};             // the latest ones count
  Setting<std::string> probability{*this, "CGM LIF ANN", "Life Time"};  // or Annual
  Setting<bool> showsSnCurve{*this, "CGM DISP SNF", false};             // in displays
} crackGrowthSettings;

// Whether cycles below a stress intensity do no damage; "DK0" is the parameter.
bool hasThreshold(Record<crackGrowthModels>);
void setThreshold(Record<crackGrowthModels>, bool on);

// Installs the settings of the analyses and the definitions of the parameters.
Status CGMINI();

}  // namespace korvelt
