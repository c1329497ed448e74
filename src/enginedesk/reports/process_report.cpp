// Distributions of a variable along a discrete process.
#include <array>

#include "base/numbers.h"
#include "base/text.h"
#include "enginedesk/reports/moment_table.h"
#include "enginedesk/reports/result_reports.h"
#include "enginedesk/reports/result_tables.h"

namespace korvelt {
namespace {

using Items = std::array<const ResultItem<double>*, 4>;
constexpr Items momentItems{&item::mean, &item::deviation, &item::skewness, &item::kurtosis};
constexpr Items slopeItems{&item::sensitivityMean, &item::sensitivityDeviation,
                           &item::sensitivitySkewness, &item::sensitivityKurtosis};

class ProcessReport {
 public:
  ProcessReport(ReportPart what, const StoredResult& result)
      : what_(what),
        result_(result),
        part_(result.ofMethod()),
        common_(result.common()),
        times_(part_.values(item::processTimes)),
        inputs_(sensitivityInputs(result)) {
    const std::size_t dimension =
        times_.empty() ? 0 : part_.values(item::mean).size() / times_.size();
    const auto names = RPOBNM(result, static_cast<int>(dimension));
    const int variable = part_.value(item::topVariable).value_or(1);
    const std::string name = common_.value(item::variableName, variable).value_or("");
    for (std::size_t i = 0; i < dimension; ++i) {
      const bool isNamed = names && i < names->coordinates.size();
      titles_.push_back(dimension == 1 ? name
                        : isNamed      ? names->coordinates[i]
                                       : name + "  Coordinate " + std::to_string(i + 1));
    }
  }

  Status print(bool continuesSeries) const {
    if (what_ == ReportPart::Importance) return Status::Ok;
    if (!continuesSeries) PTNEWP();
    ReportTable table(momentLayout("DPTBL", {"Time", "Time Point", FieldForm::Fixed, 12, 5}, what_,
                                   continuesSeries));
    if (what_ == ReportPart::All) table.explainFields();
    table.space();
    RPHDOT(table, result_);
    table.space();
    const int courses = part_.value(item::simulations).value_or(0);
    if (courses == 0 || times_.empty()) {
      table.centred("No simulations has been done");
      return table.finish();
    }
    if (what_ != ReportPart::Sensitivity) {
      table.centred("Final results after " + std::to_string(courses) + " simulations");
      const std::size_t first = what_ == ReportPart::Summary ? times_.size() - 1 : 0;
      printRows(table, momentItems, 0, first);
    }
    if (what_ != ReportPart::Summary) printSensitivities(table);
    return table.finish();
  }

 private:
  // One row for each time; `block` is that of a sensitivity parameter.
  void printRows(ReportTable& table, const Items& items, std::size_t block,
                 std::size_t first) const {
    std::array<std::vector<double>, 4> values;
    for (std::size_t k = 0; k < items.size(); ++k) values[k] = part_.values(*items[k]);
    const std::size_t dimension = titles_.size();
    for (std::size_t coordinate = 0; coordinate < dimension; ++coordinate) {
      table.space();
      table.line(titles_[coordinate]);
      table.headings();
      for (std::size_t point = first; point < times_.size(); ++point) {
        const std::size_t place = (block * times_.size() + point) * dimension + coordinate;
        PTPDVA(1, times_[point]);
        for (std::size_t k = 0; k < items.size(); ++k) {
          putNumber(static_cast<int>(k) + 2,
                    place < values[k].size() ? defined(values[k][place]) : std::nullopt);
        }
        if (!table.record()) return;
      }
    }
    table.space();
  }

  void printSensitivities(ReportTable& table) const {
    if (part_.value(item::hasSensitivities).value_or(0) == 0) return;
    const std::vector<std::string> names = common_.values(item::sensitivityVariable);
    for (std::size_t i = 0; i < names.size() && table.goesOn(); ++i) {
      const int place = static_cast<int>(i) + 1;
      const std::string type = common_.value(item::sensitivityVariableType, place).value_or("");
      const std::string value = i < inputs_.size() ? asText(inputs_[i]) : "";
      table.space();
      if (type == "Constant") {
        table.line("Parametric sensitivity for " + names[i] + "   Value: " + value);
      } else {
        table.line("Parametric sensitivity for " + names[i] + "-" + type);
        table.line("           parameter       " +
                   common_.value(item::sensitivityParameter, place).value_or("") +
                   ", Value: " + value);
      }
      printRows(table, slopeItems, i, 0);
    }
  }

  const ReportPart what_;
  const StoredResult& result_;
  const StoredPart part_, common_;
  const std::vector<double> times_, inputs_;  // inputs by which there are sensitivities
  std::vector<std::string> titles_;           // of the coordinates
};

}  // namespace

Status RPDPRS(ReportPart what, const StoredResult& result, bool continuesSeries) {
  return ProcessReport(what, result).print(continuesSeries);
}

}  // namespace korvelt
