#include "enginedesk/reports/simulated_values.h"

#include <algorithm>
#include <cmath>

#include "base/listing/report_table.h"
#include "enginedesk/reports/definition_reports.h"

namespace korvelt {

// The estimators without bias for normal samples.
SampleMoments RPMOMS(int count, const std::array<double, 4>& sums) {
  SampleMoments moments;
  if (count < 1) return moments;
  const double n = count, m = sums[0] / n;
  moments.mean = m;
  if (count < 2) return moments;
  const double variance = (sums[1] / n - m * m) * n / (n - 1);
  const double s = variance > 0 ? std::sqrt(variance) : 0;
  moments.deviation = s;
  if (count < 3 || s <= 0) return moments;
  const double third = sums[2] / n - (3 * sums[1] / n - 2 * m * m) * m;
  moments.skewness = third / (s * s * s) * (n / (n - 1)) * (n / (n - 2));
  if (count < 4) return moments;
  const double fourth = sums[3] / n - (4 * sums[2] / n - (6 * sums[1] / n - 3 * m * m) * m) * m;
  const double scaled =
      fourth / (variance * variance) * n / (n - 1) * n / (n - 2) * (n + 1) / (n - 3);
  moments.kurtosis = scaled - 3 * (3 * n - 5) / (n - 2) / (n - 3);
  return moments;
}

std::vector<double> valuesOf(const StoredPart& part, const ResultItem<double>& item,
                             int coordinate) {
  const std::vector<double> all = part.values(item);
  const auto count =
      static_cast<std::size_t>(std::max(1, part.value(item::coordinates).value_or(1)));
  if (count == 1) return all;
  std::vector<double> values;
  for (std::size_t i = coordinate - 1; i < all.size(); i += count) values.push_back(all[i]);
  return values;
}

int samplesUntil(int step, int steps, int samples) {
  if (step == steps) return samples;
  return std::max(step, static_cast<int>(std::lround(static_cast<double>(step) * samples / steps)));
}

std::vector<MomentsSoFar> RPDSIT(const StoredPart& part, int coordinate, int steps) {
  const std::vector<double> values = valuesOf(part, item::simulationValues, coordinate);
  const int samples = static_cast<int>(values.size());
  const int coordinates = part.value(item::coordinates).value_or(1);
  const double shift = part.value(item::shiftAndScale, coordinate).value_or(0);
  double scale = part.value(item::shiftAndScale, coordinates + coordinate).value_or(1);
  if (scale == 0) scale = 1;

  std::vector<MomentsSoFar> moments;
  std::array<double, 4> sums{};
  int count = 0, read = 0;
  for (int step = 1; step <= std::min(steps, samples); ++step) {
    const int end = samplesUntil(step, steps, samples);
    for (; read < end; ++read) {
      const double value = values[read];
      if (value == undefinedNumber) continue;
      ++count;
      const double z = (value - shift) / scale;
      double power = 1;
      for (double& sum : sums) sum += power *= z;
    }
    MomentsSoFar& made = moments.emplace_back(MomentsSoFar{RPMOMS(count, sums), end});
    if (made.mean) *made.mean = *made.mean * scale + shift;
    if (made.deviation) *made.deviation *= scale;
  }
  return moments;
}

double rankAt(double probability, std::size_t count) {
  const double rank = probability * static_cast<double>(count + 1), whole = std::round(rank);
  constexpr double rounding = 1e-9;
  return std::abs(rank - whole) < rounding ? whole : rank;
}

std::optional<double> RPSFRC(const std::vector<double>& sorted, double probability) {
  const double rank = rankAt(probability, sorted.size());
  if (!(rank >= 1 && rank <= static_cast<double>(sorted.size()))) return {};
  const auto below = static_cast<std::size_t>(rank);
  if (below == sorted.size()) return sorted.back();
  const double part = rank - static_cast<double>(below);
  return sorted[below - 1] + part * (sorted[below] - sorted[below - 1]);
}

Status RPEMPD(const StoredPart& part, int coordinate, const std::string& name) {
  ReportTable table({.name = "EMPDIS",
                     .header = {"DISTRIBUTION SIMULATION"},
                     .fields = {{"Fractile", "Calculated fractile", FieldForm::Exponent, 16, 9, 0},
                                {"Prob", "Probability", FieldForm::Fixed, 6, 3, 17}},
                     .width = 23,
                     .isPart = true});
  table.need(25);
  table.space(2);
  table.centred(name.empty() ? "Empirical Distribution" : "Empirical Distribution of " + name);
  table.space();
  table.headings();
  const std::vector<double> sorted = valuesOf(part, item::sortedSimulations, coordinate);
  for (const double probability : usualProbabilities) {
    const auto value = RPSFRC(sorted, probability);
    if (!value) continue;
    PTPDVA(1, *value);
    PTPDVA(2, probability);
    if (!table.record()) break;
  }
  table.space();
  return table.finish();
}

}  // namespace korvelt
