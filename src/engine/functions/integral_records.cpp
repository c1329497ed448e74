#include <array>

#include "base/numbers.h"
#include "base/refusal.h"
#include "base/text.h"
#include "engine/functions/function_options.h"
#include "engine/functions/function_queries.h"
#include "engine/functions/integrals.h"

namespace korvelt {
namespace {

using Given = IntegralRule::Given;

constexpr std::array<std::string_view, 3> methods = {"Romberg", "Simpson", "Trapezoidal"};

// Where the arrays of a record hold the bounds and the tolerance; arguments follow from here on.
constexpr std::size_t lowerPlace = 0, upperPlace = 1, tolerancePlace = 2, firstArgument = 3;

int codeOf(const IntegralRule::Source& source) {
  return source.as == Given::Argument     ? source.argument + 1
         : source.as == Given::Integrator ? -1
                                          : 0;
}

IntegralRule::Source sourceOf(int code, double number) {
  if (code < 0) return {Given::Integrator, 0, 0};
  return code == 0 ? IntegralRule::Source{Given::Number, 0, number}
                   : IntegralRule::Source{Given::Argument, code - 1, 0};
}

// A text as a person writes it. False: it is neither a number nor one of the names.
bool readSource(std::string_view text, std::span<const std::string> names, bool mayIntegrate,
                IntegralRule::Source& source) {
  const std::string word = CsUpper(CsTrim(text));
  if (CsToDbl(word, source.number)) return true;
  if (mayIntegrate && word == "INTEGRATOR") {
    source.as = Given::Integrator;
    return true;
  }
  const auto name = std::ranges::find(names, word);
  source.as = Given::Argument;
  source.argument = name - names.begin();
  return name != names.end();
}

// Checks a definition. On the way there it finds the integrand.
Status checkDefinition(const IntegralFunction& function, int& integrand, IntegralRule& rule) {
  if (CsIsBlank(function.integrand))  // that of a stored integral may have been deleted
    return refuseNow("The integrand of function", function.name, "does not exist.");
  if (findCallee(function.integrand, function.values.size(),
                 "The integrand must be a one-dimensional function.", integrand) != Status::Ok)
    return Status::Failed;
  std::vector<std::string> names;
  if (checkArgumentNames(function.arguments, names) != Status::Ok) return Status::Failed;

  if (CsIsBlank(function.lower)) return refuseNow("Lower bound is not defined");
  if (!readSource(function.lower, names, false, rule.lower)) return refuseNow("Wrong lower bound.");
  if (CsIsBlank(function.upper)) return refuseNow("Upper bound is not defined");
  if (!readSource(function.upper, names, false, rule.upper)) return refuseNow("Wrong upper bound.");
  for (const std::string& text : function.values) {
    if (CsIsBlank(text)) return refuseNow("Undefined argument in function", function.integrand);
    if (!readSource(text, names, true, rule.arguments.emplace_back()))
      return refuseNow("Wrong integrand function argument.");
  }
  if (!(function.tolerance > 0)) return refuseNow("Illegal tolerance");
  const auto method = std::ranges::find(methods, function.method);
  if (method == methods.end()) return refuseNow("Illegal integration method:", function.method);
  rule.method = static_cast<IntegralRule::Method>(method - methods.begin() + 1);
  rule.tolerance = function.tolerance;
  return Status::Ok;
}

Status write(const IntegralFunction& function, int integrand, const IntegralRule& rule, int record,
             int definition) {
  std::vector<int> codes = {codeOf(rule.lower), codeOf(rule.upper), 0};
  std::vector<double> numbers = {rule.lower.number, rule.upper.number, rule.tolerance};
  std::vector<std::string> texts = {function.lower, function.upper};
  for (const IntegralRule::Source& source : rule.arguments) {
    codes.push_back(codeOf(source));
    numbers.push_back(source.number);
  }
  texts.insert(texts.end(), function.values.begin(), function.values.end());
  put(definition, integralRecord.integrand, integrand, integralRecord.integrandArguments,
      static_cast<int>(rule.arguments.size()), integralRecord.method, function.method);
  if (put(definition, integralRecord.integers, codes) != Status::Ok ||
      put(definition, integralRecord.numbers, numbers) != Status::Ok ||
      put(definition, integralRecord.texts, texts) != Status::Ok)
    return Status::Failed;
  return PDCRFO(record, integrand);
}

}  // namespace

Status PICRIF(const IntegralFunction& function) {
  int integrand = noRecord, record = noRecord, definition = noRecord;
  IntegralRule rule;
  if (checkNewFunction(function.name) != Status::Ok) return Status::Failed;
  if (checkDefinition(function, integrand, rule) != Status::Ok) return Status::Failed;
  if (createFunction(integralKind, function, record, definition) != Status::Ok)
    return Status::Failed;
  const Status status = write(function, integrand, rule, record, definition);
  if (status != Status::Ok) deleteFunction(record);
  return status;
}

Status PICHIF(const IntegralFunction& function) {
  int integrand = noRecord, record = noRecord, definition = noRecord;
  IntegralRule rule;
  if (findFunction(integralKind, function.name, FindTo::Change, record, definition) != Status::Ok)
    return Status::Failed;
  if (checkDefinition(function, integrand, rule) != Status::Ok) return Status::Failed;
  if (checkCallees(record, {integrand}) != Status::Ok) return Status::Failed;
  if (writeHeading(integralKind, function, record, definition) != Status::Ok) return Status::Failed;
  return write(function, integrand, rule, record, definition);
}

Status PIGEIN(std::string_view name, IntegralFunction& function) {
  int record = noRecord, definition = noRecord;
  if (findFunction(integralKind, name, FindTo::Read, record, definition) != Status::Ok)
    return Status::Failed;
  const std::vector<std::string> texts = get(definition, integralRecord.texts);
  const std::vector<double> numbers = get(definition, integralRecord.numbers);
  if (texts.size() < 2 || numbers.size() <= tolerancePlace)
    return refuseNow("The definition of function", name, "is damaged");
  static_cast<FunctionHeading&>(function) = headingOf(integralKind, definition);
  const int integrand = get(definition, integralRecord.integrand);
  function.integrand = integrand > 0 && DSRECX(integrand, functionRecord)
                           ? get(integrand, functionRecord.name)
                           : std::string();
  function.lower = texts[0];
  function.upper = texts[1];
  function.values.assign(texts.begin() + 2, texts.end());
  function.method = get(definition, integralRecord.method);
  function.tolerance = numbers[tolerancePlace];
  return Status::Ok;
}

int PIGEIF(int integral, IntegralRule& rule) {
  const std::vector<int> codes = get(integral, integralRecord.integers);
  const std::vector<double> numbers = get(integral, integralRecord.numbers);
  const int integrand = get(integral, integralRecord.integrand);
  const auto method = std::ranges::find(methods, get(integral, integralRecord.method));
  if (codes.size() < firstArgument || numbers.size() != codes.size() || method == methods.end() ||
      integrand <= 0 || !DSRECX(integrand, functionRecord))
    return noRecord;
  rule.method = static_cast<IntegralRule::Method>(method - methods.begin() + 1);
  rule.lower = sourceOf(codes[lowerPlace], numbers[lowerPlace]);
  rule.upper = sourceOf(codes[upperPlace], numbers[upperPlace]);
  rule.tolerance = numbers[tolerancePlace];
  rule.arguments.clear();
  for (std::size_t i = firstArgument; i < codes.size(); ++i)
    rule.arguments.push_back(sourceOf(codes[i], numbers[i]));
  return integrand;
}

}  // namespace korvelt
