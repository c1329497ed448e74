// What all functions of the application know: whose function it is, and for which years. And the
// geometry of the fatigue point.
#pragma once

#include "app/limitstates/inputs.h"
#include "app/tables/fatigue_points.h"
#include "base/status.h"

namespace korvelt {

struct CommonInput {
  int owner = -1;  // the record of a fatigue point or an inspection
  double startTime = 0, finalTime = 0;
};

enum class TimeInterval { Given, None };
void LSICMN(Inputs& in, TimeInterval interval, CommonInput& common);

// Fails, with message lines, when the final time is not after the start.
Status checkTimes(const CommonInput& common);

enum class PointGeometryInput { Thickness, Width, All };
void LSIFAP(Inputs& in, PointGeometryInput which, PointGeometry& point);

}  // namespace korvelt
