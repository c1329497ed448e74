// Values of functions, as a reliability analysis asks for them by the million. None of them may
// take memory from the heap.
#include <benchmark/benchmark.h>

#include <array>

#include "allocations.h"
#include "engine/functions/definition.h"

using namespace korvelt;

namespace {

using Operator = FormulaCode::Operator;
using Given = IntegralRule::Given;

// Exp(x), R - S*Exp(T) and the integral of the latter over T from 0 to 1.
const FunctionDefinitions functions = {
    {"Exp", -1, 1, 1, LibraryCall{2, 3, {}}},
    {"Margin", -1, 3, 1,
     FormulaCode{{},
                 {{Operator::Call, 0, 0, 1},
                  {Operator::Multiply, -1, 1, 2},
                  {Operator::Subtract, -1, 3, 2}},
                 {2, 1, 3, 0, 4}}},
    {"Mean", -1, 2, 1,
     IntegralRule{IntegralRule::Method::Romberg,
                  1,
                  1e-8,
                  {Given::Number, 0, 0},
                  {Given::Number, 0, 1},
                  {{Given::Argument, 0, 0}, {Given::Argument, 1, 0}, {Given::Integrator, 0, 0}}}},
};

void value(benchmark::State& state, int index) {
  if (checkFunctions(functions) != Status::Ok) return state.SkipWithError("wrong definition");
  const auto function = bindFunction(functions, index);
  std::array x = {3.0, 1.0, 0.5};
  double result = 0;
  const Numbers arguments = std::span(x).first((functions[index].arguments));
  const auto compute = [&] {
    if (function->value(arguments, CallReason::Usual, std::span(&result, 1)) != Status::Ok)
      state.SkipWithError("failed");
    benchmark::DoNotOptimize(result);
  };
  compute();
  allocations = 0;
  for (auto _ : state) {
    x[0] += 1e-9;
    compute();
  }
  state.counters["allocations"] = static_cast<double>(allocations);
}

void libraryFunction(benchmark::State& state) { value(state, 0); }
BENCHMARK(libraryFunction);
void formula(benchmark::State& state) { value(state, 1); }
BENCHMARK(formula);
void integral(benchmark::State& state) { value(state, 2); }
BENCHMARK(integral);

}  // namespace
