#include "engine/simulation/adjusted_samples.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "base/messages.h"
#include "numerics/vectors.h"

namespace korvelt {
namespace {

// That a variable stays below a value, which may be its own bound, or lie beyond.
Status findProbability(Evaluator& system, ModelCoordinate at, double value, double& probability) {
  constexpr double farthest = 8;
  const int place = system.model().variables[at.variable].z + at.index;
  for (const double fractile : {-farthest, farthest}) {
    const AnchoredCoordinate end{at, Anchor::Fractile, fractile};
    const Status status = system.place({&end, 1}, Anchor::Normal);
    if (status != Status::Ok) return status;
    const double outermost = system.point().z[place];
    if (fractile < 0 ? value > outermost : value < outermost) continue;
    probability = fractile < 0 ? 0 : 1;
    return Status::Ok;
  }
  const GivenValue given{at, value};
  const Status status = system.place({&given, 1});
  if (status == Status::Ok) probability = std::exp(DISLNP(system.fractile(at)));
  return status;
}

}  // namespace

Status AdjustedSamples::initialise(Evaluator& system) {
  densities_.clear();
  stratified_.clear();
  const AnalysisModel& model = system.model();
  for (std::size_t i = 0; i < model.variables.size(); ++i) {
    const ModelVariable& variable = model.variables[i];
    if (variable.subproblem != model.system || variable.v < 0 || variable.dimension != 1) continue;
    if (const auto& density = variable.sampled) {
      Density& added = densities_.emplace_back(Density{variable.v, variable.name, {}});
      DISATR(added.distribution, density->extreme);
      if (DISPAR(density->family, density->sequence, density->input, added.distribution) !=
          Status::Ok)
        return Status::Failed;
    } else if (variable.strata && variable.strata->bounds.size() > 1) {
      const Status status = addStrata(system, static_cast<int>(i));
      if (status != Status::Ok) return status;
    }
  }
  std::ranges::sort(stratified_, {}, &Stratified::v);  // correlated ones depend on those before
  return Status::Ok;
}

Status AdjustedSamples::addStrata(Evaluator& system, int index) {
  const ModelVariable& variable = system.model().variables[index];
  const Strata& strata = *variable.strata;
  const ModelCoordinate at = variable.group < 0
                                 ? ModelCoordinate{index, 0}
                                 : ModelCoordinate{variable.group, variable.position};
  Stratified& added = stratified_.emplace_back(Stratified{variable.v, {}, {}});
  if (variable.group >= 0) {
    const Status status = findFactors(system, variable, added);
    if (status != Status::Ok) return status;
  }
  double weightBelow = 0, below = 0;
  for (std::size_t i = 0; i < strata.bounds.size(); ++i) {
    double probability = strata.bounds[i];
    if (strata.fractiles) {
      const Status status = findProbability(system, at, strata.bounds[i], probability);
      if (status != Status::Ok) return status;
    }
    if (i > 0 && strata.weights[i] > 0) {
      added.strata.push_back({weightBelow, strata.weights[i], below, probability - below});
      weightBelow += strata.weights[i];
    }
    below = probability;
  }
  double covered = 0;
  for (const Stratum& stratum : added.strata) covered += stratum.probability;
  if (covered < 1 - 1e-12) {
    line("The strata of variable", variable.name, "leave out the probability", 1 - covered);
    line("There the event counts as not happening.");
    MSGUSE(Level::Warning);
  }
  return Status::Ok;
}

Status AdjustedSamples::findFactors(Evaluator& system, const ModelVariable& variable,
                                    Stratified& added) {
  const ModelVariable& group = system.model().variables[variable.group];
  for (int i = 0; i <= variable.position; ++i) {
    std::vector<double> unit(system.problem().vSize);
    unit[group.v + i] = 1;
    const Status status = system.place({}, unit, group.sources);
    if (status != Status::Ok) return status;
    added.factors.push_back(system.fractile({variable.group, variable.position}));
  }
  return Status::Ok;
}

// `logWeight` is that of a standard normal value.
Status AdjustedSamples::draw(Density& density, double deviate, double& value, double& logWeight) {
  DensityResult result;
  if (DISVTZ(density.distribution, deviate, value) != Status::Ok ||
      DISDDI(density.distribution, DensityMode::LogDensity, value, result) != Status::Ok)
    return Status::Failed;
  logWeight = logNormalDensity(value) - result.density;
  density.weights += std::exp(logWeight);
  ++density.samples;
  return Status::Ok;
}

void AdjustedSamples::warn() const {
  constexpr double leastMean = 0.01;  // it comes near 1 where the density covers the variable
  for (const Density& each : densities_) {
    const double mean = each.weights / each.samples;
    if (each.samples == 0 || mean >= leastMean) continue;
    line("The simulation density of", each.variable, "lies where the variable hardly ever is:");
    line("the mean weight of its samples is", mean,
         "instead of 1, and the result is worth nothing.");
    line("The density is that of standard normal coordinates, not of values of the variable.");
    MSGUSE(Level::Warning);
  }
}

Status AdjustedSamples::MCPTRF(Numbers deviates, std::span<double> sample, double& logWeight) {
  std::ranges::copy(deviates, sample.begin());
  logWeight = 0;
  for (Density& density : densities_) {
    const auto place = static_cast<std::size_t>(density.v);
    double logRatio;
    const Status status = draw(density, deviates[place], sample[place], logRatio);
    if (status != Status::Ok) return status;
    logWeight += logRatio;
  }
  for (const auto& [v, strata, factors] : stratified_) {
    const auto place = static_cast<std::size_t>(v);
    const double drawn = std::exp(DISLNP(deviates[place]));
    const auto found = std::ranges::find_if(
        strata, [drawn](const Stratum& each) { return drawn <= each.weightBelow + each.weight; });
    const Stratum& stratum = found == strata.end() ? strata.back() : *found;
    const double part = std::clamp((drawn - stratum.weightBelow) / stratum.weight, 0.0, 1.0);
    double below = stratum.probabilityBelow, whole = stratum.probability;
    if (!factors.empty()) {  // what is left of it where the coordinates before have these values
      const std::size_t others = factors.size() - 1;
      const double given =
          DDOT(std::span(factors).first(others), std::span(sample).subspan(place - others, others));
      const auto probabilityOf = [&](double bound) {
        return normalProbability((DISLNI(std::log(bound)) - given) / factors.back());
      };
      const double above = probabilityOf(below + whole);
      below = probabilityOf(below);
      whole = above - below;
    }
    constexpr double least = std::numeric_limits<double>::min(), most = 1 - guard::epsilon;
    sample[place] = DISLNI(std::log(std::clamp(below + part * whole, least, most)));
    logWeight += std::log(whole / stratum.weight);
  }
  return Status::Ok;
}

Status AdjustedSamples::displace(Numbers point, Numbers deviates, std::span<double> sample,
                                 double& logWeight) {
  logWeight = 0;
  for (std::size_t i = 0; i < point.size(); ++i) {
    sample[i] = point[i] + deviates[i];
    logWeight -= point[i] * (deviates[i] + point[i] / 2);
  }
  for (Density& density : densities_) {
    const auto i = static_cast<std::size_t>(density.v);
    double displacement, logRatio;
    const Status status = draw(density, deviates[i], displacement, logRatio);
    if (status != Status::Ok) return status;
    logWeight += point[i] * (deviates[i] + point[i] / 2);  // as it was drawn above
    sample[i] = point[i] + displacement;
    logWeight += logRatio - point[i] * (displacement + point[i] / 2);
  }
  return Status::Ok;
}

}  // namespace korvelt
