// How the weld beside a crack at a fatigue point magnifies its stress intensity.
#pragma once

#include <vector>

#include "app/tables/app_table.h"
#include "base/status.h"
#include "database/setting_groups.h"

namespace korvelt {

extern const AppTable weldEffects;

inline constinit const struct WeldEffectSettings : SettingGroup {
  Setting<double> pd6493CutOff{*this, "CGW PD6493 CUTOF", 0.0};
} weldEffectSettings;

enum class WeldEffectType { None = 1, Pd6493, KJointFit, GeneralData, NormalisedData };

// The points through which the magnification goes, by depth or by normalised depth as the type
// says.
struct WeldEffectData {
  std::vector<double> depths = {}, factors = {};
};
WeldEffectData weldEffectData(Record<weldEffects>);  // of its type
WeldEffectData weldEffectData(Record<weldEffects>, WeldEffectType type);
Status setWeldEffectData(Record<weldEffects>, WeldEffectType type, const WeldEffectData& data);

// Installs the setting of the group and the definitions of its parameters.
Status CGWINI();

}  // namespace korvelt
