// A sample of a Monte Carlo simulation through the evaluator, beside the same by hand; and the
// gradient of a limit state.
#include <benchmark/benchmark.h>

#include <cmath>

#include "allocations.h"
#include "distributions/numbers.h"
#include "engine/evaluation/analysis.h"

using namespace korvelt;

namespace {

// A function of independent variables of one family, below 0.
AnalysisModel modelOf(int count, int family, int sequence, std::vector<double> input,
                      int function) {
  AnalysisModel model;
  Subproblem& system = model.subproblems.emplace_back();
  ModelVariable result;
  result.kind = ModelVariable::Computed{0};
  for (int i = 0; i < count; ++i) {
    ModelVariable variable;
    variable.v = variable.z = i;
    variable.sources = {i};
    variable.dependants = {i, count};
    for (const double value : input) variable.inputs.push_back({value, {}, false});
    ModelVariable::Distributed rule;
    rule.family = family;
    rule.sequence = sequence;
    variable.kind = rule;
    model.variables.push_back(variable);
    result.inputs.push_back({0, ModelCoordinate{i, 0}, false});
    result.sources.push_back(i);
    system.order.push_back(i);
  }
  result.z = count;
  result.sources.push_back(count);
  result.dependants = {count};
  model.variables.push_back(result);
  model.functions = {{"", -1, count, 1, LibraryCall{1, function, {}}}};
  system.order.push_back(count);
  system.vSize = count;
  system.zSize = count + 1;
  SingleEvent& event = system.events.emplace_back();
  event.left = {count, 0};
  CompoundEvent& analysed = model.compounds.emplace_back();
  analysed.members = {{false, 0}};
  return model;
}

int numberOf(std::string_view name) {
  const auto& functions = functionLibrary(1)->functions;
  for (std::size_t i = 0; i < functions.size(); ++i)
    if (functions[i].name == name) return static_cast<int>(i) + 1;
  std::abort();
}

AnalysisModel difference() {
  return modelOf(2, family::normal, sequence::meanDeviation, {200, 20}, numberOf("Difference"));
}
AnalysisModel sumOfTen() {
  return modelOf(10, family::lognormal, sequence::sigmaMuLow, {0.3, 2, 0}, numberOf("Sum"));
}

void sample(benchmark::State& state, AnalysisModel (*model)()) {
  AnalysisOptions options = standardOptions();
  options.method = AnalysisMethod::MonteCarlo;
  Analysis analysis(model(), options);
  Evaluator& system = analysis.system();
  std::vector<double> v(static_cast<std::size_t>(system.problem().vSize));
  if (system.initialise() != Status::Ok || system.evaluate(v) != Status::Ok)
    return state.SkipWithError("no model");
  int failures = 0;
  allocations = 0;
  for (auto _ : state) {
    for (double& each : v) each = analysis.random.RNDNOR();
    if (system.evaluate(v) != Status::Ok) return state.SkipWithError("no value");
    failures += system.analysedEvent() < 0;
  }
  benchmark::DoNotOptimize(failures);
  state.counters["allocations"] = static_cast<double>(allocations);
}
BENCHMARK_CAPTURE(sample, difference, difference);
BENCHMARK_CAPTURE(sample, sumOfTen, sumOfTen);

void differenceByHand(benchmark::State& state) {
  RandomStream random;
  int failures = 0;
  for (auto _ : state) {
    const double r = 200 + 20 * random.RNDNOR(), s = 200 + 20 * random.RNDNOR();
    failures += r - s < 0;
  }
  benchmark::DoNotOptimize(failures);
}
BENCHMARK(differenceByHand);

void sumOfTenByHand(benchmark::State& state) {
  RandomStream random;
  int failures = 0;
  for (auto _ : state) {
    double sum = 0;
    for (int i = 0; i < 10; ++i) sum += std::exp(2 + 0.3 * random.RNDNOR());
    failures += sum < 0;
  }
  benchmark::DoNotOptimize(failures);
}
BENCHMARK(sumOfTenByHand);

void gradient(benchmark::State& state, AnalysisModel (*model)()) {
  const AnalysisOptions options = standardOptions();
  Analysis analysis(model(), options);
  Evaluator& system = analysis.system();
  std::vector<double> v(static_cast<std::size_t>(system.problem().vSize)), slopes = v;
  if (system.initialise() != Status::Ok || system.evaluate(v) != Status::Ok ||
      system.gradient(0, slopes) != Status::Ok)
    return state.SkipWithError("no model");
  allocations = 0;
  for (auto _ : state) {
    v[0] += 1e-9;
    if (system.evaluate(v) != Status::Ok || system.gradient(0, slopes) != Status::Ok)
      return state.SkipWithError("no value");
  }
  state.counters["allocations"] = static_cast<double>(allocations);
}
BENCHMARK_CAPTURE(gradient, difference, difference);
BENCHMARK_CAPTURE(gradient, sumOfTen, sumOfTen);

}  // namespace
