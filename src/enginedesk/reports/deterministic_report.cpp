// The point that the engineer has chosen, and the events there.
#include "distributions/standard_normal.h"
#include "engine/results/queries.h"
#include "enginedesk/reports/result_reports.h"

namespace korvelt {
namespace {

class PointReport {
 public:
  PointReport(ReportPart what, const StoredResult& result)
      : isSummary_(what == ReportPart::Summary),
        common_(result.common()),
        part_(result.part({.type = PartType::Deterministic})),
        table_({.name = "DETTBL",
                .header = {"DETERMINISTIC ANALYSIS"},
                .fields = {{"Result", "Type of result", FieldForm::Text, 9, 0, 0},
                           {"Name", "Name of Event or Variable", FieldForm::Text, 12, 0, 13},
                           {"Type", "Type of Event or Variable", FieldForm::Text, 12, 0, 26},
                           {" Value", "Calculation point", FieldForm::Exponent, 16, 9, 39},
                           {"V-space", "Corresponding V-space point", FieldForm::Fixed, 8, 4, 56},
                           {"Prob", "Corresponding probability: DistributionFunction(Value)",
                            FieldForm::Fixed, 8, 6, 65}},
                .width = 75}) {
    table_.explainFields();
    table_.need(10);
    table_.space(2);
    RPHDOT(table_, result);
    table_.space();
    table_.headings();
  }

  Status print() {
    const bool hasEvents = common_.value(item::eventOrVariable) == "EVENT";
    if (hasEvents) printEvents();
    if (!isSummary_) {
      printVariables();
    } else if (!hasEvents) {
      const int top = part_.value(item::topVariableNumber).value_or(0);
      printVariable(top, part_.values(item::topVariableValues), "Variable:");
    }
    return table_.finish();
  }

 private:
  // Compound events stand behind the single ones.
  void printEvents() {
    const int singles = common_.value(item::singleEvents).value_or(0);
    const int compounds = common_.value(item::compoundEvents).value_or(0);
    std::string_view label = "Event:";
    for (int i = 1; i <= compounds; ++i) {
      const std::string type = common_.value(item::compoundEventType, i).value_or("");
      const bool isEquality = type == "Single" && isEqualityAt(1);
      printEvent(label, common_.value(item::compoundEventName, i).value_or(""), type, singles + i,
                 isEquality);
      label = "";
      if (isSummary_) return;
    }
    for (int i = 1; i <= singles; ++i) {
      printEvent(label, common_.value(item::singleEventName, i).value_or(""), "Single", i,
                 isEqualityAt(i));
      label = "";
      if (isSummary_) return;
    }
  }

  bool isEqualityAt(int single) const {
    constexpr int equality = 2;
    return common_.value(item::singleEventRelation, single) == equality;
  }

  void printEvent(std::string_view label, std::string_view name, std::string_view type, int place,
                  bool isEquality) {
    const auto value = part_.value(item::eventValues, place);
    if (!value || !table_.goesOn()) return;
    PTPCVA(1, label);
    PTPCVA(2, name);
    PTPCVA(3, type);
    PTPDVA(4, *value);
    const bool occurs = isEquality ? *value == 0 : *value < 0;
    PTPFTX(6, occurs ? "  True" : "  False");
    table_.record();
  }

  // The last ones first: that is what was asked for, and then what it depends on.
  void printVariables() {
    const std::vector<int> variables = part_.values(item::pointVariableNumbers);
    const std::vector<double> z = part_.values(item::pointZ);
    std::string_view label = "Variable:";
    for (auto each = variables.rbegin(); each != variables.rend() && table_.goesOn(); ++each) {
      const int first = common_.value(item::firstZ, *each).value_or(0);
      const int dimension = common_.value(item::variableDimension, *each).value_or(1);
      if (first < 1 || dimension < 0 || std::int64_t{first} - 1 + dimension > std::ssize(z))
        continue;
      const auto begin = z.begin() + first - 1;
      printVariable(*each, {begin, begin + dimension}, label);
      label = "";
    }
  }

  void printVariable(int variable, const std::vector<double>& values, std::string_view label) {
    PTPCVA(1, label);
    PTPCVA(2, common_.value(item::variableName, variable).value_or(""));
    PTPCVA(3, common_.value(item::variableType, variable).value_or(""));
    const int firstV = common_.value(item::firstV, variable).value_or(0);
    for (std::size_t i = 0; i < values.size(); ++i) {
      PTPDVA(4, values[i]);
      if (firstV > 0) {
        if (const auto v = part_.value(item::pointV, firstV + static_cast<int>(i))) {
          PTPDVA(5, *v);
          PTPDVA(6, normalProbability(*v));
        }
      }
      if (!table_.record()) return;
    }
  }

  const bool isSummary_;
  const StoredPart common_, part_;
  ReportTable table_;
};

}  // namespace

Status RPDETM(ReportPart what, const StoredResult& result) {
  return PointReport(what, result).print();
}

}  // namespace korvelt
