// The table in which the moments of simulated values are printed.
#pragma once

#include "base/listing/report_table.h"
#include "enginedesk/reports/result_reports.h"

namespace korvelt {

// Fields: what a row is for, mean, standard deviation, skewness, kurtosis.
ReportLayout momentLayout(const std::string& name, const PrintField& first, ReportPart what,
                          bool isPart);

}  // namespace korvelt
