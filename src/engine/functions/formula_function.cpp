// Computes formulas. All memory is taken when the formula is bound, none for a value.
#include <algorithm>
#include <cmath>

#include "engine/functions/formulas.h"

namespace korvelt {
namespace {

using Operator = FormulaCode::Operator;

// Powers with a sign: a negative base takes whole exponents, but not 0.
double formulaPower(double x, double y, const char*& fault) {
  if (x > 0) return std::pow(x, y);
  if (x == 0) {
    if (y < 0) {
      fault =
          "Error from formula calculator: Exponentiation of zero by negative number was attempted";
    }
    return y == 0 ? 1 : 0;
  }
  if (y == 0) {
    fault =
        "Error from formula calculator: Exponentiation of negative number by zero was attempted.";
  } else if (y != std::round(y)) {
    fault =
        "Error from formula calculator: Exponentiation of negative number by a non-integer number "
        "was attempted.";
  }
  return std::pow(x, y);
}

double calculate(Operator what, Numbers x, const char*& fault) {
  switch (what) {
    case Operator::Minus:
      return -x[0];
    case Operator::Add:
      return x[0] + x[1];
    case Operator::Subtract:
      return x[0] - x[1];
    case Operator::Multiply:
      return x[0] * x[1];
    case Operator::Divide:
      if (x[1] == 0) fault = "Error from symbolic calculator: Division by zero attempted";
      return x[1] == 0 ? 0 : x[0] / x[1];
    case Operator::Power:
      return formulaPower(x[0], x[1], fault);
    default:
      return x[0];
  }
}

class Formula : public Function {
 public:
  Formula(int arguments, const FormulaCode& code, std::vector<std::shared_ptr<Function>> callees)
      : operations_(code.operations),
        operands_(code.operands),
        callees_(std::move(callees)),
        values_(arguments),
        firstResult_(values_.size() + code.numbers.size()) {
    values_.insert(values_.end(), code.numbers.begin(), code.numbers.end());
    values_.resize(firstResult_ + operations_.size());
    int most = 0;
    for (const auto& operation : operations_) most = std::max(most, operation.operandCount);
    taken_.resize(most);
    for (const auto& callee : callees_)
      if (callee) addEdges(callee->edges());
  }

 protected:
  Status computeValue(Numbers x, CallReason reason, std::span<double> f) override {
    std::ranges::copy(x, values_.begin());
    for (std::size_t k = 0; k < operations_.size(); ++k) {
      const auto& [what, callee, first, count] = operations_[k];
      for (int i = 0; i < count; ++i) {
        const int operand = operands_[first + i];
        taken_[i] = values_[operand];
      }
      const Numbers taken = std::span(taken_).first(count);
      double& result = values_[firstResult_ + k];
      if (what == Operator::Call) {
        const Status status = callees_[k]->value(taken, reason, std::span(&result, 1));
        if (status == Status::Failed) return fail(callees_[k]->failure().text);
        if (status != Status::Ok) return status;
      } else {
        const char* fault = nullptr;
        result = calculate(what, taken, fault);
        if (fault != nullptr) return fail(fault);
      }
    }
    f[0] = values_.back();
    return Status::Ok;
  }

 private:
  std::vector<FormulaCode::Operation> operations_;
  std::vector<int> operands_;
  std::vector<std::shared_ptr<Function>> callees_;  // one for each operation that is a call
  std::vector<double> values_;                      // arguments, numbers and results
  std::size_t firstResult_;
  std::vector<double> taken_;  // operands of the present operation
};

}  // namespace

std::unique_ptr<Function> formulaFunction(int arguments, const FormulaCode& code,
                                          std::vector<std::shared_ptr<Function>> callees) {
  return std::make_unique<Formula>(arguments, code, std::move(callees));
}

}  // namespace korvelt
