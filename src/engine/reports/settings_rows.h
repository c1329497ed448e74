// What the settings of analyses mean in words.
#pragma once

#include <string>
#include <vector>

namespace korvelt {

struct SettingRow {
  std::string method, option, value;
};

// The present settings of all kinds of analyses, or only what the current result was computed with.
enum class SettingsOf { AllAnalyses, CurrentResult };
std::vector<SettingRow> settingRows(SettingsOf which);

}  // namespace korvelt
