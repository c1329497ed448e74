#include "envfatigue/reports/sn_curves.h"

#include <optional>

#include "base/listing/report_table.h"
#include "base/messages.h"
#include "base/numbers.h"
#include "base/text.h"
#include "envfatigue/data/sn_curves.h"

namespace korvelt {
namespace {

ReportTable startTable() {
  PTNEWP();
  ReportTable table(
      {.name = "SNCURV",
       .header = {"SN Curve"},
       .fields = {
           {"Name", "Name of the SN curve", FieldForm::Text, 8},
           {"Branch", "Current branch of the curve", FieldForm::Text, 8},
           {"m", "Inverse slope of the current branch of the curve", FieldForm::Fixed, 7, 3},
           {"S", "Stress range at intersection with next branch", FieldForm::Exponent, 10, 3},
           {"LogN", "Logarithm of number of cycles at branch intersection", FieldForm::Fixed, 7, 3},
           {"LogA", "Logarithm of number of cycles for stress range = 1.0", FieldForm::Fixed, 7, 3},
           {"logK", "Mean of log capacity (log(K0))", FieldForm::Fixed, 7, 3},
           {"Std(lK)", "Stdv of log capacity (log(K0))", FieldForm::Fixed, 7, 4}}});
  table.begin();
  return table;
}

// A line of the curve: its slope, where it ends, and the cycles at stress range 1.
struct Branch {
  std::string_view name;
  double slope = 0;
  std::optional<double> range = {}, logCycles = {};
  double intercept = 0;
};

void writeBranch(ReportTable& table, const Branch& branch) {
  PTPCVA(2, branch.name);
  PTPDVA(3, branch.slope);
  if (branch.range) PTPDVA(4, *branch.range);
  if (branch.logCycles) PTPDVA(5, *branch.logCycles);
  PTPDVA(6, branch.intercept);
  table.record();
}

void writeTail(ReportTable& table, std::string_view branch, std::string_view text) {
  PTPCVA(2, branch);
  PTPFTX(3, text, TextRoom::RestOfLine);
  table.record();
}

void writeBranches(ReportTable& table, const SnCurveData& curve) {
  PTPDVA(7, curve.logA0 + 2 * curve.deviation);
  if (curve.deviation > 0)
    PTPDVA(8, curve.deviation);
  else
    PTPFTX(8, " None");
  writeBranch(table, {"First", curve.m0, curve.s0, curve.logN0, curve.logA0});
  const auto& [second, third] = curve.options;
  const bool isLast = third.starts_with("Ali");
  if (isLast && second.starts_with("Hor"))
    writeTail(table, "Second", second);
  else if (isLast)
    writeBranch(table, {"Second", curve.m1, {}, {}, curve.logA1});
  else
    writeBranch(table, {"Second", curve.m1, curve.s1, curve.logN1, curve.logA1});
  if (isLast) return;
  if (third.starts_with("Hor"))
    writeTail(table, "Third", third);
  else
    writeBranch(table, {"Third", curve.m2, {}, {}, curve.logA2});
}

void writeThickness(ReportTable& table, const ThicknessCorrection& correction) {
  const auto& [reference, cutoff, exponent] = correction;
  const std::string begin = "         Thickness correction: ";
  if (exponent < 0.001) return table.line(begin + "None");
  constexpr int digits = 6;
  const auto number = [&](std::string_view what, double value) {
    return padded(what, 12) + CSDBLT(value, digits);
  };
  constexpr int kindWidth = 17;
  const bool isStandard = isStandardCorrection(correction);
  table.line(begin + padded(isStandard ? "Standard T curve" : "Arbitrary", kindWidth) +
             number("ThickRef", reference));
  if (isStandard) return;
  const std::string below(begin.size() + kindWidth, ' ');
  table.line(below + number("ThickCut", cutoff));
  table.line(below + number("Exponent", exponent));
}

void printCurve(ReportTable& table, const std::string& name) {
  SnCurveData curve;
  if (readSnCurve(name, curve) != Status::Ok) return;
  constexpr int mostLines = 7;  // three branches, and a thickness correction of three lines
  table.needForRecords(mostLines);
  PTPCVA(1, name);
  PTPFTX(2, curve.description, TextRoom::RestOfLine);
  table.record();
  writeBranches(table, curve);
  writeThickness(table, curve.thickness);
  table.line();
}

}  // namespace

Status EFPSNC(const std::vector<std::string>& names) {
  ReportTable table = startTable();
  for (const std::string& name : names)
    if (table.goesOn()) printCurve(table, name);
  return table.finish();
}

}  // namespace korvelt
