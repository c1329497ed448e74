#include "frame/model/settings.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <optional>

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

// The writer of a frame may have stored a whole number as an integer or as a real number.
std::optional<double> storedNumber(std::string_view key) {
  if (DAEXST(SettingTable::IC, key)) return DAGEIC(key);
  if (DAEXST(SettingTable::RC, key)) return DAGERC(key);
  return {};
}

}  // namespace

int frameInteger(std::string_view key) { return static_cast<int>(std::lround(frameReal(key))); }

double frameReal(std::string_view key) {
  return storedNumber(key).value_or(usualValues(key).front());
}

std::vector<double> frameReals(std::string_view key) {
  std::vector<double> values = DAGERA(key);
  if (const auto one = storedNumber(key); one && values.empty()) values = {*one};
  const std::vector<double>& usual = usualValues(key);
  if (values.size() < usual.size())
    values.insert(values.end(), usual.begin() + values.size(), usual.end());
  return values;
}

}  // namespace korvelt
