// How the member forces at a fatigue point become stresses, in its print.
#include <algorithm>
#include <cmath>

#include "app/parameters/values.h"
#include "app/reports/point_rows.h"
#include "app/tables/force_data.h"
#include "base/number_fields.h"
#include "base/numbers.h"
#include "base/text.h"

namespace korvelt {
namespace {

std::string uncertaintyOf(int value) {
  return value == noRecord ? "" : SDVTXT(value, ValueText::Uncertainty);
}

// Influence coefficients can be small: forces are.
std::string numberField(double value) {
  constexpr int width = 11;
  constexpr double least = 1e-3;
  return value == 0 || std::abs(value) >= least ? fixedField(value, width, 5)
                                                : exponentField(value, width, 4);
}

void addScf(PointRows& rows, Record<forceData> record, const ForceCoefficients& coefficients) {
  constexpr std::string_view labels[] = {"SCFax : ", "SCFipb: ", "SCFopb: "};
  constexpr std::string_view properties[] = {"1/Area: ", "z/Iy  : ", "y/Iz  : "};
  const auto parameters = coefficientParameters(ForceDataType::Scf);
  const std::size_t count = std::min(coefficients.values.size(), std::size(labels));
  for (std::size_t i = 0; i < count; ++i) {
    rows.add(i == 0 ? "SCF" : "",
             std::string(labels[i]) + numberField(coefficients.values[i]) +
                 "   Uncertainty: " + uncertaintyOf(record.value(parameters[i])));
  }
  for (std::size_t i = 0; i < count; ++i)
    rows.add("", std::string(properties[i]) + exponentField(coefficients.factors[i], 16, 7));
}

void addInfluence(PointRows& rows, Record<forceData> record,
                  const ForceCoefficients& coefficients) {
  rows.add("Infl. Coef.", "No.    Value    Uncertainty       Factor");
  const auto parameters = coefficientParameters(ForceDataType::Influence);
  const std::size_t count = std::min(coefficients.values.size(), parameters.size());
  for (std::size_t i = 0; i < count; ++i) {
    const std::string uncertainty = uncertaintyOf(record.value(parameters[i]));
    // A long uncertainty takes the blanks before the factor.
    constexpr int room = 29, forFactor = 14;
    const std::string factor =
        exponentField(coefficients.factors[i],
                      std::max(room - static_cast<int>(uncertainty.size()), forFactor), 7);
    rows.add("", integerField(static_cast<long long>(i) + 1, 2) + ": " +
                     numberField(coefficients.values[i]) + " " + uncertainty + factor);
  }
}

// Three names to a line.
void addFunctionNames(PointRows& rows, const std::vector<std::string>& names, bool isScf) {
  constexpr std::string_view labels[] = {" axi: ", "  ipb: ", "  opb: "};
  constexpr std::size_t perRow = std::size(labels), width = 8;
  std::string row;
  for (std::size_t i = 0; i < names.size(); ++i) {
    row += isScf ? std::string(labels[i % perRow])
                 : (i % perRow == 0 ? " " : "  ") + integerField(static_cast<long long>(i) + 1, 2) +
                       ": ";
    row += padded(names[i], width);
    if ((i + 1) % perRow != 0 && i + 1 < names.size()) continue;
    rows.add("", row);
    row.clear();
  }
}

void addTransferFunctions(PointRows& rows, Record<forceData> record, bool isScf) {
  const Linearisation type = linearisation(record);
  if (type == Linearisation::None) return;
  const bool isStochastic = type == Linearisation::Stochastic;
  rows.add("Transfer Func",
           isStochastic ? "Stochastic linearisation" : "Wave height linearisation");
  for (const auto& [seaState, names] : FSILIN(record)) {
    if (isStochastic) rows.add("", "Hs: " + CSDBLT(seaState.hs) + "    Tz " + CSDBLT(seaState.tz));
    addFunctionNames(rows, names, isScf);
  }
  if (hasFormerForces(record)) rows.add("", "The frame has other forces now.");
  constexpr std::pair<std::string_view, std::string_view> factors[] = {
      {"Factor a:", "aTRF"},
      {"Factor b:", "bTRF"},
      {"Factor c:", "cTRF"},
      {"Stress resp. factor:", "RSP"}};
  for (const auto& [label, parameter] : factors) {
    const int value = record.value(parameter);
    if (value != noRecord) rows.add("", std::string(label) + " " + uncertainNumber(value));
  }
}

}  // namespace

void FSIPRI(PointRows& rows, Record<forceData> record) {
  if (!record.exists() || record.is(ForceDataType::None)) return;
  const bool isScf = record.is(ForceDataType::Scf);
  const ForceCoefficients coefficients = FSIVAL(record);
  isScf ? addScf(rows, record, coefficients) : addInfluence(rows, record, coefficients);
  const auto type = static_cast<ForceDataType>(record.type());
  const int common = record.value(commonFactorParameter(type));
  if (common != noRecord) rows.add("", "Common factor: " + uncertainNumber(common));
  addTransferFunctions(rows, record, isScf);
}

}  // namespace korvelt
