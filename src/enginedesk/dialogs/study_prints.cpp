// Prints of a result with a parameter study: chosen steps one by one, or values over all steps. The
// dialogs of its displays are prepared here too.
#include <algorithm>

#include "base/messages.h"
#include "engine/results/queries.h"
#include "enginedesk/dialogs/callbacks.h"
#include "enginedesk/dialogs/displays.h"
#include "enginedesk/dialogs/result_prints.h"
#include "enginedesk/dialogs/study_choice.h"
#include "ui/session.h"

namespace korvelt {
namespace {

struct StepPrint {
  std::string_view action;
  ReportPart part;
  std::string_view label;  // the items that name the parameters end with 1 and 2
};
constexpr StepPrint stepPrints[] = {{"+Sum+", ReportPart::Summary, "LabParSum"},
                                    {"+All+", ReportPart::All, "LabParAll"},
                                    {"+Imp+", ReportPart::Importance, "LabParPI"},
                                    {"+Sen+", ReportPart::Sensitivity, "LabParSen"}};

// Sensitivities are those of one coordinate, when the analysed object has several.
Status printSteps(DialogCall& call, const StepPrint& print) {
  std::vector<int> steps;
  std::string coordinate;
  if (!readSteps(steps)) return Status::Failed;
  const bool isOfOne = print.part == ReportPart::Sensitivity && !resultCoordinates().empty();
  if (isOfOne && !call.get("Coo", "Coordinate", coordinate)) return Status::Failed;
  for (const int step : steps)
    if (printResult(print.part, step, step != steps.front(), coordinate) != Status::Ok)
      return Status::Failed;
  return Status::Ok;
}

Status prepareSteps(DialogCall& call, const StepPrint& print) {
  if (call.has("+Coo+")) return offerColumns(call);
  offerSteps(std::string(print.label));
  if (print.part == ReportPart::Sensitivity) validate("Coo", !resultCoordinates().empty());
  return Status::Ok;
}

Status printSamples(DialogCall& call) {
  std::vector<int> steps;
  if (call.has("+Acc")) return readSteps(steps) ? printSample(call, steps) : Status::Failed;
  if (call.has("+Upd")) offerSteps("LabParSam");
  return offerSample(call, 1);
}

Status printColumns(DialogCall& call) {
  ChosenColumns chosen;
  if (!readColumns(call, chosen)) return Status::Failed;
  return RPPSPR(currentResult(), chosen.kind, chosen.coordinate, chosen.columns);
}

Answer CBREPS(std::string_view action) {
  return dialogCallback("CBREPS", action, [](DialogCall& call) {
    const bool isDisplay = call.has("Dis+Res+");
    if (!isDisplay && !call.has("Pri+Res+")) return call.unknownAction();
    if (!currentResult().exists()) return refuseInput("No parameter study data available");
    if (isDisplay) return displayStudy(call);
    if (call.has("+FOP+")) return call.has("+Acc") ? printColumns(call) : offerColumns(call);
    if (call.has("+Sam+")) return printSamples(call);
    const auto print = std::ranges::find_if(
        stepPrints, [&](const StepPrint& each) { return call.has(each.action); });
    if (print == std::end(stepPrints)) return call.unknownAction();
    return call.has("+Acc") ? printSteps(call, *print) : prepareSteps(call, *print);
  });
}

}  // namespace

void fileStudyPrints() { AIRGCB("CBREPS", CBREPS); }

}  // namespace korvelt
