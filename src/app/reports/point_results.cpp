#include "app/reports/point_results.h"

#include "base/listing/print_table.h"
#include "base/number_fields.h"
#include "base/refusal.h"
#include "engine/results/items.h"
#include "engine/results/queries.h"
#include "enginedesk/reports/result_displays.h"
#include "enginedesk/reports/result_reports.h"

namespace korvelt {

void putFailure(int field, const FailureStep& step) {
  // Where a number has no room with four decimals, it has with three.
  if (!step.probability)
    PTPFTX(field, " Undefined");
  else if (*step.probability > 0 && *step.probability < 1e-99)
    PTPFTX(field, exponentField(*step.probability, 10, 3, {.exponentDigits = 3}));
  else
    PTPDVA(field, *step.probability);
  if (!step.beta)
    PTPFTX(field + 1, "  Undef");
  else if (*step.beta <= -10)
    PTPFTX(field + 1, fixedField(*step.beta, 7, 3));
  else
    PTPDVA(field + 1, *step.beta);
}

namespace {

Status printLife(const StoredResult& result) {
  const auto [type, method] = PIGEAT(result);
  if (type == static_cast<int>(AnalysisType::Deterministic)) {
    if (RPDETM(ReportPart::All, result) != Status::Ok) return Status::Failed;
    if (isLifeUnlimited(result) && PTWLIN(lifeIsUnlimited) != PrintStatus::Ok)
      return Status::Failed;
    return Status::Ok;
  }
  if (type != static_cast<int>(AnalysisType::Distribution)) return Status::Failed;
  return method == static_cast<int>(AnalysisMethod::MeanValueForm)
             ? RPMVFM(result)
             : RPDSIM(ReportPart::All, result);
}

}  // namespace

Status printLife(const std::string& name) {
  const StoredResult result(name);
  const int steps = result.common().value(item::studySteps).value_or(0);
  if (steps == 0) return printLife(result);
  for (int step = 1; step <= steps && !PTPEND(); ++step)
    if (printLife(result.at(step)) != Status::Ok) return Status::Failed;
  return Status::Ok;
}

Status showLife(const std::string& name, std::string_view form) {
  const StoredResult result(name);
  const auto [type, method] = PIGEAT(result);
  if (type == static_cast<int>(AnalysisType::Deterministic))
    return refuse("Cannot display deterministic analysis result");
  if (type != static_cast<int>(AnalysisType::Distribution)) return Status::Failed;
  const bool isForm = method == static_cast<int>(AnalysisMethod::MeanValueForm);
  return RPPLDF(
      form.starts_with("H")   ? DistributionForm::Density
      : form.starts_with("D") ? DistributionForm::Distribution
                              : DistributionForm::Complement,
      {std::string(isForm ? shownDistribution::meanValueForm : shownDistribution::empirical)},
      result, "Life time in years");
}

}  // namespace korvelt
