// The Print menu: definitions and results.
#include "base/messages.h"
#include "engine/results/queries.h"
#include "enginedesk/dialogs/callbacks.h"
#include "enginedesk/dialogs/dialog_parts.h"
#include "enginedesk/dialogs/result_prints.h"
#include "enginedesk/reports/definition_reports.h"
#include "enginedesk/reports/settings_report.h"
#include "ui/session.h"

namespace korvelt {
namespace {

// ---- Objects chosen in a list

using ObjectReport = Status (*)(const std::vector<std::string>&);

Status printChosen(DialogCall& call, std::string_view what, ObjectReport print) {
  if (call.has("+Upd")) return leaveEmpty("Name");
  if (!call.has("+Acc")) return call.unknownAction();
  std::vector<std::string> names;
  return readChosen("Name", what, names) ? print(names) : Status::Failed;
}

Answer CBPRRV(std::string_view action) {
  return dialogCallback("CBPRRV", action,
                        [](DialogCall& call) { return printChosen(call, "variables", RPVARS); });
}
Answer CBPREV(std::string_view action) {
  return dialogCallback("CBPREV", action,
                        [](DialogCall& call) { return printChosen(call, "events", RPEVNT); });
}

Answer CBPRCO(std::string_view action) {
  return dialogCallback("CBPRCO", action, [](DialogCall& call) {
    return printChosen(call, "univariate variables", RPCORR);
  });
}

// ---- The distribution of a variable

int& lastSteps() {
  static int steps = 20;
  return steps;
}

bool readPoints(std::string_view ident, std::string_view missing, std::vector<double>& points) {
  if (XSGDVC(ident, points) && !points.empty()) return true;
  (void)refuseInput(missing);
  return false;
}

}  // namespace

Status showPointCount() {
  XSPINT("NoPo", lastSteps());
  return Status::Ok;
}

bool readPoints(DialogCall& call, DistributionPoints& points) {
  using Given = DistributionPoints::Given;
  std::string type;
  if (!call.get("Type", "Type of print", type)) return false;
  if (type == "All Simulations") {
    points.given = Given::Samples;
    return true;
  }
  if (type == "Probability") {  // those of given values are wanted
    points.given = Given::Values;
    return readPoints("Fract", "No points specified", points.points);
  }
  if (type == "Fractile") {
    points.given = Given::Probabilities;
    return readPoints("Prob", "No points are specified", points.points);
  }
  if (type != "High Resolution") return true;
  points.given = Given::Steps;
  if (!call.get("NoPo", "Number of points", points.steps)) return false;
  if (points.steps < 1) {
    (void)refuseInput("No points specified");
    return false;
  }
  lastSteps() = points.steps;
  return true;
}

namespace {

Answer CBPRDI(std::string_view action) {
  return dialogCallback("CBPRDI", action, [](DialogCall& call) {
    if (!call.has("Pri+Dis+")) return call.unknownAction();
    if (!call.has("+Acc")) return showPointCount();
    std::string variable;
    DistributionPoints points;
    if (!call.get("Name", "Variable", variable) || !readPoints(call, points)) return Status::Failed;
    return RPDIST(variable, points);
  });
}

// ---- The current result

Answer CBPRRE(std::string_view action) {
  return dialogCallback("CBPRRE", action, [](DialogCall& call) {
    if (!call.has("Pri+Res+")) return call.unknownAction();
    if (!currentResult().exists()) {
      if (call.has("+Upd")) return Status::Failed;
      return refuseInput("No result data available");
    }
    if (call.has("+Sam+")) return call.has("+Acc") ? printSample(call, {0}) : offerSample(call, 0);
    if (!call.has("+Acc")) return Status::Ok;
    if (call.has("+Cal+")) return RPRSHD(currentResult(), WithHeading::Yes);
    if (call.has("+Int+")) return RPINTM();
    if (call.has("+Sum+")) return printResult(ReportPart::Summary);
    if (call.has("+All+")) return printResult(ReportPart::All);
    if (call.has("+Imp+")) return printResult(ReportPart::Importance);
    if (call.has("+Sen+")) return printResult(ReportPart::Sensitivity);
    return call.unknownAction();
  });
}

Answer CBPRPS(std::string_view action) {
  return dialogCallback("CBPRPS", action, [](DialogCall&) { return RPPSTD(); });
}

Answer CBPRCS(std::string_view action) {
  return dialogCallback("CBPRCS", action, [](DialogCall&) { return printAnalysisSettings(); });
}

// Simulations that begin with FORM are shown beside what it has found, unless there is a condition.
// In a study only their estimates are compared; but importance factors come from FORM alone.
bool showsForm(const StoredResult& result, ReportPart part) {
  const auto method = static_cast<AnalysisMethod>(PIGEAT(result).method);
  if (method == AnalysisMethod::Form || method == AnalysisMethod::Sorm) return true;
  const bool beginsWithForm = method == AnalysisMethod::AxisOrthogonalSimulation ||
                              method == AnalysisMethod::DesignPointSimulation;
  return beginsWithForm && (result.step() == 0 || part == ReportPart::Importance) &&
         !hasCondition(result);
}

}  // namespace

Status printResult(ReportPart part, int step, bool continuesSeries, const std::string& coordinate) {
  const StoredResult result = currentResult(step);
  const TypeAndMethod what = PIGEAT(result);
  const auto type = static_cast<AnalysisType>(what.type);
  const auto method = static_cast<AnalysisMethod>(what.method);
  if (type == AnalysisType::Deterministic) return RPDETM(part, result);
  if (type == AnalysisType::ProcessDistribution) return RPDPRS(part, result, continuesSeries);
  if (type == AnalysisType::Distribution && method == AnalysisMethod::MeanValueForm)
    return RPMVFM(result);
  if (type == AnalysisType::Distribution &&
      (method == AnalysisMethod::MonteCarlo || method == AnalysisMethod::LatinHypercube))
    return RPDSIM(part, result, continuesSeries, coordinate);
  if (type == AnalysisType::Probability && !showsForm(result, part))
    return RPPSRS(part, result, continuesSeries);
  return RPFSRS(part, result);
}

void filePrintDialogs() {
  AIRGCB("CBPRRV", CBPRRV);
  AIRGCB("CBPREV", CBPREV);
  AIRGCB("CBPRCO", CBPRCO);
  AIRGCB("CBPRDI", CBPRDI);
  AIRGCB("CBPRPS", CBPRPS);
  AIRGCB("CBPRRE", CBPRRE);
  AIRGCB("CBPRCS", CBPRCS);
}

}  // namespace korvelt
