// What a directional simulation has found, and how it is stored.
#pragma once

#include "engine/simulation/direction_search.h"
#include "engine/simulation/directional.h"
#include "engine/simulation/running_slopes.h"

namespace korvelt {

// Of one event.
struct DirectionalEstimate {
  std::vector<double> values;  // the probability in each simulation
  double mean = 0;
  double squares = 0;  // of the distances from the mean, summed
  RunningSlopes byParameters, byMeans;

  void add(RaySums& sums, int directions);  // one simulation
  ProbabilityEstimate estimate() const;
  bool read(const StoredPart& part, int simulations);  // false: it is damaged

 private:
  void add(double value);
};

// How two events vary together, which are simulated in the same directions.
class CommonVariation {
 public:
  CommonVariation() = default;
  CommonVariation(Numbers events, Numbers conditions);
  void add(const DirectionalEstimate& event, const DirectionalEstimate& condition);

  double covariance() const;  // of the two mean probabilities
  ProbabilityEstimate ratio(const DirectionalEstimate& event,
                            const DirectionalEstimate& condition) const;

 private:
  void add(double event, double condition);
  double event_ = 0, condition_ = 0, products_ = 0;
  int count_ = 0;
};

class DirectionalStore {
 public:
  explicit DirectionalStore(Analysis& analysis) : analysis_(analysis) {}

  Status put(PartLevel level, const DirectionalEstimate& found,
             const DirectionSearch::Limits& limits, DirectionalResult& result) const;
  Status putConditional(const DirectionalEstimate& event, const DirectionalEstimate& condition,
                        const CommonVariation& together, DirectionalResult& result) const;

 private:
  // Derivatives of a probability with what is known of their accuracy.
  struct Slopes {
    std::vector<double> values, deviations, covariances;
    void put(ResultPart& part, const SlopeItems& items) const;
  };
  static Slopes slopesOf(const RunningSlopes& running, int simulations);
  void finish(ResultPart& part, const ProbabilityEstimate& estimate, const Slopes& byParameters,
              const Slopes& byMeans, DirectionalResult& result) const;

  Analysis& analysis_;
};

}  // namespace korvelt
