#include "database/setting_list.h"

#include "base/numbers.h"

namespace korvelt {
namespace {

struct Install {
  const StandardSetting& setting;

  int operator()(int value) const { return DAINIC(setting.key, value, setting.then); }
  int operator()(float value) const { return DAINRC(setting.key, GRR2DP(value), setting.then); }
  int operator()(double value) const { return DAINDC(setting.key, value, setting.then); }
  int operator()(std::string_view value) const { return DAINTC(setting.key, value, setting.then); }
  int operator()(const std::vector<int>& values) const {
    return DAEXST(SettingTable::IA, setting.key) ? 0 : DAPUIA(setting.key, values);
  }
};

}  // namespace

int install(const StandardSettings& settings) {
  for (const StandardSetting& each : settings)
    if (const int status = std::visit(Install{each}, each.value)) return status;
  return 0;
}

}  // namespace korvelt
