// The dialogs of crack growth: its law, the geometry, the weld, and the analyses.
#pragma once

#include <vector>

namespace korvelt {

struct Weld;

// Whether a function can go through these points. False after a recorded error.
[[nodiscard]] bool areFitPoints(const std::vector<double>& x, const std::vector<double>& y);

// Tells when the crack is smaller or larger than all points: there the function can lead anywhere.
void tellWherePointsEnd(const std::vector<double>& sizes, double initialSize, double finalSize);

// Once a weld has a weld effect and a geometry function: the same for the points of the effect, and
// that none counts for a crack through the plate.
void tellWhereWeldEffectCounts(const Weld& weld);

// File their callbacks.
void fileCrackGrowthModelDialogs();
void fileGeometryFunctionDialogs();
void fileWeldEffectDialogs();
void fileCrackAnalysisDialogs();
void fileCalibrationDialogs();

}  // namespace korvelt
