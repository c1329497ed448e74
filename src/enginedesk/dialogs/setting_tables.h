// Which item of the dialogs in the Define menu shows which setting of the engine.
// Code: setting_tables.cpp; the optimisers: optimiser_settings.cpp
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/basis/option_settings.h"
#include "ui/settings/setting_items.h"

namespace korvelt {

struct DialogSetting {
  SettingItem item;
  std::string label;         // for a person whose value cannot be used
  bool isResettable = true;  // by the button " Reset "
};
using DialogSettings = std::vector<DialogSetting>;

struct SettingDialog {
  std::string_view action;  // the beginning of its action texts
  DialogSettings settings;
};

// All of them. The action text of a dialog inside another one begins with that of the outer one,
// and stands before it.
const std::vector<SettingDialog>& settingDialogs();

// The settings of a search for a design point. Its dialog has the same items for each kind of
// search; their Idents tell them apart.
DialogSettings optimiserSettings(const SearchSettings& search);
DialogSettings incrementSettings(const SearchSettings& search);

}  // namespace korvelt
