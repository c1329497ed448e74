// Sub-library "Misc": sums, products, differences and extremes of arguments.
#include <algorithm>
#include <cmath>
#include <functional>
#include <numeric>

#include "base/number_fields.h"
#include "engine/functions/built_in.h"
#include "engine/functions/power_limits.h"
#include "engine/functions/scalar_function.h"
#include "numerics/constants.h"

namespace korvelt {
namespace {

FunctionLabel numbered(int argument, const char* function) {
  return {"Arg-" + std::to_string(argument),
          "Argument " + integerField(argument, 5) + " in " + function + " function"};
}

// ---- Any number of arguments

// The product of all arguments but these two, which may be the same one.
double productWithout(Numbers x, int a, int b) {
  double product = 1;
  for (int k = 0; k < static_cast<int>(x.size()); ++k)
    if (k != a && k != b) product *= x[k];
  return product;
}

// The largest or the smallest argument.
template <bool isLargest>
class Extreme : public Function {
 public:
  Extreme() {
    FunctionSides* const edge = &sides_;
    addEdges({&edge, 1});
  }

 protected:
  Status computeValue(Numbers x, CallReason, std::span<double> f) override {
    if (x.empty()) return fail("There are no arguments");
    const auto extreme = isLargest ? std::ranges::max_element(x) : std::ranges::min_element(x);
    sides_.count = static_cast<int>(x.size());
    sides_.taken = static_cast<int>(extreme - x.begin());
    f[0] = x[sides_.held < 0 ? sides_.taken : sides_.held];
    return Status::Ok;
  }

