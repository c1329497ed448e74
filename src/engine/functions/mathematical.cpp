// Sub-library "Math": elementary functions of one or two arguments.
#include <cmath>
#include <numbers>

#include "base/number_fields.h"
#include "engine/functions/built_in.h"
#include "engine/functions/power_limits.h"
#include "engine/functions/scalar_function.h"
#include "numerics/angles.h"
#include "numerics/constants.h"

namespace korvelt {
namespace {

// A formula gives NaN where its function or derivative is not defined, and infinity where the
// result is too large; the texts about both are made in one place.
using Formula = double (*)(double x);

double boundedExp(double x) { return x > largestExponent ? infinity : std::exp(x); }
double logarithm(double x) { return x > 0 ? std::log(x) : notANumber; }
double inside(double x, double result) { return std::abs(x) < 1 ? result : notANumber; }
double unlessBeyondLimit(double x, double result) {
  return std::abs(x) > largestExponent ? infinity : result;
}
double squareOf(double x) { return x * x; }

struct ElementaryFunction {
  const char* name;
  const char* description;
  FunctionLabel argument;
  Formula value, slope = nullptr, curvature = nullptr;
  Smoothness smoothness = Smoothness::Smooth;
  Formula above = nullptr, below = nullptr;  // its two sides, when it has an edge at 0
};

std::string valuesText(Numbers x) {
  std::string text;
  for (const double value : x) text += " " + exponentField(value, 15, 7);
  return text;
}

class MathFunction : public Function {
 public:
  MathFunction(std::string name, int derivatives) : Function(derivatives), name_(std::move(name)) {}

 protected:
  // Ok for a number; otherwise the text says what the arguments did.
  Status checked(double value, Numbers x) {
    if (std::isfinite(value)) return Status::Ok;
    return std::isnan(value) ? fail("Illegal argument of " + name_ + ":" + valuesText(x))
                             : overflow(x);
  }
  Status checkedSlope(double slope, Numbers x, const std::string& argument) {
    if (std::isfinite(slope)) return Status::Ok;
    return std::isnan(slope)
               ? fail("Cannot find d" + name_ + "/d" + argument + " at" + valuesText(x))
               : overflow(x);
  }
  Status overflow(Numbers x) { return fail("Overflow caused by " + name_ + " at" + valuesText(x)); }

  std::string name_;
};

class OfOneArgument : public MathFunction {
 public:
  explicit OfOneArgument(const ElementaryFunction& rule)
      : MathFunction(rule.name, derivatives(rule)), rule_(rule) {
    FunctionSides* const edge = &sides_;
    if (rule.above != nullptr) addEdges({&edge, 1});
  }

  static int derivatives(const ElementaryFunction& rule) { return rule.slope == nullptr ? 0 : 2; }

 protected:
  Status computeValue(Numbers x, CallReason, std::span<double> f) override {
    sides_.taken = x[0] < 0 ? 1 : 0;
    const Formula formulas[] = {rule_.value, rule_.above, rule_.below};
    f[0] = formulas[sides_.held + 1](x[0]);
    return checked(f[0], x);
  }

  Status computeSlopes(Numbers x, Numbers, ArgumentSteps steps, Matrix& df) override {
    const double slope = rule_.slope(x[0]);
    for (int k = 0; k < static_cast<int>(steps.size()); ++k) df(0, k) = slope;
    return checkedSlope(slope, x, rule_.argument.name);
  }

  Status computeCurvature(Numbers x, Numbers, const ArgumentSlope&, const ArgumentSlope&,
                          std::span<double> d2f) override {
    d2f[0] = rule_.curvature(x[0]);
    if (!std::isnan(d2f[0])) return checked(d2f[0], x);
    const std::string& argument = rule_.argument.name;
    return fail("Cannot find d2(" + name_ + ")/(d" + argument + "d" + argument + ") at" +
                valuesText(x));
  }

