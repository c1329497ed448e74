// Prints of the current result, and of single steps of its parameter study.
#pragma once

#include "engine/reports/result_reports.h"

namespace korvelt {

// The report that suits the kind of result. `step` counts from 1, 0 without a study; later steps of
// one request go on where the first one has ended. 0, or 1 after a message.
[[nodiscard]] int printResult(ReportPart part, int step = 0, bool continuesSeries = false);

}  // namespace korvelt
