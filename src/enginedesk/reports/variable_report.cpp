// The definitions of variables.
#include <algorithm>
#include <optional>

#include "base/listing/report_table.h"
#include "base/text.h"
#include "distributions/distribution.h"
#include "distributions/extremes.h"
#include "distributions/tables.h"
#include "engine/basis/number_texts.h"
#include "engine/functions/function_options.h"
#include "engine/functions/function_queries.h"
#include "engine/objects/assignments.h"
#include "engine/objects/variables.h"
#include "enginedesk/reports/definition_reports.h"
#include "enginedesk/reports/named_objects.h"
#include "enginedesk/reports/option_texts.h"

namespace korvelt {
namespace {

enum Column { Type = 1, Reference, Dimension, Parameter, Value, Sensitive };

// "Max of 10"
std::string textOfExtreme(int extreme) {
  return (extreme > 0 ? "Max of " : "Min of ") + std::to_string(std::abs(extreme));
}

class VariableReport {
 public:
  VariableReport()
      : table_({.name = "RANVAR",
                .header = {"VARIABLE"},
                .fields = {{"Type", "Type of random variable", FieldForm::Text, 12, 0, 0},
                           {"Name", "Name of the function or distribution", FieldForm::Text, 12, 0,
                            13},
                           {"Dim", "Dimension of the distribution", FieldForm::Integer, 6, 0, 26},
                           {"Parameter", "Distribution parameter or function argument",
                            FieldForm::Text, 12, 0, 33},
                           {"Value", "Value of parameter or argument", FieldForm::Text, 25, 0, 46},
                           {"Sens", "Sensitivity on parameter or argument", FieldForm::Text, 4, 0,
                            72}},
                .width = 76}) {
    table_.explainFields();
    table_.space();
  }

  bool goesOn() const { return table_.goesOn(); }
  Status finish() { return table_.finish(); }

  void print(const std::string& name) {
    name_ = name;
    variable_ = PDFIRE(ModelObject::Variable, name);
    std::vector<std::string> values;
    for (const std::optional<InputValue>& each : inputsOf(variable_))
      values.push_back(each ? PIGEVC(*each) : std::string());
    table_.space(2);
    table_.need(static_cast<int>(values.size()) + 9);
    table_.objectBox("Variable", PDGENA(variable_), PIGEDE(ModelObject::Variable, name));
    table_.space();
    table_.headings();
    if (hasFamily(variable_)) {
      printDistribution(values);
    } else if (PIISFV(variable_)) {
      printFunction(values);
    } else if (PIISCV(variable_)) {
      begin("Fixed", "", {});
      printValues({""}, values, "");
    } else if (PIISGV(variable_)) {
      printGenerated();
    } else if (ISVPRB(variable_)) {
      printProbability();
    } else if (ISVTIM(variable_)) {
      begin("Time", PDGENA(variable_), 1);
      printValues({"CPStartTime", "CPDuration", "DPStartTime", "DPDuration", "DPTimeStep"}, values,
                  "* Undefined");
    }
    table_.space();
  }

 private:
  // The first record of a variable begins with what it is.
  void begin(std::string_view type, std::string_view reference, std::optional<int> dimension) {
    PTPCVA(Type, type);
    PTPCVA(Reference, reference);
    if (dimension) PTPIVA(Dimension, *dimension);
  }

  bool row(std::string_view parameter, std::string_view value) {
    PTPCVA(Parameter, parameter);
    PTPCVA(Value, value);
    return table_.record();
  }

  void printValues(const std::vector<std::string>& names, const std::vector<std::string>& values,
                   std::string_view undefined) {
    std::vector<bool> sensitive;
    if (PIFLSN(name_, sensitive) != Status::Ok) sensitive.clear();
    if (values.empty()) table_.record();  // a function without arguments
    for (std::size_t i = 0; i < values.size(); ++i) {
      const bool isGiven = !values[i].empty();
      if (isGiven) PTPCVA(Sensitive, i < sensitive.size() && sensitive[i] ? "On" : "Off");
      if (!row(i < names.size() ? names[i] : "", isGiven ? values[i] : undefined)) return;
    }
  }

  // ---- Distributions

