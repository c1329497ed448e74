// Gradients by differences of values, for limit states whose own gradients are not to be used.
#pragma once

#include "engine/form/design_point.h"

namespace korvelt {

class DifferencedStates : public LimitStates {
 public:
  // One way or both ways; `step` is that of a coordinate of V.
  DifferencedStates(LimitStates& states, GradientMethod method, double step)
      : states_(states), method_(method), step_(step) {}

  int coordinates() const override { return states_.coordinates(); }
  int constraints() const override { return states_.constraints(); }
  int equalities() const override { return states_.equalities(); }
  Status evaluate(Numbers v, Request request, std::span<const int> wanted, std::span<double> g,
                  Matrix& dg) override;

 private:
  LimitStates& states_;
  GradientMethod method_;
  double step_;
  std::vector<double> shifted_, up_, down_;
  Matrix none_;
};

}  // namespace korvelt
