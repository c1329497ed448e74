// Formulas as they were compiled, and response surfaces: one table after the other for each.
#include "base/numbers.h"
#include "base/refusal.h"
#include "base/text.h"
#include "engine/basis/finding.h"
#include "engine/functions/formulas.h"
#include "engine/functions/function_queries.h"
#include "engine/functions/response_surfaces.h"
#include "enginedesk/reports/definition_reports.h"
#include "enginedesk/reports/function_parts.h"

namespace korvelt {
namespace {

using Kind = FormulaToken::Kind;

// ---- Formulas: arguments and results of operations are V1, V2 ...

std::string_view symbolOf(Kind kind) {
  switch (kind) {
    case Kind::UnaryPlus:
    case Kind::Plus:
      return "+";
    case Kind::UnaryMinus:
    case Kind::Minus:
      return "-";
    case Kind::Times:
      return "*";
    case Kind::Divide:
      return "/";
    case Kind::Power:
      return "**";
    default:
      return "";
  }
}

class FormulaSteps {
 public:
  FormulaSteps(const CompiledFormula& formula, int arguments)
      : formula_(formula), arguments_(arguments) {}

  bool print(ReportTable& table, const CompiledFormula::Operation& operation) const {
    enum Column { Operator = 1, Operands, Result };
    constexpr std::size_t inRow = 48;
    std::string operation_ = operatorOf(operation), result = valueOf(operation.result), row;
    const auto write = [&] {
      PTPCVA(Operator, operation_);
      PTPCVA(Operands, row);
      PTPCVA(Result, result);
      operation_.clear();
      result.clear();
      row.clear();
      return table.record();
    };
    for (int i = 0; i < operation.operandCount; ++i) {
      const auto place = static_cast<std::size_t>(operation.firstOperand + i - 1);
      const std::string operand = valueOf(formula_.operands[place]);
      if (!row.empty() && row.size() + 1 + operand.size() > inRow && !write()) return false;
      row += (row.empty() ? "" : " ") + operand;
    }
    return row.empty() || write();
  }

 private:
  std::string operatorOf(const CompiledFormula::Operation& operation) const {
    const FormulaToken& token = formula_.tokens[static_cast<std::size_t>(operation.token - 1)];
    if (token.kind != Kind::Function) return std::string(symbolOf(token.kind));
    const int function = functionWith(token.words[0], token.words[2]);
    return PDGENA(function);
  }

  // Operands are numbered: arguments, numbers, results.
  std::string valueOf(int operand) const {
    if (operand <= arguments_) return "V" + std::to_string(operand);
    const int number = operand - arguments_;
    if (number <= formula_.numberCount)
      return asText(formula_.numbers[static_cast<std::size_t>(number - 1)]);
    return "V" + std::to_string(operand - formula_.numberCount);
  }

