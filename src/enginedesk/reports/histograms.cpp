#include "enginedesk/reports/histograms.h"

#include <algorithm>
#include <numeric>

#include "base/refusal.h"
#include "database/standard_settings.h"

namespace korvelt {
namespace {

constexpr int mostPoints = 499, mostColumnsOfFit = 499;

// Columns of one width, centred in the parts of a range.
ShownCurve emptyHistogram(Range range, int most) {
  const int columns = std::clamp(get(graphSettings.histogramColumns), 1, most);
  ShownCurve histogram{.type = CurveType::Histogram, .x = {}, .y = {}};
  histogram.width = (range.high - range.low) / columns;
  for (int i = 0; i < columns; ++i) histogram.x.push_back(range.low + (i + 0.5) * histogram.width);
  histogram.y.resize(histogram.x.size());
  return histogram;
}

Range widened(Range range) {
  if (range.low != range.high) return range;
  if (range.low < 0) return {2 * range.low, range.high};
  return {range.low, range.low > 0 ? 2 * range.low : 1};
}

// Without a few values that lie far from all others and would press these into one column.
Range withoutOutliers(std::span<const double> sorted) {
  const std::size_t few = sorted.size() / 20;
  const Range all{sorted.front(), sorted.back()};
  const Range most{sorted[few], sorted[sorted.size() - 1 - few]};
  const double far = 3 * most.width();
  const Range shown{all.low < most.low - far ? most.low : all.low,
                    all.high > most.high + far ? most.high : all.high};
  if (most.width() == 0 || shown == all) return all;
  say(Level::Note, "The histogram ends where 5 % of the values lie beyond it. They reach from",
      all.low, "to", all.high);
  return shown;
}

ShownCurve columnsOf(std::span<const double> sorted) {
  const Range range = widened(withoutOutliers(sorted));
  ShownCurve histogram = emptyHistogram(range, mostColumns);
  std::size_t column = 0;
  for (const double value : sorted) {
    if (value < range.low || value > range.high) continue;
    while (column + 1 < histogram.y.size() &&
           value > range.low + static_cast<double>(column + 1) * histogram.width)
      ++column;
    ++histogram.y[column];
  }
  for (double& count : histogram.y) count /= static_cast<double>(sorted.size()) * histogram.width;
  return histogram;
}

}  // namespace

ShownCurve RPSSPD(DistributionForm form, std::span<const double> sorted) {
  if (form == DistributionForm::Density) return columnsOf(sorted);
  ShownCurve points{.x = {}, .y = {}};
  const std::size_t count = sorted.size(), stride = (count - 1) / mostPoints + 1;
  const auto add = [&](std::size_t rank) {
    const auto above =
        static_cast<double>(form == DistributionForm::Distribution ? rank : count + 1 - rank);
    points.x.push_back(sorted[rank - 1]);
    points.y.push_back(above / static_cast<double>(count + 1));
  };
  for (std::size_t rank = 1; rank <= count; rank += stride) add(rank);
  if (count % 2 == 0 && points.x.size() < count) {
    if (points.x.size() == mostPoints) points.x.pop_back(), points.y.pop_back();
    add(count);
  }
  return points;
}

Status RPOBHG(std::span<const double> values, std::span<const double> frequencies,
              ShownCurve& histogram) {
  if (values.empty()) return refuseAt(Level::WarningInBox, "No observations. Cannot display.");
  if (values.front() == values.back())
    return refuseAt(Level::WarningInBox, "All observations are identical. Cannot display.");
  struct Group {  // of equal values
    double value, weight;
  };
  std::vector<Group> groups;
  for (std::size_t i = 0; i < values.size(); ++i) {
    if (groups.empty() || groups.back().value != values[i]) groups.push_back({values[i], 0});
    groups.back().weight += i < frequencies.size() ? frequencies[i] : 1;
  }
  double total = 0;
  for (const Group& group : groups) total += group.weight;

  const auto middle = [&](std::size_t i) { return (groups[i].value + groups[i + 1].value) / 2; };
  const std::size_t last = groups.size() - 1;
  const Range range{2 * groups[0].value - middle(0), 2 * groups[last].value - middle(last - 1)};
  ShownCurve made = emptyHistogram(range, mostColumnsOfFit);
  const auto spread = [&](double weight, double from, double to) {
    const double density = weight / total / (to - from);
    auto column = static_cast<std::size_t>(std::max(0.0, (from - range.low) / made.width));
    for (; column < made.y.size(); ++column) {
      const double start = range.low + static_cast<double>(column) * made.width;
      if (start >= to) break;
      const double overlap = std::min(to, start + made.width) - std::max(from, start);
      made.y[column] += density * std::max(0.0, overlap) / made.width;
    }
  };
  for (std::size_t i = 0; i < groups.size(); ++i) {
    const auto [value, weight] = groups[i];
    spread(weight / 2, i == 0 ? range.low : middle(i - 1), value);
    spread(weight / 2, value, i == last ? range.high : middle(i));
  }
  histogram = std::move(made);
  return Status::Ok;
}

}  // namespace korvelt
