// The dialogs that run, print and display SN analyses.
#include "app/analyses/sn_analyses.h"

#include "app/dialogs/analysis_run.h"
#include "app/dialogs/point_display.h"
#include "app/dialogs/sn_fatigue.h"
#include "app/reports/sn_results.h"
#include "base/messages.h"
#include "database/settings.h"
#include "ui/session.h"

namespace korvelt {
namespace {

// ---- "Define SN Failure Analysis"

int SNMDFX(std::string_view action) {
  return dialogCallback("SNMDFX", action, [](DialogCall& call) {
    if (!call.has("Def+SNM+Ana+Fai")) return call.unknownAction();
    if (call.has("+Upd")) {
      XSPINT("Nstep", DAGEIC("SNM NUM STEP"));
      XSPTXT("Method", DAGETC("SNM ANAL MET"));
      XSPLOG("Impf", DAGEIC("SNM IMP FACT") == 1);
      XSPLOG("Sens", DAGEIC("SNM PAR SENS") == 1);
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
    DACHIC("SNM NUM STEP", steps);
    DACHTC("SNM ANAL MET", method);
    DACHIC("SNM IMP FACT", importance ? 1 : 0);
    DACHIC("SNM PAR SENS", sensitivities ? 1 : 0);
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