 private:
  const ElementaryFunction& rule_;
  FunctionSides sides_{.count = 2};
};

const std::vector<ElementaryFunction>& functionsOfOneArgument() {
  const FunctionLabel any = {"Argument", "Argument"};
  const FunctionLabel positive = {"Argument", "Argument (must be positive)"};
  const FunctionLabel cosine = {"Argument", "Argument (must be in the interval [-1,1])"};
  const FunctionLabel tangent = {"Argument", "Argument (must be in the interval ]-1,1[)"};
  constexpr auto continuous = Smoothness::Continuous, jumps = Smoothness::Discontinuous;

  static const std::vector<ElementaryFunction> functions = {
      {"Log", "Natural logarithm", positive, logarithm,
       [](double x) { return x > 0 ? 1 / x : notANumber; },
       [](double x) { return x > 0 ? -1 / (x * x) : notANumber; }},
      {"Log10", "Logarithm with base 10", positive,
       [](double x) { return x > 0 ? std::log10(x) : notANumber; },
       [](double x) { return x > 0 ? std::numbers::log10e / x : notANumber; },
       [](double x) { return x > 0 ? -std::numbers::log10e / (x * x) : notANumber; }},
      {"Exp", "Exponential function", any, boundedExp, boundedExp, boundedExp},
      {"Sqrt",
       "Square root",
       {"Argument", "Argument (must be nonnegative)"},
       [](double x) { return std::sqrt(x); },
       [](double x) { return x > 0 ? 0.5 / std::sqrt(x) : notANumber; },
       [](double x) { return x > 0 ? -0.25 / (x * std::sqrt(x)) : notANumber; }},
      {"Square", "Square of a value", any, squareOf, [](double x) { return 2 * x; },
       [](double) { return 2.0; }},
      {"Abs", "Absolute value", any, [](double x) { return std::abs(x); }, nullptr, nullptr,
       continuous, [](double x) { return x; }, [](double x) { return -x; }},
      {"Fraction", "Fraction part of a number", any, [](double x) { return x - std::trunc(x); },
       nullptr, nullptr, jumps},
      {"Integer", "Strip away decimal part of a number", any,
       [](double x) { return std::trunc(x); }, nullptr, nullptr, jumps},
      {"Round", "Nearest integer to a number (0.5 -> 1, -0.5 -> -1)", any,
       [](double x) { return std::round(x); }, nullptr, nullptr, jumps},
      {"Sign", "The sign of a number, or 0 if it is = 0", any,
       [](double x) { return x > 0   ? 1.0
                             : x < 0 ? -1.0
                                     : x; }, nullptr, nullptr, jumps},
      {"Sin-Radians",
       "Sinus of an argument in radians",
       {"Radians", "The argument to sin in radians"},
       [](double x) { return std::sin(x); },
       [](double x) { return std::cos(x); },
       [](double x) { return -std::sin(x); }},
      {"Sin-Degrees",
       "Sinus of an argument in degrees (0-360)",
       {"Degrees", "The argument to sin in degrees (0-360)"},
       [](double x) { return std::sin(degree * x); },
       [](double x) { return degree * std::cos(degree * x); },
       [](double x) { return -degree * degree * std::sin(degree * x); }},
      {"Cos-Radians",
       "Cosinus of an argument in radians",
       {"Radians", "The argument to cos in radians"},
       [](double x) { return std::cos(x); },
       [](double x) { return -std::sin(x); },
       [](double x) { return -std::cos(x); }},
      {"Cos-Degrees",
       "Cosinus of an argument in degrees (0-360)",
       {"Degrees", "The argument to cos in degrees (0-360)"},
       [](double x) { return std::cos(degree * x); },
       [](double x) { return -degree * std::sin(degree * x); },
       [](double x) { return -degree * degree * std::cos(degree * x); }},
      {"Tan-Radians",
       "Tangens of an argument in radians",
       {"Radians", "The argument to tan in radians"},
       [](double x) { return std::tan(x); },
       [](double x) { return 1 / squareOf(std::cos(x)); },
       [](double x) { return 2 * std::tan(x) / squareOf(std::cos(x)); }},
      {"Tan-Degrees",
       "Tangens of an argument in degrees (0-360)",
       {"Degrees", "The argument to tan in degrees (0-360)"},
       [](double x) { return std::tan(degree * x); },
       [](double x) { return degree / squareOf(std::cos(degree * x)); },
       [](double x) {
         return 2 * degree * degree * std::tan(degree * x) / squareOf(std::cos(degree * x));
       }},
      {"ArcSin-Rad", "ArcSinus, returning a value in [-pi/2,pi/2]", cosine,
       [](double x) { return std::asin(x); },
       [](double x) { return inside(x, 1 / std::sqrt(1 - x * x)); },
       [](double x) { return inside(x, x * std::pow(1 - x * x, -1.5)); }},
      {"ArcSin-Deg", "ArcSinus, returning a value in [-90,90]", cosine,
       [](double x) { return std::asin(x) / degree; },
       [](double x) { return inside(x, 1 / (degree * std::sqrt(1 - x * x))); },
       [](double x) { return inside(x, x / degree * std::pow(1 - x * x, -1.5)); }},
      {"ArcCos-Rad", "ArcCosinus, returning a value in [0,pi]", cosine,
       [](double x) { return std::acos(x); },
       [](double x) { return inside(x, -1 / std::sqrt(1 - x * x)); },
       [](double x) { return inside(x, -x * std::pow(1 - x * x, -1.5)); }},
      {"ArcCos-Deg", "ArcCosinus, returning a value in [0,180]", cosine,
       [](double x) { return std::acos(x) / degree; },
       [](double x) { return inside(x, -1 / (degree * std::sqrt(1 - x * x))); },
       [](double x) { return inside(x, -x / degree * std::pow(1 - x * x, -1.5)); }},
      {"ArcTan-Rad", "ArcTangens, returning a value in ]-pi/2,pi/2[", tangent,
       [](double x) { return std::atan(x); }, [](double x) { return 1 / (1 + x * x); },
       [](double x) { return -2 * x / squareOf(1 + x * x); }},
      {"ArcTan-Deg", "ArcTangens, returning a value in ]-90,90[", tangent,
       [](double x) { return std::atan(x) / degree; },
       [](double x) { return 1 / (degree * (1 + x * x)); },
       [](double x) { return -2 * x / (degree * squareOf(1 + x * x)); }},
      {"Sinh", "Hyperbolic sinus: (exp(x)-exp(-x))/2", any,
       [](double x) { return unlessBeyondLimit(x, std::sinh(x)); },
       [](double x) { return unlessBeyondLimit(x, std::cosh(x)); },
       [](double x) { return unlessBeyondLimit(x, std::sinh(x)); }},
      {"Cosh", "Hyperbolic cosinus: (exp(x)+exp(-x))/2", any,
       [](double x) { return unlessBeyondLimit(x, std::cosh(x)); },
       [](double x) { return unlessBeyondLimit(x, std::sinh(x)); },
       [](double x) { return unlessBeyondLimit(x, std::cosh(x)); }},
      {"Tanh", "Hyperbolic tangens", any,
       [](double x) { return unlessBeyondLimit(x, std::tanh(x)); },
       [](double x) { return unlessBeyondLimit(x, squareOf(1 / std::cosh(x))); },
       [](double x) {
         return unlessBeyondLimit(x, -2 * std::tanh(x) * squareOf(1 / std::cosh(x)));
       }}};
  return functions;
}

// ---- Power

class Power : public MathFunction {
 public:
  Power() : MathFunction("Power", 1) {}

