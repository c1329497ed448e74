#include "enginedesk/dialogs/setting_tables.h"
#include "engine/basis/analysis_settings.h"

namespace korvelt {
namespace {

constexpr const OptionSettings& options = optionSettings;

constexpr bool stays = false;  // what " Reset " leaves alone

constexpr SettingChoice offOn[] = {{"Off", 0}, {"On", 1}};

DialogSettings operator+(DialogSettings first, const DialogSettings& second) {
  first.insert(first.end(), second.begin(), second.end());
  return first;
}

// ---- Analyses in general

constexpr SettingChoice sensitivities[] = {{"None", 1}, {"Selected", 2}, {"All", 3}};
using Seeds = OptionSettings::Seeds;
constexpr SettingChoice seeds[] = {
    {"Random", Seeds::FromTheClock}, {"Specify", Seeds::Specified}, {"Default", Seeds::Standard}};
constexpr SettingChoice gradients[] = {{"Analytical", 1},
                                       {"OneWay Incrementation", 2},
                                       {"TwoWay Incrementation", 3},
                                       {"Numerical", 4}};
constexpr SettingChoice levels[] = {{"None", 1}, {"Low", 2}, {"Medium", 3}, {"Excessive", 4}};

const DialogSettings analyses =
    DialogSettings{
        {{"Impfac", options.importanceFactors, offOn}, "Importance Factors"},
        {{"ParStu", analysisSettings.runsStudies, offOn}, "Parameter Study"},
        {{"ParSen", analysisSettings.sensitiveTo, sensitivities}, "Sensitivity"},
        {{"Seeds", options.seedOption, seeds}, "Seeds"},
        {{"Seed1", options.seeds[0], {options.seedOption, Seeds::Specified}}, "Seed 1"},
        {{"Seed2", options.seeds[1], {options.seedOption, Seeds::Specified}}, "Seed 2"},
        {{"Seed3", options.seeds[2], {options.seedOption, Seeds::Specified}}, "Seed 3"},
        {{"AnalG", searchSettings.plain.gradient, gradients}, "Gradient Calculation"},
        {{"UspBnd", searchSettings.plain.bound}, "U-space Bounds"},
        {{"IntRes", searchSettings.plain.printLevel, levels}, "Level of intermediate results"},
        {{"IRShow", options.onScreen}, "Show During Analysis"},
        {{"IRPV", options.printsPoints}, "Point Values"},
        {{"IRGV", options.printsGradients}, "Gradient Values"}} +
    incrementSettings(searchSettings.plain);

const DialogSettings nestedAnalyses =
    DialogSettings{
        {{"GlbAnaNum", searchSettings.global.gradient, gradients}, "Global Gradient Calculation"},
        {{"SysAnaNum", searchSettings.system.gradient, gradients}, "System Gradient Calculation"},
        {{"GlbUspBnd", searchSettings.global.bound}, "Global U-space Bounds"},
        {{"SysUspBnd", searchSettings.system.bound}, "System U-space Bounds"},
        {{"GlbIntRes", searchSettings.global.printLevel, levels},
         "Global level of intermediate results"},
        {{"SysIntRes", searchSettings.system.printLevel, levels},
         "System level of intermediate results"}} +
    incrementSettings(searchSettings.global) + incrementSettings(searchSettings.system);

constexpr SettingChoice inverses[] = {{"UNMIN", 1}};
const DialogSettings generated =
    optimiserSettings(searchSettings.generated) +
    DialogSettings{
        {{"GdsXOptMet", options.inverseMethod, inverses}, "Optimization"},
        {{"GdsXUnmMaxit", options.inverseIterations}, "UNMIN Maximum number of iterations"},
        {{"GdsXUnmMaxsp", options.inverseTrials}, "UNMIN Maximum number of steps"},
        {{"GdsXUnmConv", options.inverseAccuracy}, "UNMIN Convergence criteria"}} +
    incrementSettings(searchSettings.generated) +
    DialogSettings{{{"GdsAnaNum", searchSettings.generated.gradient, gradients},
                    "Gradient Calculation",
                    stays},
                   {{"GdsUspBnd", searchSettings.generated.bound}, "U-space Bounds", stays},
                   {{"GdsIntRes", searchSettings.generated.printLevel, levels},
                    "Level of intermediate results",
                    stays}};

// ---- Processes in time

constexpr int limited = 1;
constexpr SettingChoice onOff[] = {{"On", limited}, {"Off", 2}};

const DialogSettings processes{
    {{"TmdNip", options.timePoints}, "Number of points in time"},
    {{"PoisNT", options.poissonFactor}, "Factor of the number of crossings"},
    {{"PoiMiE", options.poissonExponent}, "Exponent of the survival probability"},
    {{"IntInt", options.limitedTime, onOff}, "Limits of the time"},
    {{"LowEnd", options.timeFrom, {options.limitedTime, limited}}, "Lower limit"},
    {{"UppEnd", options.timeTo, {options.limitedTime, limited}}, "Upper limit"}};

// ---- FORM and SORM

constexpr SettingChoice starts[] = {{"Default", 1}, {"Assigned", 2}};
constexpr SettingChoice studyStarts[] = {{"Previous solution", 1}, {"Same as Initial", 2}};
constexpr SettingChoice multinormals[] = {{"SQP", 0}, {"Crude", 1}};
constexpr int analytical = 1;
constexpr SettingChoice sensitivityMethods[] = {{"Analytical", analytical}, {"Asymptotic", 2}};
constexpr SettingChoice differentiations[] = {{"One Way", 1}, {"Two Way", 2}};

const DialogSettings formSorm =
    DialogSettings{
        {{"Constr", options.linearisesInactive, offOn}, "Inactive Constraints"},
        {{"Bounds", options.unionBounds, offOn}, "Bounds"},
        {{"StPt1", options.start, starts}, "Initial starting point"},
        {{"StPt2", analysisSettings.studyStart, studyStarts}, "Starting point in parameter study"},
        {{"Multi", options.crudeMultinormal, multinormals}, "Multinormal"},
        {{"Sensi", options.sensitivities, sensitivityMethods}, "Sensitivity"},
        {{"Way",
          options.sensitivityDifferences,
          differentiations,
          {options.sensitivities, analytical}},
         "Sensitivity Differentiation",
         stays}} +
    optimiserSettings(searchSettings.plain);

// ---- Simulations

constexpr SettingChoice directions[] = {{"Default", 1},
                                        {"Random Direction", 2},
                                        {"Orthogonal 1", 3},
                                        {"Orthogonal 2", 4},
                                        {"Orthogonal 3", 5}};
constexpr SettingChoice directionSearches[] = {
    {"Risky and Fast", 1}, {"Medium Safe", 2}, {"Safe and Slow", 3}};
constexpr int byArgument = 1, byProbability = 2;
constexpr SettingChoice searchLimits[] = {{"Standard Normal", byArgument},
                                          {"Probability", byProbability}};
constexpr SettingChoice densities[] = {{"Standard Normal", 1}, {"Conditioned", 2}};
constexpr SettingChoice gradientCounts[] = {{"One", 1}, {"Three", 2}};

// Each simulation ends after so many samples, so much time, or when its estimate is good enough.
DialogSettings stopRules(const std::string& ident, const StopSettings& rule) {
  return {{{ident + "Num", rule.maxSamples}, "Number of simulations"},
          {{ident + "CPU", rule.maxSeconds}, "CPU time limit"},
          {{ident + "Cov", rule.variation}, "Required Coefficient of Variation"}};
}

const DialogSettings directional =
    DialogSettings{
        {{"DirMet", options.directions, directions}, "Method"},
        {{"DirSea", options.directionalSearch, directionSearches}, "Search"},
        {{"DirSLi", options.directionalLimitGivenAs, searchLimits}, "Search Limit", stays},
        {{"DirNSLv",
          options.directionalLimitArgument,
          {options.directionalLimitGivenAs, byArgument}},
         "Search limit normal space value",
         stays},
        {{"DirPSLv",
          options.directionalLimitProbability,
          {options.directionalLimitGivenAs, byProbability}},
         "Search limit probability value",
         stays},
        {{"DirStp", options.directionalStep}, "Search step length", stays}} +
    stopRules("Dir", options.directional);

const DialogSettings axisOrthogonal =
    DialogSettings{{{"AODens", options.axisOrthogonalDensity, densities}, "Density"},
                   {{"AOSea", options.axisOrthogonalSearch, directionSearches}, "Search"}} +
    stopRules("AO", options.axisOrthogonal);

const DialogSettings distributions{
    {{"NumMC", options.monteCarloSamples}, "Number of Monte Carlo simulations"},
    {{"NumLH", options.latinHypercubeSamples}, "Number of Latin Hypercube simulations"}};

const DialogSettings meanValueForm{
    {{"Number", options.meanValuePoints}, "Number of points"},
    {{"Grad", options.meanValueGradients, gradientCounts}, "Number of gradients"},
    {{"Low", options.meanValueFrom}, "Lower probability"},
    {{"Upp", options.meanValueTo}, "Upper probability"}};

// ---- Presentation

const DialogSettings results{
    {{"Inc", presentationSettings.parameterIncrement}, "Sensitivity measure increment"},
    {{"Lim", presentationSettings.smallestParameter}, "Limit of sensitivity measures"},
    {{"Con", presentationSettings.confidence}, "Confidence Value"},
    {{"Cut", presentationSettings.smallestImportance}, "Importance Cutoff"},
    {{"ImpLim", presentationSettings.smallestSegment}, "Importance Limit", stays},
    {{"Int", presentationSettings.simulationSteps}, "Intermediate Simulations"},
    {{"Vspace", presentationSettings.showsV, offOn}, "V space point", stays}};

const DialogSettings functions{
    {{"1DN", presentationSettings.curvePoints}, "Abscissa values of a curve"},
    {{"2DNx", presentationSettings.surfaceColumns}, "Abscissa values of a surface"},
    {{"2DNy", presentationSettings.surfaceRows}, "Ordinate values of a surface"}};

}  // namespace

const std::vector<SettingDialog>& settingDialogs() {
  static const std::vector<SettingDialog> dialogs{
      {"Def+Opt+Nes+", nestedAnalyses},
      {"Def+Opt+Gds+", generated},
      {"Def+Opt+Tmd+", processes},
      {"Def+Opt+", analyses},
      {"Def+FoS+Nes+",
       optimiserSettings(searchSettings.global) + optimiserSettings(searchSettings.system)},
      {"Def+FoS+", formSorm},
      {"Def+Dir+", directional},
      {"Def+AO+", axisOrthogonal},
      {"Def+MC+", stopRules("MC", options.monteCarlo)},
      {"Def+DPS+", stopRules("DPS", options.designPoint)},
      {"Def+DSi+", distributions},
      {"Def+MVF+", meanValueForm},
      {"Def+ROp+", results},
      {"Def+Pre+Fun+", functions},
  };
  return dialogs;
}

}  // namespace korvelt
