#include "engine/functions/definition.h"

#include <algorithm>

#include "base/messages.h"
#include "engine/basis/finding.h"
#include "engine/functions/formulas.h"
#include "engine/functions/function_options.h"
#include "engine/functions/function_queries.h"
#include "engine/functions/integrals.h"
#include "engine/functions/product_sum.h"
#include "engine/functions/refusal.h"
#include "engine/functions/response_surfaces.h"

namespace korvelt {
namespace {

constexpr std::size_t deepestCall = 20;

Status wrongCount(const std::string& function, const char* what, int given, int required) {
  return refuse(Status::Failed, "Illegal number of " + std::string(what) + ":", given,
                "for function:", function + ". Number of " + what + " must be", required);
}

Status tooDeep(const std::string& function) {
  return refuse(Status::Failed, "Function", function, "makes calls that are more than", deepestCall,
                "functions deep");
}

// The definitions that a rule calls.
std::vector<int> calleesOf(const FunctionDefinition& function) {
  std::vector<int> callees;
  if (const auto* formula = std::get_if<FormulaCode>(&function.rule)) {
    for (const FormulaCode::Operation& operation : formula->operations) {
      if (operation.what == FormulaCode::Operator::Call) callees.push_back(operation.callee);
    }
  }
  if (const auto* integral = std::get_if<IntegralRule>(&function.rule)) {
    callees.push_back(integral->integrand);
  }
  return callees;
}

// How many functions deep the calls of this definition go, itself included.
std::size_t depthOf(const FunctionDefinitions& functions, std::size_t index) {
  std::vector<std::size_t> depths;
  for (std::size_t i = 0; i <= index; ++i) {
    std::size_t deepest = 0;
    for (const int callee : calleesOf(functions[i])) {
      deepest = std::max(deepest, depths[static_cast<std::size_t>(callee)]);
    }
    depths.push_back(deepest + 1);
  }
  return depths.back();
}

// ---- Checking a definition whose callees have been checked before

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
    if (function_.coordinates != 1) {
      return wrongCount(function_.name, "coordinates", function_.coordinates, 1);
    }
    const bool deep = depthOf(functions_, index_) > deepestCall;
    return deep ? tooDeep(function_.name) : Status::Ok;
  }

 private:
  Status damaged() const {
    return refuse(Status::Failed, "The definition of function", function_.name, "is damaged");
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
    if (library == nullptr)
      return refuse(Status::Failed, "Function", function_.name, "does not exist.");
    if (!optionsFit(call.options, library->describe({}).options)) {
      return refuse(Status::Failed, "The function options of", function_.name, "are damaged");
    }
    const FunctionShape shape = library->describe(call.options);
    if (shape.arguments != 0 && shape.arguments != function_.arguments) {
      return wrongCount(library->name, "arguments", function_.arguments, shape.arguments);
    }
    if (shape.coordinates != 0 && shape.coordinates != function_.coordinates) {
      return wrongCount(library->name, "coordinates", function_.coordinates, shape.coordinates);
    }
    return Status::Ok;
  }

