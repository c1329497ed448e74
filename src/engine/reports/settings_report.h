// The settings of analyses as a table: the present ones, or those with which a result was computed.
// All return 0, or a status after a message.
#pragma once

#include "engine/reports/report_table.h"

namespace korvelt {

// Prints the present settings of all kinds of analyses.
[[nodiscard]] int printAnalysisSettings();

// Stores those that matter for the current result with it: to be called after each run.
[[nodiscard]] int RPCALS();

// Prints what RPCALS has stored, with the time of the analysis.
enum class WithHeading { No, Yes };
[[nodiscard]] int RPRSHD(WithHeading heading);

}  // namespace korvelt
