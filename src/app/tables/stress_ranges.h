// The stress ranges at a fatigue point, or after an inspection. Their numbers are the parameters
// "SRange", "nu0", "lnA" and "1dB".
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "app/tables/app_table.h"
#include "base/status.h"

namespace korvelt {

extern const AppTable stressRanges;

enum class StressRangeType { None = 1, Constant, WeibullAB, SumRayleigh, WeibullFit };
bool isWeibull(Record<stressRanges>);  // given or fitted
bool isFromSea(Record<stressRanges>);  // as it is, or fitted to it

// None of a distribution that is calculated.
std::vector<std::string_view> parametersInUse(Record<stressRanges>);

// The points of a curve of cumulative probabilities: of the long-term distribution that was
// calculated, and those to which a Weibull distribution was fitted. Empty lists delete them.
struct FractilePoints {
  std::vector<float> fractiles = {}, probabilities = {};
};
FractilePoints STRFLT(Record<stressRanges>);
Status setSTRFLT(Record<stressRanges>, const FractilePoints& points);
FractilePoints STRFPS(Record<stressRanges>);
Status setSTRFPS(Record<stressRanges>, const FractilePoints& points);

// How a Weibull distribution is fitted: "Fractile 95 99", "Deterministic" or "Probabilistic".
std::string fitMethod(Record<stressRanges>);
std::string fitDescription(Record<stressRanges>);
void setFitMethod(Record<stressRanges>, std::string_view method);
// What it was fitted to (analyses/footprint.h).
std::vector<std::string> fittedSea(Record<stressRanges>);
Status setFittedSea(Record<stressRanges>, const std::vector<std::string>& basis);

// The probabilities to whose fractiles it is fitted. A probabilistic fit has two factors on the
// stress range for each of three probabilities.
struct WeibullFitPoints {
  std::vector<double> probabilities = {}, factors = {};
  bool operator==(const WeibullFitPoints&) const = default;
};
WeibullFitPoints weibullFitPoints(std::string_view method);
Status setWeibullFitPoints(std::string_view method, const WeibullFitPoints& points);

// Installs the settings of the fits and the definitions of the parameters.
Status STRINI();

}  // namespace korvelt
