#include "physics/sea/long_term.h"

#include <cmath>

#include "base/messages.h"

namespace korvelt {

namespace {

// The stresses of the sea states; null, with `status` and message lines, when there are none.
const SeaStresses* stressesOf(SeaResponse& response, const SeaFactors& factors, int& status) {
  const SeaStresses* stresses = response.LSVRAY(factors);
  if (!stresses) {
    line("Cannot calculate moments of stress responce spectrum.");
    status = -1;
    return nullptr;
  }
  if (stresses->states.empty()) {
    line("No sea state causes any stress");
    status = 1;
    return nullptr;
  }
  return stresses;
}

// ln P(a stress range is above `range`). A sea state has narrow-banded stress: its amplitudes are
// Rayleigh distributed. The exponent of the roughest one stands before the sum, which then is never
// 0.
double logExceedance(const SeaStresses& stresses, double range) {
  const double half = range * range / 8;
  double sum = 0;
  for (const auto& [m0, rate] : stresses.states)
    sum += rate * std::exp(half / stresses.largestM0 - half / m0);
  return std::log(sum / stresses.rate) - half / stresses.largestM0;
}

}  // namespace

int LongTermStress::load(WaveClimate climate, StressTransfer transfer) {
  damage_ = {};
  return response_.load(std::move(climate), std::move(transfer));
}

int LongTermStress::LSVLTP(const SeaFactors& factors, double range,
                           LongTermExceedance& exceedance) {
  int status = 0;
  const SeaStresses* stresses = stressesOf(response_, factors, status);
  if (!stresses) return status;
  exceedance = {std::exp(logExceedance(*stresses, range)), stresses->rate};
  return 0;
}

int LongTermStress::LSVLTS(const SeaFactors& factors, double probability, double fractile,
                           double& value) {
  int status = 0;
  const SeaStresses* stresses = stressesOf(response_, factors, status);
  if (!stresses) return status;
  value = logExceedance(*stresses, fractile) - std::log1p(-probability);
  return 0;
}

int LongTermStress::LSVLTF(const SeaFactors& factors, const SnCurve& curve, FatigueDamage& damage) {
  int status = 0;
  const SeaStresses* stresses = stressesOf(response_, factors, status);
  if (!stresses) return status;
  const double* perSecond = damage_.of({stresses->revision, curve}, [&](double& sum) {
    // Rayleigh distributed amplitudes make Weibull distributed ranges of shape 2.
    const WeibullDamage perCycle(curve, 2);
    sum = 0;
    for (const auto& [m0, rate] : stresses->states) sum += rate * perCycle(std::sqrt(8 * m0));
    return std::isfinite(sum) ? 0 : -1;
  });
  if (!perSecond) {
    line("The damage of these stress ranges cannot be calculated");
    return -1;
  }
  damage = {*perSecond / stresses->rate, stresses->rate * secondsPerYear};
  return 0;
}

}  // namespace korvelt
