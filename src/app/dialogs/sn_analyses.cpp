// The dialogs that run, print and display SN analyses.
#include "app/analyses/sn_analyses.h"

#include "app/dialogs/analysis_run.h"
#include "app/dialogs/point_display.h"
#include "app/dialogs/sn_fatigue.h"
#include "app/reports/sn_results.h"
#include "app/tables/sn_models.h"
#include "base/messages.h"
#include "ui/session.h"
#include "ui/settings/settings_dialog.h"

namespace korvelt {
namespace {

// ---- "Define SN Failure Analysis"

constexpr LabelledSetting analysisOptions[] = {
    {"Nstep", snSettings.steps, "Number of time steps"},
    {"Method", snSettings.method, "Analysis method"},
    {"Impf", snSettings.importance, "Importance Factors"},
    {"Sens", snSettings.sensitivities, "Parametric Sensitivity"}};

Answer SNMDFX(std::string_view action) {
  return dialogCallback("SNMDFX", action, [](DialogCall& call) {
    if (!call.has("Def+SNM+Ana+Fai")) return call.unknownAction();
    const Status status = settingsDialog(call, analysisOptions);
    if (status != Status::Ok) line("Cannot change the SN analysis options");
    return status;
  });
}

// ---- Runs, prints and displays

Answer SNMANX(std::string_view action) {
  return dialogCallback("SNMANX", action, [](DialogCall& call) {
    static LastDisplay last;
    if (isDisplay(call))
      return displayPoint(call, "SNMANX", last, call.has("+Fai+") ? SNMDIF : SNMDIT);
    const bool isRun = call.has("Run+SNM"), isPrint = call.has("Pri+SNM");
    if (!isRun && !isPrint) return call.unknownAction();
    Weld weld;
    if (!CMNGNX(call, weld)) return Status::Failed;
    if (isRun)
      return runAnalysis(
          call, weld,
          {"SN", "SNMANX", SNMANF, SNMANT, PointAnalysis::SnFailure, snSettings.sensitivities});
    return call.has("+Fai+") ? SNMPRF(weld) : SNMPRT(weld);
  });
}

}  // namespace

void fileSnAnalysisDialogs() {
  AIRGCB("SNMANX", SNMANX);
  AIRGCB("SNMDFX", SNMDFX);
}

}  // namespace korvelt
