// Correlations between variables.
#include <algorithm>

#include "base/listing/report_table.h"
#include "base/messages.h"
#include "base/number_fields.h"
#include "base/text.h"
#include "engine/objects/correlations.h"
#include "enginedesk/reports/definition_reports.h"

namespace korvelt {
namespace {

enum Column { First = 1, Second, Input, Basic, Normalized };

class CorrelationReport {
 public:
  CorrelationReport()
      : table_(
            {.name = "CORREL",
             .header = {"CORRELATION"},
             .fields = {{"Variable 1", "First variable", FieldForm::Text, 12, 0, 0},
                        {"Variable 2", "Second variable", FieldForm::Text, 12, 0, 13},
                        {"Input", "Type of the input correlation", FieldForm::Text, 10, 0, 26},
                        {"Basic", "Basic correlation value", FieldForm::Text, 14, 0, 37},
                        {"Normalized", "Normalized correlation value", FieldForm::Text, 25, 0, 52}},
             .width = 82}) {
    table_.explainFields();
    table_.space(2);
    table_.box({"Correlations between variables"});
    table_.space();
    table_.headings();
  }

  // False: nothing more is printed.
  bool print(int first, const VariableCorrelation& correlation) {
    const int second = correlation.first == first ? correlation.second : correlation.first;
    CorrelationForms forms;
    if (!PIGECR(PDGENA(first), PDGENA(second), forms)) return table_.goesOn();
    const bool isBasic = forms.entered == CorrelationOf::Values;
    PTPCVA(First, first == last_ ? "" : PDGENA(first));
    PTPCVA(Second, PDGENA(second));
    PTPCVA(Input, isBasic ? "Basic" : "Normalized");
    if (forms.coefficient.isNumber()) {
      PTPCVA(Basic, shown(forms.ofValues));
      PTPCVA(Normalized, shown(forms.ofFractiles));
    } else {  // only its variable is known
      PTPCVA(isBasic ? Basic : Normalized, PIGEVC(forms.coefficient));
    }
    last_ = first;
    isEmpty_ = false;
    return table_.record();
  }

  Status finish(const std::vector<std::string>& variables) {
    if (isEmpty_ && variables.size() == 1 && table_.goesOn()) {
      PTPCVA(First, variables.front());
      PTPFTX(Second, "No correlations defined", TextRoom::RestOfLine);
      table_.record();
    } else if (isEmpty_) {
      table_.centred("Selected variables are uncorrelated");
    }
    table_.space();
    return table_.finish();
  }

 private:
  static std::string shown(const std::optional<double>& value) {
    return value ? fixedField(*value, 7, 4) : "Not calculated";
  }

  ReportTable table_;
  int last_ = noRecord;  // its name stands once
  bool isEmpty_ = true;
};

}  // namespace

Status RPCORR(const std::vector<std::string>& variables) {
  PTNEWP();
  std::vector<int> records;
  bool areVariables = true;
  for (const std::string& name : variables) {
    const int record = PDFIRE(ModelObject::Variable, name);
    if (record != noRecord) {
      records.push_back(record);
      continue;
    }
    say(Level::Note, name, "is not a variable");
    areVariables = false;
  }
  CorrelationReport report;
  const auto place = [&](int variable) { return std::ranges::find(records, variable); };
  for (auto first = records.begin(); first != records.end(); ++first) {
    for (const VariableCorrelation& each : correlationsOf(*first)) {
      const int other = each.first == *first ? each.second : each.first;
      const bool isWanted =
          variables.size() == 1 || (place(other) != records.end() && place(other) > first);
      if (isWanted && !report.print(*first, each)) return report.finish(variables);
    }
  }
  const Status status = report.finish(variables);
  return areVariables ? status : Status::Failed;
}

}  // namespace korvelt
