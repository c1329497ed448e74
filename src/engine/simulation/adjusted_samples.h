// Samples that are drawn where the engineer wants them: from a density that is assigned to a
// variable, or from its strata. Each carries the ratio of its true density to the one it was drawn
// from.
#pragma once

#include <string>
#include <vector>

#include "engine/evaluation/evaluator.h"

namespace korvelt {

class AdjustedSamples {
 public:
  // Strata that are given as values are found with all other variables at their medians.
  Status initialise(Evaluator& system);

  // Turns standard normal deviates into a sample. `logWeight` is the logarithm of its ratio.
  Status MCPTRF(Numbers deviates, std::span<double> sample, double& logWeight);

  // The same for a displacement from a point: all coordinates are drawn around it.
  Status displace(Numbers point, Numbers deviates, std::span<double> sample, double& logWeight);

  // Says after a run whose density was drawn from where the variable hardly ever is.
  void warn() const;

 private:
  struct Density {
    int v;
    std::string variable;
    Distribution distribution;
    double weights = 0;  // of all samples: the true density over this one
    int samples = 0;
  };
  struct Stratum {
    double weightBelow, weight;            // of the samples
    double probabilityBelow, probability;  // of the variable
  };
  struct Stratified {
    int v;
    std::vector<Stratum> strata;
    // Of a correlated variable: its fractile is the sum of these times the coordinates up to v.
    std::vector<double> factors;
  };

  static Status draw(Density& density, double deviate, double& value, double& logWeight);
  Status addStrata(Evaluator& system, int variable);
  static Status findFactors(Evaluator& system, const ModelVariable& variable, Stratified& added);

  std::vector<Density> densities_;
  std::vector<Stratified> stratified_;
};

}  // namespace korvelt
