#include "app/reports/sn_results.h"

#include <cmath>

#include "app/tables/inspections.h"
#include "base/listing/print_table.h"
#include "base/messages.h"
#include "base/trace.h"

namespace korvelt {
namespace {

// ---- The table of failure probabilities

int startTable(int owner) {
  PTNEWP();
  if (PTDEFT("PRTSNA", Placement::Columns)) {
    PTTHDR("SN Analysis Result");
    PTDFLD({"Time", "Time of analysis", FieldForm::Fixed, 7, 2});
    PTDFLD({"Prob", "Probability of failure", FieldForm::Exponent, 10, 4});
    PTDFLD({"Beta", "Reliability index", FieldForm::Fixed, 7, 4});
    PTDFLD({"Remark", "Description of event at the specified time", FieldForm::Text, 40});
    if (const int status = PTTEND()) return status;
  }
  if (const int status = PTACTV("PRTSNA")) return status;
  PTWNOM();
  PTWLIN();
  PTWLIN();
  PTWLIN("SN analysis result for fatigue point: " + ownerName(pointOf(owner)));
  if (inspections.has(owner)) {
    PTWLIN("SN Analysis run from inspection     : " + ownerName(owner));
  }
  PTWLIN();
  return PTNPAG(PageStep::ColumnHeadings);
}

int writeRemark(double time, std::string_view remark) {
  PTPDVA(1, time);
  PTPCVA(4, remark);
  return PTWREC();
}

constexpr std::string_view endOfLife = "End of service life";

int writeStep(const FailureStep& step, bool isEnd) {
  PTPDVA(1, step.time);
  putFailure(2, step);
  if (isEnd) PTPCVA(4, endOfLife);
  return PTWREC();
}

int writeSteps(int owner, const std::vector<FailureStep>& steps, const ResultBasis& basis) {
  const ServiceLife& life = basis.life;
  const double start = basis.startOf(ownerName(owner));
  int status =
      writeRemark(start, inspections.has(owner) ? "Inspection: " + ownerName(owner) + " performed"
                                                : "Start of service life");
  bool hasEnd = false, hasResult = false;
  for (const FailureStep& step : steps) {
    if (!step.probability && !step.beta) continue;
    if (status != 0 || PTPEND()) return status;
    const bool isEnd = std::abs(life.end - step.time) < 1e-4;
    status = writeStep(step, isEnd);
    hasResult = true;
    hasEnd = hasEnd || isEnd;
  }
  if (status == 0 && !hasEnd && life.end > start) status = writeRemark(life.end, endOfLife);
  if (status == 0 && !hasResult) status = PTWLIN("No failure probability results found");
  if (status == 0 && basis.isOld) status = PTWLIN(modelHasChanged);
  return status == 0 ? PTWLIN() : status;
}

}  // namespace

std::vector<FailureStep> SNMREF(int owner) {
  return failureSteps(analysisName(ownerName(owner), PointAnalysis::SnFailure));
}

ResultBasis snBasis(int owner) {
  return basisOf(analysisName(ownerName(owner), PointAnalysis::SnFailure), owner);
}

int SNMPRF(int owner) {
  const Traced trace("SNMPRF", owner);
  const std::vector<FailureStep> steps = SNMREF(owner);
  int status = startTable(owner);
  if (status == 0) status = writeSteps(owner, steps, snBasis(owner));
  if (status == 0 || PTPEND()) return 0;
  line(PTMTXT(status));
  return failed("SNMPRF");
}

int SNMPRT(int owner) {
  const Traced trace("SNMPRT", owner);
  const std::string name = ownerName(owner);
  if (printLife(analysisName(name, PointAnalysis::SnLife)) == 0) return 0;
  line("Cannot print SN analysis result for", name);
  return failed("SNMPRT");
}

}  // namespace korvelt
