// One value at a time, as the limit state needs them.
#include <benchmark/benchmark.h>

#include <array>
#include <random>
#include <vector>

#include "distributions/distribution.h"
#include "distributions/families.h"
#include "numerics/incomplete_beta.h"
#include "numerics/incomplete_gamma.h"

using namespace korvelt;

namespace {

const std::vector<double>& fractiles() {
  static const std::vector<double> values = [] {
    std::mt19937_64 generator(1);
    std::normal_distribution<double> normal;
    std::vector<double> z(1 << 16);
    for (double& value : z) value = normal(generator);
    return z;
  }();
  return values;
}

// Calls `function` for one fractile after the other.
template <typename Function>
void each(benchmark::State& state, Function function) {
  const std::vector<double>& z = fractiles();
  std::size_t i = 0;
  for (auto _ : state) {
    benchmark::DoNotOptimize(function(z[i]));
    i = (i + 1) % z.size();
  }
}

void logNormalProbability(benchmark::State& state) {
  each(state, [](double z) { return DISLNP(z); });
}
BENCHMARK(logNormalProbability);

void fractileOfLogProbability(benchmark::State& state) {
  each(state, [](double z) { return DISLNI(-0.7 - z * z); });
}
BENCHMARK(fractileOfLogProbability);

void doubleLogarithm(benchmark::State& state) {
  each(state, [](double z) { return DISLLP(z); });
}
BENCHMARK(doubleLogarithm);

void incompleteGamma(benchmark::State& state) {
  each(state, [](double z) { return logIncompleteGamma(2.5, 2.5 + std::abs(z)).lower; });
}
BENCHMARK(incompleteGamma);

void incompleteBeta(benchmark::State& state) {
  each(state, [](double z) {
    const double x = 0.5 + 0.1 * z;
    return x > 0 && x < 1 ? logIncompleteBeta(x, 1 - x, 2, 3).lower : 0;
  });
}
BENCHMARK(incompleteBeta);

// What a variable costs whose parameters are random themselves.
void makeDistribution(benchmark::State& state) {
  Distribution load;
  each(state, [&](double z) {
    return DISPAR(family::normal, sequence::meanCoV, std::array{10 + z, 0.2}, load, Report::Off);
  });
}
BENCHMARK(makeDistribution);

// The road from a standard normal fractile to a value, with the least family behind it.
void valueFromFractile(benchmark::State& state) {
  Distribution load;
  if (DISPAR(family::normal, sequence::meanCoV, std::array{10.0, 0.2}, load) != Status::Ok) return;
  each(state, [&](double z) {
    double x = 0;
    return DISVTZ(load, z, x, Report::Off) == Status::Ok ? x : 0;
  });
}
BENCHMARK(valueFromFractile);

// A value from its fractile, through the family's own routine.
template <std::size_t n>
void value(benchmark::State& state, ValueRoutine* routine, std::array<double, n> parameters) {
  each(state, [&](double z) {
    double x = 0;
    return routine(parameters, z, x) == ValuePlace::Inside ? x : 0;
  });
}
BENCHMARK_CAPTURE(value, lognormal, LGNVTZ, std::array{0.5, 0.5, 0.0});
BENCHMARK_CAPTURE(value, weibull, WBLVTZ, std::array{1.0, 2.0, 0.0});
BENCHMARK_CAPTURE(value, gumbel, GUMVTZ, std::array{1.0, 2.0});
BENCHMARK_CAPTURE(value, truncatedNormal, TRNVTZ, std::array{1.0, 2.0, 0.0, 9.0});
BENCHMARK_CAPTURE(value, gamma, GAMVTZ, std::array{2.5, 1.0, 0.0});
BENCHMARK_CAPTURE(value, beta, BETVTZ, std::array{2.0, 5.0, 0.0, 1.0});
BENCHMARK_CAPTURE(value, studentT, STUVTZ, std::array{5.0, 0.0});
BENCHMARK_CAPTURE(value, poisson, POIVTZ, std::array{5.0});
BENCHMARK_CAPTURE(value, inverseGauss, IGAVTZ, std::array{2.0, 3.0, 0.0});

}  // namespace
