// What the model knows of the site: its tables and settings.
#pragma once

#include <string>

#include "base/banners.h"
#include "base/status.h"
#include "database/setting_groups.h"

namespace korvelt {

inline constexpr Banner seaBanner{"VERUR",      "Environment and Fatigue module", "3.5-12", "", "",
                                  " 6-OCT-2010"};

inline constinit const struct SeaSettings : SettingGroup {
  enum class Abscissa { Frequency = 1, Period, WaveLength };
  enum class Ordinates { Amplitude = 1, PhaseAndAmplitude, RealAndImaginary };

  Setting<std::string> shownName{*this, "DISPLAY ID Name"};  // in the last display
  // Graphs of transfer functions
  Setting<Abscissa> abscissa{*this, "ABSCISSA AXIS", Abscissa::Frequency};
  Setting<Ordinates> ordinates{*this, "ORDINATE VALUES", Ordinates::Amplitude};
  Setting<bool> countsRainflow{*this, "RAINFLOW OPTION", false};
  Setting<int> rainflowSteps{*this, "RAINFLOW NOF STEPS", 14};
  Setting<int> rainflowSeed{*this, "RAINFLOW SEED", 123456};
  Setting<float> rainflowTimeStep{*this, "RAINFLOW TIME STEPS", 0.2};
  Setting<float> gravity{*this, "GRAVITY", 9.81};               // m/s2
  Setting<float> waterDensity{*this, "WATER DENSITY", 1025.0};  // kg/m3
  Setting<float> sameHeight{*this, "TOLERANCE HS", 0.01};
  Setting<float> samePeriod{*this, "TOLERANCE TZ", 0.01};
  Setting<float> sameFrequency{*this, "TOLERANCE FR", 0.001};
  Setting<float> sameDirection{*this, "TOLER DIR DEG", 0.005};  // degrees
  Setting<float> sameFroude{*this, "TOLER FROUDE", 0.0005};
  // Between the directions of the last display of a spreading
  Setting<float> shownSpace{*this, "DISPLAY ID Space", 1.0};
} seaSettings;

// Defines the tables of wave directions, functions, wave statistics, SN curves and
// transfer functions; at every opening of a model.
void defineSeaTables();

// Installs the settings that the model lacks.
Status EFDINI();

}  // namespace korvelt
