// What the engineer has chosen for the options of analyses, in the order in which a new model gets
// it. options.h says what each option does; option_table.cpp, what the numbers of a setting mean
// where they are not those of the option.
#pragma once

#include <array>

#include "database/setting_groups.h"
#include "engine/basis/options.h"

namespace korvelt {

// The searches of one kind for design points. The keys of plain ones are sometimes made otherwise.
struct SearchSettings : SettingGroup {
  constexpr SearchSettings(SearchKind searches, std::string_view word)
      : SettingGroup(word), kind(searches) {}

  SearchKind kind;
  SettingGroup withoutSurface;  // holds those of response surfaces where there are none

  Setting<SearchMethod> method{
      *this, key("FOSO OPT MET", "FOSO *OPT MT"),
      of(SearchMethod::Sqpal, SearchMethod::Sqp, SearchMethod::Sqp, SearchMethod::Sqpal)};
  Setting<double> bound{*this, key("FOSO OPT BND", "FOSO *OPT BND"), of(25.0, 50.0, 50.0, 50.0)};
  Setting<int> gradient{*this, key("GRADIENT CAL", "*GRADIENT CAL"), 1};
  Setting<int> printLevel{*this, key("CAL INTM RES", "CAL *INTM RS"), 1};

  Setting<int> sqpIterations{*this, "FOSO *SQP MI", 40};
  Setting<int> sqpTrials{*this, "FOSO *SQP MS", 10};
  Setting<double> sqpAccuracy{*this, "FOSO *SQP CC",
                              of(0.0025, 0.00172633, 1.72633e-05, 1.72633e-07)};

  Setting<int> sqpalUpdate{*this, "FOSO *NLP MT", 1};
  Setting<int> sqpalIterations{*this, "FOSO *NLP MI", 40};
  Setting<int> sqpalTrials{*this, "FOSO *NLP MF", 10};
  Setting<double> sqpalAccuracy{*this, "FOSO *NLP CC",
                                of(0.0025, 0.001726335, 1.726335e-05, 1.726335e-07)};
  Setting<int> sqpalViolationTest{*this, "FOSO *NLP CV", 1};
  Setting<double> sqpalViolation{*this, "FOSO *NLP CT", 0.0001};
  Setting<int> sqpalBestPoint{*this, "FOSO *NLP BP", 2};
  Setting<int> sqpalStepLimit{*this, "FOSO *NLP SO", of(2, 1, 1, 1)};
  Setting<double> sqpalMaxStep{*this, "FOSO *NLP MS", 5};

  Setting<int> rfcirMethod{*this, "FOSO *RFC MT", 2};
  Setting<int> rfcirIterations{*this, "FOSO *RFC MI", 40};
  Setting<double> rfcirAccuracy{*this, "FOSO *RFC CC",
                                of(0.001, 0.00172633, 1.72633e-05, 1.72633e-07)};
  Setting<double> rfcirReduction{*this, "FOSO *RFC CT", 4};

  Setting<int> surfaceTerms{surface(), "FOSO *RSM MT", of(2, 2, 1, 1)};
  Setting<int> surfaceContribution{surface(), "FOSO *RSM PI", 2};
  Setting<int> surfaceIterations{surface(), "FOSO *RSM MI", 40};
  Setting<double> surfaceAccuracy{surface(), "FOSO *RSM CC", 0.01};
  Setting<double> surfaceRange{surface(), "FOSO *RSM RC", 0.5};
  Setting<int> surfaceIncrements{surface(), "FOSO *RSM OT", 2};
  Setting<double> surfaceFirstIncrement{surface(), "FOSO *RSM IX", 1};
  Setting<double> surfaceReduction{surface(), "FOSO *RSM RF", 3};
  Setting<double> surfaceSmallestIncrement{surface(), "FOSO *RSM MX", 0.1};
  Setting<double> surfaceZeroLimit{surface(), "FOSO *RSM ZL", of(0.01, 0.01, 0.1, 0.1)};

  static constexpr double root = 3.1622776601683795e-05;  // of 1e-9
  Setting<double> normalStep{*this, key("CAL DIFF US1", "CAL DIFF *US1"),
                             of(0.001, 0.001, root, 1e-06)};
  Setting<double> hessianStep{*this, key("CAL DIFF US2", "CAL DIFF *US2"),
                              of(0.1, 0.1, 0.01, 0.001)};
  Setting<double> absoluteStep{*this, key("CAL DIFF PIA", "CAL DIFF *PIA"),
                               of(0.001, 0.001, root, 1e-06)};
  Setting<double> relativeStep{*this, key("CAL DIFF PIR", "CAL DIFF *PIR"),
                               of(0.001, 0.001, root, 1e-06)};
  Setting<double> relativeLimit{*this, key("CAL DIFF PIL", "CAL DIFF *PIL"), 1e-10};

