// Prints of the current result, and of single steps of its parameter study.
#pragma once

#include "enginedesk/reports/result_reports.h"
#include "ui/dialogs/dialog_callback.h"

namespace korvelt {

// The report that suits the kind of result. `step` counts from 1, 0 without a study; later steps of
// one request go on where the first one has ended. `coordinate` names the only one that is wanted
// of a simulated object with several. 0, or 1 after a message.
Status printResult(ReportPart part, int step = 0, bool continuesSeries = false,
                   const std::string& coordinate = {});

// ---- Which points of a distribution are printed: "Type" and the items that belong to it

Status showPointCount();
// False after a message.
bool readPoints(DialogCall& call, DistributionPoints& points);

// ---- The dialogs that print samples. The coordinates of the object are those in this step.

Status offerSample(DialogCall& call, int step);
Status printSample(DialogCall& call, const std::vector<int>& steps);

}  // namespace korvelt
