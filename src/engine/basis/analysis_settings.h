// What an engineer has chosen for analyses beside the options of the methods, and the settings with
// which results are kept.
#pragma once

#include "database/setting_groups.h"
#include "engine/basis/options.h"

namespace korvelt {

inline constinit const struct AnalysisSettings : SettingGroup {
  Setting<AnalysisType> type{*this, "ANALYSIS TYPE", AnalysisType::Probability};
  // The method of each type of analysis
  Setting<AnalysisMethod> probability{*this, "CAL MET PROB", AnalysisMethod::Form};
  Setting<AnalysisMethod> firstPassage{*this, "CAL MET CPRB", AnalysisMethod::Form};
  Setting<AnalysisMethod> crossingRate{*this, "CAL MET CRAT", AnalysisMethod::Form};
  Setting<AnalysisMethod> distribution{*this, "CAL MET DIST", AnalysisMethod::MonteCarlo};
  Setting<AnalysisMethod> process{*this, "CAL MET DPCD", AnalysisMethod::MonteCarlo};
  // Its kind of SORM: 1 parabolic, 2 diagonal, 3 full expansion, 4 asymptotic
  Setting<int> probabilitySorm{*this, "CAL MET PRSO", 1};
  Setting<int> firstPassageSorm{*this, "CAL MET CPSO", 1};
  Setting<int> crossingRateSorm{*this, "CAL MET CRSO", 1};
  Setting<AnalysisOptions::Inputs> sensitiveTo{*this, "CAL PAR SENS",
                                               AnalysisOptions::Inputs::Selected};
  Setting<bool> runsStudies{*this, "CAL PAR STUD", true};
  Setting<int> studyStart{*this, "FOSO PST STP", 1};     // of a step: 1 where the last one ended
  Setting<int> nestedLevel{*this, "FOSO NESLEV LV", 1};  // whose optimiser is shown
  // The current result. Its initial value is the name that every new result gets.
  Setting<std::string> result{*this, "RESULT NAME", "LastAnalysis"};
  Setting<int> lastPart{*this, "RESULT NUMBR", -9999};  // counts the identifications of parts
  Setting<int> studies{*this, "PST TYP ACT", 1};        // 1 the first one only, 2 both
} analysisSettings;

// A parameter study. Its values stand in an array.
inline constinit const struct StudySettings : SettingGroup {
  Setting<std::string> variable{*this, "VAR NAME"}, inputName{*this, "PAR NAME"};
  Setting<std::string> text{*this, "VAR-PAR"};  // both
  Setting<int> input{*this, "PAR NUM"};
  Setting<int> count{*this, "NUM VAL"};
} firstStudy{{"PST"}}, secondStudy{{"PS2"}};

}  // namespace korvelt
