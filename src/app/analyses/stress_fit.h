// The long-term stress ranges that the sea causes at a fatigue point, and Weibull distributions
// fitted to them.
#pragma once

#include <string>
#include <vector>

#include "app/analyses/footprint.h"
#include "app/tables/stress_ranges.h"
#include "app/tables/welds.h"
#include "base/status.h"

namespace korvelt {

// Assigns the type Sum Rayleigh or Weibull Fit to the stress ranges of a point: computes a curve of
// the distribution, the number of cycles, and for a fit (by `method`, see fitMethod) ln A and 1/B.
// Later changes of the sea or the force data don't change them. Failed after a recorded error;
// nothing has changed then.
Status STRLTD(Record<stressRanges>, StressRangeType type, const std::string& method);

// The welds whose stresses in the sea give this one its stress ranges: itself, or those from whose
// Weibull fits a person has derived its numbers.
std::vector<Weld> weldsInSea(const Weld&);

// What has become of the sea and the forces since such a fit gave a weld its stress ranges.
SinceThen sinceStressFit(const Weld&);
void tellOfFormerSea(const Weld&);  // warns where the fit would be another one now

// The stress ranges of a weld in the present sea. Failed with message lines where something is
// missing.
struct SeaStressRanges {
  FractilePoints curve;
  double cyclesPerSecond = 0;
};
Status seaStressRanges(const Weld&, SeaStressRanges&);

}  // namespace korvelt
