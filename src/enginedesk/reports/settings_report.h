// The settings of analyses as a table: the present ones, or those with which a result was computed.
#pragma once

#include "base/listing/report_table.h"
#include "base/status.h"
#include "enginedesk/reports/settings_rows.h"

namespace korvelt {

// Prints the present settings of all kinds of analyses.
Status printAnalysisSettings();

// Stores those that matter for a result with it: to be called after each run.
Status RPCALS(const StoredResult& result);

// A run that goes on keeps the settings of the one before, but for when it stops: they are taken
// from its result first, and given to the new one after it.
std::vector<SettingRow> storedSettings(const StoredResult& result);
Status keepSettings(const StoredResult& result, std::vector<SettingRow> before);

// Prints what RPCALS has stored, with the time of the analysis.
enum class WithHeading { No, Yes };
Status RPRSHD(const StoredResult& result, WithHeading heading);

}  // namespace korvelt
