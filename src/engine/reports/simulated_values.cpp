#include "engine/reports/simulated_values.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/reports/definition_reports.h"
#include "engine/reports/report_table.h"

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

std::vector<MomentsSoFar> RPDSIT(const StoredPart& part, int steps, int samples) {
  const std::vector<double> values = part.values(item::simulationValues);
  samples = std::min(samples, static_cast<int>(values.size()));
  const double shift = part.value(item::shiftAndScale, 1).value_or(0);
  double scale = part.value(item::shiftAndScale, 2).value_or(1);
  if (scale == 0) scale = 1;

  std::vector<MomentsSoFar> moments;
  std::array<double, 4> sums{};
  int count = 0, read = 0;
  for (int step = 1; step <= std::min(steps, samples); ++step) {
    const int end = step == steps
                        ? samples
                        : std::max(step, static_cast<int>(std::lround(
                                             step * (static_cast<double>(samples) / steps))));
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

std::optional<double> RPSFRC(const std::vector<double>& sorted, double probability) {
  const double n = static_cast<double>(sorted.size());
  const double rank = probability * (n + 1);
  if (!(rank >= 1)) return {};
  const auto below = static_cast<std::size_t>(rank);
  if (below < sorted.size()) {
    const double part = rank - static_cast<double>(below);
    return sorted[below - 1] + part * (sorted[below] - sorted[below - 1]);
  }
  const bool isLast = std::abs(probability - n / (n + 1)) <= std::numeric_limits<double>::epsilon();
  return isLast ? std::optional(sorted.back()) : std::nullopt;
}

int RPEMPD(const StoredPart& part) {
  ReportTable table({.name = "EMPDIS",
                     .header = {"DISTRIBUTION SIMULATION"},
                     .fields = {{"Fractile", "Calculated fractile", FieldForm::Exponent, 16, 9, 0},
                                {"Prob", "Probability", FieldForm::Fixed, 6, 3, 17}},
                     .width = 23,
                     .isPart = true});
  table.need(25);
  table.space(2);
  table.centred("Empirical Distribution");
  table.space();
  table.headings();
  const std::vector<double> sorted = part.values(item::sortedSimulations);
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
