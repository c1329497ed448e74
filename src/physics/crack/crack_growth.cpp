#include "physics/crack/crack_growth.h"

#include <algorithm>
#include <cmath>

#include "numerics/constants.h"
#include "physics/crack/crack_integral.h"
#include "physics/crack/refusal.h"
#include "physics/unlimited_life.h"

namespace korvelt {

namespace {

// Continuous and increasing over all numbers, and of moderate size.
double signedLogarithm(double x) {
  if (x >= 1) return std::log(x) + 1;
  if (x <= -1) return -std::log(-x) - 1;
  return x;
}

bool isTwoDimensional(const CrackGrowthInput& input) {
  return input.law.model == CrackModel::Paris2D;
}

// Fills the key of the integral. Only a threshold makes the distribution of the stress ranges
// count.
void findPath(const CrackGrowthInput& input, CrackPath& path) {
  path.model = input.law.model;
  path.m = input.law.m;
  path.coefficientRatio = input.law.coefficientRatio;
  path.geometry = input.geometry;
  path.sizes = input.sizes;
  path.weld = input.weld;
  path.accuracy = input.accuracy;
  const bool limited = input.law.threshold > 0 && input.stress.type == StressType::WeibullAB;
  path.relativeThreshold = limited ? input.law.threshold / input.stress.scale : 0;
  path.stressShape = limited ? input.stress.shape : 0;
}

const CrackIntegral* integrate(const CrackGrowthInput& input, CrackGrowthWork& work) {
  findPath(input, work.path);
  return work.integral.of(work.path, [&](CrackIntegral& integral) {
    if (isTwoDimensional(input))
      return integrateTwoSizes(work.path, work.solver, integral) == Status::Ok
                 ? Status::Ok
                 : refuse("Cannot solve differential equation");
    return integrateOneSize(work.path, integral) == Status::Ok
               ? Status::Ok
               : refuse("Cannot complete integration of damage.");
  });
}

// How much of the integral one load cycle is worth where the crack grows: C * E(S^m).
double damagePerCycle(const CrackGrowthInput& input) {
  const StressRanges& stress = input.stress;
  const double m = input.law.m;
  if (stress.type == StressType::WeibullAB)
    return std::exp(input.law.lnC + m * std::log(stress.scale) + std::lgamma(1 + m / stress.shape));
  return std::exp(input.law.lnC + m * std::log(stress.range));
}

// By how much a constant range lies below the least one with which the crack grows, as a logarithm
// of damage. At 0 and below it grows.
double belowThreshold(const CrackGrowthInput& input, const CrackIntegral& integral) {
  const bool isLimited = input.law.threshold > 0 && input.stress.type == StressType::Constant &&
                         !isTwoDimensional(input);
  constexpr double farthest = 100;  // also without any stress
  const double intensity = input.stress.range * integral.lowestIntensity;
  return isLimited ? std::min(input.law.m * std::log(input.law.threshold / intensity), farthest)
                   : -infinity;
}

struct CrackDamage {
  double needed = 0;  // until the crack has its final size; below 0: it begins beyond that
  double perYear = 0;
  double belowThreshold = -infinity;
};

// What both functions begin with.
Status findDamage(const CrackGrowthInput& input, CrackGrowthWork& work, CrackDamage& damage) {
  if (input.stress.type == StressType::SumRayleigh) {
    return refuse(
        "Cannot currently use Sum-Rayleigh stress distribution directly with crack growth "
        "analysis");
  }
  const CrackIntegral* integral = integrate(input, work);
  if (!integral) return Status::Failed;
  damage = {.needed = integral->value,
            .perYear = damagePerCycle(input) * input.stress.cyclesPerYear,
            .belowThreshold = belowThreshold(input, *integral)};
  return Status::Ok;
}

// Fills `value`, unless the inputs have led beyond the largest numbers.
Status store(double result, double& value) {
  if (!std::isfinite(result)) return refuse("The damage of the crack is beyond all numbers");
  value = result;
  return Status::Ok;
}

}  // namespace

Status LSVCGT(const CrackGrowthInput& input, CrackGrowthWork& work, double& years) {
  CrackDamage damage;
  if (findDamage(input, work, damage) != Status::Ok) return Status::Failed;
  const auto& [needed, perYear, belowThreshold] = damage;
  if (!std::isfinite(perYear)) return store(perYear, years);
  const bool grows = perYear > 0 && belowThreshold <= 0;
  const double life = grows ? needed / perYear + input.law.initiationTime : unlimitedLife;
  return store(std::min(life, unlimitedLife), years);
}

// In its logarithmic form ln(life / service life), which searches and integrals follow best.
Status LSVCGF(const CrackGrowthInput& input, CrackGrowthWork& work, double& value) {
  CrackDamage damage;
  if (findDamage(input, work, damage) != Status::Ok) return Status::Failed;
  const auto& [needed, perYear, belowThreshold] = damage;
  const double done = perYear * (input.finalTime - input.startTime);
  // Until its initiation the crack stands still: as if it needed more. But a size that it has had
  // from the start it doesn't have to reach.
  const double untilEnd = needed > 0 ? needed + perYear * input.law.initiationTime : needed;
  if (!input.logarithmic) return store(belowThreshold > 0 ? needed : untilEnd - done, value);

  // Without a unit: the growth of a crack as deep as the plate. The signed logarithm bends where
  // next to nothing is left of it.
  const double unit = std::pow(input.geometry.thickness, input.law.m / 2 - 1), finest = 1e12;
  double safety = signedLogarithm(finest * unit * untilEnd) - signedLogarithm(finest * unit * done);
  if (needed > 0) safety = std::max(safety, belowThreshold);
  // Nor does the safety end at once where cracks begin with their final size.
  if (safety > 0) safety *= std::min(1.0, 10 * unit * needed);
  return store(safety, value);
}

}  // namespace korvelt
