#include "app/reports/crack_results.h"

#include <algorithm>
#include <cmath>

#include "app/parameters/engine_objects.h"
#include "app/parameters/service_life.h"
#include "app/tables/fatigue_points.h"
#include "base/listing/print_table.h"
#include "base/messages.h"
#include "base/trace.h"
#include "distributions/standard_normal.h"

namespace korvelt {
namespace {

// Annual analyses give pairs: the reliability at a time, and a year later. The point fails within
// that year when it has survived until then.
std::vector<FailureStep> annualSteps(const std::vector<FailureStep>& pairs) {
  std::vector<FailureStep> steps;
  for (std::size_t i = 0; i + 1 < pairs.size(); i += 2) {
    const std::optional<double> before = pairs[i].beta, after = pairs[i + 1].beta;
    // A reliability that grows is noise of the analysis.
    if (!before || !after || *after >= *before) continue;
    const double logSurvival = DISLNP(*after) - DISLNP(*before);
    steps.push_back({pairs[i].time, -std::expm1(logSurvival), DISLNI(logSurvival)});
  }
  return steps;
}

int startTable(const std::string& point) {
  if (PTDEFT("PRTCGA", Placement::Columns)) {
    PTTHDR("Crack growth Analysis Result");
    PTDFLD({"Time", "Time of analysis", FieldForm::Fixed, 7, 2});
    PTDFLD({"A/L", "Annual or Lifetime", FieldForm::Text, 7});
    PTDFLD({"Prob", "Probability of failure", FieldForm::Exponent, 10, 4});
    PTDFLD({"Beta", "Reliability index", FieldForm::Fixed, 7, 4});
    PTDFLD({"Remark", "Description of event at the specified time", FieldForm::Text, 37});
    if (const int status = PTTEND()) return status;
  }
  if (const int status = PTACTV("PRTCGA")) return status;
  PTWNOM();
  PTWLIN();
  PTWLIN();
  PTWLIN("Crack growth analysis result for fatigue point: " + point);
  PTWLIN();
  return PTNPAG(PageStep::ColumnHeadings);
}

int writeSteps(const CrackFailures& failures, const ServiceLife& life) {
  PTPDVA(1, life.start);
  PTPCVA(5, "Start of service life");
  int status = PTWREC();
  bool hasResult = false;
  for (const FailureStep& step : failures.steps) {
    if (!step.probability && !step.beta) continue;
    if (status != 0 || PTPEND()) return status;
    PTPDVA(1, step.time);
    PTPCVA(2, failures.areAnnual ? "A" : "L");
    putFailure(3, step);
    if (std::abs(life.end - step.time) < 1e-4) PTPCVA(5, "End of service life");
    status = PTWREC();
    hasResult = true;
  }
  if (status == 0 && !hasResult) status = PTWLIN("No failure probability results found");
  return status == 0 ? PTWLIN() : status;
}

}  // namespace

CrackFailures CGMREF(int point) {
  const std::string result = analysisName(fatiguePoints.name(point), PointAnalysis::CgFailure);
  CrackFailures failures{.steps = failureSteps(result)};
  std::string kind;
  if (failures.steps.empty() || KRVRSD(result, kind) != 0) return failures;
  failures.areAnnual = kind == "Annual";
  if (failures.areAnnual) failures.steps = annualSteps(failures.steps);
  std::ranges::stable_sort(failures.steps, {}, &FailureStep::time);
  return failures;
}

int CGMPRF(int point) {
  const Traced trace("CGMPRF", point);
  ServiceLife life;
  if (CMNLIF(life) != 0) return 1;
  const CrackFailures failures = CGMREF(point);
  const std::string name = fatiguePoints.name(point);
  int status = startTable(name);
  if (status == 0) status = writeSteps(failures, life);
  if (status == 0 || PTPEND()) return 0;
  line(PTMTXT(status));
  line("Cannot print Crack growth analysis result for", name);
  return failed("CGMPRF");
}

int CGMPRT(int point) {
  const Traced trace("CGMPRT", point);
  const std::string name = fatiguePoints.name(point);
  if (printLife(analysisName(name, PointAnalysis::CgLife)) == 0) return 0;
  line("Cannot print Crack growth analysis result for", name);
  return failed("CGMPRT");
}

}  // namespace korvelt
