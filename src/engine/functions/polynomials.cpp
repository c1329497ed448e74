// Polynomials C0 + C1 h + C2 h^2 + ... of h = X - X0. Arguments: X, X0, C0, C1, ... In the function
// for any degree, the degree stands before them.
#include <cmath>

#include "engine/functions/built_in.h"

namespace korvelt {
namespace {

constexpr int variable = 0, shift = 1, firstCoefficient = 2;

class Polynomial : public Function {
 public:
  // 0: the degree is the first argument.
  explicit Polynomial(int degree) : Function(2), fixedDegree_(degree) {}

 protected:
  Status computeValue(Numbers x, CallReason, std::span<double> f) override {
    if (const Status status = take(x); status != Status::Ok) return status;
    f[0] = sum(0);
    return Status::Ok;
  }

  Status computeSlopes(Numbers x, Numbers, ArgumentSteps steps, Matrix& df) override {
    if (const Status status = take(x); status != Status::Ok) return status;
    for (std::size_t k = 0; k < steps.size(); ++k) {
      const int by = steps[k].argument - before();
      double& slope = df(0, k);
      if (by >= firstCoefficient) slope = power(by - firstCoefficient, 0);
      if (by == variable || by == shift) slope = sign(by) * sum(1);
    }
    return Status::Ok;
  }

  Status computeCurvature(Numbers x, Numbers, const ArgumentSlope& first,
                          const ArgumentSlope& second, std::span<double> d2f) override {
    if (const Status status = take(x); status != Status::Ok) return status;
    const int low = std::min(first.step.argument, second.step.argument) - before();
    const int high = std::max(first.step.argument, second.step.argument) - before();
    d2f[0] = 0;
    if (low == variable || low == shift) {
      d2f[0] = high >= firstCoefficient ? sign(low) * power(high - firstCoefficient, 1)
                                        : sign(low) * sign(high) * sum(2);
    }
    return Status::Ok;
  }

 private:
  int before() const { return fixedDegree_ == 0 ? 1 : 0; }
  static double sign(int argument) { return argument == shift ? -1 : 1; }

  // Finds h and the coefficients among the arguments.
  Status take(Numbers x) {
    if (fixedDegree_ == 0) {
      const double degree = std::round(x.empty() ? 0 : x[0]);
      const auto text = [](double number) {
        return std::to_string(static_cast<long long>(number));
      };
      if (!(degree >= 1)) {
        return fail("Degree: " + text(std::isnan(degree) ? 0 : std::max(degree, -1e15)) +
                    " in polynomium function must be positive");
      }
      if (static_cast<double>(x.size()) != degree + 4) {
        const double shown = std::min(degree, 1e15);
        return fail("Number of arguments: " + std::to_string(x.size()) +
                    " should be: " + text(shown + 4) + " with polynomium degree: " + text(shown));
      }
      x = x.subspan(1);
    }
    h_ = x[variable] - x[shift];
    coefficients_ = x.subspan(firstCoefficient);
    return Status::Ok;
  }

  // The derivative of this order of h^i, and of the whole polynomial.
  double power(int i, int order) const {
    double factor = 1;
    for (int k = 0; k < order; ++k) factor *= i - k;
    return factor == 0 ? 0 : factor * std::pow(h_, i - order);
  }

  double sum(int order) const {
    double result = 0;
    for (std::size_t i = 0; i < coefficients_.size(); ++i)
      result += coefficients_[i] * power(i, order);
    return result;
  }

  int fixedDegree_;
  double h_ = 0;
  Numbers coefficients_;  // of the present call
};

FunctionLabel label(int argument) {
  if (argument == variable) return {"Argument", "Argument X"};
  if (argument == shift) return {"Shift", "Shift value X0"};
  const int i = argument - firstCoefficient;
  const std::string number = std::to_string(i);
  return {"Coef-" + number, i == 0   ? "Constant coefficient"
                            : i == 1 ? "Coefficient on (X-X0)"
                                     : "Coefficient on (X-X0)**" + number};
}

}  // namespace

LibraryFunction polynomialOfAnyDegree() {
  return {"Polynom-N", "Polynomium(N,X,X0,C0,...): Sum of Ci*((X-X0)**i)",
          [](const FunctionOptions&) {
            return FunctionShape{
                .arguments = 0, .derivatives = 2, .argument = [](int argument) {
                  if (argument > 1) return label(argument - 2);
                  return FunctionLabel{"Degree", "Degree of polynomium (must be whole number > 0)"};
                }};
          },
          [](const FunctionOptions&) { return std::make_unique<Polynomial>(0); }};
}

LibraryFunction polynomialOfDegree(int degree) {
  const std::string number = std::to_string(degree);
  return {"Polynom-" + number, "Polynomium of degree " + number,
          [degree](const FunctionOptions&) {
            return FunctionShape{.arguments = degree + 3, .derivatives = 2, .argument = [](int a) {
                                   return label(a - 1);
                                 }};
          },
          [degree](const FunctionOptions&) { return std::make_unique<Polynomial>(degree); }};
}

}  // namespace korvelt
