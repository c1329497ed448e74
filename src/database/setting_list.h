// Lists of settings whose keys are made at run time, with their initial values. All others are
// declared (setting_groups.h).
#pragma once

#include <string>
#include <vector>

#include "database/setting_groups.h"

namespace korvelt {

struct StandardSetting {
  std::string key;
  InitialValue value;
  AtOpening then = AtOpening::Keep;
};
using StandardSettings = std::vector<StandardSetting>;

// Installs those that the model lacks.
Status install(const StandardSettings& settings);

}  // namespace korvelt
