// What the engine has stored of the analyses of fatigue points.
#pragma once

#include <string_view>

#include "app/analyses/failure_steps.h"
#include "app/tables/welds.h"
#include "base/listing/report_table.h"
#include "base/status.h"

namespace korvelt {

// The row of a time: the probability stands in `field`, the reliability index and a remark in the
// next ones. Where words tell the outcome, the remark has a row of its own.
void writeFailure(ReportTable& table, int field, const FailureStep& step, std::string_view remark);
void writeRemark(ReportTable& table, int field, double time, std::string_view remark);

// Prints the time until failure, its distribution or a number. Failed: there is no such result.
Status printLife(PointAnalysis life, const Weld& weld);

// Draws its distribution: as a "Histogram", "Distribution" or "Complementary Distribution".
// Fails when there is no such result, or only a number.
Status showLife(PointAnalysis life, const Weld& weld, std::string_view form);

}  // namespace korvelt