  const CompiledFormula& formula_;
  int arguments_;
};

// The heading of each function, and its arguments. The third column, if any, is for `mark`.
Status printArguments(const ReportLayout& layout, const std::string& name, int derivatives,
                      const std::vector<FunctionLabel>& arguments, bool isNumbered) {
  ReportTable table(layout);
  table.explainFields();
  table.space(2);
  table.objectBox("Function", name, PIGEDE(ModelObject::Function, name));
  table.space();
  table.centred(textOfDerivatives(derivatives));
  table.space();
  table.headings();
  int number = 0;
  for (const FunctionLabel& argument : arguments) {
    PTPCVA(1, argument.name);
    PTPCVA(2, argument.description);
    if (isNumbered) PTPCVA(3, "V" + std::to_string(++number));
    if (!table.record()) break;
  }
  return table.finish();
}

PrintField textField(std::string_view label, std::string_view explanation, int width) {
  return {std::string(label), std::string(explanation), FieldForm::Text, width};
}

Status printFormula(const std::string& name) {
  FormulaFunction function;
  CompiledFormula formula;
  if (PIGESF(name, function) != Status::Ok) return Status::Failed;
  const int record = definitionOf(formulaKind, PDFIRE(ModelObject::Function, name));
  if (record == noRecord || !DBSYMF(record, formula)) return Status::Failed;
  const ReportLayout arguments =
      sideBySide({.name = "FFOAR",
                  .header = {"FUNCTION ARGUMENTS"},
                  .fields = {textField("Name", "Argument Name", 12),
                             textField("Description", "Argument Description", 50),
                             textField("Value Index", "Value Index", 12)}});
  if (const Status status =
          printArguments(arguments, name, formulaKind.derivatives, function.arguments, true);
      status != Status::Ok || PTPEND())
    return status;

  ReportLayout steps =
      sideBySide({.name = "FFOIN",
                  .header = {"Formula Interpretation"},
                  .fields = {textField("Operator", "+,-,*,/,**,Function Name", 12),
                             textField("Operands", "Positions of Operand Values", 50),
                             textField("Result", "Position of Resulting Value", 12)}});
  steps.isPart = true;
  ReportTable table(steps);
  table.space(2);
  table.headings();
  const FormulaSteps writer(formula, static_cast<int>(function.arguments.size()));
  for (const CompiledFormula::Operation& operation : formula.operations)
    if (!writer.print(table, operation)) return table.finish();
  table.space();
  RPFMLN(table, function.lines);
  table.space();
  return table.finish();
}

// ---- Response surfaces: a + sum b(i) x(i) + sum c(i,j) x(i) x(j)

std::string nameOf(const SurfaceTerms::Term& term) {
  if (term.first < 0) return "a";
  const std::string first = std::to_string(term.first + 1);
  return term.second < 0 ? "b(" + first + ")"
                         : "c(" + first + "," + std::to_string(term.second + 1) + ")";
}

Status printTerms(const SurfaceTerms& terms) {
  ReportLayout layout =
      sideBySide({.name = "RFUNC",
                  .header = {"Response function para"},
                  .fields = {textField("Parameter", "a+Sum b(i) + Sum c(i,j)", 12),
                             {"Value", "Parameter value", FieldForm::Exponent, 12, 5}}});
  layout.isPart = true;
  ReportTable table(layout);
  table.space(2);
  table.headings();
  for (const SurfaceTerms::Term& term : terms.terms) {
    PTPCVA(1, nameOf(term));
    PTPDVA(2, term.coefficient);
    if (!table.record()) break;
  }
  return table.finish();
}

Status printApproximated(const ResponseSurface& surface, int definition) {
  ReportLayout layout = sideBySide({.name = "AFOAR",
                                    .header = {"Approximated function"},
                                    .fields = {textField("Name", "Argument Name", 12),
                                               textField("Description", "Argument Description", 37),
                                               textField("Value", "Value", 25)}});
  layout.isPart = true;
  ReportTable table(layout);
  table.space(2);
  table.objectBox("Approximated Function", surface.approximated,
                  PIGEDE(ModelObject::Function, surface.approximated));
  table.space();
  table.headings();
  FunctionShape shape;
  if (PIEXOB(ModelObject::Function, surface.approximated) &&
      describeApproximated(definition, shape) != Status::Ok)
    shape = {};
  for (std::size_t i = 0; i < surface.values.size(); ++i) {
    const FunctionLabel argument =
        shape.argument ? shape.argument(static_cast<int>(i) + 1) : FunctionLabel();
    PTPCVA(1, argument.name);
    PTPCVA(2, argument.description);
    PTPCVA(3, surface.values[i]);
    if (!table.record()) break;
  }
  table.space();
  return table.finish();
}

Status printSurface(const std::string& name) {
  ResponseSurface surface;
  SurfaceTerms terms;
  if (PIGERS(name, surface) != Status::Ok) return Status::Failed;
  const int record = definitionOf(surfaceKind, PDFIRE(ModelObject::Function, name));
  if (record == noRecord || !PIGERT(record, terms)) return Status::Failed;
  const ReportLayout arguments =
      sideBySide({.name = "RFOAR",
                  .header = {"FUNCTION ARGUMENTS"},
                  .fields = {textField("Name", "Argument Name", 12),
                             textField("Description", "Argument Description", 50)}});
  Status status =
      printArguments(arguments, name, surfaceKind.derivatives, surface.arguments, false);
  if (status == Status::Ok && !PTPEND()) status = printTerms(terms);
  if (status == Status::Ok && !PTPEND()) status = printApproximated(surface, record);
  return status;
}

// ----

Status printEach(const std::vector<std::string>& names, Status (*print)(const std::string&)) {
  PTNEWP();
  Status all = Status::Ok;
  for (const std::string& name : names) {
    const Status status = PIEXOB(ModelObject::Function, name)
                              ? print(name)
                              : refuseAt(Level::Note, "There is no function named:", name);
    if (status != Status::Ok) all = status;
    if (all == Status::Error || PTPEND()) break;
  }
  return all;
}

}  // namespace

Status RPFFOR(const std::vector<std::string>& formulas) {
  return printEach(formulas, printFormula);
}
Status RPFRSU(const std::vector<std::string>& surfaces) {
  return printEach(surfaces, printSurface);
}

}  // namespace korvelt
