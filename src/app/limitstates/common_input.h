// What all functions of the application know: whose function it is, and for which years. And the
// geometry of the fatigue point.
#pragma once

#include "app/limitstates/inputs.h"

namespace korvelt {

struct CommonInput {
  int owner = -1;  // the record of a fatigue point or an inspection
  double startTime = 0, finalTime = 0;
};

enum class TimeInterval { Given, None };
void LSICMN(Inputs& in, TimeInterval interval, CommonInput& common);

// Returns 0; 1, with message lines, when the final time is not after the start.
[[nodiscard]] int checkTimes(const CommonInput& common);

struct PointInput {
  double thickness = 0;
  double width = 0;          // of a plate
  double outerDiameter = 0;  // of a tube; 0 for a plate

  // The length along which a crack can grow.
  double crackWidth() const { return outerDiameter > 0 ? 3.14 * outerDiameter : width; }
};

enum class PointGeometryInput { Thickness, Width, All };
void LSIFAP(Inputs& in, PointGeometryInput which, PointInput& point);

}  // namespace korvelt
