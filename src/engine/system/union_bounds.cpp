#include "engine/system/union_bounds.h"

#include <algorithm>
#include <numeric>

namespace korvelt {
namespace {

using Parts = std::vector<int>;

// Ditlevsen's bounds, the parts in the order of their probabilities.
UnionBounds YBDORD(const Matrix& p) {
  Parts order(p.columns());
  std::iota(order.begin(), order.end(), 0);
  std::ranges::stable_sort(order, [&](int a, int b) { return p(a, a) > p(b, b); });
  UnionBounds bounds;
  for (auto part = order.begin(); part != order.end(); ++part) {
    double largest = 0, sum = 0;
    for (auto before = order.begin(); before != part; ++before) {
      largest = std::max(largest, p(*part, *before));
      sum += p(*part, *before);
    }
    bounds.upper += p(*part, *part) - largest;
    bounds.lower += std::max(0.0, p(*part, *part) - sum);
  }
  return bounds;
}

// Takes the part that adds most, as long as there is one that adds anything.
double YBKOUN(const Matrix& p) {
  const int n = p.columns();
  std::vector<double> gain;
  for (int i = 0; i < n; ++i) gain.push_back(p(i, i));
  double bound = 0;
  for (;;) {
    const auto best = std::ranges::max_element(gain);
    if (!(*best > 0)) return bound;
    bound += *best;
    const int part = static_cast<int>(best - gain.begin());
    *best = 0;
    for (int i = 0; i < n; ++i) gain[i] -= p(i, part);
  }
}

// All parts without those that take away more than they add.
double YBSUBS(const Matrix& p) {
  Parts left(p.columns());
  std::iota(left.begin(), left.end(), 0);
  const auto gain = [&](int part) {
    double sum = 2 * p(part, part);
    for (const int other : left) sum -= p(part, other);
    return sum;
  };
  for (;;) {
    const auto worst = std::ranges::min_element(left, {}, gain);
    if (worst == left.end() || gain(*worst) >= 0) break;
    left.erase(worst);
  }
  double bound = 0;
  for (const int part : left) bound += 0.5 * (p(part, part) + gain(part));
  return bound;
}

// Hunter's bound: each part but the first counts without what it shares with its neighbour in the
// largest spanning tree.
double YBHUNT(const Matrix& p) {
  const int n = p.columns();
  double bound = 0;
  std::vector<double> nearest(n, 0);
  std::vector<char> inTree(n, 0);
  for (int taken = 0; taken < n; ++taken) {
    int next = -1;
    for (int i = 0; i < n; ++i)
      if (!inTree[i] && (next < 0 || nearest[i] > nearest[next])) next = i;
    inTree[next] = 1;
    bound += p(next, next) - nearest[next];
    for (int i = 0; i < n; ++i) {
      auto& shared = nearest[i];
      shared = std::max(shared, p(i, next));
    }
  }
  return bound;
}

}  // namespace

UnionBounds YDTBOU(const Matrix& probabilities) {
  UnionBounds bounds = YBDORD(probabilities);
  if (probabilities.columns() <= 2) return {bounds.upper, bounds.upper};
  bounds.lower = std::max({bounds.lower, YBKOUN(probabilities), YBSUBS(probabilities)});
  bounds.upper = std::min(bounds.upper, YBHUNT(probabilities));
  return bounds;
}

}  // namespace korvelt
