// Derivatives of a simulated probability: the mean over all simulations, its standard deviation,
// and how it varies together with the probability.
#pragma once

#include <vector>

#include "engine/basis/run_history.h"
#include "engine/results/result_parts.h"

namespace korvelt {

// The items under which results keep them.
struct SlopeItems {
  const ResultItem<double>&mean, &deviation, &covariance;
};
inline constexpr SlopeItems slopesByParameters{item::sensitivityProbability,
                                               item::deviationOfSensitivityProbability,
                                               item::covarianceOfSensitivity};
inline constexpr SlopeItems slopesByMeans{item::byMeans, item::deviationByMeans,
                                          item::covarianceByMeans};

class RunningSlopes {
 public:
  explicit RunningSlopes(std::size_t count = 0) : mean(count), squares_(count), products_(count) {}

  // One simulation, the k-th: its derivatives, and by how much its probability lies above the mean
  // of all up to it.
  void add(int k, Numbers values, double aboveMean);

  double deviation(std::size_t i, int simulations) const;   // of the mean
  double covariance(std::size_t i, int simulations) const;  // with the mean probability

  void tell(RunHistory& history, std::string_view title, int simulations) const;

  bool read(const StoredPart& part, const SlopeItems& items, int simulations);

  std::vector<double> mean;

 private:
  std::vector<double> squares_, products_;  // of the distances from the means, summed
};

}  // namespace korvelt
