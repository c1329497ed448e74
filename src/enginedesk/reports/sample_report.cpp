// The values of a simulation as a distribution: at probabilities, or where given values lie.
#include <algorithm>
#include <cmath>

#include "distributions/standard_normal.h"
#include "engine/results/queries.h"
#include "enginedesk/reports/distribution_table.h"
#include "enginedesk/reports/result_reports.h"
#include "enginedesk/reports/simulated_values.h"

namespace korvelt {
namespace {

using Given = DistributionPoints::Given;
using Value = std::optional<double>;

// The value at each probability, and where others lie.
class SortedSample {
 public:
  explicit SortedSample(std::vector<double> values) : values_(std::move(values)) {}

  std::size_t size() const { return values_.size(); }

  // "< Sample" in place of a number where it would lie beyond the smallest value.
  void putFractile(int field, double probability, int line = 1) const {
    if (const Value value = RPSFRC(values_, probability))
      PTPDVA(field, *value, line);
    else
      PTPFTX(field, probability < 0.5 ? "< Sample" : "> Sample", TextRoom::Field, line);
  }
  Value fractile(double probability) const { return RPSFRC(values_, probability); }

  // The density between the two values around a probability.
  Value density(double probability) const {
    const auto above = static_cast<std::size_t>(rankAt(probability, size()));
    if (above < 1 || above >= size()) return {};
    const double distance = values_[above] - values_[above - 1];
    return distance > 0 ? Value(1 / (static_cast<double>(size() + 1) * distance)) : std::nullopt;
  }

  bool isBelow(double value) const { return values_.empty() || value < values_.front(); }
  bool isAbove(double value) const { return values_.empty() || value > values_.back(); }

  // The part of the sample up to a value that is neither.
  double partUpTo(double value) const {
    const auto next = std::ranges::upper_bound(values_, value);
    const auto rank = static_cast<double>(next - values_.begin());
    const double last = *(next - 1);
    const double part = next == values_.end() ? 0 : (value - last) / (*next - last);
    return (rank + part) / static_cast<double>(size() + 1);
  }

 private:
  std::vector<double> values_;
};

std::vector<double> probabilitiesOf(const DistributionPoints& points, std::size_t size) {
  std::vector<double> probabilities;
  switch (points.given) {
    case Given::UsualProbabilities:
      return {std::begin(usualProbabilities), std::end(usualProbabilities)};
    case Given::Probabilities:
      std::ranges::copy_if(points.points, std::back_inserter(probabilities), hasFractile);
      break;
    case Given::Samples:
      for (std::size_t rank = 1; rank <= size; ++rank)
        probabilities.push_back(static_cast<double>(rank) / static_cast<double>(size + 1));
      break;
    case Given::Steps:
      for (int i = 0; i < points.steps; ++i) {
        constexpr double widest = 4;
        const double z = points.steps == 1 ? 0 : 2 * widest * i / (points.steps - 1) - widest;
        probabilities.push_back(normalProbability(z));
      }
      break;
    case Given::Values:
      break;
  }
  return probabilities;
}

class SampleReport {
 public:
  SampleReport(const DistributionPoints& points, const std::vector<int>& coordinates,
               const StoredResult& result)
      : points_(points), result_(result), part_(result.ofMethod()) {
    const int count = RPNCOO(result);
    const auto names = RPOBNM(result, count);
    for (const int each : coordinates) {
      samples_.emplace_back(valuesOf(part_, item::sortedSimulations, each));
      names_.push_back(names && count > 1 ? names->coordinates[each - 1].substr(0, longestName)
                                          : "Fractile");
    }
  }

  Status print() const {
    const bool isSideBySide = samples_.size() > 1;
    ReportTable table(isSideBySide ? layoutOfSeveral() : layoutOfOne());
    table.explainFields();
    table.space(2);
    RPHDOT(table, result_);
    table.space(2);
    if (part_.value(item::simulations).value_or(0) == 0 || samples_.front().size() == 0) {
      table.centred("No simulations has been done");
      return table.finish();
    }
    table.headings();
    if (points_.given == Given::Values)
      printParts(table);
    else if (isSideBySide)
      printSeveral(table);
    else
      printOne(table);
    table.space();
    return table.finish();
  }

