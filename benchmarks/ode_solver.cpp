// One crack growth life: two equations from the first to the final crack size. A reliability
// analysis asks for thousands of them.
#include "numerics/ode_solver.h"

#include <benchmark/benchmark.h>

#include <array>
#include <cmath>

using namespace korvelt;

static void crackGrowth(benchmark::State& state) {
  OdeSolver solver;
  solver.options.task = OdeTask::ReachWithinLimit;
  solver.options.limit = 12;
  solver.options.mostSteps = 5000;
  const auto growth = [](double a, std::span<const double> c, std::span<double> slope) {
    slope[0] = 1 / (1e-3 * std::pow(3.14159265358979 * a, 1.5));
    slope[1] = c[1] / a;
    return Status::Ok;
  };
  for (auto _ : state) {
    std::array<double, 2> y = {0, 2};
    double t = 1;
    if (ODESOL(solver, OdeCall::Start, growth, y, t, 10) != OdeEnd::Done)
      state.SkipWithError("failed");
    benchmark::DoNotOptimize(y);
  }
  state.counters["functionCalls"] = solver.report().functionCalls;
}
BENCHMARK(crackGrowth);
