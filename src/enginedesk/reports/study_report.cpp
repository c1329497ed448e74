// Parameter studies: a row for each step.
#include <algorithm>

#include "base/messages.h"
#include "base/number_fields.h"
#include "base/refusal.h"
#include "base/text.h"
#include "engine/results/queries.h"
#include "enginedesk/reports/result_reports.h"

namespace korvelt {
namespace {

bool isAbout(std::string_view part, std::string_view name) {
  return CsFindNc(part, name) != std::string_view::npos;
}

// Empty: in the exponent form of the table.
std::string written(StudiedItem kind, std::string_view name, double value) {
  if (kind == StudiedItem::Importance) return fixedField(value, 8, 1);
  if (isAbout("CoV-", name)) return fixedField(value, 8, 3);
  if (isAbout("Beta", name) || isAbout("Log", name)) return fixedField(value, 9, 4);
  if (isAbout("Skew", name) || isAbout("Kurt", name)) return fixedField(value, 9, 3);
  return {};
}

class StudyReport {
 public:
  StudyReport(const StoredResult& result, StudiedItem kind, std::string_view object,
              const StudyColumns& columns)
      : result_(result),
        kind_(kind),
        object_(object),
        columns_(columns),
        studies_(RPPSNM(result)),
        perBlock_(studies_.size() > 1 ? 4 : 5) {}

  Status print() const {
    PTNEWP();
    for (std::size_t first = 0; first < columns_.names.size(); first += perBlock_)
      if (const Status status = printBlock(first); status != Status::Ok || PTPEND()) return status;
    return Status::Ok;
  }

 private:
  static constexpr int step = 13;  // from column to column

  std::string nameOfValue(std::size_t study) const {
    return studies_.size() > 1 ? "Value" + std::to_string(study + 1) : "Value";
  }

  Status printBlock(std::size_t first) const {
    const std::size_t last = std::min(first + perBlock_, columns_.names.size());
    std::vector<PrintField> fields;
    const auto add = [&](std::string label, std::string explanation) {
      const int column = step * static_cast<int>(fields.size());
      fields.push_back(
          {std::move(label), std::move(explanation), FieldForm::Exponent, 12, 5, column});
    };
    for (std::size_t i = 0; i < studies_.size(); ++i) add(nameOfValue(i), "Parameter value");
    for (std::size_t i = first; i < last; ++i) add(columns_.names[i].substr(0, 12), "");
    // All blocks begin in the same column.
    const int width =
        step * static_cast<int>(studies_.size() + std::min(perBlock_, columns_.names.size())) - 1;
    ReportTable table(
        {.name = "PSIFTB",
         .header = {"PARAMETER STUDY RESULTS",
                    kind_ == StudiedItem::Importance ? "IMPORTANCE FACTORS" : "MAIN RESULTS"},
         .fields = std::move(fields),
         .width = width,
         .isPart = first > 0});
    if (first == 0) printHeading(table);
    explain(table, first, last, std::max(1, (RPLWID() - width) / 2));
    table.headings();
    for (std::size_t row = 0; row < columns_.rows.size(); ++row) {
      const std::vector<double> values = RPPSVL(result_.at(static_cast<int>(row) + 1));
      int field = 1;
      for (const double value : values) PTPDVA(field++, value);
      for (std::size_t i = first; i < last; ++i) put(field++, i, columns_.rows[row][i]);
      if (!table.record()) break;
    }
    table.space();
    return table.finish();
  }

  void printHeading(ReportTable& table) const {
    table.space();
    RPHDOT(table, result_, {.text = object_});
    table.space(2);
    std::string names = studies_[0];
    if (studies_.size() > 1) names += ", " + studies_[1];
    table.centred("Parameter study  :  " + names);
    table.space();
  }

  void explain(ReportTable& table, std::size_t first, std::size_t last, int column) const {
    const auto line = [&](std::string_view name, std::string_view meaning) {
      std::string text;
      placeText(text, column, name);
      placeText(text, column + step, ":");
      placeText(text, column + step + 2, meaning);
      table.line(text);
    };
    table.need(static_cast<int>(studies_.size() + last - first) + 4);
    table.space();
    for (std::size_t i = 0; i < studies_.size(); ++i) line(nameOfValue(i), studies_[i]);
    for (std::size_t i = first; i < last; ++i)
      line(columns_.names[i].substr(0, 12), RPPSLB(result_, kind_, columns_.names[i]));
    table.space(2);
  }

  void put(int field, std::size_t column, const std::optional<double>& value) const {
    if (!value) return PTPFTX(field, "  Undefined");
    const std::string text = written(kind_, columns_.names[column], *value);
    if (text.empty())
      PTPDVA(field, *value);
    else
      PTPFTX(field, text);
  }

  const StoredResult& result_;
  const StudiedItem kind_;
  const std::string object_;
  const StudyColumns& columns_;
  const std::vector<std::string> studies_;
  const std::size_t perBlock_;
};

}  // namespace

std::vector<double> importanceFactors(const StoredResult& result) {
  const TypeAndMethod what = PIGEAT(result);
  const auto method = static_cast<AnalysisMethod>(what.method);
  // These simulations start from a design point, and the factors are its own.
  const bool areOfPoint = method == AnalysisMethod::AxisOrthogonalSimulation ||
                          method == AnalysisMethod::DesignPointSimulation;
  const StoredPart part = areOfPoint ? result.part({.type = PartType::CutSet}) : result.ofMethod();
  const bool isRate = what.type == static_cast<int>(AnalysisType::CrossingRate);
  return part.values(isRate ? item::importanceOfRate : item::importance);
}

StudyColumns RPPSIF(const StoredResult& result, const std::vector<std::string>& variables) {
  StudyColumns columns{variables, {}};
  const std::vector<std::string> labels = result.common().values(item::importanceLabels);
  for (int step = 1; step <= RPNPSS(result); ++step) {
    const std::vector<double> factors = importanceFactors(result.at(step));
    auto& row = columns.rows.emplace_back(variables.size());
    for (std::size_t i = 0; i < variables.size(); ++i) {
      const auto at =
          static_cast<std::size_t>(std::ranges::find(labels, variables[i]) - labels.begin());
      if (at < std::min(labels.size(), factors.size())) row[i] = factors[at];
    }
  }
  return columns;
}

Status RPPSPR(const StoredResult& result, StudiedItem kind, std::string_view object,
              const StudyColumns& columns) {
  if (columns.rows.empty() || columns.names.empty()) return Status::Ok;
  if (static_cast<int>(columns.rows.size()) != RPNPSS(result))
    return refuseNow("The selected result has no such parameter study");
  return StudyReport(result, kind, object, columns).print();
}

}  // namespace korvelt
