#include "database/records.h"
#include "engine/basis/analysis_settings.h"
#include "engine/basis/option_settings.h"

namespace korvelt {
namespace {

// What nothing uses any more. Models have it all the same.
Status installUnused() {
  const std::pair<std::string_view, InitialValue> settings[] = {
      {"CB DISP MODE", ""}, {"CB PARAM IVA", 0}, {"CB PARAM VAL", 0.0}, {"CB PARAM VAL2", 0.0}};
  for (const auto& [key, value] : settings)
    if (install(key, value, AtOpening::Keep) != Status::Ok) return Status::Failed;
  for (const std::string_view list :
       {"FUNCTION", "FUNCTION-ALL", "FunInt", "FunRSu", "FunSym", "Fun1d"})
    if (install(list, 0, AtOpening::Reset) != Status::Ok) return Status::Failed;
  for (const std::string_view list :
       {"VarAll",    "VarDis1D",   "VarDisMD",     "VarDisCoo",    "VarFun1D",
        "VarFunMD",  "VarFunCoo",  "VarFix",       "VarGen",       "VarPro",
        "VarTim",    "VAR-STARTP", "VarPar",       "VarParNu",     "VarDisUni",
        "VarDisFit", "EVENT",      "EVENT-NOCOND", "EVENT-NOCOEQ", "EVENT-STARTP"})
    if (install(list, 0, AtOpening::Keep) != Status::Ok) return Status::Failed;
  return Status::Ok;
}

bool installLists() {
  using Texts = ListSetting<std::string>;
  return install(selectedSensitivities) == Status::Ok &&
         install(Texts{"DEF AssSenIncPar"}) == Status::Ok &&    // unused
         install(Texts{"Notification texts"}) == Status::Ok &&  // unused
         install(firstStudy.values) == Status::Ok && install(secondStudy.values) == Status::Ok &&
         install(globalTimes, std::vector(5, noRecord)) == Status::Ok &&
         install(ListSetting<int>{"DELETE VARIABLES"}) == Status::Ok;  // unused
}

}  // namespace

Status PIDFST() {
  const bool isNew = !DAEXST(SettingTable::TC, analysisSettings.result.key());
  for (const SettingGroup* group : std::initializer_list<const SettingGroup*>{
           &searchSettings.plain, &searchSettings.global, &searchSettings.system,
           &searchSettings.generated, &optionSettings, &analysisSettings, &firstStudy, &secondStudy,
           &presentationSettings})
    if (group->install() != Status::Ok) return Status::Failed;
  if (installUnused() != Status::Ok || offeredAnalyses.install() != Status::Ok)
    return Status::Failed;
  if (isNew) set(analysisSettings.result, "");
  return installLists() ? Status::Ok : Status::Failed;
}

}  // namespace korvelt
