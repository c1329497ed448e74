// The Select menu: methods of analysis, the current result, and whose functions are offered.
#include "base/messages.h"
#include "engine/basis/analysis_settings.h"
#include "engine/basis/option_settings.h"
#include "engine/driver/run.h"
#include "engine/functions/function_queries.h"
#include "engine/objects/name_lists.h"
#include "enginedesk/dialogs/callbacks.h"
#include "enginedesk/dialogs/dialog_parts.h"
#include "ui/session.h"
#include "ui/settings/setting_items.h"

namespace korvelt {
namespace {

constexpr SettingChoice probabilityMethods[] = {{"FORM", 1},
                                                {"SORM", 2},
                                                {"Directional Simulation", 3},
                                                {"Axis Orthogonal Simulation", 4},
                                                {"Design Point Simulation", 5},
                                                {"Monte Carlo Simulation", 6}};
constexpr SettingChoice sormMethods[] = {
    {"Parabolic", 1}, {"Diagonal", 2}, {"Full Expansion", 3}, {"Asymptotic", 4}};
constexpr SettingChoice processMethods[] = {{"FORM", 1}, {"SORM", 2}};
constexpr SettingChoice monteCarloMethods[] = {{"Central Normal", 1}, {"Adjusted", 2}};
constexpr SettingChoice designPointMethods[] = {{"Default", 1}, {"Adjusted", 2}};
constexpr SettingChoice distributionMethods[] = {
    {"Monte Carlo Simulation", 6}, {"Latin Hypercube Simulation", 7}, {"Mean Value FORM", 8}};

const SettingItem methods[] = {
    {"ProbMeth", analysisSettings.probability, probabilityMethods},
    {"SORM", analysisSettings.probabilitySorm, sormMethods},
    {"CProbMeth", analysisSettings.firstPassage, processMethods},
    {"CRatMeth", analysisSettings.crossingRate, processMethods},
    {"ProbMCMeth", optionSettings.adjustedMonteCarlo, monteCarloMethods},
    {"ProbDPMeth", optionSettings.adjustedDesignPoint, designPointMethods},
    {"DistMeth", analysisSettings.distribution, distributionMethods}};

Status selectResult(DialogCall& call) {
  if (!call.has("+Acc")) return fillIn("Name", currentResult().name());
  std::string name;
  if (!XSGTXT("Name", name)) return refuseInput("No result has been selected");
  if (PISECR(name) != Status::Ok) return Status::Failed;
  say(Level::Information, "Selected the result:", name);
  return Status::Ok;
}

Status selectLibraries(DialogCall& call) {
  if (!call.has("+Acc")) return fillIn("Name", PIFLNA("SUBLIB"));
  std::vector<std::string> names;
  if (!XSGTVC("Name", names)) return refuseInput("No libraries have been selected");
  PDSLSL(names);
  say(Level::Information,
      names.size() == 1 ? "Selected the sublibrary:" : "Selected the sublibraries:", joined(names));
  return Status::Ok;
}

Answer CBSLCM(std::string_view action) {
  return dialogCallback("CBSLCM", action, [](DialogCall& call) {
    if (call.has("Sel+Met+"))
      return call.has("+Acc") ? storeSettings(methods) : showSettings(methods);
    if (call.has("Sel+Res+")) return selectResult(call);
    if (call.has("Sel+Lib+")) return selectLibraries(call);
    return call.unknownAction();
  });
}

}  // namespace

void fileSelectionDialogs() { AIRGCB("CBSLCM", CBSLCM); }

}  // namespace korvelt
