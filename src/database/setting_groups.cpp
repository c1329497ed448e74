#include "database/setting_groups.h"

#include <algorithm>
#include <vector>

#include "base/numbers.h"
#include "database/setting_tables.h"

namespace korvelt {
namespace {

struct Install {
  std::string_view key;
  AtOpening then;

  Status operator()(int value) const { return DAINIC(key, value, then); }
  Status operator()(float value) const { return DAINRC(key, GRR2DP(value), then); }
  Status operator()(double value) const { return DAINDC(key, value, then); }
  Status operator()(DoubleAndReal both) const {
    if (DAINDC(key, both.value, then) != Status::Ok) return Status::Failed;
    return DAINRC(key, both.value, then);
  }
  Status operator()(std::string_view value) const { return DAINTC(key, value, then); }
  Status operator()(std::span<const int> values) const {
    return DAEXST(SettingTable::IA, key) ? Status::Ok : DAPUIA(key, values);
  }
};

}  // namespace

Status install(std::string_view key, const InitialValue& value, AtOpening then) {
  return std::visit(Install{key, then}, value);
}

Status SettingGroup::install(std::initializer_list<Known> known) const {
  std::vector<const SettingHandle*> settings;
  for (const SettingHandle* each = last_; each; each = each->previous_) settings.push_back(each);
  std::ranges::reverse(settings);
  for (const SettingHandle* each : settings) {
    const auto now = std::ranges::find(known, each, [](const Known& one) { return &one.setting; });
    const InitialValue& value = now == known.end() ? each->initial_ : now->value;
    if (korvelt::install(each->key(), value, each->then_) != Status::Ok) return Status::Failed;
  }
  return Status::Ok;
}

std::vector<int> get(const ListSetting<int>& list) { return DAGEIA(list.key); }
std::vector<double> get(const ListSetting<float>& list) { return DAGERA(list.key); }
std::vector<double> get(const ListSetting<double>& list) { return DAGEDA(list.key); }
std::vector<std::string> get(const ListSetting<std::string>& list) { return DAGETA(list.key); }

Status set(const ListSetting<int>& list, std::span<const int> values) {
  removeSetting(SettingTable::IA, list.key);
  return DAPUIA(list.key, values);
}
Status set(const ListSetting<float>& list, std::span<const double> values) {
  removeSetting(SettingTable::RA, list.key);
  return DAPURA(list.key, values);
}
Status set(const ListSetting<double>& list, std::span<const double> values) {
  removeSetting(SettingTable::DA, list.key);
  return DAPUDA(list.key, values);
}
Status set(const ListSetting<std::string>& list, std::span<const std::string> values) {
  removeSetting(SettingTable::TA, list.key);
  return DAPUTA(list.key, values);
}

}  // namespace korvelt
