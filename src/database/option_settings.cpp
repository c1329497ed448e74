#include <string>

#include "base/hooks.h"
#include "base/messages.h"
#include "base/options.h"
#include "base/text.h"
#include "database/settings.h"
#include "database/standard_settings.h"

namespace korvelt {
namespace {

// Options with two words: the setting is `value` for the first, `otherwise` for all others.
struct WordOption {
  std::string_view option;
  const SettingHandle& setting;
  std::string_view word;
  int value;
  int otherwise;
};
constexpr WordOption wordOptions[] = {
    {"DISPLAY-COLOUR", displaySettings.colour, "OFF", 0, 1},
    {"PLOT-COLOUR", plotterSettings.colour, "ON", 1, 0},
    {"PLOT-ORIENTATION", plotterSettings.page, "LANDSCAPE", 1, 2},
};

// Who returns false has said why the option is not used.

bool takeCompanyName() {
  std::string name;
  if (!UTOPTT("COMPANY-NAME", name)) return true;
  if (const std::string_view foreign = firstNonAscii(name); !foreign.empty()) {
    say(Level::Warning, "The company name is not used: a model cannot store the character",
        foreign);
    return false;
  }
  set(displaySettings.company, name);
  return true;
}

void takeDevice(std::string_view option, const Setting<int>& setting, GraphicsDevices& devices) {
  std::string name;
  if (!UTOPTT(option, name)) return;
  const GraphicsDevice* device = devices.find(name);
  if (!device) return;
  devices.standard = device->code;
  set(setting, device->code);
}

bool takeEye() {
  double x, y, z;
  const int given = UTOPTR("EYE-X", x) + UTOPTR("EYE-Y", y) + UTOPTR("EYE-Z", z);
  if (given == 0) return true;
  if (given < 3 || (x == 0 && y == 0 && z == 0)) {
    say(Level::Warning, std::string("The direction to the eye is not used: EYEDIR-X, -Y and -Z ") +
                            (given < 3 ? "belong together." : "are all 0."));
    return false;
  }
  set(drawingSettings.eyeX, x);
  set(drawingSettings.eyeY, y);
  set(drawingSettings.eyeZ, z);
  return true;
}

bool takePageSize() {
  std::string size;  // such as A4
  if (!UTOPTT("PLOT-PAGE-SIZE", size)) return true;
  const bool isUsed = size.size() == 2 && size >= "A1" && size <= "A5";
  if (isUsed)
    set(plotterSettings.pageSize, size[1] - '0');
  else
    say(Level::Warning,
        {"The plot page size is not used: " + size, "Plots can have the sizes A1 to A5."});
  return isUsed;
}

}  // namespace

bool DAOPTS() {
  bool areUsed = takeCompanyName();
  takeDevice("DISPLAY-DEVICE", displaySettings.device, hooks().displays);
  areUsed = takeEye() && areUsed;
  takeDevice("PLOT-FORMAT", plotterSettings.device, hooks().hardcopies);
  areUsed = takePageSize() && areUsed;
  for (const WordOption& each : wordOptions)
    if (std::string word; UTOPTT(each.option, word))
      DACHIC(each.setting.key(), word == each.word ? each.value : each.otherwise);
  return areUsed;
}

}  // namespace korvelt
