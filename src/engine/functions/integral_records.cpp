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
int checkDefinition(const IntegralFunction& function, int& integrand, IntegralRule& rule) {
  if (CsIsBlank(function.integrand))  // that of a stored integral may have been deleted
    return refuseNow(-1, "The integrand of function", function.name, "does not exist.");
  const int found = findCallee(function.integrand, function.values.size(),
                               "The integrand must be a one-dimensional function.", integrand);
  if (found != 0) return found;
  std::vector<std::string> names;
  if (checkArgumentNames(function.arguments, names) != 0) return 1;

  if (CsIsBlank(function.lower)) return refuseNow(-1, "Lower bound is not defined");
  if (!readSource(function.lower, names, false, rule.lower))
    return refuseNow(-1, "Wrong lower bound.");
  if (CsIsBlank(function.upper)) return refuseNow(-1, "Upper bound is not defined");
  if (!readSource(function.upper, names, false, rule.upper))
    return refuseNow(-1, "Wrong upper bound.");
  for (const std::string& text : function.values) {
    if (CsIsBlank(text)) return refuseNow(-1, "Undefined argument in function", function.integrand);
    if (!readSource(text, names, true, rule.arguments.emplace_back()))
      return refuseNow(-1, "Wrong integrand function argument.");
  }
  if (!(function.tolerance > 0)) return refuseNow(-1, "Illegal tolerance");
  const auto method = std::ranges::find(methods, function.method);
  if (method == methods.end()) return refuseNow(-1, "Illegal integration method:", function.method);
  rule.method = static_cast<IntegralRule::Method>(method - methods.begin() + 1);
  rule.tolerance = function.tolerance;
  return 0;
}

int write(const IntegralFunction& function, int integrand, const IntegralRule& rule, int record,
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
    return -2;
  return PDCRFO(record, integrand);
}

}  // namespace

int PICRIF(const IntegralFunction& function) {
  int integrand = noRecord, record = noRecord, definition = noRecord;
  IntegralRule rule;
  if (const int status = checkNewFunction(function.name); status != 0) return status;
  if (const int status = checkDefinition(function, integrand, rule); status != 0) return status;
  if (const int status = createFunction(integralKind, function, record, definition); status != 0)
    return status;
  const int status = write(function, integrand, rule, record, definition);
  if (status != 0) deleteFunction(record);
  return status;
}

int PICHIF(const IntegralFunction& function) {
  int integrand = noRecord, record = noRecord, definition = noRecord;
  IntegralRule rule;
  const int found = findFunction(integralKind, function.name, FindTo::Change, record, definition);
  if (found != 0) return found;
  if (const int status = checkDefinition(function, integrand, rule); status != 0) return status;
  if (checkCallees(record, {integrand}) != Status::Ok) return 1;
  const int status = writeHeading(integralKind, function, record, definition);
  return status != 0 ? status : write(function, integrand, rule, record, definition);
}

int PIGEIN(std::string_view name, IntegralFunction& function) {
  int record = noRecord, definition = noRecord;
  const int status = findFunction(integralKind, name, FindTo::Read, record, definition);
  if (status != 0) return status;
  const std::vector<std::string> texts = get(definition, integralRecord.texts);
  const std::vector<double> numbers = get(definition, integralRecord.numbers);
  if (texts.size() < 2 || numbers.size() <= tolerancePlace)
    return refuseNow(-1, "The definition of function", name, "is damaged");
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
  return 0;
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
