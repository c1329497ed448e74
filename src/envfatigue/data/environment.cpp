#include "envfatigue/data/environment.h"

#include "database/setting_list.h"
#include "envfatigue/data/functions.h"
#include "envfatigue/data/sn_curves.h"
#include "envfatigue/data/transfer_functions.h"
#include "envfatigue/data/wave_directions.h"
#include "envfatigue/data/wave_statistics.h"

namespace korvelt {

void defineSeaTables() {
  EFTBDW();
  EFTBFU();
  EFTBFD();
  EFTBWS();
  EFTBSN();
  EFTBTC();
  EFTBTD();
}

int EFDINI() {
  const StandardSettings settings{
      {"DISPLAY ID Name", ""},  // of the last display
      {"ABSCISSA AXIS", 1},     // of transfer functions: 1 frequency, 2 period, 3 wave length
      {"ORDINATE VALUES", 1},   // 1 amplitude, 2 phase and amplitude, 3 real and imaginary part
      {"RAINFLOW OPTION", 0},   // 1 on
      {"RAINFLOW NOF STEPS", 14}, {"RAINFLOW SEED", 123456}, {"RAINFLOW TIME STEPS", 0.2F},
      {"GRAVITY", 9.81F},          // m/s2
      {"WATER DENSITY", 1025.0F},  // kg/m3
      {"TOLERANCE HS", 0.01F},    {"TOLERANCE TZ", 0.01F},   {"TOLERANCE FR", 0.001F},
      {"TOLER DIR DEG", 0.005F},   // wave directions that are the same, degrees
      {"TOLER FROUDE", 0.0005F},   // Froude numbers that are the same
      {"DISPLAY ID Space", 1.0F},  // between the directions of the last display of a spreading
  };
  return install(settings) == 0 ? 0 : 1;
}

}  // namespace korvelt
