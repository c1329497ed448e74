#include "database/setting_groups.h"

#include <algorithm>
#include <vector>

#include "base/numbers.h"

namespace korvelt {
namespace {

struct Install {
  std::string_view key;
  AtOpening then;

  int operator()(int value) const { return DAINIC(key, value, then); }
  int operator()(float value) const { return DAINRC(key, GRR2DP(value), then); }
  int operator()(double value) const { return DAINDC(key, value, then); }
  int operator()(DoubleAndReal both) const {
    if (const int status = DAINDC(key, both.value, then)) return status;
    return DAINRC(key, both.value, then);
  }
  int operator()(std::string_view value) const { return DAINTC(key, value, then); }
  int operator()(std::span<const int> values) const {
    return DAEXST(SettingTable::IA, key) ? 0 : DAPUIA(key, values);
  }
};

}  // namespace

int install(std::string_view key, const InitialValue& value, AtOpening then) {
  return std::visit(Install{key, then}, value);
}

int SettingGroup::install(std::initializer_list<Known> known) const {
  std::vector<const SettingHandle*> settings;
  for (const SettingHandle* each = last_; each; each = each->previous_) settings.push_back(each);
  std::ranges::reverse(settings);
  for (const SettingHandle* each : settings) {
    const auto now = std::ranges::find(known, each, [](const Known& one) { return &one.setting; });
    const InitialValue& value = now == known.end() ? each->initial_ : now->value;
    if (const int status = korvelt::install(each->key(), value, each->then_)) return status;
  }
  return 0;
}

}  // namespace korvelt
