#include "enginedesk/dialogs/setting_tables.h"
#include "engine/basis/analysis_settings.h"

namespace korvelt {
namespace {

constexpr bool stays = false;  // what " Reset " leaves alone

constexpr SettingChoice offOn[] = {{"Off", 0}, {"On", 1}};

DialogSettings operator+(DialogSettings first, const DialogSettings& second) {
  first.insert(first.end(), second.begin(), second.end());
  return first;
}

// ---- Analyses in general

constexpr SettingChoice sensitivities[] = {{"None", 1}, {"Selected", 2}, {"All", 3}};
constexpr int ownSeeds = 2;
constexpr SettingChoice seeds[] = {{"Random", 1}, {"Specify", ownSeeds}, {"Default", 3}};
constexpr SettingChoice gradients[] = {{"Analytical", 1},
                                       {"OneWay Incrementation", 2},
                                       {"TwoWay Incrementation", 3},
                                       {"Numerical", 4}};
constexpr SettingChoice levels[] = {{"None", 1}, {"Low", 2}, {"Medium", 3}, {"Excessive", 4}};

const DialogSettings analyses =
    DialogSettings{{{"Impfac", "CAL IMP FACT", offOn}, "Importance Factors"},
                   {{"ParStu", analysisSettings.runsStudies, offOn}, "Parameter Study"},
                   {{"ParSen", analysisSettings.sensitiveTo, sensitivities}, "Sensitivity"},
                   {{"Seeds", "CAL SEEDS OP", seeds}, "Seeds"},
                   {{"Seed1", "CAL SEED 1", integerItem, {"CAL SEEDS OP", ownSeeds}}, "Seed 1"},
                   {{"Seed2", "CAL SEED 2", integerItem, {"CAL SEEDS OP", ownSeeds}}, "Seed 2"},
                   {{"Seed3", "CAL SEED 3", integerItem, {"CAL SEEDS OP", ownSeeds}}, "Seed 3"},
                   {{"AnalG", "GRADIENT CAL", gradients}, "Gradient Calculation"},
                   {{"UspBnd", "FOSO OPT BND", doubleItem}, "U-space Bounds"},
                   {{"IntRes", "CAL INTM RES", levels}, "Level of intermediate results"},
                   {{"IRShow", "SHO INTM RES", toggleItem}, "Show During Analysis"},
                   {{"IRPV", "SHO INTM PNT", toggleItem}, "Point Values"},
                   {{"IRGV", "SHO INTM GRD", toggleItem}, "Gradient Values"}} +
    incrementSettings(OptimiserOf::Plain);

const DialogSettings nestedAnalyses =
    DialogSettings{
        {{"GlbAnaNum", "GLBGRADIENT CAL", gradients}, "Global Gradient Calculation"},
        {{"SysAnaNum", "SYSGRADIENT CAL", gradients}, "System Gradient Calculation"},
        {{"GlbUspBnd", "FOSO GLBOPT BND", doubleItem}, "Global U-space Bounds"},
        {{"SysUspBnd", "FOSO SYSOPT BND", doubleItem}, "System U-space Bounds"},
        {{"GlbIntRes", "CAL GLBINTM RS", levels}, "Global level of intermediate results"},
        {{"SysIntRes", "CAL SYSINTM RS", levels}, "System level of intermediate results"}} +
    incrementSettings(OptimiserOf::Global) + incrementSettings(OptimiserOf::System);

constexpr SettingChoice inverses[] = {{"UNMIN", 1}};
const DialogSettings generated =
    optimiserSettings(OptimiserOf::Generated) +
    DialogSettings{
        {{"GdsXOptMet", "GDS XFPOPT MT", inverses}, "Optimization"},
        {{"GdsXUnmMaxit", "GDS XFPUNM MI", integerItem}, "UNMIN Maximum number of iterations"},
        {{"GdsXUnmMaxsp", "GDS XFPUNM MS", integerItem}, "UNMIN Maximum number of steps"},
        {{"GdsXUnmConv", "GDS XFPUNM CC", doubleItem}, "UNMIN Convergence criteria"}} +
    incrementSettings(OptimiserOf::Generated) +
    DialogSettings{
        {{"GdsAnaNum", "GDSGRADIENT CAL", gradients}, "Gradient Calculation", stays},
        {{"GdsUspBnd", "FOSO GDSOPT BND", doubleItem}, "U-space Bounds", stays},
        {{"GdsIntRes", "CAL GDSINTM RS", levels}, "Level of intermediate results", stays}};

// ---- Processes in time

constexpr int limited = 1;
constexpr SettingChoice onOff[] = {{"On", limited}, {"Off", 2}};

const DialogSettings processes{
    {{"TmdNip", "TIME QUADR", integerItem}, "Number of points in time"},
    {{"PoisNT", "POISSON NT", integerItem}, "Factor of the number of crossings"},
    {{"PoiMiE", "POISSON MIEX", integerItem}, "Exponent of the survival probability"},
    {{"IntInt", "TIME INT LIM", onOff}, "Limits of the time"},
    {{"LowEnd", "TIME LOW END", doubleItem, {"TIME INT LIM", limited}}, "Lower limit"},
    {{"UppEnd", "TIME UPP END", doubleItem, {"TIME INT LIM", limited}}, "Upper limit"}};

// ---- FORM and SORM

constexpr SettingChoice starts[] = {{"Default", 1}, {"Assigned", 2}};
constexpr SettingChoice studyStarts[] = {{"Previous solution", 1}, {"Same as Initial", 2}};
constexpr SettingChoice multinormals[] = {{"SQP", 0}, {"Crude", 1}};
constexpr int analytical = 1;
constexpr SettingChoice sensitivityMethods[] = {{"Analytical", analytical}, {"Asymptotic", 2}};
constexpr SettingChoice differentiations[] = {{"One Way", 1}, {"Two Way", 2}};

const DialogSettings formSorm =
    DialogSettings{
        {{"Constr", "FOSO CONSTR", offOn}, "Inactive Constraints"},
        {{"Bounds", "FOSO BOUNDS", offOn}, "Bounds"},
        {{"StPt1", "FOSO STAR PT", starts}, "Initial starting point"},
        {{"StPt2", analysisSettings.studyStart, studyStarts}, "Starting point in parameter study"},
        {{"Multi", "FOSO MULTI N", multinormals}, "Multinormal"},
        {{"Sensi", "FOSO SENS", sensitivityMethods}, "Sensitivity"},
        {{"Way", "FOSO SENS FO", differentiations, {"FOSO SENS", analytical}},
         "Sensitivity Differentiation",
         stays}} +
    optimiserSettings(OptimiserOf::Plain);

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
DialogSettings stopRules(const std::string& ident, const std::string& samples,
                         const std::string& seconds, const std::string& variation) {
  return {
      {{ident + "Num", "PROB SIM " + samples, integerItem}, "Number of simulations"},
      {{ident + "CPU", "PROB SIM " + seconds, doubleItem}, "CPU time limit"},
      {{ident + "Cov", "PROB SIM " + variation, doubleItem}, "Required Coefficient of Variation"}};
}

const DialogSettings directional =
    DialogSettings{{{"DirMet", "PROB SIM DIM", directions}, "Method"},
                   {{"DirSea", "PROB SIM DIS", directionSearches}, "Search"},
                   {{"DirSLi", "PROB SIM DLI", searchLimits}, "Search Limit", stays},
                   {{"DirNSLv", "PROB SIM DNLV", doubleItem, {"PROB SIM DLI", byArgument}},
                    "Search limit normal space value",
                    stays},
                   {{"DirPSLv", "PROB SIM DPLV", doubleItem, {"PROB SIM DLI", byProbability}},
                    "Search limit probability value",
                    stays},
                   {{"DirStp", "PROB SIM DSTP", doubleItem}, "Search step length", stays}} +
    stopRules("Dir", "DIN", "DIT", "DIC");

const DialogSettings axisOrthogonal =
    DialogSettings{{{"AODens", "PROB SIM AOD", densities}, "Density"},
                   {{"AOSea", "PROB SIM AOS", directionSearches}, "Search"}} +
    stopRules("AO", "AON", "AOT", "AOC");

const DialogSettings distributions{
    {{"NumMC", "DIST SIM MCA", integerItem}, "Number of Monte Carlo simulations"},
    {{"NumLH", "DIST SIM LHS", integerItem}, "Number of Latin Hypercube simulations"}};

const DialogSettings meanValueForm{
    {{"Number", "MV FORM NPT", integerItem}, "Number of points"},
    {{"Grad", "MV FORM GRAD", gradientCounts}, "Number of gradients"},
    {{"Low", "MV FORM LOW", doubleItem}, "Lower probability"},
    {{"Upp", "MV FORM UPP", doubleItem}, "Upper probability"}};

// ---- Presentation

const DialogSettings results{{{"Inc", "RES SEN INCR", doubleItem}, "Sensitivity measure increment"},
                             {{"Lim", "RES SEN LIMI", doubleItem}, "Limit of sensitivity measures"},
                             {{"Con", "RES CONF VAL", doubleItem}, "Confidence Value"},
                             {{"Cut", "RES IMP CUT", doubleItem}, "Importance Cutoff"},
                             {{"ImpLim", "RES IMP LIM", doubleItem}, "Importance Limit", stays},
                             {{"Int", "RES INTM SIM", integerItem}, "Intermediate Simulations"},
                             {{"Vspace", "RES PRI VSPACE", offOn}, "V space point", stays}};

const DialogSettings functions{
    {{"1DN", "DIS FUN NPOINT", integerItem}, "Abscissa values of a curve"},
    {{"2DNx", "DIS FUN 2D NX", integerItem}, "Abscissa values of a surface"},
    {{"2DNy", "DIS FUN 2D NY", integerItem}, "Ordinate values of a surface"}};

}  // namespace

const std::vector<SettingDialog>& settingDialogs() {
  static const std::vector<SettingDialog> dialogs{
      {"Def+Opt+Nes+", nestedAnalyses},
      {"Def+Opt+Gds+", generated},
      {"Def+Opt+Tmd+", processes},
      {"Def+Opt+", analyses},
      {"Def+FoS+Nes+",
       optimiserSettings(OptimiserOf::Global) + optimiserSettings(OptimiserOf::System)},
      {"Def+FoS+", formSorm},
      {"Def+Dir+", directional},
      {"Def+AO+", axisOrthogonal},
      {"Def+MC+", stopRules("MC", "MCA", "MCT", "MCC")},
      {"Def+DPS+", stopRules("DPS", "DPSN", "DPST", "DPSC")},
      {"Def+DSi+", distributions},
      {"Def+MVF+", meanValueForm},
      {"Def+ROp+", results},
      {"Def+Pre+Fun+", functions},
  };
  return dialogs;
}

}  // namespace korvelt
