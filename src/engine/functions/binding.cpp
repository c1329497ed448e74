// Makes the objects that compute from the definitions.
#include "engine/functions/definition.h"
#include "engine/functions/formulas.h"
#include "engine/functions/integrals.h"
#include "engine/functions/product_sum.h"

namespace korvelt {
namespace {

// Makes the objects that compute. Each call of the library has its own, and so has one of a
// function with a few edges: two calls can be on different sides of them. Other functions of the
// engineer have one for all their callers, or else formulas that call each other twice would double
// their number with every level. It never computes twice at once, for there are no circles.
class Binder {
 public:
  explicit Binder(const FunctionDefinitions& functions)
      : functions_(functions), shared_(functions.size()) {}

  std::unique_ptr<Function> bind(int index) {
    const FunctionDefinition& function = functions_[index];
    return std::visit([&](const auto& rule) { return bind(function.arguments, rule); },
                      function.rule);
  }

 private:
  std::shared_ptr<Function> callee(int index) {
    const auto place = static_cast<std::size_t>(index);
    if (std::holds_alternative<LibraryCall>(functions_[place].rule)) return bind(index);
    constexpr std::size_t mostEdges = 16;
    const std::size_t edges = shared_[place] ? shared_[place]->edges().size() : 0;
    if (!shared_[place] || (edges > 0 && edges <= mostEdges)) shared_[place] = bind(index);
    return shared_[place];
  }

  std::unique_ptr<Function> bind(int, const LibraryCall& call) {
    return FUNLBR(call.subLibrary, call.number)->bind(call.options);
  }

  std::unique_ptr<Function> bind(int arguments, const FormulaCode& code) {
    std::vector<std::shared_ptr<Function>> callees;
    for (const FormulaCode::Operation& operation : code.operations) {
      const bool call = operation.what == FormulaCode::Operator::Call;
      callees.push_back(call ? callee(operation.callee) : nullptr);
    }
    return formulaFunction(arguments, code, std::move(callees));
  }

  std::unique_ptr<Function> bind(int, const IntegralRule& rule) {
    return integralFunction(rule, callee(rule.integrand));
  }

  std::unique_ptr<Function> bind(int arguments, const SurfaceTerms& surface) {
    std::vector<ProductFactors> products;
    std::vector<double> coefficients;
    for (const SurfaceTerms::Term& term : surface.terms) {
      products.push_back(
          {arguments + static_cast<int>(coefficients.size()), term.first, term.second});
      coefficients.push_back(term.coefficient);
    }
    return productSum(std::move(products), std::move(coefficients));
  }

  const FunctionDefinitions& functions_;
  std::vector<std::shared_ptr<Function>> shared_;  // by definition
};

}  // namespace

std::unique_ptr<Function> bindFunction(const FunctionDefinitions& functions, int index) {
  return Binder(functions).bind(index);
}

}  // namespace korvelt
