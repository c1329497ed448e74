// The dialogs that run, print and display crack growth analyses.
#include "app/analyses/crack_analyses.h"

#include "app/dialogs/analysis_run.h"
#include "app/dialogs/crack_growth.h"
#include "app/dialogs/point_display.h"
#include "app/reports/crack_displays.h"
#include "app/reports/crack_results.h"
#include "app/tables/crack_growth_models.h"
#include "base/messages.h"
#include "ui/session.h"

namespace korvelt {
namespace {

// ---- "Define Crack Growth Failure Analysis" and "Crack Growth Analysis Presentation"

int choosePresentation(DialogCall& call) {
  if (call.has("+Upd")) return XSPLOG("ShowSN", get(crackGrowthSettings.showsSnCurve)), 0;
  bool showsSn = false;
  if (!call.get("ShowSN", "SN Failure curve", showsSn)) return 1;
  set(crackGrowthSettings.showsSnCurve, showsSn);
  return 0;
}

int CGMDFX(std::string_view action) {
  return dialogCallback("CGMDFX", action, [](DialogCall& call) {
    if (call.has("Def+CGM+Ana+Pre")) return choosePresentation(call);
    if (!call.has("Def+CGM+Ana+Fai")) return call.unknownAction();
    if (call.has("+Upd")) {
      XSPINT("Nstep", get(crackGrowthSettings.steps));
      XSPTXT("Destin", get(crackGrowthSettings.until));
      XSPTXT("Method", get(crackGrowthSettings.method));
      XSPLOG("Impf", get(crackGrowthSettings.importance));
      XSPLOG("Sens", get(crackGrowthSettings.sensitivities));
      XSPINT("MxNEv", get(crackGrowthSettings.mostInspections));
      XSPTXT("LifAnn", get(crackGrowthSettings.probability));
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
    set(crackGrowthSettings.steps, steps);
    set(crackGrowthSettings.until, end);
    set(crackGrowthSettings.method, method);
    set(crackGrowthSettings.importance, importance);
    set(crackGrowthSettings.sensitivities, sensitivities);
    set(crackGrowthSettings.mostInspections, inspections);
    set(crackGrowthSettings.probability, probability);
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
