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

Status DASTDS(std::string_view modelPrefix, std::string_view modelName, const Banner& program,
              int databaseUnit) {
  const std::initializer_list<SettingGroup::Known> known{
      {displaySettings.device, standardDisplay()},
      {fileSettings.databaseUnit, databaseUnit},
      {plotterSettings.device, hooks().hardcopies.standard},
      {programSettings.name, program.program},
      {programSettings.date, program.date},
      {programSettings.version, program.version}};
  for (const SettingGroup* group : std::initializer_list<const SettingGroup*>{
           &displaySettings, &drawingSettings, &fileSettings, &graphSettings, &xAxisSettings,
           &yAxisSettings, &zAxisSettings, &plotterSettings, &printSettings, &programSettings,
           &titleSettings, &setMenuMarks})
    if (group->install(known) != Status::Ok) return Status::Failed;

  for (const auto* prefix :
       {&fileSettings.plotPrefix, &fileSettings.printPrefix, &fileSettings.resultsPrefix})
    setMeaningOfBlank(prefix->key(), modelPrefix);
  for (const auto* name : {&fileSettings.plotName, &fileSettings.printName})
    setMeaningOfBlank(name->key(), modelName);
  return Status::Ok;
}

}  // namespace korvelt
