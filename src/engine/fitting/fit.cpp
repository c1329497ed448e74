#include "engine/fitting/fit.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "base/messages.h"
#include "distributions/constraints.h"
#include "distributions/distribution.h"
#include "distributions/numbers.h"
#include "distributions/standard_normal.h"
#include "distributions/tables.h"
#include "engine/fitting/moment_values.h"
#include "engine/fitting/parameter_checks.h"
#include "engine/fitting/parameter_search.h"
#include "engine/fitting/plotted_bound.h"

namespace korvelt {
namespace {

// ---- Checks of what comes in

bool isCumulative(const FitData& data) {
  for (const double probability : data.probabilities)
    if (!(probability >= 0 && probability <= 1)) {
      say(Level::SevereError, "Cumulative must be within [0,1]");
      return false;
    }
  for (std::size_t i = 1; i < data.values.size(); ++i) {
    if (!(data.values[i - 1] < data.values[i])) {
      say(Level::SevereError, "X must be given in increasing order");
      return false;
    }
    if (!(data.probabilities[i - 1] < data.probabilities[i])) {
      say(Level::SevereError, "Cumulative prob. must be given in increasing order");
      return false;
    }
  }
  return true;
}

bool hasEnough(std::size_t points, const std::vector<FitParameter>& parameters,
               const std::vector<int>& names) {
  int least = static_cast<int>(std::ranges::count(parameters, true, &FitParameter::isFitted));
  for (std::size_t i = 0; i < names.size(); ++i)
    if (parameters[i].isFitted && names[i] == parameter::lowerBound) least = std::max(least, 2);
  if (static_cast<int>(points) >= least) return true;
  fill("To few data sets, must be at least:$$$$$$$$$$", least);
  MSGUSE(Level::SevereError);
  return false;
}

bool isUsable(const FitData& data, const std::vector<FitParameter>& parameters,
              const std::vector<int>& names) {
  if (std::ranges::count(parameters, true, &FitParameter::isFitted) == 0) {
    fill("Illegal number of parameters to be fitted:$$$$$$$", 0);
    MSGUSE(Level::SevereError);
    return false;
  }
  if (!hasEnough(data.values.size(), parameters, names)) return false;
  if (!std::ranges::all_of(data.values, [](double x) { return std::isfinite(x); })) {
    say(Level::SevereError, "The data hold a value that is not a number");
    return false;
  }
  const bool isPositive = data.weights.size() == data.values.size() &&
                          std::ranges::all_of(data.weights, [](double weight) {
                            return weight > 0 && std::isfinite(weight);
                          });
  if (!isPositive) {
    say(Level::SevereError, data.kind == FitKind::Fractiles
                                ? "Weights must be positive"
                                : "Weights (or count of observations) must be > 0");
    return false;
  }
  return data.kind != FitKind::Fractiles || isCumulative(data);
}

// ---- The points

// Normal, Gumbel and the like are straight lines on their own probability paper.
FractileMeasure measureFor(const FitProblem& problem) {
  switch (problem.family) {
    case family::normal:
      return problem.fixed(parameter::mean) && problem.isFitted(parameter::deviation)
                 ? FractileMeasure::Normal
                 : FractileMeasure::Value;
    case family::gumbel:
      return FractileMeasure::Scaled;
    case family::rayleigh:
    case family::maxwell:
    case family::oneSidedNormal:
      return problem.isFitted(parameter::lowerBound) ? FractileMeasure::Normal
                                                     : FractileMeasure::Scaled;
    case family::studentT:
      return problem.isFitted(parameter::degrees) ? FractileMeasure::Normal
                                                  : FractileMeasure::Value;
    default:
      return FractileMeasure::Normal;
  }
}

// Mean and deviation of the straight line through fractiles on normal probability paper.
WeightedMoments momentsOfFractiles(const FitSample& points) {
  const auto average = [&](auto&& of) {
    double sum = 0;
    for (std::size_t i = 0; i < points.x.size(); ++i) sum += points.weights[i] * of(i);
    return sum;
  };
  const double meanX = average([&](std::size_t i) { return points.x[i]; });
  const double meanZ = average([&](std::size_t i) { return points.z[i]; });
  const double both =
      average([&](std::size_t i) { return (points.x[i] - meanX) * (points.z[i] - meanZ); });
  const double square = average([&](std::size_t i) { return std::pow(points.z[i] - meanZ, 2); });
  WeightedMoments moments{.kurtosis = 3.5};
  moments.smallest = points.x.front();
  moments.largest = points.x.back();
  moments.deviation = square > 0 ? both / square : 0;
  moments.mean = meanX - moments.deviation * meanZ;
  if (moments.deviation <= 0) moments.deviation = std::abs(meanX) / 3;
  // A line may put the mean of a bounded variable outside its range.
  moments.mean = std::clamp(moments.mean, moments.smallest, moments.largest);
  return moments;
}

FitSample pointsOf(const FitData& data) {
  FitSample points;
  points.kind = data.kind;
  for (std::size_t i = 0; i < data.values.size(); ++i) {
    if (data.kind == FitKind::Fractiles) {
      double z;
      if (DISNIP(data.probabilities[i], z) != Status::Ok) continue;  // 0 or 1: says nothing
      points.z.push_back(z);
    }
    points.x.push_back(data.values[i]);
    points.weights.push_back(data.weights[i]);
  }
  const double total = std::accumulate(points.weights.begin(), points.weights.end(), 0.0);
  for (double& weight : points.weights) weight /= total;
  if (points.x.empty()) return points;
  if (data.kind == FitKind::Moments)
    points.moments = data.moments;
  else if (data.kind == FitKind::Observations)
    points.moments = PIFTST(points.x, points.weights);
  else
    points.moments = momentsOfFractiles(points);
  return points;
}

// ---- Fits

bool hasNoFit(const FitProblem& problem, std::string_view kind) {
  say(Level::Note, "The", DISNAM(problem.family), "distribution cannot be fitted", kind);
  return false;
}

bool fitByMoments(const FitProblem& problem, std::vector<double>& values) {
  const WeightedMoments& sample = problem.points.moments;
  if (!hasMomentFit(problem.family)) return hasNoFit(problem, "by moments");
  const double low = problem.fixed(parameter::lowerBound).value_or(0);
  if (!(sample.deviation > 0)) {
    say(Level::Note, "Cannot fit by moments: all observations have the value", sample.mean);
    return false;
  }
  if (sample.mean == 0 && problem.isFitted(parameter::cov)) {
    say(Level::Note, "Cannot return Coef-of-Var since Mean is estimated as zero");
    return false;
  }
  if (problem.family == family::studentT && sample.deviation <= 1) {
    say(Level::Note, "Cannot fit since standard deviation of", "data set:", sample.deviation,
        "is less or equal 1.0.", "The Student-t distribution requires", "a standard deviation > 1");
    return false;
  }
  if (problem.family == family::generalizedPareto && sample.deviation <= sample.mean - low) {
    line("The standard deviation of the dataset must", "be greater than mean-lower bound",
         "for KsiP to be positive");
    line("Standard deviation:", sample.deviation);
    line("Mean-Lower bound:", sample.mean - low);
    MSGUSE(Level::Note);
    return false;
  }
  values.clear();
  for (const FitParameter& parameter : problem.parameters) values.push_back(parameter.value);
  putMomentValues(problem.family, problem.sequence, sample, values);
  if (problem.family == family::oval) {
    const double lowest = sample.mean - 2 * sample.deviation;
    const double highest = sample.mean + 2 * sample.deviation;
    if (sample.smallest <= lowest)
      say(Level::Note,
          "Warning: Lowest value of data set: " + asText(sample.smallest) +
              " is less or equal lower bound of fitted distribution : " + asText(lowest));
    else if (sample.largest >= highest)
      say(Level::Note,
          "Warning: Highest value of data set: " + asText(sample.largest) +
              " is greater or equal upper bound of fitted distribution : " + asText(highest));
  }
  return true;
}

// A Gen-Pareto distribution has a heavier tail than an exponential one, which is its limit for a
// KsiP of 0. Observations with a lighter one lead there.
bool hasLightTail(const FitProblem& problem) {
  if (problem.family != family::generalizedPareto || !problem.isFitted(parameter::ksiP) ||
      problem.points.kind != FitKind::Observations)
    return false;
  const auto criterionWith = [&](double ksiP) {
    FitProblem rest = problem;
    rest.parameters[1] = {.value = ksiP};
    std::vector<double> values;
    return searchParameters(rest, values)
               ? fitCriterion(rest.points, rest.family, rest.sequence, values)
               : infinity;
  };
  return criterionWith(1e-5) < criterionWith(0.01);
}

bool fitBySearch(const FitProblem& problem, std::vector<double>& values) {
  const bool areEqual = problem.points.x.front() == problem.points.x.back();
  const auto fitted = std::ranges::count(problem.parameters, true, &FitParameter::isFitted);
  const bool needSpread = problem.family == family::studentT || fitted > 1;
  if (!(areEqual && needSpread) && searchParameters(problem, values)) return true;
  const bool areFractiles = problem.points.kind == FitKind::Fractiles;
  if (areEqual) {
    line("The data do not determine the parameters of the", DISNAM(problem.family), "distribution");
    line("All of them have the value", problem.points.x.front());
  } else if (areFractiles && problem.family == family::gumbel) {
    if (fitted == 1)
      line("Your fixed parameter is too far away", "from the correct value to produce a",
           "meaningful fit");
    else
      line("The Gumbel distribution does not provide", "a useful fit for this dataset");
  } else if (areFractiles && problem.family == family::oneSidedNormal) {
    if (fitted == 1)
      line("Your fixed parameter is too far away", "from the correct value for the One-sided",
           "Normal distribution to produce a", "meaningful fit");
    else
      line("The Onesided Normal distribution does not", "produce a useful fit for this dataset");
  } else if (hasLightTail(problem)) {
    line("The tail of the data is lighter than that of any", DISNAM(problem.family),
         "distribution.");
    line("An", DISNAM(family::exponential), "distribution comes closer.");
  } else {
    say(Level::Warning, "Optimizer failed to reach a solution.",
        "Please supply suitable initial values and", "bounds on parameters to be fitted.");
    return false;
  }
  MSGUSE(Level::Note);
  return false;
}

// The bounds that a person has given hold also where a formula places the bound: what lies outside
// is set to its limit, and the rest fitted again.
bool fitWithPlottedBound(FitProblem problem, std::vector<double>& values) {
  while (hasPlottedBound(problem)) {
    if (!fitPlottedBound(problem, values)) return false;
    bool isInside = true;
    for (std::size_t i = values.size(); i-- > 0 && isInside;) {
      FitParameter& given = problem.parameters[i];
      const double limited =
          std::clamp(values[i], given.lower.value_or(-infinity), given.upper.value_or(infinity));
      if (!given.isFitted || limited == values[i]) continue;
      isInside = false;
      given = {.isFitted = false, .value = limited};
      values[i] = limited;
    }
    if (isInside || std::ranges::count(problem.parameters, true, &FitParameter::isFitted) == 0)
      return true;
  }
  return fitBySearch(problem, values);
}

// Whether the fitted distribution is one, and allows the data.
bool isAcceptable(const FitProblem& problem, const std::vector<double>& values) {
  Distribution distribution;
  if (DISIPC(problem.family, problem.sequence, values, Report::On) != Status::Ok ||
      DISPAR(problem.family, problem.sequence, values, distribution, Report::On) != Status::Ok)
    return false;
  if (problem.family == family::exponential || problem.family == family::oval) return true;
  for (const double x : {problem.points.x.front(), problem.points.x.back()})
    if (!(mayLieOnBound(problem.family) && x == distribution.parameters().back()) &&
        DISCCK(ConstraintsWith::Argument, problem.family, problem.sequence, values, x,
               Report::On) != Status::Ok)
      return false;
  return true;
}

}  // namespace

Status DISFEN(int family, int sequence, const FitData& data,
              std::span<const FitParameter> parameters, std::vector<double>& values) {
  FitProblem problem{.family = family, .sequence = sequence};
  std::span<const int> names, sequences;
  if (DISIQ(family, sequences) != Status::Ok || DISPM(sequence, names) != Status::Ok)
    return Status::Failed;
  problem.names.assign(names.begin(), names.end());
  problem.parameters.assign(parameters.begin(), parameters.end());
  if (std::ranges::count(sequences, sequence) == 0 || names.size() != parameters.size() ||
      names.empty() || family == family::spline) {
    (void)hasNoFit(problem, "with this input sequence");
    return Status::Failed;
  }
  if (!isUsable(data, problem.parameters, problem.names)) return Status::Failed;
  problem.points = pointsOf(data);
  if (!hasEnough(problem.points.x.size(), problem.parameters, problem.names)) return Status::Failed;
  problem.points.measure = measureFor(problem);
  if (!areParametersUsable(problem)) return Status::Failed;

  std::vector<double> fitted;
  const bool isFitted = data.kind == FitKind::Moments ? fitByMoments(problem, fitted)
                        : hasPlottedBound(problem)    ? fitWithPlottedBound(problem, fitted)
                                                      : fitBySearch(problem, fitted);
  if (!isFitted || !isAcceptable(problem, fitted)) return Status::Failed;
  if (hasBoundAtData(problem, fitted))
    say(Level::Warning, {"The data do not determine the bound: the likelihood grows without",
                         "end where it nears the outermost observation. This fit can be far",
                         "off. Give a number for the bound in place of FIT."});
  values = std::move(fitted);
  return Status::Ok;
}

}  // namespace korvelt
