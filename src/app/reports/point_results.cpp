#include "app/reports/point_results.h"

#include <algorithm>

#include "app/reports/selected_result.h"
#include "base/listing/print_table.h"
#include "engine/reports/result_reports.h"
#include "engine/results/items.h"
#include "engine/results/queries.h"

namespace korvelt {
namespace {

// SORM or a simulation is better than FORM.
ResultQuantity bestOf(std::string_view quantity) {
  const std::string name(quantity);
  ResultQuantity best;
  for (const ResultQuantity& each : PIRSNM()) {
    if (each.name == name + "-SORM" || (each.name == name && name == "Beta") ||
        (each.name == "Probability" && name == "Prob")) {
      return each;
    }
    if (each.name == name + "-FORM") best = each;
  }
  return best;
}

}  // namespace

std::vector<FailureStep> failureSteps(const std::string& result) {
  const SelectedResult selected(result);
  if (!selected) return {};
  std::vector<FailureStep> steps;
  const std::vector<double> times = commonPart().values(item::studyValues);
  const auto values = PIRSVL({bestOf("Prob"), bestOf("Beta")});
  for (std::size_t i = 0; i < std::min(times.size(), values.size()); ++i) {
    steps.push_back({times[i], values[i][0], values[i][1]});
  }
  return steps;
}

void putFailure(int field, const FailureStep& step) {
  if (step.probability) {
    PTPDVA(field, *step.probability);
  } else {
    PTPFTX(field, " Undefined");
  }
  if (step.beta) {
    PTPDVA(field + 1, *step.beta);
  } else {
    PTPFTX(field + 1, "  Undef");
  }
}

int printLife(const std::string& result) {
  const SelectedResult selected(result);
  if (!selected) return 1;
  const auto [type, method] = PIGEAT();
  if (type == static_cast<int>(AnalysisType::Deterministic)) return RPDETM(ReportPart::All, 0);
  if (type != static_cast<int>(AnalysisType::Distribution)) return 1;
  return method == static_cast<int>(AnalysisMethod::MeanValueForm) ? RPMVFM(0)
                                                                   : RPDSIM(ReportPart::All, 0);
}

}  // namespace korvelt
