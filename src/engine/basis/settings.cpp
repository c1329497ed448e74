// The settings of the engine: those that become options of an analysis come from the table of the
// options; the others stand here.
#include "database/records.h"
#include "database/setting_list.h"
#include "engine/basis/analysis_settings.h"
#include "engine/basis/option_table.h"

namespace korvelt {
namespace {

constexpr AtOpening reset = AtOpening::Reset;

StandardSettings settingsOfOptions() {
  StandardSettings settings;
  for (const OptionRow& row : optionTable()) {
    if (row.setting.empty()) continue;
    if (row.isReal())
      settings.push_back({row.setting, row.standard});
    else
      settings.push_back({row.setting, static_cast<int>(row.standard)});
  }
  return settings;
}

StandardSettings reports() {
  return {
      {"RES INTM SIM", 10},    {"RES PRI VSPACE", 0},    {"RES PRI AUXVAR", 0},
      {"RES SEN INCR", 0.1},   {"RES SEN LIMI", 0.0001}, {"RES IMP CUT", 0.0},
      {"RES IMP LIM", 5.0},    {"RES CONF VAL", 90.0},  // confidence of intervals, in per cent
      {"DIS FUN NPOINT", 101},                          // points of a curve
      {"DIS FUN 2D NX", 21},                            // and of a surface
      {"DIS FUN 2D NY", 21},   {"GRA PLO EVEN", 2},      {"CB DISP MODE", ""},
      {"CB PARAM IVA", 0},     {"CB PARAM VAL", 0.0},    {"CB PARAM VAL2", 0.0},
  };
}

// What dialogs remember: 1 for each list of names that is up to date, and the states of the
// program.
StandardSettings dialogs() {
  StandardSettings settings;
  for (const std::string_view list :
       {"FUNCTION", "FUNCTION-ALL", "FunInt", "FunRSu", "FunSym", "Fun1d"})
    settings.push_back({std::string(list), 0, reset});
  for (const std::string_view list :
       {"VarAll",    "VarDis1D",   "VarDisMD",     "VarDisCoo",    "VarFun1D",
        "VarFunMD",  "VarFunCoo",  "VarFix",       "VarGen",       "VarPro",
        "VarTim",    "VAR-STARTP", "VarPar",       "VarParNu",     "VarDisUni",
        "VarDisFit", "EVENT",      "EVENT-NOCOND", "EVENT-NOCOEQ", "EVENT-STARTP"})
    settings.push_back({std::string(list), 0});
  for (const std::string_view state : {"Nested", "CProcess", "TProcess", "DProcess", "Unofficial"})
    settings.push_back({"AppState " + std::string(state), 1, reset});
  return settings;
}

Status installArrays() {
  for (const std::string_view key : {"DEF AssSenVarPar", "DEF AssSenIncPar", "Notification texts"})
    if (!DAEXST(SettingTable::TA, key) && DAPUTA(key, {}) != Status::Ok) return Status::Failed;
  for (const std::string_view key : {"PARAMETER STUDY", "PARAMETR2 STUDY"})  // their values
    if (!DAEXST(SettingTable::DA, key) && DAPUDA(key, {}) != Status::Ok) return Status::Failed;
  return install({
      {"GLOBAL TIME", std::vector<int>(5, noRecord)},  // values: the times of a process
      {"DELETE VARIABLES", std::vector<int>{}},        // that have become undefined
  });
}

}  // namespace

Status PIDFST() {
  const bool isNew = !DAEXST(SettingTable::TC, analysisSettings.result.key());
  if (install(settingsOfOptions()) != Status::Ok || analysisSettings.install() != Status::Ok ||
      firstStudy.install() != Status::Ok || secondStudy.install() != Status::Ok ||
      install(reports()) != Status::Ok || install(dialogs()) != Status::Ok)
    return Status::Failed;
  if (isNew) set(analysisSettings.result, "");
  return installArrays();
}

}  // namespace korvelt
