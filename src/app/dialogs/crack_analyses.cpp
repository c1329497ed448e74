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
#include "ui/settings/settings_dialog.h"

namespace korvelt {
namespace {

// ---- "Define Crack Growth Failure Analysis" and "Crack Growth Analysis Presentation"

constexpr LabelledSetting analysisOptions[] = {
    {"Nstep", crackGrowthSettings.steps, "Number of time steps"},
    {"Destin", crackGrowthSettings.until, "Run analysis to"},
    {"Method", crackGrowthSettings.method, "Analysis method"},
    {"Impf", crackGrowthSettings.importance, "Importance Factors"},
    {"Sens", crackGrowthSettings.sensitivities, "Parametric Sensitivity"},
    {"MxNEv", crackGrowthSettings.mostInspections, "Max no. of latest inspections"},
    {"LifAnn", crackGrowthSettings.probability, "Annual or Life Time probability"}};
constexpr LabelledSetting presentation[] = {
    {"ShowSN", crackGrowthSettings.showsSnCurve, "SN Failure curve"}};

Answer CGMDFX(std::string_view action) {
  return dialogCallback("CGMDFX", action, [](DialogCall& call) {
    if (call.has("Def+CGM+Ana+Pre")) return settingsDialog(call, presentation);
    if (!call.has("Def+CGM+Ana+Fai")) return call.unknownAction();
    return settingsDialog(call, analysisOptions);
  });
}

// ---- Runs, prints and displays

Answer CGMANX(std::string_view action) {
  return dialogCallback("CGMANX", action, [](DialogCall& call) {
    static LastDisplay last;
    if (isDisplay(call))
      return displayPoint(call, "CGMANX", last, call.has("+Fai+") ? CGMDIF : CGMDIT);
    const bool isRun = call.has("Run+CGM"), isPrint = call.has("Pri+CGM");
    if (!isRun && !isPrint) return call.unknownAction();
    Weld weld;
    if (!CMNGNX(call, weld)) return Status::Failed;
    if (isRun)
      return runAnalysis(call, weld,
                         {"Crack growth", "CGMANX", CGMANF, CGMANT, PointAnalysis::CgFailure,
                          crackGrowthSettings.sensitivities, true});
    return call.has("+Fai+") ? CGMPRF(weld) : CGMPRT(weld);
  });
}

}  // namespace

void fileCrackAnalysisDialogs() {
  AIRGCB("CGMANX", CGMANX);
  AIRGCB("CGMDFX", CGMDFX);
}

}  // namespace korvelt
