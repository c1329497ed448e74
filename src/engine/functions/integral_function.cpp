#include "engine/functions/integrals.h"
#include "engine/functions/integration.h"

namespace korvelt {
namespace {

using Given = IntegralRule::Given;

class IntegralValue : public Function {
 public:
  IntegralValue(const IntegralRule& rule, std::shared_ptr<Function> integrand)
      : Function(1),
        rule_(rule),
        integrand_(std::move(integrand)),
        arguments_(rule.arguments.size()) {}

 protected:
  Status computeValue(Numbers x, CallReason reason, std::span<double> f) override {
    return integral(x, bound(rule_.lower, x), bound(rule_.upper, x), reason, f[0]);
  }

  // A bound adds the integrand there; an argument that goes into the integrand adds the change of
  // the integral between the same bounds.
  Status computeSlopes(Numbers x, Numbers f, ArgumentSteps steps, Matrix& df) override {
    const double lower = bound(rule_.lower, x), upper = bound(rule_.upper, x);
    shifted_.assign(x.begin(), x.end());
    for (std::size_t k = 0; k < steps.size(); ++k) {
      const auto [argument, increment] = steps[k];
      double& slope = df(0, k);
      double value = 0;
      if (isGivenBy(rule_.lower, argument)) {
        if (const Status status = integrandAt(x, lower, value); status != Status::Ok) return status;
        slope -= value;
      }
      if (isGivenBy(rule_.upper, argument)) {
        if (const Status status = integrandAt(x, upper, value); status != Status::Ok) return status;
        slope += value;
      }
      if (!entersIntegrand(argument)) continue;
      if (increment == 0) return fail("Increment must not be zero");
      const auto place = static_cast<std::size_t>(argument);
      shifted_[place] += increment;
      const Status status = integral(shifted_, lower, upper, CallReason::Usual, value);
      shifted_[place] = x[place];
      if (status != Status::Ok) return status;
      slope += (value - f[0]) / increment;
    }
    return Status::Ok;
  }

 private:
  static bool isGivenBy(const IntegralRule::Source& source, int argument) {
    return source.as == Given::Argument && source.argument == argument;
  }

  bool entersIntegrand(int argument) const {
    for (const IntegralRule::Source& source : rule_.arguments)
      if (isGivenBy(source, argument)) return true;
    return false;
  }

  static double bound(const IntegralRule::Source& source, Numbers x) {
    return source.as == Given::Argument ? x[source.argument] : source.number;
  }

  void setArguments(Numbers x) {
    for (std::size_t i = 0; i < arguments_.size(); ++i)
      arguments_[i] = bound(rule_.arguments[i], x);
  }

  // The integrand where the variable of integration is t; the other arguments have been set.
  Status evaluate(double t, CallReason reason, double& value) {
    for (std::size_t i = 0; i < arguments_.size(); ++i)
      if (rule_.arguments[i].as == Given::Integrator) arguments_[i] = t;
    const Status status = integrand_->value(arguments_, reason, std::span(&value, 1));
    return status == Status::Failed ? fail(integrand_->failure().text) : status;
  }

  Status integrandAt(Numbers x, double t, double& value) {
    setArguments(x);
    return evaluate(t, CallReason::Usual, value);
  }

  Status integral(Numbers x, double lower, double upper, CallReason reason, double& result) {
    setArguments(x);
    bool integrandFailed = false;
    const Status status = integrate(
        rule_.method, lower, upper, rule_.tolerance,
        [&](double t, double& value) {
          const Status each = evaluate(t, reason, value);
          reason = CallReason::Usual;
          integrandFailed = each != Status::Ok;
          return each;
        },
        result);
    return status == Status::Failed && !integrandFailed ? fail("The integral does not converge")
                                                        : status;
  }

  IntegralRule rule_;
  std::shared_ptr<Function> integrand_;
  std::vector<double> arguments_;  // of the integrand
  std::vector<double> shifted_;
};

}  // namespace

std::unique_ptr<Function> integralFunction(const IntegralRule& rule,
                                           std::shared_ptr<Function> integrand) {
  return std::make_unique<IntegralValue>(rule, std::move(integrand));
}

}  // namespace korvelt
