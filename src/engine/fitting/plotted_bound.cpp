#include "engine/fitting/plotted_bound.h"

#include <cmath>

#include "base/messages.h"
#include "distributions/numbers.h"
#include "distributions/standard_normal.h"
#include "numerics/constants.h"

namespace korvelt {
namespace {

// How a family with bound and scale is made of the standard one.
struct StandardForm {
  double smallest;  // the standard value of the smallest observation
  double mean;
};

StandardForm standardForm(const FitProblem& problem, double share) {
  if (problem.family == family::exponential) return {-std::log1p(-share), 1};
  return {DISLNI(std::log((1 + share) / 2)), 1 / sqrtHalfPi};
}

// The most likely scale when the bound lies `smallest` scales below the first observation.
double likeliestScale(const FitProblem& problem, double smallest) {
  const FitSample& points = problem.points;
  double first = 0, second = 0;  // moments from the first observation
  for (std::size_t i = 0; i < points.x.size(); ++i) {
    const double distance = points.x[i] - points.x.front();
    first += points.weights[i] * distance;
    second += points.weights[i] * distance * distance;
  }
  if (problem.family == family::exponential) return first;
  const double half = smallest * first / 2;
  return half + std::sqrt(half * half + second);
}

}  // namespace

bool hasPlottedBound(const FitProblem& problem) {
  return problem.points.kind == FitKind::Observations && problem.isFitted(parameter::lowerBound) &&
         (problem.family == family::exponential || problem.family == family::oneSidedNormal);
}

bool fitPlottedBound(const FitProblem& problem, std::vector<double>& values) {
  const std::vector<double>& x = problem.points.x;
  double share = 0;
  for (std::size_t i = 0; i < x.size() && x[i] == x.front(); ++i)
    share += problem.points.weights[i];
  if (x.front() == x.back()) {
    say(Level::Note, "Cannot fit the lower bound: all observations have the value", x.front());
    return false;
  }
  const StandardForm standard = standardForm(problem, share);
  const bool hasMean = problem.names[0] == parameter::mean;
  double scale = 0, low = 0;
  if (problem.parameters[0].isFitted) {
    scale = likeliestScale(problem, standard.smallest);
  } else if (!hasMean) {
    scale = problem.parameters[0].value;
    if (problem.names[0] == parameter::rate) scale = 1 / scale;
  } else {
    const double mean = problem.parameters[0].value;
    if (mean <= x.front() || mean >= x.back()) {
      say(Level::Note, "Cannot fit since mean value:", mean,
          "is outside data set limits: [" + asText(x.front()) + "," + asText(x.back()) + "]");
      return false;
    }
    scale = (mean - x.front()) / (standard.mean - standard.smallest);
  }
  low = x.front() - standard.smallest * scale;
  if (!(scale > 0) || !std::isfinite(scale) || !std::isfinite(low)) {
    say(Level::Note, "Cannot fit the lower bound: the smallest observation",
        "has too large a part of the weight");
    return false;
  }
  const double first = hasMean                               ? low + standard.mean * scale
                       : problem.names[0] == parameter::rate ? 1 / scale
                                                             : scale;
  values = {problem.parameters[0].isFitted ? first : problem.parameters[0].value, low};
  return true;
}

}  // namespace korvelt
