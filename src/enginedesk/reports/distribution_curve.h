// The distribution of one variable as a curve, for displays.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "distributions/distribution.h"
#include "enginedesk/reports/histograms.h"

namespace korvelt {

// The abscissae between which the user has fixed the X axis; nothing: it follows the data.
std::optional<Range> fixedAbscissae();

// Over the values that matter, or those between which the user has fixed the X axis. Nothing, after
// a message: it can't be computed.
std::optional<ShownCurve> distributionCurve(const std::string& name,
                                            const Distribution& distribution,
                                            DistributionForm form);

// The same between two values.
std::optional<ShownCurve> distributionCurve(const std::string& name,
                                            const Distribution& distribution, DistributionForm form,
                                            Range range);

// The parameters of a distribution that have names, a line for each.
std::vector<std::string> parameterTexts(const Distribution& distribution);

}  // namespace korvelt
