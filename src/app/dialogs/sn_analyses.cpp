// The dialogs that run, print and display SN analyses.
#include "app/analyses/sn_analyses.h"

#include "app/dialogs/analysis_run.h"
#include "app/dialogs/point_display.h"
#include "app/dialogs/sn_fatigue.h"
#include "app/reports/sn_results.h"
#include "app/tables/sn_models.h"
#include "base/messages.h"
#include "ui/session.h"

namespace korvelt {
namespace {

// ---- "Define SN Failure Analysis"

int SNMDFX(std::string_view action) {
  return dialogCallback("SNMDFX", action, [](DialogCall& call) {
    if (!call.has("Def+SNM+Ana+Fai")) return call.unknownAction();
    if (call.has("+Upd")) {
      XSPINT("Nstep", get(snSettings.steps));
      XSPTXT("Method", get(snSettings.method));
      XSPLOG("Impf", get(snSettings.importance));
      XSPLOG("Sens", get(snSettings.sensitivities));
      return 0;
    }
    int steps = 0;
    std::string method;
    bool importance = false, sensitivities = false;
    if (!call.get("Nstep", "Number of time steps", steps) ||
        !call.get("Method", "Analysis method", method) ||
        !call.get("Impf", "Importance Factors", importance) ||
        !call.get("Sens", "Parametric Sensitivity", sensitivities)) {
      line("Cannot change the SN analysis options");
      return 1;
    }
    set(snSettings.steps, steps);
    set(snSettings.method, method);
    set(snSettings.importance, importance);
    set(snSettings.sensitivities, sensitivities);
    return 0;
  });
}

// ---- Runs, prints and displays

int SNMANX(std::string_view action) {
  return dialogCallback("SNMANX", action, [](DialogCall& call) {
    static LastDisplay last;
    if (isDisplay(call))
      return displayPoint(call, "SNMANX", last, call.has("+Fai+") ? SNMDIF : SNMDIT);
    const bool isRun = call.has("Run+SNM"), isPrint = call.has("Pri+SNM");
    if (!isRun && !isPrint) return call.unknownAction();
    ChosenOwner owner;
    if (!CMNGNX(call, owner)) return 1;
    if (isRun)
      return runAnalysis(call, owner, {"SN", "SNMANX", SNMANF, SNMANT, PointAnalysis::SnFailure});
    return call.has("+Fai+") ? SNMPRF(owner.record) : SNMPRT(owner.record);
  });
}

}  // namespace

void fileSnAnalysisDialogs() {
  AIRGCB("SNMANX", SNMANX);
  AIRGCB("SNMDFX", SNMDFX);
}

}  // namespace korvelt
