#include <array>
#include <cmath>
#include <numbers>

#include "base/refusal.h"
#include "numerics/incomplete_gamma.h"
#include "numerics/special_functions.h"
#include "physics/sea/response_moments.h"

namespace korvelt {

namespace {

// With k = w / b^(1/n) and x = k^-n the spectrum is ~ k^-l exp(-x), and everything that is needed
// from it are its partial moments:
//
//   integral of n k^(p-l) exp(-k^-n) from 0 to k         = Gamma((l - 1 - p) / n, x)
//   integral of n k^(p-l) x^j exp(-k^-n) from k upwards  = gamma((l - 1 - p) / n + j, x)
struct Node {
  double k = 0;  // the first node is the origin, where there is no response
  double x = infinity;
  int index = -1;                 // of the frequency
  std::array<double, 5> below{};  // partial moments p = 0 to 4 up to here
};

using Moments = std::array<double, 3>;  // of one interval: p, p + 1 and p + 2

void addLine(const Node& a, const Node& b, const Moments& m, std::vector<double>& weights) {
  if (a.index >= 0) weights[a.index] += (b.k * m[0] - m[1]) / (b.k - a.k);
  weights[b.index] += (m[1] - a.k * m[0]) / (b.k - a.k);
}

// Adds the weights of a parabola through three nodes, times `share`.
void addParabola(const Node* nodes, const Moments& m, double share, std::vector<double>& weights) {
  for (int i = 0; i < 3; ++i) {
    if (nodes[i].index < 0) continue;
    const double k = nodes[i].k, a = nodes[(i + 1) % 3].k, b = nodes[(i + 2) % 3].k;
    weights[nodes[i].index] += share * (m[2] - (a + b) * m[1] + a * b * m[0]) / ((k - a) * (k - b));
  }
}

std::vector<Node> risingNodes(std::span<const double> frequencies, double scale, double n) {
  std::vector<Node> nodes(1);
  for (std::size_t i = 0; i < frequencies.size(); ++i) {
    const double k = frequencies[i] / scale;
    if (k > nodes.back().k) nodes.push_back({k, std::pow(k, -n), static_cast<int>(i), {}});
  }
  return nodes;
}

}  // namespace

Status GAMCAD(std::span<const double> frequencies, TransferInterpolation interpolation, double tz,
              double l, double n, MomentWeights& weights) {
  if (interpolation == TransferInterpolation::Cubic)
    return refuse(" QUBIC SPLINES IS NOT INCLUDED");
  if (!(l > 3 && n > 0 && tz > 0)) {
    return refuse(
        "A wave spectrum must have L above 3, a positive N and a positive period. They are", l, n,
        tz);
  }
  const double logGamma = DLNGAM((l - 1) / n);
  // b^(1/n), from the ratio of m2 and m0.
  const double scale = 2 * std::numbers::pi / tz * std::exp((logGamma - DLNGAM((l - 3) / n)) / 2);

  std::vector<Node> nodes = risingNodes(frequencies, scale, n);
  const int last = static_cast<int>(nodes.size()) - 1;
  const bool parabolas = interpolation == TransferInterpolation::Quadratic && last > 1;
  for (Node& node : nodes) {
    if (node.x > 700) continue;  // no energy up to here
    for (int p = 0; p < (parabolas ? 5 : 4); ++p) node.below[p] = DGAMIC((l - 1 - p) / n, node.x);
  }

  for (const int order : {0, 2}) {
    std::vector<double>& w = order == 0 ? weights.m0 : weights.m2;
    w.assign(frequencies.size(), 0);
    if (last == 0) continue;
    for (int i = 1; i <= last; ++i) {
      Moments m;
      for (int j = 0; j < 3; ++j) m[j] = nodes[i].below[order + j] - nodes[i - 1].below[order + j];
      if (!parabolas) {
        addLine(nodes[i - 1], nodes[i], m, w);
        continue;
      }
      // The mean of the parabolas that go on to the left and to the right.
      const double share = i > 1 && i < last ? 0.5 : 1;
      if (i > 1) addParabola(&nodes[i - 2], m, share, w);
      if (i < last) addParabola(&nodes[i - 1], m, share, w);
    }

    // Above the last frequency: c x, or c1 x + c2 x^2 through the last two.
    const double exponent = (l - 1 - order) / n;
    const double end = nodes[last].x;
    const double first = DGAMI(exponent + 1, end);
    if (parabolas) {
      const double before = nodes[last - 1].x;
      const double second = DGAMI(exponent + 2, end);
      w[nodes[last].index] += (second - before * first) / (end * (end - before));
      w[nodes[last - 1].index] += (second - end * first) / (before * (before - end));
    } else {
      w[nodes[last].index] += first / end;
    }
    const double factor = std::pow(scale, order) * std::exp(-logGamma) / 16;
    for (double& weight : w) weight *= factor;
  }
  return Status::Ok;
}

}  // namespace korvelt
