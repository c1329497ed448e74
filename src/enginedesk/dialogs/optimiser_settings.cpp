#include "enginedesk/dialogs/setting_tables.h"

#include <array>

namespace korvelt {
namespace {

struct Names {
  std::string ident;      // the beginning of the Idents
  std::string key;        // what all keys of methods contain
  std::string method;     // the key of the method itself
  std::string increment;  // the beginning of the keys of increments
};
const Names& namesOf(OptimiserOf search) {
  static const Names names[] = {
      {"", "FOSO O", "FOSO OPT MET", "CAL DIFF "},
      {"Glb", "FOSO GLB", "FOSO GLBOPT MT", "CAL DIFF GLB"},
      {"Sys", "FOSO SYS", "FOSO SYSOPT MT", "CAL DIFF SYS"},
      {"Gds", "FOSO GDS", "FOSO GDSOPT MT", "CAL DIFF GDS"},
  };
  return names[static_cast<std::size_t>(search)];
}

enum Method { sqp = 1, sqpal, rfcir, rsm };
constexpr SettingChoice methods[] = {
    {"SQP", sqp}, {"SQPAL", sqpal}, {"RFCIR", rfcir}, {"RSM", rsm}, {"NESTED", 5}};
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

DialogSettings optimiserSettings(OptimiserOf search) {
  const Names& names = namesOf(search);
  const auto ident = [&](std::string_view item) { return names.ident + std::string(item); };
  const auto key = [&](std::string_view rest) { return names.key + std::string(rest); };
  const auto with = [&](Method method) { return OnlyWith{names.method, method}; };

  DialogSettings settings{
      {{ident("OptMet"), names.method, methods}, "Optimization"},

      {{ident("SqpMaxit"), key("SQP MI"), integerItem, with(sqp)},
       "SQP Maximum number of iterations"},
      {{ident("SqpMaxstp"), key("SQP MS"), integerItem, with(sqp)}, "SQP Maximum number of steps"},
      {{ident("SqpConv"), key("SQP CC"), doubleItem, with(sqp)}, "SQP Convergence criteria"},

      {{ident("NlpMet"), key("NLP MT"), searches, with(sqpal)}, "SQPAL Search method"},
      {{ident("NlpMaxit"), key("NLP MI"), integerItem, with(sqpal)},
       "SQPAL Maximum number of iterations"},
      {{ident("NlpMxSpOp"), key("NLP SO"), stepLimits, with(sqpal)},
       "SQPAL Max step length: Free or Value"},
      {{ident("NlpMaxSpL"), key("NLP MS"), doubleItem, {key("NLP SO"), ownStep}},
       "SQPAL Max step length"},
      {{ident("NlpMaxFLS"), key("NLP MF"), integerItem, with(sqpal)},
       "SQPAL Maximum number of functions in line search"},
      {{ident("NlpConv"), key("NLP CC"), doubleItem, with(sqpal)}, "SQPAL Convergence criterion"},
      {{ident("NlpCVi"), key("NLP CV"), violationTests, with(sqpal)},
       "SQPAL Test of constraint violations"},
      {{ident("NlpCViTst"), key("NLP CT"), doubleItem, with(sqpal)},
       "SQPAL Test value for constraint violations"},
      {{ident("NlpBPt"), key("NLP BP"), onOff, with(sqpal)}, "SQPAL Delivery of best point"},

      {{ident("RFMethod"), key("RFC MT"), fastMethods, with(rfcir)}, "RFCIR Method"},
      {{ident("RFMaxit"), key("RFC MI"), integerItem, with(rfcir)},
       "RFCIR Maximum number of iterations"},
      {{ident("RFConv"), key("RFC CC"), doubleItem, with(rfcir)}, "RFCIR Convergence criteria"},
      {{ident("RFRedFac"), key("RFC CT"), doubleItem, with(rfcir)}, "RFCIR Reduction factor"},
  };
  if (search == OptimiserOf::Generated) return settings;

  settings.insert(
      settings.end(),
      {{{ident("RSMMethod"), key("RSM MT"), surfaces, with(rsm)}, "RSM Method"},
       {{ident("RSMPntInf"), key("RSM PI"), contributions, with(rsm)}, "RSM Contribution"},
       {{ident("RSMMaxit"), key("RSM MI"), integerItem, with(rsm)},
        "RSM Maximum number of iterations"},
       {{ident("RSMConv"), key("RSM CC"), doubleItem, with(rsm)}, "RSM Convergence criteria"},
       {{ident("RSMRanCon"), key("RSM RC"), doubleItem, with(rsm)}, "RSM Range of contribution"},
       {{ident("RSMOTWay"), key("RSM OT"), ways, with(rsm)}, "RSM Incrementation"},
       {{ident("RSMIniInc"), key("RSM IX"), doubleItem, with(rsm)}, "RSM Initial increment"},
       {{ident("RSMRedFac"), key("RSM RF"), doubleItem, with(rsm)},
        "RSM Increment reduction factor"},
       {{ident("RSMMinInc"), key("RSM MX"), doubleItem, with(rsm)}, "RSM Minimum increment"},
       {{ident("RSMZerLim"), key("RSM ZL"), doubleItem, with(rsm)},
        "RSM Limit for zeroing constants"}});
  return settings;
}

DialogSettings incrementSettings(OptimiserOf search) {
  const Names& names = namesOf(search);
  DialogSettings settings;
  for (const auto& [ident, key, label] :
       {std::array{"Uspac1", "US1", "Differentiation increment in U space"},
        std::array{"Uspac2", "US2", "Differentiation increment for the Hessian matrix"},
        std::array{"Relat", "PIR", "Relative parameter increment"},
        std::array{"Absol", "PIA", "Absolute parameter increment"},
        std::array{"Limit", "PIL", "Limit for use of relative parameter increment"}})
    settings.push_back({{names.ident + ident, names.increment + key, doubleItem}, label, false});
  return settings;
}

}  // namespace korvelt
