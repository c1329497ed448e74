#include "engine/functions/function.h"

#include <algorithm>
#include <cassert>
#include <cmath>

namespace korvelt {

std::function<FunctionLabel(int)> labels(std::vector<FunctionLabel> arguments) {
  return [arguments = std::move(arguments)](int number) {
    const bool known = number >= 1 && number <= static_cast<int>(arguments.size());
    return known ? arguments[number - 1] : FunctionLabel();
  };
}

Status Function::value(Numbers x, CallReason reason, std::span<double> f) {
  failure_.coordinates.clear();
  const Status status = computeValue(x, reason, f);
  if (status == Status::Ok) {
    ++calls_.values;
    if (f.size() == 1 && !std::isnan(f[0])) return status;  // as nearly always
  }
  return finish(status, FunctionFailure::Asked::Value, x, f, f.size());
}

Status Function::slopes(Numbers x, Numbers f, ArgumentSteps steps, Matrix& df) {
  df.reset(f.size(), steps.size());
  if (derivatives_ == 0) return slopesByDifferences(x, f, steps, df);
  failure_.coordinates.clear();
  const Status status = computeSlopes(x, f, steps, df);
  if (status == Status::Ok) ++calls_.slopes;
  return finish(status, FunctionFailure::Asked::Slopes, x, df.elements(), f.size());
}

Status Function::curvature(Numbers x, Numbers f, const ArgumentSlope& first,
                           const ArgumentSlope& second, std::span<double> d2f) {
  if (derivatives_ < 2) return curvatureByDifferences(x, f, first, second, d2f);
  failure_.coordinates.clear();
  const Status status = computeCurvature(x, f, first, second, d2f);
  if (status == Status::Ok) ++calls_.curvatures;
  return finish(status, FunctionFailure::Asked::Curvature, x, d2f, f.size());
}

Status Function::computeSlopes(Numbers, Numbers, ArgumentSteps, Matrix&) {
  assert(!"A function with formulas for derivatives has them here");
  return fail("No first order derivative is implemented");
}

Status Function::computeCurvature(Numbers, Numbers, const ArgumentSlope&, const ArgumentSlope&,
                                  std::span<double>) {
  assert(!"A function with formulas for second derivatives has them here");
  return fail("No second order derivative is implemented");
}

Status Function::fail(std::string_view text, int coordinate, int status) {
  if (failure_.coordinates.empty()) failure_.text = text;
  failure_.coordinates.push_back({coordinate, status});
  return Status::Failed;
}

void Function::addEdges(std::span<FunctionSides* const> edges) {
  for (FunctionSides* const each : edges)
    if (std::ranges::count(edges_, each) == 0) edges_.push_back(each);
}

// Keeps what the caller may want to know about a failure. `results` are the coordinates one after
// another, for each derivative anew.
Status Function::finish(Status status, FunctionFailure::Asked asked, Numbers x, Numbers results,
                        std::size_t coordinates) {
  if (status == Status::Ok) {
    const auto undefined = std::find_if(results.begin(), results.end(),
                                        [](double result) { return std::isnan(result); });
    if (undefined == results.end()) return status;
    const auto place = static_cast<std::size_t>(undefined - results.begin());
    status = fail("The result is not a number", place % coordinates + 1);
  }
  failure_.asked = asked;
  failure_.arguments.assign(x.begin(), x.end());
  return status;
}

// ---- Derivatives by forward differences; by those back where there is no way forward

std::span<double> Function::shifted(Numbers x) {
  shifted_.assign(x.begin(), x.end());
  return shifted_;
}

Status Function::slopesByDifferences(Numbers x, Numbers f, ArgumentSteps steps, Matrix& df) {
  const std::span<double> point = shifted(x);
  for (std::size_t k = 0; k < steps.size(); ++k) {
    auto [argument, increment] = steps[k];
    const std::span<double> slope = df.column(k);
    point[argument] += increment;
    Status status = value(point, CallReason::Usual, slope);
    if (status == Status::Failed) {  // the argument may stand at a bound, as a ratio of 1
      increment = -increment;
      point[argument] = x[argument] + increment;
      status = value(point, CallReason::Usual, slope);
    }
    if (status != Status::Ok) return status;
    point[argument] = x[argument];
    for (std::size_t c = 0; c < f.size(); ++c) slope[c] = (slope[c] - f[c]) / increment;
  }
  // An increment of 0 gives no number.
  failure_.coordinates.clear();
  return finish(Status::Ok, FunctionFailure::Asked::Slopes, x, df.elements(), f.size());
}

Status Function::curvatureByDifferences(Numbers x, Numbers f, const ArgumentSlope& first,
                                        const ArgumentSlope& second, std::span<double> d2f) {
  const double h1 = first.step.increment, h2 = second.step.increment;
  const std::span<double> point = shifted(x);
  point[second.step.argument] += h2;
  if (derivatives_ == 0) {
    point[first.step.argument] += h1;
    if (const Status status = value(point, CallReason::Usual, d2f); status != Status::Ok)
      return status;
    // The values at the two single steps follow from the slopes, which are differences themselves.
    for (std::size_t c = 0; c < f.size(); ++c)
      d2f[c] = (d2f[c] - f[c] - first.derivatives[c] * h1 - second.derivatives[c] * h2) / h1 / h2;
  } else {
    values_.resize(f.size());
    if (const Status status = value(point, CallReason::Usual, values_); status != Status::Ok)
      return status;
    if (const Status status = slopes(point, values_, std::span(&first.step, 1), slopes_);
        status != Status::Ok)
      return status;
    for (std::size_t c = 0; c < f.size(); ++c) d2f[c] = (slopes_(c, 0) - first.derivatives[c]) / h2;
  }
  failure_.coordinates.clear();
  return finish(Status::Ok, FunctionFailure::Asked::Curvature, x, d2f, f.size());
}

}  // namespace korvelt
