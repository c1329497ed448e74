// Limit states that are written by hand, for searches without a model.
#pragma once

#include <functional>
#include <utility>
#include <vector>

#include "engine/form/design_point.h"

namespace korvelt {

class SampleStates : public LimitStates {
 public:
  // Gives a value and fills in its gradient.
  using State = std::function<double(Numbers v, std::span<double> slope)>;

  SampleStates(int coordinates, std::vector<State> states, int equalities = 1)
      : coordinates_(coordinates), equalities_(equalities), states_(std::move(states)) {}

  int coordinates() const override { return coordinates_; }
  int constraints() const override { return static_cast<int>(states_.size()); }
  int equalities() const override { return equalities_; }

  Status evaluate(Numbers v, Request request, std::span<const int> wanted, std::span<double> g,
                  Matrix& dg) override {
    last.assign(v.begin(), v.end());
    ++calls;
    if (answer) {
      if (const Status status = answer(v); status != Status::Ok) return status;
    }
    std::vector<double> slope(v.size());
    for (const int j : wanted) {
      const double value = states_[j](v, slope);
      if (request != Request::Gradients) g[j] = value;
      if (request == Request::Values) continue;
      std::copy(slope.begin(), slope.end(), dg.column(j).begin());
    }
    return Status::Ok;
  }

  std::vector<double> last;
  int calls = 0;
  std::function<Status(Numbers)> answer;  // what evaluations return; empty: always Ok

 private:
  int coordinates_, equalities_;
  std::vector<State> states_;
};

}  // namespace korvelt
