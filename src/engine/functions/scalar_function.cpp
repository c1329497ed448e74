#include "engine/functions/scalar_function.h"

#include <utility>

#include "base/number_fields.h"

namespace korvelt {
namespace {

int derivativesOf(const ScalarFormulas& formulas) {
  return formulas.curvature != nullptr ? 2 : formulas.slope != nullptr ? 1 : 0;
}

class ScalarFunction : public Function {
 public:
  explicit ScalarFunction(const ScalarFormulas& formulas)
      : Function(derivativesOf(formulas)), formulas_(formulas) {}

 protected:
  Status computeValue(Numbers x, CallReason, std::span<double> f) override {
    fault_.clear();
    f[0] = formulas_.value(x, fault_);
    return outcome();
  }

  Status computeSlopes(Numbers x, Numbers, ArgumentSteps steps, Matrix& df) override {
    fault_.clear();
    for (std::size_t k = 0; k < steps.size(); ++k)
      df(0, k) = formulas_.slope(x, steps[k].argument, fault_);
    return outcome();
  }

  Status computeCurvature(Numbers x, Numbers, const ArgumentSlope& first,
                          const ArgumentSlope& second, std::span<double> d2f) override {
    fault_.clear();
    d2f[0] = formulas_.curvature(x, first.step.argument, second.step.argument, fault_);
    return outcome();
  }

 private:
  Status outcome() { return fault_.empty() ? Status::Ok : fail(fault_); }

  ScalarFormulas formulas_;
  std::string fault_;
};

LibraryFunction makeFunction(std::string name, std::string description, int arguments,
                             std::function<FunctionLabel(int)> argument,
                             const ScalarFormulas& formulas, Smoothness smoothness) {
  return {std::move(name), std::move(description),
          [=](const FunctionOptions&) {
            return FunctionShape{.arguments = arguments,
                                 .derivatives = derivativesOf(formulas),
                                 .smoothness = smoothness,
                                 .argument = argument};
          },
          [=](const FunctionOptions&) { return std::make_unique<ScalarFunction>(formulas); }};
}

}  // namespace

LibraryFunction scalarFunction(std::string name, std::string description,
                               std::vector<FunctionLabel> arguments, const ScalarFormulas& formulas,
                               Smoothness smoothness) {
  const int count = arguments.size();
  return makeFunction(std::move(name), std::move(description), count, labels(std::move(arguments)),
                      formulas, smoothness);
}

LibraryFunction scalarFunction(std::string name, std::string description,
                               FunctionLabel (*argument)(int), const ScalarFormulas& formulas,
                               Smoothness smoothness) {
  return makeFunction(std::move(name), std::move(description), 0, argument, formulas, smoothness);
}

std::string faultyNumber(double value) { return exponentField(value, 16, 9); }

}  // namespace korvelt
