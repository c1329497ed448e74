// Sub-library "SpecialFu": gamma and error functions.
#include <cmath>

#include "engine/functions/built_in.h"
#include "engine/functions/scalar_function.h"
#include "numerics/constants.h"
#include "numerics/formula_functions.h"

namespace korvelt {
namespace {

// Half of the digits are enough.
double gammaResult(GammaArgument argument, double result, double x, std::string& fault) {
  if (argument == GammaArgument::TooLarge)
    fault = "Argument in Gamma is too big: " + faultyNumber(x);
  if (argument == GammaArgument::Pole) fault = "Argument in Gamma is illegal: " + faultyNumber(x);
  return result;
}

double gamma(double x, std::string& fault) {
  double result = 0;
  const GammaArgument argument = DGAMFL(x, result);
  return gammaResult(argument, result, x, fault);
}

double digamma(double x, std::string& fault) {
  double result = 0;
  const GammaArgument argument = DPSIFL(x, result);
  return gammaResult(argument, result, x, fault);
}

double errorSlope(double x) { return 2 / sqrtPi * std::exp(-x * x); }

SubLibrary makeLibrary() {
  const std::vector<FunctionLabel> ofError = {{"Argument", "Argument >=0"}};
  const std::vector<FunctionLabel> ofGamma = {
      {"Argument", "Argument. Must not be zero or a negative integer"}};
  return {
      "SpecialFu",
      "Special functions",
      {scalarFunction(
           "ErrCFun", "Complementary Error function", ofError,
           {[](Numbers x, std::string&) { return DERCFL(x[0]); },
            [](Numbers x, int, std::string&) { return -errorSlope(x[0]); },
            [](Numbers x, int, int, std::string&) { return 2 * x[0] * errorSlope(x[0]); }}),
       scalarFunction(
           "ErrFun", "Error function", ofError,
           {[](Numbers x, std::string&) { return DERFFL(x[0]); },
            [](Numbers x, int, std::string&) { return errorSlope(x[0]); },
            [](Numbers x, int, int, std::string&) { return -2 * x[0] * errorSlope(x[0]); }}),
       scalarFunction("Gamma", "Gamma function", ofGamma,
                      {[](Numbers x, std::string& fault) { return gamma(x[0], fault); },
                       [](Numbers x, int, std::string& fault) {
                         return gamma(x[0], fault) * digamma(x[0], fault);
                       }}),
       scalarFunction("LnGamma", "Logarithm of |Gamma|", ofGamma,
                      {[](Numbers x, std::string& fault) {
                         double result = 0;
                         const GammaArgument argument = DLNGFL(x[0], result);
                         return gammaResult(argument, result, x[0], fault);
                       },
                       [](Numbers x, int, std::string& fault) { return digamma(x[0], fault); }})}};
}

}  // namespace

const SubLibrary& specialFunctionLibrary() {
  static const SubLibrary library = makeLibrary();
  return library;
}

}  // namespace korvelt
