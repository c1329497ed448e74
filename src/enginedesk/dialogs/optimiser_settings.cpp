#include "enginedesk/dialogs/setting_tables.h"

namespace korvelt {
namespace {

// The beginning of the Idents, in the order of SearchKind.
constexpr std::string_view idents[] = {"", "Glb", "Sys", "Gds"};
std::string identOf(const SearchSettings& search, std::string_view item) {
  return std::string(idents[static_cast<std::size_t>(search.kind)]) + std::string(item);
}

using enum SearchMethod;
constexpr SettingChoice methods[] = {{"SQP", Sqp},
                                     {"SQPAL", Sqpal},
                                     {"RFCIR", Rfcir},
                                     {"RSM", ResponseSurface},
                                     {"NESTED", ByLevel}};
constexpr SettingChoice searches[] = {{"BFGS", 1}, {"Steepest Descent", 2}};
constexpr int ownStep = 2;
constexpr SettingChoice stepLimits[] = {{"Free", 1}, {"Value", ownStep}};
constexpr SettingChoice violationTests[] = {{"On-Default", 1}, {"On-Value", 2}, {"Off", 3}};
constexpr SettingChoice onOff[] = {{"On", 1}, {"Off", 2}};
constexpr SettingChoice fastMethods[] = {{"RF", 1}, {"Circle", 2}};
constexpr SettingChoice surfaces[] = {
    {"Linear", 1}, {"LinQuaDiag", 2}, {"LinQua", 3}, {"Quadratic", 4}};
constexpr SettingChoice contributions[] = {{"LastPoint", 1}, {"RadiusContr", 2}};
constexpr SettingChoice ways[] = {{"OneWay", 1}, {"TwoWay", 2}};

}  // namespace

DialogSettings optimiserSettings(const SearchSettings& search) {
  const auto ident = [&](std::string_view item) { return identOf(search, item); };
  const auto with = [&](SearchMethod method) { return OnlyWith{search.method, method}; };

  DialogSettings settings{
      {{ident("OptMet"), search.method, methods}, "Optimization"},

      {{ident("SqpMaxit"), search.sqpIterations, with(Sqp)}, "SQP Maximum number of iterations"},
      {{ident("SqpMaxstp"), search.sqpTrials, with(Sqp)}, "SQP Maximum number of steps"},
      {{ident("SqpConv"), search.sqpAccuracy, with(Sqp)}, "SQP Convergence criteria"},

      {{ident("NlpMet"), search.sqpalUpdate, searches, with(Sqpal)}, "SQPAL Search method"},
      {{ident("NlpMaxit"), search.sqpalIterations, with(Sqpal)},
       "SQPAL Maximum number of iterations"},
      {{ident("NlpMxSpOp"), search.sqpalStepLimit, stepLimits, with(Sqpal)},
       "SQPAL Max step length: Free or Value"},
      {{ident("NlpMaxSpL"), search.sqpalMaxStep, {search.sqpalStepLimit, ownStep}},
       "SQPAL Max step length"},
      {{ident("NlpMaxFLS"), search.sqpalTrials, with(Sqpal)},
       "SQPAL Maximum number of functions in line search"},
      {{ident("NlpConv"), search.sqpalAccuracy, with(Sqpal)}, "SQPAL Convergence criterion"},
      {{ident("NlpCVi"), search.sqpalViolationTest, violationTests, with(Sqpal)},
       "SQPAL Test of constraint violations"},
      {{ident("NlpCViTst"), search.sqpalViolation, with(Sqpal)},
       "SQPAL Test value for constraint violations"},
      {{ident("NlpBPt"), search.sqpalBestPoint, onOff, with(Sqpal)},
       "SQPAL Delivery of best point"},

      {{ident("RFMethod"), search.rfcirMethod, fastMethods, with(Rfcir)}, "RFCIR Method"},
      {{ident("RFMaxit"), search.rfcirIterations, with(Rfcir)},
       "RFCIR Maximum number of iterations"},
      {{ident("RFConv"), search.rfcirAccuracy, with(Rfcir)}, "RFCIR Convergence criteria"},
      {{ident("RFRedFac"), search.rfcirReduction, with(Rfcir)}, "RFCIR Reduction factor"},
  };
  if (search.kind == SearchKind::Generated) return settings;

  settings.insert(
      settings.end(),
      {{{ident("RSMMethod"), search.surfaceTerms, surfaces, with(ResponseSurface)}, "RSM Method"},
       {{ident("RSMPntInf"), search.surfaceContribution, contributions, with(ResponseSurface)},
        "RSM Contribution"},
       {{ident("RSMMaxit"), search.surfaceIterations, with(ResponseSurface)},
        "RSM Maximum number of iterations"},
       {{ident("RSMConv"), search.surfaceAccuracy, with(ResponseSurface)},
        "RSM Convergence criteria"},
       {{ident("RSMRanCon"), search.surfaceRange, with(ResponseSurface)},
        "RSM Range of contribution"},
       {{ident("RSMOTWay"), search.surfaceIncrements, ways, with(ResponseSurface)},
        "RSM Incrementation"},
       {{ident("RSMIniInc"), search.surfaceFirstIncrement, with(ResponseSurface)},
        "RSM Initial increment"},
       {{ident("RSMRedFac"), search.surfaceReduction, with(ResponseSurface)},
        "RSM Increment reduction factor"},
       {{ident("RSMMinInc"), search.surfaceSmallestIncrement, with(ResponseSurface)},
        "RSM Minimum increment"},
       {{ident("RSMZerLim"), search.surfaceZeroLimit, with(ResponseSurface)},
        "RSM Limit for zeroing constants"}});
  return settings;
}

DialogSettings incrementSettings(const SearchSettings& search) {
  const auto ident = [&](std::string_view item) { return identOf(search, item); };
  constexpr bool isResettable = false;
  return {
      {{ident("Uspac1"), search.normalStep}, "Differentiation increment in U space", isResettable},
      {{ident("Uspac2"), search.hessianStep},
       "Differentiation increment for the Hessian matrix",
       isResettable},
      {{ident("Relat"), search.relativeStep}, "Relative parameter increment", isResettable},
      {{ident("Absol"), search.absoluteStep}, "Absolute parameter increment", isResettable},
      {{ident("Limit"), search.relativeLimit},
       "Limit for use of relative parameter increment",
       isResettable}};
}

}  // namespace korvelt
