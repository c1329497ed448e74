#include "engine/form/differenced_states.h"

namespace korvelt {

Status DifferencedStates::evaluate(Numbers v, Request request, std::span<const int> wanted,
                                   std::span<double> g, Matrix& dg) {
  if (request != Request::Gradients) {
    const Status status = states_.evaluate(v, Request::Values, wanted, g, none_);
    if (status != Status::Ok || request == Request::Values) return status;
  }
  shifted_.assign(v.begin(), v.end());
  up_.resize(g.size());
  down_.assign(g.begin(), g.end());
  for (std::size_t i = 0; i < v.size(); ++i) {
    // The step as the numbers have it, not as it was meant.
    shifted_[i] = v[i] + step_;
    double width = shifted_[i] - v[i];
    Status status = states_.evaluate(shifted_, Request::Values, wanted, up_, none_);
    if (status != Status::Ok) return status;
    if (method_ == GradientMethod::TwoWay) {
      shifted_[i] = v[i] - step_;
      width += v[i] - shifted_[i];
      status = states_.evaluate(shifted_, Request::Values, wanted, down_, none_);
      if (status != Status::Ok) return status;
    }
    shifted_[i] = v[i];
    for (const int j : wanted) dg(static_cast<int>(i), j) = (up_[j] - down_[j]) / width;
  }
  return Status::Ok;
}

}  // namespace korvelt
