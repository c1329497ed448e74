// Lists of settings with their defaults, as modules install them at every opening of a model.
#pragma once

#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "database/settings.h"

namespace korvelt {

// The type of the value is the type of the setting: float stands for single precision.
struct StandardSetting {
  std::string key;
  std::variant<int, float, double, std::string_view, std::vector<int>> value;
  AtOpening then = AtOpening::Keep;
};
using StandardSettings = std::vector<StandardSetting>;

// Installs those that the model lacks. Returns 0, or the status of the first that had no room.
[[nodiscard]] int install(const StandardSettings& settings);

}  // namespace korvelt
