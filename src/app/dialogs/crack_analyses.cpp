// The dialogs that run, print and display crack growth analyses.
#include "app/analyses/crack_analyses.h"

#include "app/dialogs/analysis_run.h"
#include "app/dialogs/crack_growth.h"
#include "app/dialogs/point_display.h"
#include "app/reports/crack_displays.h"
#include "app/reports/crack_results.h"
#include "base/messages.h"
#include "database/settings.h"
#include "ui/session.h"

namespace korvelt {
namespace {

// ---- "Define Crack Growth Failure Analysis" and "Crack Growth Analysis Presentation"

int choosePresentation(DialogCall& call) {
  if (call.has("+Upd")) return XSPLOG("ShowSN", DAGEIC("CGM DISP SNF") == 1), 0;
  bool showsSn = false;
  if (!call.get("ShowSN", "SN Failure curve", showsSn)) return 1;
  DACHIC("CGM DISP SNF", showsSn ? 1 : 0);
  return 0;
}

int CGMDFX(std::string_view action) {
  return dialogCallback("CGMDFX", action, [](DialogCall& call) {
    if (call.has("Def+CGM+Ana+Pre")) return choosePresentation(call);
    if (!call.has("Def+CGM+Ana+Fai")) return call.unknownAction();
    if (call.has("+Upd")) {
      XSPINT("Nstep", DAGEIC("CGM NUM STEP"));
      XSPTXT("Destin", DAGETC("CGM END TIME"));
      XSPTXT("Method", DAGETC("CGM ANAL MET"));
      XSPLOG("Impf", DAGEIC("CGM IMP FACT") == 1);
      XSPLOG("Sens", DAGEIC("CGM PAR SENS") == 1);
      XSPINT("MxNEv", DAGEIC("CGM MAX NEVE"));
      XSPTXT("LifAnn", DAGETC("CGM LIF ANN"));
      return 0;
    }
    int steps = 0, inspections = 0;
    std::string end, method, probability;
    bool importance = false, sensitivities = false;
    if (!call.get("Nstep", "Number of time steps", steps) ||
        !call.get("Destin", "Run analysis to", end) ||
        !call.get("Method", "Analysis method", method) ||
        !call.get("Impf", "Importance Factors", importance) ||
        !call.get("Sens", "Parametric Sensitivity", sensitivities) ||
        !call.get("MxNEv", "Max no. of latest inspections", inspections) ||
        !call.get("LifAnn", "Annual or Life Time probability", probability)) {
      return 1;
    }
    DACHIC("CGM NUM STEP", steps);
    DACHTC("CGM END TIME", end);
    DACHTC("CGM ANAL MET", method);
    DACHIC("CGM IMP FACT", importance ? 1 : 0);
    DACHIC("CGM PAR SENS", sensitivities ? 1 : 0);
    DACHIC("CGM MAX NEVE", inspections);
    DACHTC("CGM LIF ANN", probability);
    return 0;
  });
}

// ---- Runs, prints and displays

int CGMANX(std::string_view action) {
  return dialogCallback("CGMANX", action, [](DialogCall& call) {
    static LastDisplay last;
    if (isDisplay(call))
      return displayPoint(call, "CGMANX", last, call.has("+Fai+") ? CGMDIF : CGMDIT);
    const bool isRun = call.has("Run+CGM"), isPrint = call.has("Pri+CGM");
    if (!isRun && !isPrint) return call.unknownAction();
    ChosenOwner owner;
    if (!CMNGNX(call, owner)) return 1;
    if (isRun)
      return runAnalysis(
          call, owner, {"Crack growth", "CGMANX", CGMANF, CGMANT, PointAnalysis::CgFailure, true});
    return call.has("+Fai+") ? CGMPRF(owner.record) : CGMPRT(owner.record);
  });
}

}  // namespace

void fileCrackAnalysisDialogs() {
  AIRGCB("CGMANX", CGMANX);
  AIRGCB("CGMDFX", CGMDFX);
}

}  // namespace korvelt
