#include "database/standard_settings.h"

#include "base/hooks.h"

namespace korvelt {
namespace {

int standardDisplay() {
  constexpr int xWindow = 72;
  const GraphicsDevices& displays = hooks().displays;
  return displays.nameOf(xWindow) != "UNKNOWN" ? xWindow : displays.standard;
}

}  // namespace

int DASTDS(std::string_view modelPrefix, std::string_view modelName, const Banner& program,
           int databaseUnit) {
  const bool installed =
      displaySettings.install({{displaySettings.device, standardDisplay()}}) == 0 &&
      drawingSettings.install() == 0 &&
      fileSettings.install({{fileSettings.databaseUnit, databaseUnit}}) == 0 &&
      graphSettings.install() == 0 && xAxisSettings.install() == 0 &&
      yAxisSettings.install() == 0 && zAxisSettings.install() == 0 &&
      plotterSettings.install({{plotterSettings.device, hooks().hardcopies.standard}}) == 0 &&
      printSettings.install() == 0 &&
      programSettings.install({{programSettings.name, program.program},
                               {programSettings.date, program.date},
                               {programSettings.version, program.version}}) == 0 &&
      titleSettings.install() == 0 && setMenuMarks.install() == 0;
  if (!installed) return 1;

  for (const auto* prefix :
       {&fileSettings.plotPrefix, &fileSettings.printPrefix, &fileSettings.resultsPrefix})
    setMeaningOfBlank(prefix->key(), modelPrefix);
  for (const auto* name : {&fileSettings.plotName, &fileSettings.printName})
    setMeaningOfBlank(name->key(), modelName);
  return 0;
}

}  // namespace korvelt
