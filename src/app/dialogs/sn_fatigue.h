// The dialogs of wave models, force data, stress ranges, SN curves and SN analyses.
#pragma once

namespace korvelt {

// File their callbacks.
void fileWaveModelDialogs();
void fileForceDataDialogs();
void fileStressRangeDialogs();
void fileWeibullFitDialogs();
void fileSnModelDialogs();
void fileSnAnalysisDialogs();

}  // namespace korvelt
