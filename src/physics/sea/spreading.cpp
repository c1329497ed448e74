#include "physics/sea/spreading.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <numeric>

#include "base/messages.h"
#include "numerics/angles.h"
#include "numerics/incomplete_beta.h"

namespace korvelt {

namespace {

using std::numbers::pi;

constexpr double tolerance = 0.01 * degree;

// The angle from `main`, between -180 and 180 degrees.
double relativeAngle(double angle, double main) { return std::remainder(angle - main, 2 * pi); }

// The integral of cos^power from 0 to `angle`, as a share of that from -90 to 90 degrees.
double cosineShare(double angle, double power) {
  const double sine = std::sin(angle), cosine = std::cos(angle);
  const LogTails shares = logIncompleteBeta(sine * sine, cosine * cosine, 0.5, (power + 1) / 2);
  return std::copysign(std::exp(shares.lower) / 2, angle);
}

}  // namespace

void cosineShares(std::span<const double> directions, double mainAngle, double power,
                  std::vector<double>& weights) {
  std::vector<std::pair<double, std::size_t>> ahead;
  for (std::size_t i = 0; i < directions.size(); ++i) {
    const double angle = relativeAngle(directions[i], mainAngle);
    if (std::abs(angle) < pi / 2 + tolerance) ahead.emplace_back(angle, i);
  }
  std::sort(ahead.begin(), ahead.end());

  weights.assign(directions.size(), 0);
  double from = -0.5;
  for (std::size_t i = 0; i < ahead.size(); ++i) {
    const bool last = i + 1 == ahead.size();
    const double to = last ? 0.5 : cosineShare((ahead[i].first + ahead[i + 1].first) / 2, power);
    weights[ahead[i].second] = to - from;
    from = to;
  }
}

void EFSPRD(std::span<const double> directions, int main, double power,
            std::vector<double>& weights) {
  cosineShares(directions, directions[main], power, weights);
}

Status EFDMAT(const WaveSpreading& spreading, std::span<const double> directions, int main,
              std::vector<double>& weights) {
  const bool table = spreading.kind == WaveSpreading::Kind::Table;
  const std::vector<double> relative = table ? spreading.directions : std::vector{0.0};
  const std::vector<double> shares = table ? spreading.weights : std::vector{1.0};
  const std::size_t entries =
      std::min(relative.size(), shares.size());  // equal, unless the model is damaged

  weights.assign(directions.size(), 0);
  std::size_t matches = 0;
  for (std::size_t j = 0; j < entries; ++j) {
    std::vector<std::size_t> same;  // 0 and 360 degrees may both be there
    for (std::size_t i = 0; i < directions.size(); ++i) {
      const double angle = directions[i] - directions[main];
      if (std::abs(relativeAngle(angle, relative[j])) < tolerance) same.push_back(i);
    }
    for (const std::size_t i : same) weights[i] += shares[j] / same.size();
    if (!same.empty()) ++matches;
  }
  const double sum = std::reduce(weights.begin(), weights.end());
  if (sum > 0)
    for (double& weight : weights) weight /= sum;
  if (matches == relative.size()) return Status::Ok;
  line("Error in correspondence relative and main wave directions");
  fill("Only $$$$ of $$$$ matches for main direction $$$$$F$$$", matches, relative.size(),
       directions[main] * degreesPerRadian);
  MSGUSE(Level::Warning);
  return Status::Failed;
}

}  // namespace korvelt
