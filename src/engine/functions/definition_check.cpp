#include "engine/functions/definition_check.h"

#include <algorithm>
#include <span>

#include "base/refusal.h"
#include "engine/functions/function_options.h"

namespace korvelt {
namespace {

// The definitions that a rule calls.
std::vector<int> calleesOf(const FunctionDefinition& function) {
  std::vector<int> callees;
  if (const auto* formula = std::get_if<FormulaCode>(&function.rule)) {
    for (const FormulaCode::Operation& operation : formula->operations)
      if (operation.what == FormulaCode::Operator::Call) callees.push_back(operation.callee);
  }
  if (const auto* integral = std::get_if<IntegralRule>(&function.rule))
    callees.push_back(integral->integrand);
  return callees;
}

// How many functions deep the calls of this definition go, itself included.
std::size_t depthOf(const FunctionDefinitions& functions, std::size_t index) {
  std::vector<std::size_t> depths;
  for (std::size_t i = 0; i <= index; ++i) {
    std::size_t deepest = 0;
    for (const int callee : calleesOf(functions[i])) deepest = std::max(deepest, depths[callee]);
    depths.push_back(deepest + 1);
  }
  return depths.back();
}

class DefinitionCheck {
 public:
  DefinitionCheck(const FunctionDefinitions& functions, std::size_t index)
      : functions_(functions), index_(static_cast<int>(index)), function_(functions[index]) {}

  Status check() const {
    const Status status =
        std::visit([this](const auto& rule) { return check(rule); }, function_.rule);
    if (status != Status::Ok) return status;
    if (function_.arguments < 0) return damaged();
    if (std::holds_alternative<LibraryCall>(function_.rule)) return Status::Ok;
    if (function_.coordinates != 1)
      return wrongCount(function_.name, "coordinates", function_.coordinates, 1);
    const bool deep = depthOf(functions_, index_) > deepestCall;
    return deep ? tooDeep(function_.name) : Status::Ok;
  }

 private:
  Status damaged() const {
    return refuseNow("The definition of function", function_.name, "is damaged");
  }

  // A call of another definition with so many arguments.
  Status checkCall(int callee, int arguments) const {
    if (callee < 0 || callee >= index_) return damaged();
    const FunctionDefinition& called = functions_[callee];
    if (called.coordinates != 1)
      return wrongCount(called.name, "coordinates", called.coordinates, 1);
    if (called.arguments == arguments) return Status::Ok;
    return wrongCount(called.name, "arguments", arguments, called.arguments);
  }

  bool isArgument(int number) const { return number >= 0 && number < function_.arguments; }

  Status check(const LibraryCall& call) const {
    const LibraryFunction* library = FUNLBR(call.subLibrary, call.number);
    if (library == nullptr) return refuseNow("Function", function_.name, "does not exist.");
    if (!optionsFit(call.options, library->describe({}).options))
      return refuseNow("The function options of", function_.name, "are damaged");
    const FunctionShape shape = library->describe(call.options);
    if (shape.arguments != 0 && shape.arguments != function_.arguments)
      return wrongCount(library->name, "arguments", function_.arguments, shape.arguments);
    if (shape.coordinates != 0 && shape.coordinates != function_.coordinates)
      return wrongCount(library->name, "coordinates", function_.coordinates, shape.coordinates);
    return Status::Ok;
  }

  Status check(const FormulaCode& code) const {
    if (code.operations.empty()) return damaged();
    int known = function_.arguments + code.numbers.size();
    for (const auto& [what, callee, first, count] : code.operations) {
      if (first < 0 || count < 0 || count > static_cast<int>(code.operands.size()) - first)
        return damaged();
      const auto operands = std::span(code.operands).subspan(first, count);
      if (!std::ranges::all_of(operands, [&](int each) { return each >= 0 && each < known; }))
        return damaged();
      ++known;
      if (what == FormulaCode::Operator::Call) {
        if (const Status status = checkCall(callee, count); status != Status::Ok) return status;
      } else if (count != operandsOf(what)) {
        return damaged();
      }
    }
    return Status::Ok;
  }

  // 0 for what is no operator.
  static int operandsOf(FormulaCode::Operator what) {
    using enum FormulaCode::Operator;
    if (what < Identity || what > Power) return 0;
    return what < Add ? 1 : 2;
  }

  Status check(const IntegralRule& rule) const {
    const auto sound = [this](const IntegralRule::Source& source) {
      return source.as != IntegralRule::Given::Argument || isArgument(source.argument);
    };
    if (rule.lower.as == IntegralRule::Given::Integrator || !sound(rule.lower) ||
        rule.upper.as == IntegralRule::Given::Integrator || !sound(rule.upper) ||
        !std::ranges::all_of(rule.arguments, sound) || !(rule.tolerance > 0) ||
        rule.method < IntegralRule::Method::Romberg ||
        rule.method > IntegralRule::Method::Trapezoidal)
      return damaged();
    return checkCall(rule.integrand, rule.arguments.size());
  }

  Status check(const SurfaceTerms& surface) const {
    const auto sound = [this](const SurfaceTerms::Term& term) {
      return (term.first == -1 || isArgument(term.first)) &&
             (term.second == -1 || isArgument(term.second));
    };
    return std::ranges::all_of(surface.terms, sound) ? Status::Ok : damaged();
  }

  const FunctionDefinitions& functions_;
  int index_;
  const FunctionDefinition& function_;
};

}  // namespace

Status wrongCount(const std::string& function, const char* what, int given, int required) {
  return refuseNow("Illegal number of " + std::string(what) + ":", given,
                   "for function:", function + ". Number of " + what + " must be", required);
}

Status tooDeep(const std::string& function) {
  return refuseNow("Function", function, "makes calls that are more than", deepestCall,
                   "functions deep");
}

Status checkDefinition(const FunctionDefinitions& functions, std::size_t index) {
  return DefinitionCheck(functions, index).check();
}

Status checkFunctions(const FunctionDefinitions& functions) {
  for (std::size_t i = 0; i < functions.size(); ++i) {
    const Status status = checkDefinition(functions, i);
    if (status != Status::Ok) return status;
  }
  return Status::Ok;
}

}  // namespace korvelt