  Status check(const FormulaCode& code) const {
    if (code.operations.empty()) return damaged();
    int known = function_.arguments + static_cast<int>(code.numbers.size());
    for (const auto& [what, callee, first, count] : code.operations) {
      if (first < 0 || count < 0 || count > static_cast<int>(code.operands.size()) - first) {
        return damaged();
      }
      const auto operands = std::span(code.operands).subspan(first, count);
      if (!std::ranges::all_of(operands, [&](int each) { return each >= 0 && each < known; })) {
        return damaged();
      }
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
        rule.method > IntegralRule::Method::Trapezoidal) {
      return damaged();
    }
    return checkCall(rule.integrand, static_cast<int>(rule.arguments.size()));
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

bool isSame(const FunctionDefinition& known, const FunctionDefinition& function) {
  if (known.record != function.record || known.arguments != function.arguments ||
      known.coordinates != function.coordinates) {
    return false;
  }
  const LibraryCall* call = std::get_if<LibraryCall>(&known.rule);
  return call == nullptr || call->options == std::get<LibraryCall>(function.rule).options;
}

// ---- Reading definitions from the records

class DefinitionReader {
 public:
  // `open`: functions that are being defined.
  explicit DefinitionReader(FunctionDefinitions& functions, std::vector<int> open = {})
      : functions_(functions), open_(std::move(open)) {}

  // Reads a function with what it calls. Without options it has its own.
  Status read(int record, int arguments, int coordinates, const FunctionOptions* options,
              int& index) {
    FunctionDefinition function = {get(record, functionRecord::name), record, arguments,
                                   coordinates, LibraryCall{}};
    if (std::ranges::count(open_, record) > 0) {
      return refuse(Status::Failed, "Circular definition: function", function.name, "calls itself");
    }
    if (open_.size() == deepestCall) return tooDeep(function.name);

    // What the engineer defines has been read when its record has; a call of the library only with
    // the same options.
    const bool ofLibrary = libraryFunction(record) != nullptr;
    if (!ofLibrary && find(function, index)) return Status::Ok;
    open_.push_back(record);
    const Status status = readRule(function, options);
    open_.pop_back();
    if (status != Status::Ok || (ofLibrary && find(function, index))) return status;
    return add(std::move(function), index);
  }

 private:
  bool find(const FunctionDefinition& function, int& index) const {
    const auto found = std::ranges::find_if(
        functions_, [&](const FunctionDefinition& each) { return isSame(each, function); });
    if (found == functions_.end()) return false;
    index = static_cast<int>(found - functions_.begin());
    return true;
  }

  Status add(FunctionDefinition function, int& index) {
    const std::size_t place = functions_.size();
    functions_.push_back(std::move(function));
    const Status status = DefinitionCheck(functions_, place).check();
    if (status != Status::Ok) {
      functions_.pop_back();
    } else {
      index = static_cast<int>(place);
    }
    return status;
  }

  Status readRule(FunctionDefinition& function, const FunctionOptions* options) {
    int library = 0, number = 0, arguments = 0;
    get(function.record, functionRecord::subLibrary, library, functionRecord::number, number,
        functionRecord::arguments, arguments);
    if (FUNLBR(library, number) != nullptr) {
      LibraryCall call = {library, number, {}};
      if (options != nullptr) {
        call.options = *options;
      } else if (PIGEFO(function.record, call.options) != 0) {
        return Status::Failed;
      }
      function.rule = std::move(call);
      return Status::Ok;
    }

    const DefinedKind* kind = definedKind(library);
    const int definition = kind == nullptr ? noRecord : definitionOf(*kind, function.record);
    if (definition == noRecord) {
      return refuse(Status::Failed, "The definition of function", function.name, "does not exist.");
    }
    if (function.arguments != arguments) {
      return wrongCount(function.name, "arguments", function.arguments, arguments);
    }
    if (kind == &formulaKind) return readFormula(definition, function);
    if (kind == &integralKind) return readIntegral(definition, function);
    SurfaceTerms surface;
    if (PIGERT(definition, surface) != 0) {
      return refuse(Status::Failed, "The definition of function", function.name, "is damaged");
    }
    function.rule = std::move(surface);
    return Status::Ok;
  }

  // A call inside a formula, with the options that stand there.
  Status readCall(const CompiledFormula& formula, int token, int& callee) {
    const auto [library, arguments, number] = formula.tokens[token - 1].words;
    const int record = functionWith(library, number);
    if (record == noRecord)
      return refuse(Status::Failed, "A function that is called does not exist any more.");
    const LibraryFunction* row = FUNLBR(library, number);
    FunctionOptions options;
    if (row != nullptr) {
      const std::vector<FunctionOptionRule> rules = row->describe({}).options;
      if (!hasOptions(formula, token, rules.size())) {
        return refuse(Status::Failed, "The options of function", row->name, "have changed");
      }
      options = optionsOfCall(formula, token, rules);
    }
    return read(record, arguments, 1, &options, callee);
  }

  static bool hasOptions(const CompiledFormula& formula, int token, std::size_t count) {
    const auto next = formula.tokens.begin() + token;
    const auto end = std::find_if(next, formula.tokens.end(), [](const FormulaToken& each) {
      return each.kind != FormulaToken::Kind::Option;
    });
    return end - next == static_cast<std::ptrdiff_t>(count);
  }

  Status readFormula(int definition, FunctionDefinition& function) {
    CompiledFormula formula;
    if (DBSYMF(definition, formula) != 0) {
      return refuse(Status::Failed, "The formula of function", function.name, "is damaged");
    }
    FormulaCode code;
    code.numbers.assign(formula.numbers.begin(), formula.numbers.begin() + formula.numberCount);
    for (const int operand : formula.operands) code.operands.push_back(operand - 1);
    for (const CompiledFormula::Operation& stored : formula.operations) {
      const FormulaToken& token = formula.tokens[stored.token - 1];
      FormulaCode::Operation operation = {operatorOf(token.kind), -1, stored.firstOperand - 1,
                                          stored.operandCount};
      if (operation.what == FormulaCode::Operator::Call) {
        const Status status = readCall(formula, stored.token, operation.callee);
        if (status != Status::Ok) {
          return refuse(status, "Function", function.name, "cannot be computed.");
        }
      }
      code.operations.push_back(operation);
    }
    if (code.operations.empty()) {  // a single argument or number, maybe in parentheses
      code.operands = {formula.tokens[formula.tokens.size() / 2].words[0] - 1};
      code.operations = {{FormulaCode::Operator::Identity, -1, 0, 1}};
    }
    function.rule = std::move(code);
    return Status::Ok;
  }

  static FormulaCode::Operator operatorOf(FormulaToken::Kind kind) {
    using enum FormulaCode::Operator;
    switch (kind) {
      case FormulaToken::Kind::UnaryPlus:
        return Plus;
      case FormulaToken::Kind::UnaryMinus:
        return Minus;
      case FormulaToken::Kind::Plus:
        return Add;
      case FormulaToken::Kind::Minus:
        return Subtract;
      case FormulaToken::Kind::Times:
        return Multiply;
      case FormulaToken::Kind::Divide:
        return Divide;
      case FormulaToken::Kind::Power:
        return Power;
      default:
        return Call;
    }
  }

  // The integrand has the options that were copied to the integral.
  Status readIntegral(int definition, FunctionDefinition& function) {
    IntegralRule rule;
    const int integrand = PIGEIF(definition, rule);
    FunctionOptions options;
    if (integrand == noRecord) {
      return refuse(Status::Failed, "The integrand of function", function.name, "does not exist.");
    }
    if (PIGEFO(function.record, options) != 0) return Status::Failed;
    const Status status =
        read(integrand, static_cast<int>(rule.arguments.size()), 1, &options, rule.integrand);
    function.rule = std::move(rule);
    return status;
  }

  FunctionDefinitions& functions_;
  std::vector<int> open_;  // functions that are being read, each called by the one before it
};

}  // namespace

Status readFunction(int record, int arguments, FunctionDefinitions& functions, int& index) {
  return DefinitionReader(functions).read(record, arguments, 1, nullptr, index);
}

Status readFunction(int record, int arguments, const FunctionOptions& options,
                    FunctionDefinitions& functions, int& index) {
  return DefinitionReader(functions).read(record, arguments, 1, &options, index);
}

Status readFunctionOfVariable(int variable, FunctionDefinitions& functions, int& index) {
  const std::string name = get(variable, variableRecord::reference);
  const int record = PDFIRE(ModelObject::Function, name);
  if (record == noRecord) return refuse(Status::Failed, "Function", name, "does not exist.");
  FunctionOptions options;
  if (PIGEFO(variable, options) != 0) return Status::Failed;
  return DefinitionReader(functions).read(record, DEDYNE(variable, variableRecord::values),
                                          get(variable, variableRecord::dimension), &options,
                                          index);
}

Status checkCallees(int function, const std::vector<int>& callees) {
  FunctionDefinitions functions;
  DefinitionReader reader(functions, {function});
  for (const int callee : callees) {
    int index = 0;
    if (definedKind(get(callee, functionRecord::subLibrary)) == nullptr) continue;
    const Status status =
        reader.read(callee, get(callee, functionRecord::arguments), 1, nullptr, index);
    if (status != Status::Ok) return status;
  }
  return Status::Ok;
}

Status checkFunctions(const FunctionDefinitions& functions) {
  for (std::size_t i = 0; i < functions.size(); ++i) {
    const Status status = DefinitionCheck(functions, i).check();
    if (status != Status::Ok) return status;
  }
  return Status::Ok;
}

// ---- Binding

namespace {

// Makes the objects that compute. Each call of the library has its own; a function of the engineer
// has one for all its callers, or else formulas that call each other twice would double their
// number with every level. It never computes twice at once, for there are no circles.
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
    if (!shared_[place]) shared_[place] = bind(index);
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

// ---- What people are shown

FunctionShape shapeOf(const FunctionDefinitions& functions, int index) {
  const FunctionDefinition& function = functions[index];
  if (const LibraryCall* call = std::get_if<LibraryCall>(&function.rule)) {
    return FUNLBR(call->subLibrary, call->number)->describe(call->options);
  }
  FunctionShape shape;
  if (!DSRECX(function.record, functionRecord::table) ||
      describeFunction(function.record, shape) != 0) {
    shape.arguments = function.arguments;
  }
  return shape;
}

void FUERRM(const FunctionDefinitions& functions, int index, const FunctionFailure& failure,
            std::string_view variable) {
  const FunctionDefinition& function = functions[index];
  const FunctionShape shape = shapeOf(functions, index);
  const LibraryCall* call = std::get_if<LibraryCall>(&function.rule);
  const DefinedKind& kind = std::holds_alternative<FormulaCode>(function.rule)    ? formulaKind
                            : std::holds_alternative<IntegralRule>(function.rule) ? integralKind
                                                                                  : surfaceKind;
  const std::string library =
      call != nullptr ? functionLibrary(call->subLibrary)->name : std::string(kind.library);

  line("Error: Function", "(" + library + ")", function.name + ".");
  if (!variable.empty()) MSGTXT(2, "Variable: " + std::string(variable) + ".");
  constexpr std::string_view asked[] = {"Option FUNCVAL: Function value",
                                        "Option DFUNC: Gradient value",
                                        "Option D2FUNC: Second derivative"};
  line(asked[static_cast<int>(failure.asked)], "not properly returned.");
  for (const auto& [coordinate, status] : failure.coordinates) {
    if (shape.coordinate) {
      line("Coordinate no.", coordinate, ":",
           shape.coordinate(coordinate).name + ": Error status:", status);
    } else {
      line("Error status:", status);
    }
  }
  MSGUSE(2);

  int argument = 0;
  for (const double value : failure.arguments) {
    const std::string name = shape.argument ? shape.argument(++argument).name : std::string();
    line(name + ":", value);
  }
  if (!failure.arguments.empty()) MSGUSE(0);
  if (!failure.text.empty()) say(1, {failure.text});
}

Status FUNEVA(const FunctionDefinitions& functions, int index, Function& function, Numbers x,
              std::span<double> f) {
  const Status status = function.value(x, CallReason::FirstCall, f);
  if (status == Status::Failed) FUERRM(functions, index, function.failure());
  return status;
}

}  // namespace korvelt
