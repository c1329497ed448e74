#include "envfatigue/reports/sn_curves.h"

#include <optional>

#include "base/listing/print_table.h"
#include "base/numbers.h"
#include "base/text.h"
#include "envfatigue/data/sn_curves.h"
#include "envfatigue/reports/table_start.h"

namespace korvelt {
namespace {

constexpr std::string_view table = "SNCURV";

int startTable() {
  PTNEWP();
  if (PTDEFT(table, Placement::Columns)) {
    PTTHDR("SN Curve");
    PTDFLD({"Name", "Name of the SN curve", FieldForm::Text, 8});
    PTDFLD({"Branch", "Current branch of the curve", FieldForm::Text, 8});
    PTDFLD({"m", "Inverse slope of the current branch of the curve", FieldForm::Fixed, 7, 3});
    PTDFLD({"S", "Stress range at intersection with next branch", FieldForm::Exponent, 10, 3});
    PTDFLD(
        {"LogN", "Logarithm of number of cycles at branch intersection", FieldForm::Fixed, 7, 3});
    PTDFLD(
        {"LogA", "Logarithm of number of cycles for stress range = 1.0", FieldForm::Fixed, 7, 3});
    PTDFLD({"logK", "Mean of log capacity (log(K0))", FieldForm::Fixed, 7, 3});
    PTDFLD({"Std(lK)", "Stdv of log capacity (log(K0))", FieldForm::Fixed, 7, 4});
    if (const int status = PTTEND()) return status;
  }
  return startListing(table);
}

// A line of the curve: its slope, where it ends, and the cycles at stress range 1.
struct Branch {
  std::string_view name;
  double slope = 0;
  std::optional<double> range = {}, logCycles = {};
  double intercept = 0;
};

int writeBranch(const Branch& branch) {
  PTPCVA(2, branch.name);
  PTPDVA(3, branch.slope);
  if (branch.range) PTPDVA(4, *branch.range);
  if (branch.logCycles) PTPDVA(5, *branch.logCycles);
  PTPDVA(6, branch.intercept);
  return PTWREC();
}

int writeTail(std::string_view branch, std::string_view text) {
  PTPCVA(2, branch);
  PTPFTX(3, text, TextRoom::RestOfLine);
  return PTWREC();
}

int writeBranches(const SnCurveData& curve) {
  PTPDVA(7, curve.logA0 + 2 * curve.deviation);
  if (curve.deviation > 0) {
    PTPDVA(8, curve.deviation);
  } else {
    PTPFTX(8, " None");
  }
  int status = writeBranch({"First", curve.m0, curve.s0, curve.logN0, curve.logA0});
  const auto& [second, third] = curve.options;
  const bool isLast = third.starts_with("Ali");
  if (status == 0) {
    status = isLast && second.starts_with("Hor") ? writeTail("Second", second)
             : isLast ? writeBranch({"Second", curve.m1, {}, {}, curve.logA1})
                      : writeBranch({"Second", curve.m1, curve.s1, curve.logN1, curve.logA1});
  }
  if (status != 0 || isLast) return status;
  return third.starts_with("Hor") ? writeTail("Third", third)
                                  : writeBranch({"Third", curve.m2, {}, {}, curve.logA2});
}

int writeThickness(const ThicknessCorrection& correction) {
  const auto& [reference, cutoff, exponent] = correction;
  const std::string begin = "         Thickness correction: ";
  if (exponent < 0.001) return PTWLIN(begin + "None");
  const auto number = [&](std::string_view what, double value) {
    return padded(what, 12) + CSDBLT(value, 3);
  };
  constexpr int kindWidth = 17;
  const bool isStandard = isStandardCorrection(correction);
  int status = PTWLIN(begin + padded(isStandard ? "Standard T curve" : "Arbitrary", kindWidth) +
                      number("ThickRef", reference));
  const std::string below(begin.size() + kindWidth, ' ');
  if (status == 0 && !isStandard) status = PTWLIN(below + number("ThickCut", cutoff));
  if (status == 0 && !isStandard) status = PTWLIN(below + number("Exponent", exponent));
  return status;
}

int printCurve(const std::string& name) {
  SnCurveData curve;
  if (readSnCurve(name, curve) != 0) return 0;
  constexpr int lines = 5;
  int status = PTNEED(lines);
  PTPCVA(1, name);
  PTPFTX(2, curve.description, TextRoom::RestOfLine);
  if (status == 0) status = PTWREC();
  if (status == 0) status = writeBranches(curve);
  if (status == 0) status = writeThickness(curve.thickness);
  return status == 0 ? PTWLIN() : status;
}

}  // namespace

int EFPSNC(const std::vector<std::string>& names) {
  int status = startTable();
  for (std::size_t i = 0; i < names.size() && status == 0 && !PTPEND(); ++i) {
    status = printCurve(names[i]);
  }
  return endOfReport("EFPSNC", status);
}

}  // namespace korvelt
