#include "app/reports/calibration.h"

#include "app/tables/calibrations.h"
#include "base/listing/print_table.h"
#include "base/messages.h"
#include "base/numbers.h"
#include "base/trace.h"
#include "database/settings.h"

namespace korvelt {
namespace {

constexpr std::string_view table = "CGCPRI";

// The columns depend on the calibration.
int startTable(const Calibration& calibration, int owner) {
  PTNEWP();
  (void)PTDELT(table);
  if (PTDEFT(table, Placement::Columns)) {
    PTTHDR("Crack Growth Calibration Result");
    PTDFLD({"It", "Iteration", FieldForm::Integer, 2});
    int number = 0;
    for (const std::string& name : calibration.parameters) {
      PTDFLD({"Parameter " + std::to_string(++number), "Calibration parameter: " + name,
              FieldForm::Exponent, 11, 4});
    }
    for (const double time : calibration.times) {
      const std::string text = CSDBLT(time);
      PTDFLD({text, "Reliability index at time: " + text, FieldForm::Fixed, 7, 3});
    }
    PTDFLD({"Step", "Step convergence measure", FieldForm::Fixed, 6, 4});
    PTDFLD({"Dist", "Distance convergence measure", FieldForm::Fixed, 5, 2});
    if (const int status = PTTEND()) return status;
  }
  if (const int status = PTACTV(table)) return status;
  PTWNOM();
  PTWLIN();
  PTWLIN();
  PTWLIN("Crack growth calibration for " + std::string(textOf(ownerKind(owner))) + ": " +
         ownerName(owner));
  constexpr int screen = 1;
  int number = 0;
  for (const std::string& name : calibration.parameters) {
    ++number;
    if (DAGEIC("PRINT DESTIN") == screen) {
      PTWLIN("Parameter " + std::to_string(number) + " : " + name);
    }
  }
  PTWLIN();
  return PTNPAG(PageStep::ColumnHeadings);
}

int writeLimits(int field, const CalibrationLimits& limits) {
  PTPDVA(field, limits.step);
  PTPDVA(field + 1, limits.distance);
  return PTWREC();
}

int writeSn(const Calibration& calibration) {
  int field = 1;
  PTPFTX(field++, "SN");
  for (std::size_t i = 0; i < calibration.parameters.size(); ++i) PTPFTX(field++, "  Not used ");
  for (const double beta : calibration.snBetas) PTPDVA(field++, beta);
  return writeLimits(field, calibration.limits);
}

int writeStep(int number, const CalibrationStep& step) {
  int field = 1;
  PTPIVA(field++, number);
  for (const double value : step.parameters) PTPDVA(field++, value);
  for (const std::optional<double>& beta : step.betas) {
    beta ? PTPDVA(field, *beta) : PTPFTX(field, "  Undef");
    ++field;
  }
  return writeLimits(field, step.reached);
}

}  // namespace

int CGCPRI(int owner) {
  const Traced trace("CGCPRI", owner);
  const std::string name = ownerName(owner);
  const int record = calibrations.of(owner);
  int status = 0;
  if (record == noRecord) {
    line("No calibration performed for", name);
  } else {
    const Calibration calibration = calibrationOf(record);
    status = startTable(calibration, owner);
    if (status == 0) status = writeSn(calibration);
    int number = 0;
    for (const CalibrationStep& step : calibrationSteps(record)) {
      if (status != 0 || PTPEND()) break;
      status = writeStep(number++, step);
    }
    if (status == 0 && !PTPEND()) status = PTWLIN();
    if (status == 0 || PTPEND()) return 0;
    line(PTMTXT(status));
  }
  line("Cannot print Crack growth calibration result for", name);
  return failed("CGCPRI");
}

}  // namespace korvelt
