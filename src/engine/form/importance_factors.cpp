#include "engine/form/importance_factors.h"

#include <algorithm>
#include <cmath>

namespace korvelt {

ImportanceFactors DBTOIM(Numbers alpha, const std::vector<int>& groups, Numbers deviations) {
  struct Share {
    double square = 0;    // of its coordinates, added up
    double variance = 0;  // of `square`
  };
  const bool isEstimate = !deviations.empty();
  std::vector<Share> shares, grouped;
  if (!groups.empty()) grouped.resize(std::ranges::max(groups));
  Share all;
  for (std::size_t i = 0; i < alpha.size(); ++i) {
    const int group = i < groups.size() ? groups[i] : 0;
    Share& share = group > 0 ? grouped[group - 1] : shares.emplace_back();
    const double square = alpha[i] * alpha[i];
    const double variance = isEstimate ? 4 * deviations[i] * deviations[i] * square : 0;
    share.square += square;
    share.variance += variance;
    all.square += square;
    all.variance += variance;
  }
  if (!(all.square > 0)) return {};
  shares.insert(shares.end(), grouped.begin(), grouped.end());
  if (shares.size() == 1) return {{100}, std::vector<double>(isEstimate ? 1 : 0, 0)};

  ImportanceFactors factors;
  for (const Share& share : shares) {
    const double part = share.square / all.square;
    factors.percent.push_back(100 * part);
    if (!isEstimate) continue;
    const double variance = part * part * all.variance + (1 - 2 * part) * share.variance;
    factors.deviations.push_back(100 * std::sqrt(std::max(0.0, variance)) / all.square);
  }
  return factors;
}

}  // namespace korvelt
