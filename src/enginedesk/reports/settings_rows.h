// What the settings of analyses mean in words.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/results/result_parts.h"

namespace korvelt {

// With these the values begin that tell when a simulation stops.
inline constexpr std::string_view stopCriteria[] = {
    "Simulations: ", "CPU seconds: ", "Coef of Var: "};

struct SettingRow {
  std::string method, option, value;
};

// The present settings of all kinds of analyses, or only what matters for a result.
std::vector<SettingRow> settingRows(const StoredResult& result = {});

}  // namespace korvelt