  void printDistribution(const std::vector<std::string>& values) {
    DistributionOfVariable definition;
    (void)PIGEDV(name_, definition);
    begin("Distribution", definition.family, definition.dimension);
    std::vector<std::string> names;
    for (std::size_t i = 1; i <= values.size(); ++i)
      names.push_back(PIGEPN(variable_, static_cast<int>(i)));
    printValues(names, values, "Undefined");
    if (!table_.goesOn() || definition.dimension > 1) return;

    Distribution distribution;
    const bool isKnown = PIGECP(variable_, distribution, Report::Off) == Status::Ok;
    if (!isKnown && PIISCS(variable_)) {
      table_.space();
      return table_.centred("Cannot calculate computation parameters");
    }
    const auto known = isKnown ? std::optional(distribution) : std::nullopt;
    int extreme = 0;
    (void)PIEXTV(name_, extreme);
    printMoments(known, 0, definition);
    if (!isExtreme(extreme) || !table_.goesOn()) return;
    table_.space();
    PTPFTX(Type, "Extreme type distribution:", TextRoom::RestOfLine);
    PTPFTX(Parameter, textOfExtreme(extreme), TextRoom::RestOfLine);
    if (table_.record()) printMoments(known, extreme, definition);
  }

  // Those that are not among the inputs; of an extreme all.
  void printMoments(std::optional<Distribution> distribution, int extreme,
                    const DistributionOfVariable& definition) {
    struct Shown {
      Moment moment;
      int parameter;
    };
    constexpr Shown moments[] = {{Moment::Mean, parameter::mean},
                                 {Moment::Deviation, parameter::deviation},
                                 {Moment::Skewness, parameter::skewness},
                                 {Moment::Kurtosis, parameter::kurtosis},
                                 {Moment::Median, parameter::median}};
    if (distribution) DISATR(*distribution, extreme);
    std::string_view label =
        extreme == 0 ? "Calculated parameters:" : "Moments of extreme distribution:";
    for (const auto& [moment, parameter] : moments) {
      if (extreme == 0 && DISPPO(definition.sequence, parameter) > 0) continue;
      double value = 0;
      const bool isKnown = distribution && DISMOM(*distribution, moment, value) == Status::Ok;
      if (!label.empty()) {
        table_.space();
        PTPFTX(Type, label, TextRoom::RestOfLine);
        label = "";
      }
      if (!row(DISNAM(parameter), isKnown ? RPFMRL(value) : "not calculated")) return;
    }
  }

  // ---- The others

  void printFunction(const std::vector<std::string>& values) {
    FunctionOfVariable definition;
    (void)PIGEFV(name_, definition);
    begin("Function", definition.function, definition.dimension);
    printValues(argumentNamesOf(variable_), values, "* Undefined");
    if (!PIEXOB(ModelObject::Function, definition.function)) {
      table_.space();
      return table_.line("Function " + definition.function + " does not exist.");
    }
    FunctionShape shape;
    FunctionOptions options;
    if (!table_.goesOn() || describeFunctionOfVariable(variable_, shape) != Status::Ok ||
        shape.options.empty() || PIGEFO(variable_, options) != Status::Ok)
      return;
    std::string_view label = "Options:";
    for (std::size_t i = 0; i < shape.options.size() && i < options.size(); ++i) {
      PTPCVA(Reference, label);
      label = "";
      if (!row(shape.options[i].name, textOf(options[i], shape.options[i]))) return;
    }
  }

  void printGenerated() {
    std::string source;
    (void)PIGEGV(name_, source);
    begin("Generated Ds", PDGENA(variable_), 1);
    if (!row("Distrib. of", source)) return;
    int extreme = 0;
    if (PIEXTV(name_, extreme) == Status::Ok && isExtreme(extreme) &&
        !row("Extreme type", textOfExtreme(extreme)))
      return;
    printConditioning();
  }

  void printProbability() {
    ProbabilityAs as = ProbabilityAs::Probability;
    std::string event;
    (void)PIGEPV(name_, as, event);
    begin("Probability",
          as == ProbabilityAs::Probability      ? "Probability"
          : as == ProbabilityAs::LogProbability ? "Log Probabil"
                                                : "Reliability",
          1);
    if (row("Event", event.empty() ? "[Undefined]" : event)) printConditioning();
  }

  void printConditioning() {
    constexpr std::size_t inLine = 4;
    constexpr int slot = 13;
    std::vector<std::string> names;
    if (PIGECV(name_, names) != Status::Ok || names.empty()) return;
    table_.space(2);
    table_.line("Conditioning Variables:");
    table_.space();
    for (std::size_t i = 0; i < names.size(); i += inLine) {
      std::string text(4, ' ');
      for (std::size_t k = i; k < std::min(i + inLine, names.size()); ++k)
        text += padded(names[k], slot);
      table_.line(text);
      table_.space();
    }
  }

  ReportTable table_;
  std::string name_;
  int variable_ = noRecord;
};

}  // namespace

Status RPVARS(const std::vector<std::string>& variables) {
  PTNEWP();
  VariableReport report;
  return printNamed(ModelObject::Variable, variables, "There is no variable named:", report);
}

}  // namespace korvelt