 private:
  FunctionSides sides_;
};

template <bool isLargest>
LibraryFunction extremeFunction(const char* name, const char* argument) {
  return {name, std::string(name) + " of any number of variables",
          [argument](const FunctionOptions&) {
            return FunctionShape{.arguments = 0,
                                 .smoothness = Smoothness::Continuous,
                                 .argument = [argument](int k) { return numbered(k, argument); }};
          },
          [](const FunctionOptions&) { return std::make_unique<Extreme<isLargest>>(); }};
}

// The arguments of a linear combination come in pairs of factors; this is the other one. The last
// argument of an odd number stands alone.
int partner(int argument) { return argument ^ 1; }
bool standsAlone(Numbers x, int argument) {
  return partner(argument) == static_cast<int>(x.size());
}

FunctionLabel factor(int argument) {
  const int product = (argument + 1) / 2;
  const bool first = argument % 2 == 1;
  return {"Arg-" + std::to_string(product) + (first ? "-a" : "-b"),
          std::string("Part ") + (first ? "1" : "2") + " of product number " +
              integerField(product, 4) + " in linear combination"};
}

// ---- The difference of one function of two arguments

constexpr double signOf(int argument) { return argument == 0 ? 1 : -1; }

const char* const roles[] = {"Additive", "Subtractive"};

bool isPositive(Numbers x, int argument, const char* function, std::string& fault) {
  if (x[argument] > 0) return true;
  fault = std::string(roles[argument]) + " argument in " + function +
          " is not positive: " + faultyNumber(x[argument]);
  return false;
}

bool arePositive(Numbers x, const char* function, std::string& fault) {
  return isPositive(x, 0, function, fault) && isPositive(x, 1, function, fault);
}

// |x|^power; too large a result is a fault.
double boundedPower(Numbers x, int argument, double power, const char* function,
                    std::string& fault) {
  const double exponent = power * std::log(std::abs(x[argument]));
  if (exponent > largestExponent) {
    fault = std::string(argument == 0 ? "Addit. arg: " : "Subtr. arg: ") +
            faultyNumber(x[argument]) + " in " + function +
            " causes overflow.  Power: " + fixedField(x[2], 6, 1);
    return 0;
  }
  return std::exp(exponent);
}

double powerDifference(Numbers x, std::string& fault) {
  if (!arePositive(x, "Power-Diff", fault)) return 0;
  return boundedPower(x, 0, x[2], "Power-Diff", fault) -
         boundedPower(x, 1, x[2], "Power-Diff", fault);
}

double powerDifferenceSlope(Numbers x, int by, std::string& fault) {
  if (by < 2) {
    if (!isPositive(x, by, "Power-Diff", fault)) return 0;
    return signOf(by) * x[2] * boundedPower(x, by, x[2] - 1, "Power-Diff", fault);
  }
  if (!arePositive(x, "Power-Diff", fault)) return 0;
  return std::log(x[0]) * boundedPower(x, 0, x[2], "Power-Diff", fault) -
         std::log(x[1]) * boundedPower(x, 1, x[2], "Power-Diff", fault);
}

double signedPower(Numbers x, int argument, std::string& fault) {
  if (x[argument] == 0) return 0;
  return std::copysign(boundedPower(x, argument, x[2], "SignPowDiff", fault), x[argument]);
}

double signedPowerDifferenceSlope(Numbers x, int by, std::string& fault) {
  if (by < 2) {
    // At 0 only a straight line has a slope that a search can use.
    if (x[by] == 0) return x[2] == 1 ? signOf(by) : 0;
    return signOf(by) * x[2] * boundedPower(x, by, x[2] - 1, "SignPowDiff", fault);
  }
  double slope = 0;
  for (int k : {0, 1})
    if (x[k] != 0) slope += signOf(k) * std::log(std::abs(x[k])) * signedPower(x, k, fault);
  return slope;
}

// A logarithm for both signs: a straight line from -1 to 1, logarithms outside.
double signedLogarithm(double x) {
  return std::abs(x) <= 1 ? x : std::copysign(1 + std::log(std::abs(x)), x);
}
double signedLogarithmSlope(double x) { return std::abs(x) <= 1 ? 1 : 1 / std::abs(x); }
double signedLogarithmCurvature(double x) {
  return std::abs(x) <= 1 ? 0 : std::copysign(1 / (x * x), -x);
}

// ---- Division

double divisor(Numbers x, std::string& fault) {
  if (x[1] == 0) fault = "Denomination in Division is zero";
  return x[1];
}

// ---- Names of arguments

std::vector<FunctionLabel> withPower(std::vector<FunctionLabel> labels) {
  labels.push_back({"Power", "Power on both additive and subtractive argument"});
  return labels;
}

SubLibrary makeLibrary() {
  const std::vector<FunctionLabel> minuendAndSubtrahend = {
      {"Additive-Arg", "Additive argument"}, {"Subtract-Arg", "Subtractive argument"}};
  const std::vector<FunctionLabel> positiveMinuendAndSubtrahend = {
      {"Additive-Arg", "Additive argument. Must be positive"},
      {"Subtract-Arg", "Subtractive argument. Must be positive"}};
  return {
      "Misc",
      "Miscellaneous general functions",
      {scalarFunction("Difference", "Difference X1 - X2", minuendAndSubtrahend,
                      {[](Numbers x, std::string&) { return x[0] - x[1]; },
                       [](Numbers, int by, std::string&) { return signOf(by); }, noCurvature}),
       scalarFunction(
           "Sum", "Sum of any number of variables",
           [](int argument) {
             return FunctionLabel{"Arg-" + std::to_string(argument),
                                  "Argument " + std::to_string(argument) + " in sum function"};
           },
           {[](Numbers x, std::string&) { return std::accumulate(x.begin(), x.end(), 0.0); },
            [](Numbers, int, std::string&) { return 1.0; }, noCurvature}),
       scalarFunction("Product", "Product of any number of variables",
                      [](int argument) { return numbered(argument, "product"); },
                      {[](Numbers x, std::string&) { return productWithout(x, -1, -1); },
                       [](Numbers x, int by, std::string&) { return productWithout(x, by, by); },
                       [](Numbers x, int by, int with, std::string&) {
                         return by == with ? 0 : productWithout(x, by, with);
                       }}),
       extremeFunction<true>("Maximum", "maximum"),
       extremeFunction<false>("Minimum", "minimum"),
       scalarFunction(
           "Linear-Comb", "Linear combination: x1*x2 + x3*x4 + ...", factor,
           {[](Numbers x, std::string&) {
              double sum = x.size() % 2 == 1 ? x.back() : 0;
              for (std::size_t k = 0; k + 1 < x.size(); k += 2) sum += x[k] * x[k + 1];
              return sum;
            },
            [](Numbers x, int by, std::string&) { return standsAlone(x, by) ? 1 : x[partner(by)]; },
            [](Numbers, int by, int with, std::string&) {
              return with == partner(by) ? 1.0 : 0.0;
            }}),
       scalarFunction("Log-Diff", "Difference: Log(X1) - Log(X2)", positiveMinuendAndSubtrahend,
                      {[](Numbers x, std::string& fault) {
                         return arePositive(x, "Log-Diff", fault) ? std::log(x[0]) - std::log(x[1])
                                                                  : 0;
                       },
                       [](Numbers x, int by, std::string& fault) {
                         return isPositive(x, by, "Log-Diff", fault) ? signOf(by) / x[by] : 0;
                       },
                       [](Numbers x, int by, int with, std::string& fault) {
                         if (by != with || !isPositive(x, by, "Log-Diff", fault)) return 0.0;
                         return -signOf(by) / (x[by] * x[by]);
                       }}),
       scalarFunction("Power-Diff", "Difference: X1**X3 - X2**X3",
                      withPower(positiveMinuendAndSubtrahend),
                      {powerDifference, powerDifferenceSlope}),
       scalarFunction(
           "Division", "Division X1 / X2",
           {{"Numerator", "Numerator in division"}, {"Denominator", "Denominator in division"}},
           {[](Numbers x, std::string& fault) { return x[0] / divisor(x, fault); },
            [](Numbers x, int by, std::string& fault) {
              const double below = divisor(x, fault);
              return by == 0 ? 1 / below : -x[0] / (below * below);
            },
            [](Numbers x, int by, int with, std::string& fault) {
              const double below = divisor(x, fault);
              if (by == 0 && with == 0) return 0.0;
              return by == with ? 2 * x[0] / (below * below * below) : -1 / (below * below);
            }}),
       scalarFunction("SignPowDiff", "Sign(X1)*(Abs(X1)**X3) - Sign(X2)*(Abs(X2)**X3)",
                      withPower(minuendAndSubtrahend),
                      {[](Numbers x, std::string& fault) {
                         return signedPower(x, 0, fault) - signedPower(x, 1, fault);
                       },
                       signedPowerDifferenceSlope}),
       scalarFunction("Identity", "Identity: f(x) = x", {{"Argument", "Argument"}},
                      {[](Numbers x, std::string&) { return x[0]; },
                       [](Numbers, int, std::string&) { return 1.0; }, noCurvature}),
       polynomialOfAnyDegree(),
       polynomialOfDegree(1),
       polynomialOfDegree(2),
       polynomialOfDegree(3),
       polynomialOfDegree(4),
       sequenceFunction(),
       scalarFunction(
           "SignLogDiff", "l(a)-l(b): l(x)=-1-log(x),x,1+log(x);<=-1,,>=1", minuendAndSubtrahend,
           {[](Numbers x, std::string&) { return signedLogarithm(x[0]) - signedLogarithm(x[1]); },
            [](Numbers x, int by, std::string&) {
              return signOf(by) * signedLogarithmSlope(x[by]);
            },
            [](Numbers x, int by, int with, std::string&) {
              return by == with ? signOf(by) * signedLogarithmCurvature(x[by]) : 0;
            }}),
       linearSurface(),
       quadraticSurface(),
       vectorFunction()}};
}

}  // namespace

const SubLibrary& miscellaneousLibrary() {
  static const SubLibrary library = makeLibrary();
  return library;
}

}  // namespace korvelt
