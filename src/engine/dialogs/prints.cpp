// The Print menu: definitions and results.
#include "base/messages.h"
#include "engine/dialogs/callbacks.h"
#include "engine/dialogs/dialog_parts.h"
#include "engine/reports/definition_reports.h"
#include "engine/reports/result_reports.h"
#include "engine/reports/settings_report.h"
#include "engine/results/queries.h"
#include "ui/session.h"

namespace korvelt {
namespace {

// Reports return how much they could not print, or a negative status.
int ended(int reportStatus) { return reportStatus == 0 ? 0 : 1; }

// ---- Objects chosen in a list

using ObjectReport = int (*)(const std::vector<std::string>&);

int printChosen(DialogCall& call, std::string_view what, ObjectReport print) {
  if (call.has("+Upd")) return XSUNDF("Name"), 0;
  if (!call.has("+Acc")) return call.unknownAction();
  std::vector<std::string> names;
  return readChosen("Name", what, names) ? ended(print(names)) : 1;
}

int CBPRRV(std::string_view action) {
  return dialogCallback("CBPRRV", action,
                        [](DialogCall& call) { return printChosen(call, "variables", RPVARS); });
}
int CBPREV(std::string_view action) {
  return dialogCallback("CBPREV", action,
                        [](DialogCall& call) { return printChosen(call, "events", RPEVNT); });
}

// ---- The current result

int printResult(ReportPart part) {
  const TypeAndMethod what = PIGEAT();
  const auto type = static_cast<AnalysisType>(what.type);
  const auto method = static_cast<AnalysisMethod>(what.method);
  if (type == AnalysisType::Deterministic) return RPDETM(part, 0);
  if (type == AnalysisType::Distribution && method == AnalysisMethod::MeanValueForm)
    return RPMVFM(0);
  if (type == AnalysisType::Distribution &&
      (method == AnalysisMethod::MonteCarlo || method == AnalysisMethod::LatinHypercube))
    return RPDSIM(part, 0);
  return RPFSRS(part, 0);
}

int CBPRRE(std::string_view action) {
  return dialogCallback("CBPRRE", action, [](DialogCall& call) {
    if (!call.has("Pri+Res+")) return call.unknownAction();
    if (currentResult().empty()) {
      if (call.has("+Upd")) return 1;
      line("No result data available");
      return refuseInput();
    }
    if (!call.has("+Acc")) return 0;
    if (call.has("+Cal+")) return ended(RPRSHD(WithHeading::Yes));
    if (call.has("+Int+")) return ended(RPINTM());
    if (call.has("+Sum+")) return ended(printResult(ReportPart::Summary));
    if (call.has("+All+")) return ended(printResult(ReportPart::All));
    if (call.has("+Imp+")) return ended(printResult(ReportPart::Importance));
    if (call.has("+Sen+")) return ended(printResult(ReportPart::Sensitivity));
    return call.unknownAction();
  });
}

int CBPRCS(std::string_view action) {
  return dialogCallback("CBPRCS", action,
                        [](DialogCall&) { return ended(printAnalysisSettings()); });
}

}  // namespace

void filePrintDialogs() {
  AIRGCB("CBPRRV", CBPRRV);
  AIRGCB("CBPREV", CBPREV);
  AIRGCB("CBPRRE", CBPRRE);
  AIRGCB("CBPRCS", CBPRCS);
}

}  // namespace korvelt