 protected:
  Status computeValue(Numbers x, CallReason, std::span<double> f) override {
    f[0] = power(x[0], x[1]);
    return checked(f[0], x);
  }

  Status computeSlopes(Numbers x, Numbers f, ArgumentSteps steps, Matrix& df) override {
    for (std::size_t k = 0; k < steps.size(); ++k) {
      const bool byValue = steps[k].argument == 0;
      double& slope = df(0, k);
      slope = byValue ? slopeByValue(x[0], x[1], f[0]) : logarithm(x[0]) * f[0];
      const Status status = checkedSlope(slope, x, byValue ? "Value" : "Exponent");
      if (status != Status::Ok) return status;
    }
    return Status::Ok;
  }

 private:
  static bool isWhole(double number) { return number == std::round(number); }

  // A negative base takes whole exponents only.
  static double power(double base, double exponent) {
    if (base == 0) return exponent > 0 ? 0 : exponent == 0 ? 1 : notANumber;
    if (base < 0 && !isWhole(exponent)) return notANumber;
    const double size = boundedExp(exponent * std::log(std::abs(base)));
    return base < 0 && std::fmod(exponent, 2) != 0 ? -size : size;
  }

  static double slopeByValue(double base, double exponent, double f) {
    // At 0 only a straight line has a slope that a search can use.
    if (base == 0) return exponent == 1 ? 1 : exponent > 0 ? 0 : notANumber;
    return base < 0 && !isWhole(exponent) ? notANumber : exponent * f / base;
  }
};

LibraryFunction powerFunction() {
  return {"Power", "Power function: X1**X2",
          [](const FunctionOptions&) {
            return FunctionShape{.arguments = 2,
                                 .derivatives = 1,
                                 .argument = labels({{"Value", "Value to be exponentiated"},
                                                     {"Exponent", "Exponent in power function"}})};
          },
          [](const FunctionOptions&) { return std::make_unique<Power>(); }};
}

// ---- Indicators

LibraryFunction indicator(const char* ending, const char* relation, ScalarFormulas formulas) {
  return scalarFunction(std::string("Indicator-") + ending,
                        std::string("Indicator:  = 1 if X1 ") + relation + " X2,  = 0 otherwise",
                        {{"Left-Side", "Left hand side"}, {"Right-Side", "Right hand side"}},
                        formulas, Smoothness::Indicator);
}

SubLibrary makeLibrary() {
  SubLibrary library = {"Math", "Miscellaneous mathematical functions", {}};
  for (const ElementaryFunction& rule : functionsOfOneArgument()) {
    library.functions.push_back(
        {rule.name, rule.description,
         [&rule](const FunctionOptions&) {
           return FunctionShape{.arguments = 1,
                                .derivatives = OfOneArgument::derivatives(rule),
                                .smoothness = rule.smoothness,
                                .argument = labels({rule.argument})};
         },
         [&rule](const FunctionOptions&) { return std::make_unique<OfOneArgument>(rule); }});
    if (library.functions.size() == 5) library.functions.push_back(powerFunction());
  }
  library.functions.insert(
      library.functions.end(),
      {indicator("LT", "<", {[](Numbers x, std::string&) { return x[0] < x[1] ? 1.0 : 0.0; }}),
       indicator("GT", ">", {[](Numbers x, std::string&) { return x[0] > x[1] ? 1.0 : 0.0; }}),
       indicator("EQ", "=", {[](Numbers x, std::string&) { return x[0] == x[1] ? 1.0 : 0.0; }}),
       indicator("LE", "<=", {[](Numbers x, std::string&) { return x[0] <= x[1] ? 1.0 : 0.0; }}),
       indicator("GE", ">=", {[](Numbers x, std::string&) { return x[0] >= x[1] ? 1.0 : 0.0; }})});
  return library;
}

}  // namespace

const SubLibrary& mathematicalLibrary() {
  static const SubLibrary library = makeLibrary();
  return library;
}

}  // namespace korvelt
