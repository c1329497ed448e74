// FORM of whole systems, and the multinormal probability behind it.
#include <benchmark/benchmark.h>

#include <memory>

#include "distributions/numbers.h"
#include "engine/system/cut_set.h"
#include "engine/system/multinormal.h"

using namespace korvelt;

// Inequalities with the index 3 and the correlation 0.5.
static void findMultinormal(benchmark::State& state) {
  const int n = static_cast<int>(state.range(0));
  Matrix correlations(n, n, 0.5);
  for (int i = 0; i < n; ++i) correlations(i, i) = 1;
  const std::vector<double> bounds(static_cast<std::size_t>(n), -3);
  for (auto _ : state) benchmark::DoNotOptimize(YNORE(0, correlations, bounds));
}
BENCHMARK(findMultinormal)->Arg(1)->Arg(2)->Arg(3)->Arg(5)->Arg(20)->Arg(100)->Arg(300);

// The intersection of n events, each a normal variable above 1; its probability alone, and with
// importance factors.
static void analyseIntersection(benchmark::State& state) {
  const int n = static_cast<int>(state.range(0));
  AnalysisModel model;
  Subproblem& system = model.subproblems.emplace_back();
  CutSets::CutSet& set = model.analysed.sets.emplace_back();
  for (int i = 0; i < n; ++i) {
    ModelVariable& variable = model.variables.emplace_back();
    variable.name = "X" + std::to_string(i);
    variable.subproblem = 0;
    variable.v = variable.z = i;
    variable.inputs.resize(2);
    variable.inputs[1].value = 1;
    variable.sources = variable.dependants = {i};
    ModelVariable::Distributed normal;
    normal.family = family::normal;
    normal.sequence = sequence::meanDeviation;
    variable.kind = normal;
    system.order.push_back(i);
    system.events.push_back({.name = variable.name,
                             .left = {i, 0},
                             .relation = EventRelation::Greater,
                             .threshold = 1});
    set.members.push_back({i});
  }
  set.variables = system.order;
  system.vSize = system.zSize = n;
  Analysis analysis(std::move(model), standardOptions());
  if (analysis.system().initialise() != Status::Ok) return state.SkipWithError("not initialised");
  const SystemRequest request{.importance = state.range(1) != 0, .prints = false};
  for (auto _ : state) {
    SystemResult result;
    if (FSGO(analysis, analysis.model.analysed, request, nullptr, result) != Status::Ok)
      return state.SkipWithError("no result");
  }
}
BENCHMARK(analyseIntersection)->ArgsProduct({{1, 2, 5}, {0, 1}});