 private:
  constexpr std::string_view key(std::string_view plain, std::string_view others) const {
    return kind == SearchKind::Plain ? plain : others;
  }
  template <class T>
  constexpr T of(T plain, T global, T system, T generated) const {
    return std::array{plain, global, system, generated}[static_cast<std::size_t>(kind)];
  }
  constexpr SettingGroup& surface() {
    return kind == SearchKind::Generated ? withoutSurface : *this;
  }
};
inline constinit const struct SettingsOfSearches {
  SearchSettings plain{SearchKind::Plain, "O"}, global{SearchKind::Global, "GLB"},
      system{SearchKind::System, "SYS"}, generated{SearchKind::Generated, "GDS"};
} searchSettings;

// When a simulation ends.
struct StopSettings {
  Setting<int> maxSamples;
  Setting<double> maxSeconds, variation;
};

inline constinit const struct OptionSettings : SettingGroup {
  // FORM, SORM and systems of events
  Setting<bool> linearisesInactive{*this, "FOSO CONSTR", true};
  Setting<bool> unionBounds{*this, "FOSO BOUNDS", false};
  Setting<bool> crudeMultinormal{*this, "FOSO MULTI N", false};
  Setting<int> start{*this, "FOSO STAR PT", 2};  // 1 standard, 2 assigned
  Setting<bool> importanceFactors{*this, "CAL IMP FACT", true};
  Setting<int> sensitivities{*this, "FOSO SENS", 1};              // 1 analytical, 2 asymptotic
  Setting<int> sensitivityDifferences{*this, "FOSO SENS FO", 1};  // 1 one way, 2 two ways

  Setting<int> timePoints{*this, "TIME QUADR", 6};
  Setting<int> limitedTime{*this, "TIME INT LIM", 2};  // 1 on, 2 off
  Setting<double> timeFrom{*this, "TIME LOW END", 0};
  Setting<double> timeTo{*this, "TIME UPP END", 0};
  Setting<int> poissonFactor{*this, "POISSON NT", 1};
  Setting<int> poissonExponent{*this, "POISSON MIEX", 1};

  // Simulations of probabilities
  enum class Seeds { FromTheClock = 1, Specified, Standard };
  Setting<Seeds> seedOption{*this, "CAL SEEDS OP", Seeds::FromTheClock};
  Setting<int> seeds[3] = {{*this, "CAL SEED 1", defaultSeeds[0]},
                           {*this, "CAL SEED 2", defaultSeeds[1]},
                           {*this, "CAL SEED 3", defaultSeeds[2]}};
  StopSettings monteCarlo{
      {*this, "PROB SIM MCA", 1000}, {*this, "PROB SIM MCT", 60}, {*this, "PROB SIM MCC", 0}};
  Setting<int> adjustedMonteCarlo{*this, "CAL MET MC", 1};  // 2: it is
  StopSettings designPoint{
      {*this, "PROB SIM DPSN", 1000}, {*this, "PROB SIM DPST", 60}, {*this, "PROB SIM DPSC", 0}};
  Setting<int> adjustedDesignPoint{*this, "CAL MET DP", 1};  // 2: it is
  StopSettings directional{
      {*this, "PROB SIM DIN", 50}, {*this, "PROB SIM DIT", 60}, {*this, "PROB SIM DIC", 0}};
  Setting<int> directions{*this, "PROB SIM DIM", 1};
  Setting<int> directionalSearch{*this, "PROB SIM DIS", 2};
  Setting<double> directionalStep{*this, "PROB SIM DSTP", 0.5};
  Setting<int> directionalLimitGivenAs{*this, "PROB SIM DLI", 2};
  Setting<double> directionalLimitArgument{*this, "PROB SIM DNLV", 8};
  Setting<double> directionalLimitProbability{*this, "PROB SIM DPLV", 1e-12};
  StopSettings axisOrthogonal{
      {*this, "PROB SIM AON", 50}, {*this, "PROB SIM AOT", 60}, {*this, "PROB SIM AOC", 0}};
  Setting<int> axisOrthogonalDensity{*this, "PROB SIM AOD", 1};
  Setting<int> axisOrthogonalSearch{*this, "PROB SIM AOS", 2};

  // Distributions
  Setting<int> monteCarloSamples{*this, "DIST SIM MCA", 1000};
  Setting<int> latinHypercubeSamples{*this, "DIST SIM LHS", 100};
  Setting<int> meanValuePoints{*this, "MV FORM NPT", 19};
  Setting<int> meanValueGradients{*this, "MV FORM GRAD", 1};
  Setting<double> meanValueFrom{*this, "MV FORM LOW", 0.01};
  Setting<double> meanValueTo{*this, "MV FORM UPP", 0.99};
  Setting<int> inverseMethod{*this, "GDS XFPOPT MT", 1};
  Setting<int> inverseIterations{*this, "GDS XFPUNM MI", 40};
  Setting<int> inverseTrials{*this, "GDS XFPUNM MS", 10};
  Setting<double> inverseAccuracy{*this, "GDS XFPUNM CC", 1.726335e-07};

  // Intermediate results
  Setting<bool> onScreen{*this, "SHO INTM RES", false};
  Setting<bool> printsPoints{*this, "SHO INTM PNT", false};
  Setting<bool> printsGradients{*this, "SHO INTM GRD", false};
} optionSettings;

}  // namespace korvelt
