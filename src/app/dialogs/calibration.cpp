// The dialogs of the calibration of crack growth.
#include "app/analyses/calibration.h"

#include "app/dialogs/crack_growth.h"
#include "app/dialogs/owner.h"
#include "app/dialogs/point_display.h"
#include "app/dialogs/typed_times.h"
#include "app/reports/calibration.h"
#include "app/reports/crack_displays.h"
#include "app/tables/calibrations.h"
#include "app/tables/crack_parameters.h"
#include "base/messages.h"
#include "ui/session.h"

namespace korvelt {
namespace {

// ---- "Define Calibration of Crack Growth Model"

Answer CGCDFX(std::string_view action) {
  return dialogCallback("CGCDFX", action, [](DialogCall& call) {
    if (!call.has("Def+CGC")) return call.unknownAction();
    if (call.has("+Upd")) {
      const CalibrationSettings settings = calibrationSettings();
      XSPINT("Steps", settings.mostSteps);
      XSPDBL("MaxDist", settings.limits.distance);
      XSPDBL("MaxStep", settings.limits.step);
      XSPLOG("Auto", settings.updates);
      showNumbers("Time", settings.times);
      return Status::Ok;
    }
    CalibrationSettings settings;
    if (!call.get("Steps", "Max number of time steps", settings.mostSteps) ||
        !call.get("MaxDist", "Distance to SN result", settings.limits.distance) ||
        !call.get("MaxStep", "Step length", settings.limits.step) ||
        !call.get("Auto", "Automatic update flag", settings.updates) ||
        !readTimes(call, mostCalibrationTimes, settings.times))
      return Status::Failed;
    return setCalibrationSettings(settings);
  });
}

// ---- Runs, prints and displays

std::string_view parameterItem(const Weld& weld) {
  return weld.isFromInspection() ? "ParamI" : "ParamF";
}

Status offerParameters(const Weld& weld) {
  return fillIn(parameterItem(weld), calibratableParameters(weld.record()));
}

Status run(DialogCall& call, const Weld& weld) {
  std::vector<std::string> names;
  if (!call.get(parameterItem(weld), "Calibration parameters", names)) return Status::Failed;
  return CGCRUN(weld, names);
}

Answer CGCANX(std::string_view action) {
  return dialogCallback("CGCANX", action, [](DialogCall& call) {
    static LastDisplay last;
    if (isDisplay(call)) return displayPoint(call, "CGCANX", last, CGCDIS);
    const bool isRun = call.has("Run+CGC"), isPrint = call.has("Pri+CGC");
    if (!isRun && !isPrint) return call.unknownAction();
    if (call.has("+Upd")) return Status::Ok;
    Weld weld;
    if (!CMNGNX(call, weld)) return Status::Failed;
    if (isPrint) return CGCPRI(weld);
    return call.has("+Fil") ? offerParameters(weld) : run(call, weld);
  });
}

}  // namespace

void fileCalibrationDialogs() {
  AIRGCB("CGCANX", CGCANX);
  AIRGCB("CGCDFX", CGCDFX);
}

}  // namespace korvelt
