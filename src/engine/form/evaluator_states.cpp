#include "engine/form/evaluator_states.h"

#include <algorithm>

namespace korvelt {

Status EvaluatorStates::evaluate(Numbers v, Request request, std::span<const int> wanted,
                                 std::span<double> g, Matrix& dg) {
  if (!isPlaced_ || !std::ranges::equal(v, evaluator_.point().v)) {
    const Status status = evaluator_.evaluate(v, report_);
    isPlaced_ = status == Status::Ok;
    if (!isPlaced_) return status;
  }
  if (wanted.empty()) return Status::Ok;
  if (request != Request::Gradients) g[0] = evaluator_.limitState(0) - level_;
  return request == Request::Values ? Status::Ok : evaluator_.gradient(0, dg.column(0));
}

}  // namespace korvelt
