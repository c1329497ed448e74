// Derivatives of simulated moments by parameters of the model: each sample is evaluated again with
// the parameter moved, and sums are kept from which the derivatives follow.
#pragma once

#include <array>
#include <vector>

#include "engine/evaluation/analysis.h"
#include "engine/simulation/analysed_values.h"
#include "engine/simulation/sample_moments.h"

namespace korvelt {

class MomentSensitivities {
 public:
  explicit MomentSensitivities(Analysis& analysis);

  // To be called once, before samples. A parameter that cannot be moved has no derivatives.
  void findIncrements();

  // Adds the sample at which the system stands. Failed: it has no value with a moved parameter.
  Status MCDSNS(Numbers values, double condition);

  // Sums of small numbers keep their digits: values are taken from a shift, in units of a scale.
  // Changes both, and the sums with them.
  void MCDSHS(std::size_t coordinate, double shift, double scale);

  // The derivatives of one moment, all parameters of the first coordinate before those of the next.
  std::vector<double> MCDMOM(int moment, int count, std::span<const MomentEstimates> moments) const;

  void put(ResultPart& part) const;
  bool read(const StoredPart& part);  // false: the state is damaged

 private:
  struct Parameter {
    InputPlace place;
    std::vector<int> variables;  // those that move with it
    double increment = 0;
    bool isLost = false;  // it has no derivatives
  };
  using Sums = std::array<std::vector<double>, 4>;

  std::size_t at(std::size_t parameter, std::size_t coordinate) const {
    return coordinate * parameters_.size() + parameter;
  }
  Status add(std::size_t parameter, Numbers values, double condition);
  void lose(std::size_t parameter);

  Analysis& analysis_;
  Evaluator& system_;
  AnalysedValues analysed_;
  std::vector<Parameter> parameters_;
  std::vector<double> shift_, scale_;
  Sums sums_;
  ModelPoint point_;
  std::vector<double> moved_;
};

}  // namespace korvelt