 private:
  static constexpr std::size_t longestName = 16;          // as wide as a column
  static constexpr int ofDistribution = 9, ofValue = 17;  // columns with the blank behind them

  ReportLayout layoutOfOne() const {
    ReportLayout layout = distributionLayout("SAMPLE", "SAMPLED DISTRIBUTION", points_.given);
    layout.isPart = false;
    layout.fields[0].label = names_[0];
    if (points_.given == Given::Values || points_.given == Given::Probabilities)
      layout.fields.pop_back();
    return layout;
  }

  std::size_t perLine() const {
    const auto room = static_cast<std::size_t>((RPLWID() - ofDistribution - 1) / ofValue);
    return std::min(samples_.size(), room);
  }

  // A line of each record for as many coordinates as fit side by side.
  ReportLayout layoutOfSeveral() const {
    ReportLayout layout{.name = "SAMPLE",
                        .header = {"SAMPLED DISTRIBUTION", titleOf(points_.given)},
                        .fields = {},
                        .width = ofDistribution + ofValue * static_cast<int>(perLine())};
    std::vector<std::vector<PrintField>> lines;
    for (std::size_t i = 0; i < names_.size(); ++i) {
      const bool isFirst = i == 0;
      if (i % perLine() == 0) {
        lines.push_back({{isFirst ? "Distr" : "", isFirst ? "Distribution function" : "Continue",
                          FieldForm::Fixed, 8, 6, 0}});
      }
      lines.back().push_back({names_[i], "Values or fractiles", FieldForm::Exponent, 16, 9,
                              ofDistribution + ofValue * static_cast<int>(i % perLine())});
    }
    layout.fields = std::move(lines.front());
    layout.furtherLines.assign(std::make_move_iterator(lines.begin() + 1),
                               std::make_move_iterator(lines.end()));
    return layout;
  }

  void printParts(ReportTable& table) const {
    const SortedSample& sample = samples_.front();
    for (const double value : points_.points) {
      PTPDVA(1, value);
      if (sample.isBelow(value)) {
        PTPFTX(2, "Frac<Sample");
      } else if (sample.isAbove(value)) {
        PTPFTX(2, "Frac>Sample");
      } else {
        const double part = sample.partUpTo(value);
        PTPDVA(2, part);
        PTPDVA(3, 1 - part);
      }
      if (!table.record()) return;
    }
  }

  void printOne(ReportTable& table) const {
    const SortedSample& sample = samples_.front();
    const bool hasDensity = points_.given != Given::Probabilities;
    Value last;
    for (const double probability : probabilitiesOf(points_, sample.size())) {
      const Value value = sample.fractile(probability);
      if (hasDensity && value && value == last) continue;  // it would only repeat the row
      last = value;
      sample.putFractile(1, probability);
      PTPDVA(2, probability);
      PTPDVA(3, 1 - probability);
      if (const Value density = sample.density(probability); hasDensity && density)
        PTPDVA(4, *density);
      else if (hasDensity)
        PTPFTX(4, "Undefined");
      if (!table.record()) return;
    }
  }

  void printSeveral(ReportTable& table) const {
    for (const double probability : probabilitiesOf(points_, samples_.front().size())) {
      PTPDVA(1, probability);
      for (std::size_t i = 0; i < samples_.size(); ++i) {
        samples_[i].putFractile(static_cast<int>(i % perLine()) + 2, probability,
                                static_cast<int>(i / perLine()) + 1);
      }
      if (!table.record()) return;
    }
  }

  const DistributionPoints& points_;
  const StoredResult& result_;
  const StoredPart part_;
  std::vector<SortedSample> samples_;  // of the chosen coordinates
  std::vector<std::string> names_;     // of their columns
};

}  // namespace

Status RPSAMP(const DistributionPoints& points, const std::vector<int>& coordinates,
              const StoredResult& result) {
  PTNEWP();
  return SampleReport(points, coordinates, result).print();
}

}  // namespace korvelt
