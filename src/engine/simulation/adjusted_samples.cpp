#include "engine/simulation/adjusted_samples.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "base/messages.h"

namespace korvelt {
namespace {

Status drawFrom(const Distribution& distribution, double deviate, double& value,
                double& logDensity) {
  DensityResult result;
  if (DISVTZ(distribution, deviate, value) > 0 ||
      DISDDI(distribution, DensityMode::LogDensity, value, result) > 0) {
    return Status::Failed;
  }
  logDensity = result.density;
  return Status::Ok;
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
      Density& added = densities_.emplace_back(Density{variable.v, {}});
      DISATR(added.distribution, density->extreme);
      if (DISPAR(density->family, density->sequence, density->input, added.distribution) != 0) {
        return Status::Failed;
      }
    } else if (variable.strata && variable.strata->bounds.size() > 1) {
      const Status status = addStrata(system, static_cast<int>(i));
      if (status != Status::Ok) return status;
    }
  }
  return Status::Ok;
}

Status AdjustedSamples::addStrata(Evaluator& system, int index) {
  const ModelVariable& variable = system.model().variables[index];
  const Strata& strata = *variable.strata;
  const ModelCoordinate at = variable.group < 0
                                 ? ModelCoordinate{index, 0}
                                 : ModelCoordinate{variable.group, variable.position};
  Stratified& added = stratified_.emplace_back(Stratified{variable.v, {}});
  double weightBelow = 0, below = 0;
  for (std::size_t i = 0; i < strata.bounds.size(); ++i) {
    double probability = strata.bounds[i];
    if (strata.fractiles) {
      const GivenValue bound{at, strata.bounds[i]};
      if (const Status status = system.place({&bound, 1}); status != Status::Ok) return status;
      probability = std::exp(DISLNP(system.fractile(at)));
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
    MSGUSE(2);
  }
  return Status::Ok;
}

Status AdjustedSamples::MCPTRF(Numbers deviates, std::span<double> sample,
                               double& logWeight) const {
  std::ranges::copy(deviates, sample.begin());
  logWeight = 0;
  for (const auto& [v, distribution] : densities_) {
    const auto place = static_cast<std::size_t>(v);
    double logDensity;
    const Status status = drawFrom(distribution, deviates[place], sample[place], logDensity);
    if (status != Status::Ok) return status;
    logWeight += logNormalDensity(sample[place]) - logDensity;
  }
  for (const auto& [v, strata] : stratified_) {
    const auto place = static_cast<std::size_t>(v);
    const double drawn = std::exp(DISLNP(deviates[place]));
    const auto found = std::ranges::find_if(
        strata, [drawn](const Stratum& each) { return drawn <= each.weightBelow + each.weight; });
    const Stratum& stratum = found == strata.end() ? strata.back() : *found;
    const double part = std::clamp((drawn - stratum.weightBelow) / stratum.weight, 0.0, 1.0);
    const double probability = stratum.probabilityBelow + part * stratum.probability;
    sample[place] = DISLNI(std::log(std::max(probability, std::numeric_limits<double>::min())));
    logWeight += std::log(stratum.probability / stratum.weight);
  }
  return Status::Ok;
}

Status AdjustedSamples::displace(Numbers point, Numbers deviates, std::span<double> sample,
                                 double& logWeight) const {
  logWeight = 0;
  for (std::size_t i = 0; i < point.size(); ++i) {
    sample[i] = point[i] + deviates[i];
    logWeight -= point[i] * (deviates[i] + point[i] / 2);
  }
  for (const auto& [v, distribution] : densities_) {
    const auto i = static_cast<std::size_t>(v);
    double displacement, logDensity;
    const Status status = drawFrom(distribution, deviates[i], displacement, logDensity);
    if (status != Status::Ok) return status;
    logWeight += point[i] * (deviates[i] + point[i] / 2);  // as it was drawn above
    sample[i] = point[i] + displacement;
    logWeight += logNormalDensity(sample[i]) - logDensity;
  }
  return Status::Ok;
}

}  // namespace korvelt
