// The dialogs of stress ranges, SN curves and SN analyses.
#pragma once

namespace korvelt {

// File their callbacks.
void fileStressRangeDialogs();
void fileWeibullFitDialogs();
void fileSnModelDialogs();
void fileSnAnalysisDialogs();

}  // namespace korvelt
