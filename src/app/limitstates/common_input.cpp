#include "app/limitstates/common_input.h"

#include "base/refusal.h"
#include "database/records.h"

namespace korvelt {

void LSICMN(Inputs& in, TimeInterval interval, CommonInput& common) {
  in.group({"common analysis data", ""});
  common.owner = in.integerOption("Owner-Record", noRecord);
  if (interval == TimeInterval::None) return;
  in.argument(common.startTime, {"Start-Time", "Start time for the analysis"});
  in.argument(common.finalTime, {"Final-Time", "Final time for the analysis"});
}

Status checkTimes(const CommonInput& common) {
  if (common.finalTime > common.startTime) return Status::Ok;
  line("The end time:", common.finalTime);
  line("must be larger than the start time:", common.startTime);
  return refuse("Error in common analysis data");
}

void LSIFAP(Inputs& in, PointGeometryInput which, PointGeometry& point) {
  in.group({"fatigue point analysis data", "FAP"});
  constexpr int tube = 2;
  const bool isTube = in.menuOption("Geometry-Type", {"Plate", "Tube"}, 1) == tube;
  const bool all = which == PointGeometryInput::All;
  if (which != PointGeometryInput::Width) {
    in.argument(point.thickness, {"Thickness", "Thickness", "Thick",
                                  positive("The thickness must be positive. It is")});
  }
  if (all && isTube) {
    in.argument(point.outerDiameter, {"Outer-Diam", "Outer diameter", "ODiam",
                                      positive("The outer diameter must be positive. It is")});
  } else if (which != PointGeometryInput::Thickness) {
    in.argument(point.width,
                {"Width", "Width", "Width", positive("The width must be positive. It is")});
  }
}

}  // namespace korvelt
