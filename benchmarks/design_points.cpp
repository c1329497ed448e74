// Searches for design points by all methods, on a curved limit state that costs next to nothing.
#include <benchmark/benchmark.h>

#include <cmath>

#include "engine/form/design_point.h"
#include "numerics/vectors.h"

using namespace korvelt;

namespace {

// 3 - alpha * v + 0.05 |v|^2, with unequal alpha
class CurvedState : public LimitStates {
 public:
  explicit CurvedState(int coordinates) {
    for (int i = 0; i < coordinates; ++i) alpha_.push_back(std::sqrt(i + 1.0));
    DSCAL(1 / DNRM2(alpha_), alpha_);
  }
  int coordinates() const override { return static_cast<int>(alpha_.size()); }
  int constraints() const override { return 1; }
  int equalities() const override { return 1; }
  Status evaluate(Numbers v, Request request, std::span<const int>, std::span<double> g,
                  Matrix& dg) override {
    if (request != Request::Gradients) g[0] = 3 - DDOT(alpha_, v) + 0.05 * DDOT(v, v);
    if (request == Request::Values) return Status::Ok;
    for (int i = 0; i < coordinates(); ++i) dg(i, 0) = 0.1 * v[i] - alpha_[i];
    return Status::Ok;
  }

 private:
  std::vector<double> alpha_;
};

void findPoint(benchmark::State& state, SearchMethod method) {
  CurvedState limitState(static_cast<int>(state.range(0)));
  SearchOptions options = standardOptions().plain;
  options.method = method;
  RunHistory history;
  DesignPoint point;
  for (auto _ : state) {
    const SearchStart start{.v = std::vector<double>(limitState.coordinates())};
    if (findDesignPoint(limitState, start, options, {}, history, point) != Status::Ok)
      return state.SkipWithError("not found");
  }
}

}  // namespace

BENCHMARK_CAPTURE(findPoint, Sqpal, SearchMethod::Sqpal)->Arg(3)->Arg(10)->Arg(100);
BENCHMARK_CAPTURE(findPoint, Sqp, SearchMethod::Sqp)->Arg(3)->Arg(10)->Arg(100);
BENCHMARK_CAPTURE(findPoint, Rfcir, SearchMethod::Rfcir)->Arg(3)->Arg(10)->Arg(100);
BENCHMARK_CAPTURE(findPoint, ResponseSurface, SearchMethod::ResponseSurface)->Arg(3)->Arg(10);
