// The table in which distributions are printed, those of variables and of samples.
#pragma once

#include <string>

#include "base/listing/report_table.h"
#include "enginedesk/reports/definition_reports.h"

namespace korvelt {

// What headers say of how the points of a distribution were chosen: "LOW RESOLUTION".
std::string titleOf(DistributionPoints::Given given);

// Fields: value, distribution, its complement, density. The table is part of a report.
ReportLayout distributionLayout(const std::string& name, const std::string& header,
                                DistributionPoints::Given given);

}  // namespace korvelt
