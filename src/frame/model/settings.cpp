#include "frame/model/settings.h"

#include <cmath>
#include <optional>

#include "base/refusal.h"
#include "database/settings.h"

namespace korvelt {
namespace {

// The writer of a frame may have stored a whole number as an integer or as a real number.
std::optional<double> storedNumber(std::string_view key) {
  if (DAEXST(SettingTable::IC, key)) return DAGEIC(key);
  if (DAEXST(SettingTable::RC, key)) return DAGERC(key);
  return {};
}

}  // namespace

int frameInteger(const FrameSetting& setting) {
  return static_cast<int>(std::lround(frameReal(setting)));
}

double frameReal(const FrameSetting& setting) {
  return storedNumber(setting.key).value_or(setting.usual);
}

std::vector<double> frameReals(const FrameSetting& setting) {
  std::vector<double> values = DAGERA(setting.key);
  if (const auto one = storedNumber(setting.key); one && values.empty()) values = {*one};
  if (values.size() < setting.count) values.resize(setting.count, setting.usual);
  return values;
}

Status checkSetting(const FrameSetting& setting) {
  for (const double value : frameReals(setting)) {
    if (value >= setting.lowest && value <= setting.highest) continue;
    line("The setting", setting.key, "of the frame is", value);
    return value < setting.lowest ? refuse("It can't be below", setting.lowest)
                                  : refuse("It can't be above", setting.highest);
  }
  return Status::Ok;
}

}  // namespace korvelt
