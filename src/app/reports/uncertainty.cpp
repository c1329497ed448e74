#include "app/reports/uncertainty.h"

#include "app/parameters/definitions.h"
#include "app/parameters/values.h"
#include "app/tables/named_values.h"
#include "base/function_ref.h"
#include "base/listing/report_table.h"
#include "base/messages.h"
#include "base/number_fields.h"
#include "base/numbers.h"
#include "base/refusal.h"
#include "base/text.h"
#include "database/names.h"
#include "distributions/tables.h"

namespace korvelt {
namespace {

// Prints what `print` writes for each name.
Status printEach(const ReportLayout& layout, const std::vector<std::string>& names,
                 FunctionRef<void(ReportTable& table, const std::string& name)> print) {
  PTNEWP();
  ReportTable table(layout);
  table.begin();
  for (const std::string& name : names)
    if (table.goesOn()) print(table, name);
  table.line();
  return table.finish() == Status::Ok ? Status::Ok : failed("SDPPRI");
}

void writeRow(ReportTable& table, std::string_view first, std::string_view second,
              std::string_view third) {
  PTPCVA(1, first);
  PTPCVA(2, second);
  PTPCVA(3, third);
  table.record();
}

std::string initials(std::string_view text) { return CSEDIT(text, Edit::Initial); }

// "Beta, > 0.0 and < 1.0"
std::string distributionText(const ParameterDistribution& distribution) {
  const auto& [lower, upper] = distribution.bounds;
  std::string text(DISNAM(distribution.family));
  if (lower) text += ", > " + CSDBLT(*lower);
  if (upper) text += (lower ? " and < " : ", < ") + CSDBLT(*upper);
  return text;
}

// "Stdv = 0.1 or CoV = 0.200"
std::string levelText(double deviation, double cov) {
  std::string text = deviation > 0 ? "Stdv = " + CSDBLT(deviation) : "";
  if (cov > 0) {
    text += text.empty() ? "CoV = " : " or CoV = ";
    text += CsTrim(fixedField(cov, 6, 3));
  }
  return text;
}

void describe(ReportTable& table, int definition, const std::string& name) {
  const ParameterDistribution distribution = SDPDIS(definition);
  writeRow(table, name, "Description", SDPTXT(definition, DefinitionText::Description));
  const auto add = [&](std::string_view contents, const std::string& value) {
    writeRow(table, "", contents, value);
  };
  add("Distribution", distributionText(distribution));
  constexpr std::pair<Uncertainty, std::string_view> levels[] = {
      {Uncertainty::Low, "Low Unc."},
      {Uncertainty::Medium, "Medium Unc."},
      {Uncertainty::High, "High Unc."}};
  for (int i = 0; i < 3; ++i) {
    if (!SDPVLD(definition, levels[i].first)) continue;
    add(levels[i].second, levelText(distribution.levels.deviation[i], distribution.levels.cov[i]));
  }
  const ParameterNumbers numbers = SDPDEF(definition);
  const auto [uncertainty, number] = numbers.chosenUncertainty();
  add("Default", "Uncertainty: " + initials(optionName(uncertainty)) +
                     (number > 0 ? " " + CSDBLT(number) : ""));
  if (mayHaveSafetyLevel(definition)) {
    const bool isFractile = numbers.safetyLevel == SafetyLevel::Fractile;
    add("", "Safety level: " + initials(optionName(numbers.safetyLevel)) +
                (isFractile ? " at " : " ") + CSDBLT(numbers.safetyNumber()));
  }
  table.line();
}

// "Normal( Mean-StD: 1.5, 0.1)"
std::string valueText(int value) {
  const ParameterNumbers numbers = SDVVAL(value);
  if (numbers.uncertainty == Uncertainty::None) return CSDBLT(numbers.value) + " (no uncertainty)";
  if (numbers.uncertainty == Uncertainty::Variable) {
    const std::string variable = SDVTXT(value, ValueText::AssignedVariable);
    return (variable.empty() ? "deleted variable" : variable) + " (represented by Variable)";
  }
  DistributionInput input;
  if (SDPINS(definitionOf(value), numbers.value, numbers.chosenUncertainty(), input) != Status::Ok)
    return "";
  std::string text;
  for (const double each : input.values) text += (text.empty() ? " " : ", ") + CSDBLT(each);
  return std::string(DISNAM(input.family)) + "( " + std::string(DISNAM(input.sequence)) + ":" +
         text + ")";
}

// A row for each value that these names have.
Status printValues(const ReportLayout& layout, const std::vector<std::string>& names,
                   void (*print)(ReportTable& table, const std::string& name, int value)) {
  return printEach(layout, names, [&](ReportTable& table, const std::string& name) {
    const int value = valueNamed(name, Search::All);
    if (value != noRecord) return print(table, name, value);
    say(Level::Note, "Does not recognise parameter name:", name);
  });
}

}  // namespace

Status SDPPRI(const std::vector<std::string>& names, DefinitionPrint type) {
  static const ReportLayout overview{
      "SDPOVE",
      {"Stochastic Parameter Definition"},
      {{"Parameter", "Name of the parameter", FieldForm::Text, 29},
       {"Description", "Description of the parameter", FieldForm::Text, 32},
       {"Distribution", "Default distribution of the parameter", FieldForm::Text, 12}}};
  static const ReportLayout description{
      "SDPDES",
      {"Stochastic Parameter Definition"},
      {{"Parameter", "Name of the parameter", FieldForm::Text, 29},
       {"Content", "Contents of the parameter", FieldForm::Text, 12},
       {"Value", "Value of the contents", FieldForm::Text, 36}}};
  const bool isOverview = type == DefinitionPrint::Overview;
  return printEach(isOverview ? overview : description, names,
                   [&](ReportTable& table, const std::string& name) {
                     const int definition = DENOWN(DENAME(NameAction::Find, name, "SDP"));
                     if (definition == noRecord) {
                       line("Cannot print stochastic parameter named:", name);
                       line("It does not exist.");
                       MSGUSE(Level::Note);
                     } else if (isOverview) {
                       writeRow(table, name, SDPTXT(definition, DefinitionText::Description),
                                SDPTXT(definition, DefinitionText::Distribution));
                     } else {
                       describe(table, definition, name);
                     }
                   });
}

Status SDVPRU(const std::vector<std::string>& names) {
  static const ReportLayout layout{"SDVUNC",
                                   {"Stochastic Parameter Uncertainty"},
                                   {{"Parameter", "Name of the parameter", FieldForm::Text, 16},
                                    {"Type", "Uncertainty type", FieldForm::Text, 9},
                                    {"Value", "Value of the parameter", FieldForm::Text, 52}}};
  return printValues(layout, names, [](ReportTable& table, const std::string& name, int value) {
    const Uncertainty uncertainty = SDVVAL(value).uncertainty;
    writeRow(table, name,
             uncertainty == Uncertainty::Cov ? "CoV" : initials(optionName(uncertainty)),
             valueText(value));
  });
}

Status SDVPRS(const std::vector<std::string>& names) {
  static const ReportLayout layout{
      "SDVSAF",
      {"Stochastic Parameter Safety Level"},
      {{"Parameter", "Name of the parameter", FieldForm::Text, 16},
       {" Basic value", "Basic value (deterministic)", FieldForm::Exponent, 12, 5},
       {"Safety level", "Value at safety level (deterministic)", FieldForm::Exponent, 12, 5},
       {"Definition", "Definition of safety level", FieldForm::Text, 36}}};
  return printValues(layout, names, [](ReportTable& table, const std::string& name, int value) {
    const ParameterNumbers numbers = SDVVAL(value);
    const bool isFractile = numbers.safetyLevel == SafetyLevel::Fractile;
    PTPCVA(1, name);
    PTPDVA(2, numbers.value);
    PTPDVA(3, safeValue(value));
    PTPCVA(4, initials(optionName(numbers.safetyLevel)) +
                  (isFractile ? " at probability: " : ": ") + CSDBLT(numbers.safetyNumber()));
    table.record();
  });
}

}  // namespace korvelt
