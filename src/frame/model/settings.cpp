#include "frame/model/settings.h"

#include <algorithm>
#include <iterator>

#include "database/settings.h"

namespace korvelt {
namespace {

struct UsualValue {
  std::string_view key;
  std::vector<double> values;
};

// All others are 0.
const std::vector<double>& usualValues(std::string_view key) {
  static const UsualValue usual[] = {
      {"GLOBAL SCF", {1, 1, 1}}, {"MINIMUM SCF", {1, 1, 1}},
      {"MARSHALL FACTOR", {1}},  {"BRACE TOLERANCE", {0.2618}},  // 15 degrees
      {"SCF CHORD BRACE", {1}},  // the 0 of these three switches something on
      {"UNSTIFF SADDLE", {1}},   {"SADDLE CROWN MAX", {1}},
      {"PHASE ANGLES", {0}},     {"", {0}},
  };
  const auto found = std::ranges::find(usual, key, &UsualValue::key);
  return found == std::end(usual) ? std::prev(found)->values : found->values;
}

}  // namespace

int frameInteger(std::string_view key) {
  return DAEXST(SettingTable::IC, key) ? DAGEIC(key) : static_cast<int>(usualValues(key).front());
}

double frameReal(std::string_view key) {
  return DAEXST(SettingTable::RC, key) ? DAGERC(key) : usualValues(key).front();
}

std::vector<double> frameReals(std::string_view key) {
  std::vector<double> values = DAGERA(key);
  const std::vector<double>& usual = usualValues(key);
  if (values.size() < usual.size()) {
    values.insert(values.end(), usual.begin() + values.size(), usual.end());
  }
  return values;
}

}  // namespace korvelt
