// Searches for the point of a curved limit state nearest to the origin, as an analysis makes them
// by the thousand: the optimisers' own time, since these functions cost next to nothing.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <cmath>

#include "engine/optim/sqp.h"
#include "engine/optim/sqpal.h"
#include "numerics/vectors.h"

using namespace korvelt;

template <typename Search>
static void findNearestPoint(benchmark::State& state) {
  const auto n = static_cast<std::size_t>(state.range(0));
  const BoundedProblem problem{std::vector<double>(n, 0.01), std::vector<double>(n, -25),
                               std::vector<double>(n, 25), 1, 1};
  Search search({.accuracy = 1e-7});
  for (auto _ : state) {
    search.start(problem);
    const Status status = minimise(search, [&](Request request, Iterate& at) {
      if (request == Request::Iteration) return Status::Ok;
      const double square = DDOT(at.x, at.x);
      at.f = square / 2;
      std::copy(at.x.begin(), at.x.end(), at.df.begin());
      at.g[0] = 3 + 0.05 * square;
      for (std::size_t i = 0; i < n; ++i) {
        const double weight = std::sqrt((i + 1.0) / static_cast<double>(n));
        at.g[0] -= weight * at.x[i];
        at.dg(static_cast<int>(i), 0) = 0.1 * at.x[i] - weight;
      }
      return Status::Ok;
    });
    if (status != Status::Ok || search.summary().end != OptimiserEnd::Converged)
      return state.SkipWithError("not converged");
  }
}
BENCHMARK_TEMPLATE(findNearestPoint, Sqpal)->Arg(3)->Arg(10)->Arg(100);
BENCHMARK_TEMPLATE(findNearestPoint, Sqp)->Arg(3)->Arg(10)->Arg(100);
