#include <algorithm>
#include <cmath>

#include "base/numbers.h"
#include "engine/basis/analysis_settings.h"
#include "enginedesk/reports/heading.h"
#include "enginedesk/reports/result_tables.h"

namespace korvelt {
namespace {

ReportLayout layoutOf(const StoredResult& result, Within within,
                      const SensitivityTable& sensitivity) {
  // Derivatives of probabilities and of values with units can have any size.
  constexpr std::string_view ofAnySize[] = {"Probability", "Probability derivative",
                                            "Crossing Rate", "Mean", "Standard Deviation"};
  const bool isAnySize = std::ranges::count(ofAnySize, sensitivity.quantity) > 0;
  const std::string header =
      within == Within::Report ? std::string(headerOfMethod(result)) : "PARAMETRIC SENSITIVITY";
  const std::string quantity(sensitivity.quantity);
  std::vector<PrintField> fields{
      {"Variable", "Name of sensitivity variable", FieldForm::Text, 12, 0, 0},
      {"Type", "Type of sensitivity variable", FieldForm::Text, 12, 0, 13},
      {"Parameter", "Parameter of sensitivity variable", FieldForm::Text, 12, 0, 26},
      {"Value", "Value of sensitivity parameter", FieldForm::Exponent, 10, 3, 39},
      {std::string(sensitivity.column), "Derivative of " + quantity + " w.r.t. each parameter",
       FieldForm::Exponent, 10, 3, 50}};
  int column = 61;
  if (sensitivity.deviations != nullptr) {
    fields.push_back({std::string(sensitivity.deviationColumn),
                      "Standard deviation of the derivative", FieldForm::Exponent, 8, 2, column});
    column += 9;
  }
  fields.push_back({"Measure", "Sensitivity measure",
                    isAnySize ? FieldForm::Exponent : FieldForm::Fixed, 9, isAnySize ? 2 : 5,
                    column});
  return {.name = "SENMEA",
          .header = {header},
          .fields = std::move(fields),
          .width = column + 9,
          .isPart = within == Within::Report};
}

}  // namespace

std::string_view headerOfMethod(const StoredResult& result) {
  const auto [type, method] = PIGEAT(result);
  if (type == static_cast<int>(AnalysisType::Distribution)) return "DISTRIBUTION SIMULATION";
  const bool searchesDesignPoints = method == static_cast<int>(AnalysisMethod::Form) ||
                                    method == static_cast<int>(AnalysisMethod::Sorm);
  return searchesDesignPoints ? "FORM/SORM ANALYSIS" : "PROBABILITY SIMULATION";
}

std::optional<double> RPSNMS(double derivative, double parameter) {
  if (std::abs(parameter) <= get(presentationSettings.smallestParameter)) return {};
  return derivative * parameter * get(presentationSettings.parameterIncrement);
}

Status RPSENS(const StoredPart& part, Within within, const StoredResult& result,
              const SensitivityTable& sensitivity) {
  if (within == Within::Alone) PTNEWP();
  if (!result.common().has(item::sensitivityVariable)) return Status::Ok;

  ReportTable table(layoutOf(result, within, sensitivity));
  if (within == Within::Alone) {
    table.explainFields();
    table.space(2);
    RPHDOT(table, result, {.text = sensitivity.coordinateName});
    table.space(2);
  } else {
    table.space();
  }
  const std::vector<QuantitySensitivity> rows = sensitivitiesOf(
      result, part, {sensitivity.derivatives, sensitivity.deviations, sensitivity.coordinate});
  const std::string quantity(sensitivity.quantity);
  if (rows.empty()) {
    table.centred("No parametric sensitivity for " + quantity + " has been calculated");
    table.space();
    return table.finish();
  }

  table.need(static_cast<int>(rows.size()) + 5);
  const std::string& object = sensitivity.coordinateName;
  table.centred("Parametric sensitivity result for " + quantity +
                (object.empty() ? "" : " of " + object) + " = " + asText(sensitivity.value));
  table.space();
  table.headings();
  const int measureField = sensitivity.deviations != nullptr ? 7 : 6;
  std::string last;
  for (const QuantitySensitivity& row : rows) {
    if (!table.goesOn()) break;
    if (!row.active) continue;
    if (row.variable != last) {
      PTPCVA(1, row.variable);
      PTPCVA(2, row.type);
    }
    last = row.variable;
    PTPCVA(3, row.parameter);
    PTPDVA(4, row.parameterValue);
    putNumber(5, row.derivative);
    if (row.derivative && row.deviation) PTPDVA(6, *row.deviation);
    putNumber(measureField,
              row.derivative ? RPSNMS(*row.derivative, row.parameterValue) : std::nullopt);
    table.record();
  }
  table.space();
  return table.finish();
}

}  // namespace korvelt
