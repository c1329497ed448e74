// What an engineer has chosen for analyses beside the options of the methods (option_settings.h),
// for what is shown of them, and the settings with which results are kept.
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

inline constinit const struct StudySettings : SettingGroup {
  ListSetting<double> values;
  Setting<std::string> variable{*this, "PS* VAR NAME"}, inputName{*this, "PS* PAR NAME"};
  Setting<std::string> text{*this, "PS* VAR-PAR"};  // both
  Setting<int> input{*this, "PS* PAR NUM"};
  Setting<int> count{*this, "PS* NUM VAL"};
} firstStudy{{"T"}, {"PARAMETER STUDY"}}, secondStudy{{"2"}, {"PARAMETR2 STUDY"}};

// The inputs that a person has selected for sensitivities, such as LIFE-Mu.
inline constexpr ListSetting<std::string> selectedSensitivities{"DEF AssSenVarPar"};

// The values that are the times of a process, where no variable has times of its own.
inline constexpr ListSetting<int> globalTimes{"GLOBAL TIME"};

// What reports and displays show.
inline constinit const struct PresentationSettings : SettingGroup {
  Setting<int> simulationSteps{*this, "RES INTM SIM", 10};  // how a simulation came to rest
  Setting<bool> showsV{*this, "RES PRI VSPACE", false};     // of points: standard normal values
  Setting<bool> showsAuxiliaries{*this, "RES PRI AUXVAR", false};
  // A sensitivity measure is what a change of the parameter by this part of it makes.
  Setting<double> parameterIncrement{*this, "RES SEN INCR", 0.1};
  Setting<double> smallestParameter{*this, "RES SEN LIMI", 0.0001};
  Setting<double> smallestImportance{*this, "RES IMP CUT", 0};  // in a table, per cent
  Setting<double> smallestSegment{*this, "RES IMP LIM", 5};     // of a pie chart, per cent
  Setting<double> confidence{*this, "RES CONF VAL", 90};        // of intervals, per cent
  Setting<int> curvePoints{*this, "DIS FUN NPOINT", 101};
  Setting<int> surfaceColumns{*this, "DIS FUN 2D NX", 21};
  Setting<int> surfaceRows{*this, "DIS FUN 2D NY", 21};
  Setting<int> eventLayers{*this, "GRA PLO EVEN", 2};  // 1 single, 2 multiple
} presentationSettings;

// Which analyses the menus offer, and so reports of the settings show.
inline constinit const struct OfferedAnalyses : SettingGroup {
  Setting<bool> nested{*this, "AppState Nested", true, AtOpening::Reset};
  Setting<bool> continuousProcesses{*this, "AppState CProcess", true, AtOpening::Reset};
  Setting<bool> timeProcesses{*this, "AppState TProcess", true, AtOpening::Reset};
  Setting<bool> discreteProcesses{*this, "AppState DProcess", true, AtOpening::Reset};
  Setting<bool> unofficial{*this, "AppState Unofficial", true, AtOpening::Reset};
} offeredAnalyses;

}  // namespace korvelt
