// The one table of the options of analyses: where each comes from in the settings, what its default
// is, and under which name results keep it.
#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "database/setting_groups.h"
#include "engine/basis/options.h"

namespace korvelt {

// How a setting is numbered, and how the option: the first pair with the setting's value counts.
// Other values are the same in both.
using OptionCoding = std::vector<std::pair<int, int>>;

struct OptionRow {
  std::string name;                        // in results: at most six characters
  const SettingHandle* setting = nullptr;  // there may be none of its own
  double standard = 0;                     // of the setting; without one the constant value
  OptionCoding coding;
  bool alsoOnContinue = false;

  enum class Holds { Number, RealNumber, Flag } holds = Holds::Number;
  std::size_t place = 0;  // in AnalysisOptions
  int off = 0, on = 1;    // how results keep a flag

  bool isReal() const { return holds == Holds::RealNumber; }

  // The option in the numbering of results.
  double read(const AnalysisOptions& options) const;
  void write(AnalysisOptions& options, double value) const;

  int fromSetting(int value) const;
  int toSetting(int value) const;
};

const std::vector<OptionRow>& optionTable();

// The kinds of SORM, in the order in which settings count them from 1.
inline constexpr SormMethod sormChoices[] = {SormMethod::Parabolic, SormMethod::Diagonal,
                                             SormMethod::FullExpansion, SormMethod::Asymptotic};

// The row of a setting; nullptr when it is none of the options.
const OptionRow* optionOfSetting(const SettingHandle& setting);

}  // namespace korvelt
