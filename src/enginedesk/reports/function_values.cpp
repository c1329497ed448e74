// A function at one point: its values, and its derivatives.
#include <cmath>

#include "base/number_fields.h"
#include "base/refusal.h"
#include "engine/basis/option_settings.h"
#include "engine/functions/definition.h"
#include "engine/functions/function_options.h"
#include "engine/functions/function_queries.h"
#include "enginedesk/reports/definition_reports.h"
#include "enginedesk/reports/function_parts.h"
#include "enginedesk/reports/option_texts.h"

namespace korvelt {
namespace {

constexpr std::string_view header = "SINGLE POINT CALCULATION OF FUNCTION";
constexpr int mostCoordinates = 820;

// A function that is ready to compute at a point.
struct FunctionAtPoint {
  std::string name;
  int record = noRecord;
  FunctionShape shape = {};
  std::vector<double> x = {}, f = {};
  std::unique_ptr<Function> function = {};
  Status status = Status::Failed;  // of the values

  std::string argument(int number) const {
    return shape.argument ? shape.argument(number).name : "";
  }
  // Blank when there is only one.
  std::string coordinate(int number) const {
    return f.size() > 1 && shape.coordinate ? shape.coordinate(number).name : "";
  }
};

bool prepare(FunctionAtPoint& at, int coordinates) {
  at.record = PDFIRE(ModelObject::Function, at.name);
  if (at.record == noRecord) {
    say(Level::WarningInBox, "There is no function named:", at.name);
    return false;
  }
  if (describeFunction(at.record, at.shape) != Status::Ok) return false;
  const int arguments = static_cast<int>(at.x.size());
  if (coordinates < 1 || coordinates > mostCoordinates) {
    fill("Dimension of function: $$$$$$$ is too large.", coordinates);
    fill("Maximal dimension is: $$$$$$$", mostCoordinates);
    MSGUSE(Level::NoteInBox);
    return false;
  }
  if (at.shape.arguments != 0 && at.shape.arguments != arguments) {
    say(Level::WarningInBox, at.name, "takes", at.shape.arguments, "arguments, not", arguments);
    return false;
  }
  FunctionDefinitions functions;
  int index = 0;
  if (readFunction(at.record, arguments, functions, index) != Status::Ok) return false;
  at.function = bindFunction(functions, index);
  at.f.resize(static_cast<std::size_t>(coordinates));
  at.status = at.function->value(at.x, CallReason::FirstCall, at.f);
  if (const FunctionFailure& failure = at.function->failure();
      at.status == Status::Failed && !failure.text.empty()) {
    leaveText(failure);
    MSGUSE(Level::Note);
  }
  return true;
}

std::string inExponentForm(double value) { return exponentField(value, 16, 9); }

void beginReport(ReportTable& table, const FunctionAtPoint& at) {
  table.explainFields();
  table.space(2);
  table.objectBox("Function", at.name, PIGEDE(ModelObject::Function, at.name));
  table.space();
  table.headings();
}

// ---- Derivatives of all coordinates by one argument; empty: they could not be computed

using Derivatives = std::optional<std::vector<double>>;

double incrementOf(double x) {
  const bool isRelative = std::abs(x) > get(searchSettings.plain.relativeLimit);
  return isRelative ? get(searchSettings.plain.relativeStep) * x
                    : get(searchSettings.plain.absoluteStep);
}

Derivatives byDifferences(const FunctionAtPoint& at, std::size_t argument) {
  const double increment = incrementOf(at.x[argument]);
  std::vector<double> x = at.x, f(at.f.size());
  x[argument] += increment;
  if (at.status != Status::Ok || at.function->value(x, CallReason::Usual, f) != Status::Ok)
    return {};
  for (std::size_t i = 0; i < f.size(); ++i) f[i] = (f[i] - at.f[i]) / increment;
  return f;
}

Derivatives byFormulas(const FunctionAtPoint& at, std::size_t argument) {
  const ArgumentStep step{static_cast<int>(argument), incrementOf(at.x[argument])};
  Matrix slopes;
  if (at.status != Status::Ok ||
      at.function->slopes(at.x, at.f, std::span(&step, 1), slopes) != Status::Ok)
    return {};
  std::vector<double> column;
  for (std::size_t i = 0; i < at.f.size(); ++i) column.push_back(slopes(i, 0));
  return column;
}

}  // namespace

Status RPFVAL(const std::string& name, int coordinates, const std::vector<double>& arguments) {
  enum Column { Label = 1, Name, Value };
  FunctionAtPoint at{.name = name, .x = arguments};
  if (!prepare(at, coordinates)) return Status::Failed;
  PTNEWP();
  ReportTable table(
      {.name = "FUSVAR",
       .header = {std::string(header)},
       .fields = {{" ", " ", FieldForm::Text, 12, 0, 0},
                  {"Name", "Name of coordinate or argument", FieldForm::Text, 12, 0, 13},
                  {"Value", "Value of function or argument", FieldForm::Text, 50, 0, 26}},
       .width = 76});
  beginReport(table, at);
  std::string_view label;
  const auto row = [&](std::string_view text, const std::string& value) {
    PTPCVA(Label, label);
    label = "";
    PTPCVA(Name, text);
    PTPCVA(Value, value);
    return table.record();
  };

  label = "Arguments:";
  for (std::size_t i = 0; i < arguments.size(); ++i)
    if (!row(at.argument(static_cast<int>(i) + 1), inExponentForm(arguments[i])))
      return table.finish();
  table.space();

  FunctionOptions options;
  if (PIGEFO(at.record, options) != Status::Ok) options.clear();
  label = "Options:";
  for (std::size_t i = 0; i < options.size() && i < at.shape.options.size(); ++i)
    if (!row(at.shape.options[i].name, textOf(options[i], at.shape.options[i])))
      return table.finish();
  if (!options.empty()) table.space();

  label = "Function:";
  for (std::size_t i = 0; i < at.f.size(); ++i) {
    const std::string coordinate = at.coordinate(static_cast<int>(i) + 1);
    if (!row(coordinate.empty() ? name : coordinate,
             at.status == Status::Ok ? inExponentForm(at.f[i]) : "Calculation failed"))
      return table.finish();
  }
  table.space();
  return table.finish();
}

Status RPFGRD(DerivativesBy way, const std::string& name, int coordinates,
              const std::vector<double>& arguments) {
  enum Column { Label = 1, Coordinate, Argument, Value, Numerical };
  const bool isCheck = way == DerivativesBy::Both;
  const bool isNumerical = way == DerivativesBy::Differences;
  FunctionAtPoint at{.name = name, .x = arguments};
  if (!prepare(at, coordinates)) return Status::Failed;
  if (!isNumerical && at.shape.derivatives < 1)
    return refuseAt(Level::Note, name, "does not provide analytical gradients");
  PTNEWP();
  const std::string kind = isNumerical ? "numerical" : "analytical";
  ReportLayout layout{
      .name = "FUGRAR",
      .header = {std::string(header)},
      .fields = {{" ", " ", FieldForm::Text, 12, 0, 0},
                 {"Coordinate", "Name of coordinate in function", FieldForm::Text, 12, 0, 13},
                 {"Argument", "Name of argument in function", FieldForm::Text, 12, 0, 26},
                 {"Value", "Value of argument or function or " + kind + " gradient",
                  FieldForm::Exponent, 16, 9, 39}},
      .width = isCheck ? 72 : 55};
  if (isCheck)
    layout.fields.push_back(
        {"Numerical", "Numerically calculated gradient", FieldForm::Exponent, 16, 9, 56});
  ReportTable table(layout);
  beginReport(table, at);
  std::string_view label;
  const auto row = [&](std::size_t coordinate, std::string_view argument,
                       const std::optional<double>& value) {
    PTPCVA(Label, label);
    label = "";
    if (coordinate > 0) PTPCVA(Coordinate, at.coordinate(static_cast<int>(coordinate)));
    PTPCVA(Argument, argument);
    if (value)
      PTPDVA(Value, *value);
    else
      PTPFTX(Value, "Calculation failed", TextRoom::RestOfLine);
    return table.record();
  };

  label = "Argument:";
  for (std::size_t i = 0; i < arguments.size(); ++i)
    if (!row(0, at.argument(static_cast<int>(i) + 1), arguments[i])) return table.finish();
  table.space();

  const bool isKnown = at.status == Status::Ok;
  label = "Function:";
  for (std::size_t i = 0; i < at.f.size(); ++i)
    if (!row(i + 1, "", isKnown ? std::optional(at.f[i]) : std::nullopt)) return table.finish();
  table.space();

  std::vector<Derivatives> shown, checks;
  for (std::size_t k = 0; k < arguments.size(); ++k) {
    shown.push_back(isNumerical ? byDifferences(at, k) : byFormulas(at, k));
    if (isCheck) checks.push_back(byDifferences(at, k));
  }
  label = "Gradient:";
  for (std::size_t i = 0; i < at.f.size(); ++i) {
    for (std::size_t k = 0; k < arguments.size(); ++k) {
      if (isCheck && shown[k] && checks[k]) PTPDVA(Numerical, (*checks[k])[i]);
      if (!row(i + 1, at.argument(static_cast<int>(k) + 1),
               shown[k] ? std::optional((*shown[k])[i]) : std::nullopt))
        return table.finish();
    }
  }
  table.space();
  return table.finish();
}

}  // namespace korvelt
