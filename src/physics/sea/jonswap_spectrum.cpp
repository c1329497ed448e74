#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <tuple>

#include "numerics/gauss_rules.h"
#include "physics/sea/response_moments.h"

namespace korvelt {

namespace {

struct GaussRule {
  std::array<double, 60> nodes, weights;
  GaussRule() { std::ignore = GAUSRL(WeightFunction::Legendre, nodes, weights); }
};

// The spectrum without its level and 1 / w^5, by k = w / peak.
double form(double k, const SpectrumShape& shape) {
  const double sigma = k < 1 ? shape.sigmaA : shape.sigmaB;
  const double distance = (k - 1) / sigma;
  return std::exp(std::log(shape.gamma) * std::exp(-distance * distance / 2) -
                  1.25 / (k * k * k * k));
}

}  // namespace

double JonswapSpectrum::operator()(double frequency) const {
  const double k = frequency / peak;
  return k < 0.1 ? 0 : level * form(k, shape) / std::pow(frequency, 5);
}

JonswapSpectrum EFSPEC(double tz, const SpectrumShape& shape) {
  static const GaussRule rule;
  // The integrals of form / k^5 and form / k^3: from 0.6 to 4 by the rule (below there is next to
  // nothing), then without the peak.
  double zeroth = 0.2 * -std::expm1(-1.25 / 256);
  double second = 0.031199211875597637;
  for (std::size_t i = 0; i < rule.nodes.size(); ++i) {
    const double k = 2.3 + 1.7 * rule.nodes[i];
    const double value = 1.7 * rule.weights[i] * form(k, shape) / (k * k * k);
    second += value;
    zeroth += value / (k * k);
  }
  // So that 4 sqrt(m0) = 1 and 2 pi sqrt(m0 / m2) = tz.
  const double peak = 2 * std::numbers::pi / tz * std::sqrt(zeroth / second);
  return {peak, std::pow(peak, 4) / (16 * zeroth), shape};
}

std::vector<double> jonswapGrid(std::span<const double> frequencies) {
  constexpr int steps = 200;
  std::vector<double> grid;
  if (frequencies.empty()) return grid;
  const double first = frequencies.front(), last = frequencies.back();
  for (int i = 0; i <= steps; ++i) grid.push_back(std::lerp(first, last, double(i) / steps));
  return grid;
}

void EFRSPC(std::span<const double> frequencies, std::span<const double> amplitudes,
            std::span<const double> grid, std::span<double> squares) {
  std::size_t next = 0;  // the first frequency that is not below the grid's
  for (std::size_t i = 0; i < grid.size(); ++i) {
    while (next < frequencies.size() && frequencies[next] < grid[i]) ++next;
    double amplitude = 0;  // outside the frequencies
    if (next < frequencies.size() && frequencies[next] == grid[i]) {
      amplitude = amplitudes[next];
    } else if (next > 0 && next < frequencies.size()) {
      amplitude = std::lerp(
          amplitudes[next - 1], amplitudes[next],
          (grid[i] - frequencies[next - 1]) / (frequencies[next] - frequencies[next - 1]));
    }
    squares[i] = amplitude * amplitude;
  }
}

void EFSMOM(std::span<const double> grid, const JonswapSpectrum& spectrum, MomentWeights& weights) {
  weights.m0.resize(grid.size());
  weights.m2.resize(grid.size());
  for (std::size_t i = 0; i < grid.size(); ++i) {
    const double width = (grid[std::min(i + 1, grid.size() - 1)] - grid[i == 0 ? 0 : i - 1]) / 2;
    weights.m0[i] = width * spectrum(grid[i]);
    weights.m2[i] = weights.m0[i] * grid[i] * grid[i];
  }
}

ResponseMoments MomentWeights::operator()(std::span<const double> squares) const {
  ResponseMoments moments;
  for (std::size_t i = 0; i < squares.size(); ++i) {
    moments.m0 += m0[i] * squares[i];
    moments.m2 += m2[i] * squares[i];
  }
  return moments;
}

}  // namespace korvelt
