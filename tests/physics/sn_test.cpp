#include <gtest/gtest.h>

#include <cmath>

#include "base/messages.h"
#include "numerics/constants.h"
#include "physics/sn/sn_damage.h"
#include "physics/sn/weibull_fit.h"
#include "physics/unlimited_life.h"

namespace korvelt {
namespace {

// Stresses in MPa, thicknesses in mm.
SnInput curveInput(int count) {
  return {.count = count, .m0 = 3, .logK0 = 12.164, .logN0 = 7, .m1 = 5, .logN1 = 8, .m2 = 7};
}

SnCurve curve(const SnInput& input, double thickness = 20) {
  SnCurve made;
  EXPECT_EQ(snCurve(input, thickness, made), Status::Ok);
  return made;
}

double damageOf(const SnCurve& curve, const StressRanges& ranges) {
  double damage = -1;
  EXPECT_EQ(LSVSND(curve, ranges, damage), Status::Ok);
  return damage;
}

double life(const SnInput& input, const StressRanges& ranges, double thickness = 20) {
  double years = 0;
  EXPECT_EQ(LSVSNT(input.minerSum,
                   {damageOf(curve(input, thickness), ranges), ranges.cyclesPerYear}, years),
            Status::Ok);
  return years;
}

StressRanges constant(double range) {
  return {.range = range, .cyclesPerYear = 0.1 * secondsPerYear};
}

StressRanges weibull(double scale, double shape) {
  return {.type = StressType::WeibullAB,
          .scale = scale,
          .shape = shape,
          .cyclesPerYear = 0.1 * secondsPerYear};
}

void expectRelative(double value, double expected, double tolerance) {
  EXPECT_NEAR(value, expected, tolerance * std::abs(expected));
}

}  // namespace

TEST(SnDamage, LifeUnderAConstantRange) {
  SnInput input = curveInput(3);
  expectRelative(life(input, constant(60)), 2.14160633, 1e-8);
  input.corrected = true;
  input.thickness = {25, 25, 0.25};
  expectRelative(life(input, constant(60), 50), 1.27340674, 1e-8);
}

TEST(SnDamage, LifeUnderWeibullRanges) {
  const double expected[] = {21.4250169, 17.3535314, 17.8878600, 17.5135457};
  for (int count = 3; count <= 6; ++count)
    expectRelative(life(curveInput(count), weibull(15, 0.9)), expected[count - 3], 1e-8);
}

// The limit state against the definition of failure: the Miner sum is reached at the life.
TEST(SnDamage, LimitStateIsZeroAtTheLife) {
  const SnInput input = curveInput(4);
  const StressRanges ranges = weibull(15, 0.9);
  const FatigueDamage damage{damageOf(curve(input), ranges), ranges.cyclesPerYear};
  double value = 1;
  ASSERT_EQ(LSVSNF(1, 2, 2 + life(input, ranges), damage, value), Status::Ok);
  EXPECT_NEAR(value, 0, 1e-12);
  ASSERT_EQ(LSVSNF(1, 0, 1, damage, value), Status::Ok);
  EXPECT_GT(value, 0);
}

// Where ranges on the ends of lines belong, and that lines meet there.
TEST(SnDamage, EndsOfTheLines) {
  const double s0 = std::pow(10, 5.164 / 3);
  const double s1 = s0 * std::pow(10, -0.2);
  const double below = 1 - 1e-12, above = 1 + 1e-12;
  for (int count = 3; count <= 6; ++count) {
    const SnCurve c = curve(curveInput(count));
    const auto cycles = [&](double s) { return 1 / damageOf(c, constant(s)); };
    expectRelative(cycles(s0 * above), 1e7, 1e-10);
    if (count == 3) {
      EXPECT_EQ(damageOf(c, constant(c.unit)), 0);
      continue;
    }
    expectRelative(cycles(s0 * below), 1e7, 1e-10);
    expectRelative(cycles(s1 * above), 1e8, 1e-10);
    if (count == 4) expectRelative(cycles(s1 / 10), 1e13, 1e-10);
    if (count == 5) expectRelative(damageOf(c, constant(s1 * below)), 0, 0);
    if (count == 6) expectRelative(cycles(s1 / 10), 1e15, 1e-10);
  }
}

// Curves far above or below all ranges leave one line, which has a closed form.
TEST(SnDamage, ExtremeCurvesAndRanges) {
  const auto oneLine = [](double m, double scale, double shape, double logN, double s) {
    return std::pow(scale / s, m) * std::tgamma(1 + m / shape) * std::pow(10, -logN);
  };
  const SnCurve c = curve(curveInput(6));
  const double s0 = std::pow(10, 5.164 / 3);
  for (const double shape : {0.5, 1.0, 2.0}) {
    expectRelative(damageOf(c, weibull(1e12, shape)), oneLine(3, 1e12, shape, 7, s0), 1e-9);
    expectRelative(damageOf(c, weibull(1e-12, shape)),
                   oneLine(7, 1e-12, shape, 8, s0 * std::pow(10, -0.2)), 1e-9);
  }
  EXPECT_EQ(damageOf(curve(curveInput(3)), weibull(1e-3, 2)), 0);
  EXPECT_EQ(damageOf(c, weibull(0, 2)), 0);
}

// The weld fails by a constant range above the cut-off that does enough damage. A search must find
// its way there from below.
TEST(SnDamage, TheFailureLimitStateIsSteadyAtTheCutOff) {
  const SnCurve c = curve(curveInput(5));
  const SnLine& last = c.line[1];
  const double cutOff = last.from * c.unit;
  const double atCutOff = std::exp(last.logC - last.slope * std::log(last.from));  // cycles
  for (const double cycles : {0.1 * atCutOff, 10 * atCutOff}) {
    double before = infinity;
    for (double range = 0.5 * cutOff; range < 3 * cutOff; range *= 1.001) {
      FatigueDamage damage = constantDamage(c, range);
      damage.cyclesPerYear = cycles;
      double g = 0;
      ASSERT_EQ(LSVSNF(1, 0, 1, damage, g), Status::Ok);
      EXPECT_EQ(g<0, cycles * damageOf(c, constant(range))> 1) << range / cutOff;
      EXPECT_LT(g, before);
      if (before < infinity) {
        EXPECT_NEAR(g, before, 0.02);
      }
      before = g;
    }
  }
  double g = 0;
  ASSERT_EQ(LSVSNF(1, 0, 1, {0, 1e6}, g), Status::Ok);  // no damage at all
  EXPECT_GT(g, 600);
  EXPECT_LT(g, 1000);
  double years = 0;
  ASSERT_EQ(LSVSNT(1, {0, 1e6}, years), Status::Ok);
  EXPECT_EQ(years, unlimitedLife);
}

// Normally distributed sums are negative now and then.
TEST(SnDamage, ASumThatIsNotPositiveIsReachedAtOnce) {
  const FatigueDamage damage{1e-12, 1e6};
  double g = 0, years = 7;
  ASSERT_EQ(LSVSNF(-0.1, 0, 1, damage, g), Status::Ok);
  EXPECT_LT(g, 0);
  ASSERT_EQ(LSVSNT(-0.1, damage, years), Status::Ok);
  EXPECT_EQ(years, 0);
}

TEST(SnDamage, RefusesWhatIsNoNumber) {
  double value = 7;
  EXPECT_EQ(LSVSNF(1, 0, 10, {std::nan(""), 1e6}, value), Status::Failed);
  EXPECT_EQ(LSVSND(curve(curveInput(4)), weibull(infinity, 1), value), Status::Failed);
  EXPECT_EQ(value, 7);
  MSGCLR();
}

// An uncertain first line can do so; a simulation must not end there.
TEST(SnDamage, AFirstLineThatEndsBehindTheSecondOneLeavesNothingOfIt) {
  SnInput input = curveInput(5);
  input.logN1 = 6;
  expectRelative(damageOf(curve(input), weibull(15, 0.9)),
                 damageOf(curve(curveInput(3)), weibull(15, 0.9)), 1e-12);
}

TEST(SnThickness, Correction) {
  double factor = 0;
  ASSERT_EQ(EFTHCF({0.025, 0.0249, 0.25}, 0.05, factor), Status::Ok);
  expectRelative(factor, 1.1892071, 1e-7);
  ASSERT_EQ(EFTHCF({0.025, 0.0249, 0.25}, 0.01, factor), Status::Ok);
  expectRelative(factor, 0.9989985, 1e-7);
  ASSERT_EQ(EFTHCF({}, 0, factor), Status::Ok);
  EXPECT_EQ(factor, 1);
  EXPECT_EQ(EFTHCF({0.032, 0.032, 0.25}, 0, factor), Status::Failed);
  EXPECT_EQ(MSGGET(), "SN curve with thickness correction, but no nominal thickness");
}

namespace {

// The indices that follow from normally distributed ln A and 1/B.
std::array<FractileLevel, 3> levelsOf(const UncertainWeibull& w, double ratio) {
  std::array<FractileLevel, 3> levels{{{0.921}, {0.975}, {0.994}}};
  for (FractileLevel& level : levels) {
    const double x = std::log(-std::log1p(-level.probability));
    const double mean = w.meanLnA + w.meanInverseB * x;
    const double deviation =
        std::sqrt(std::pow(w.deviationLnA, 2) + std::pow(x * w.deviationInverseB, 2) +
                  2 * x * w.correlation * w.deviationLnA * w.deviationInverseB);
    for (int j = 0; j < 2; ++j) {
      level.range[j] = 1.05 * std::exp(mean) * (j == 0 ? 1 : ratio);
      level.index[j] = (std::log(level.range[j]) - mean) / deviation;
    }
  }
  return levels;
}

}  // namespace

TEST(UncertainWeibull, IsFoundAgain) {
  for (const double ratio : {1.2, 1.3, 0.8}) {
    const UncertainWeibull truth{2.65, 0.82, 0.09, 0.03, 0.4};
    UncertainWeibull fit;
    ASSERT_EQ(STRF3P(levelsOf(truth, ratio), fit), Status::Ok);
    expectRelative(fit.meanLnA, truth.meanLnA, 1e-10);
    expectRelative(fit.meanInverseB, truth.meanInverseB, 1e-10);
    expectRelative(fit.deviationLnA, truth.deviationLnA, 1e-8);
    expectRelative(fit.deviationInverseB, truth.deviationInverseB, 1e-8);
    expectRelative(fit.correlation, truth.correlation, 1e-8);
  }
}

// Fractiles of the sea don't lie on one line, whatever is uncertain.
TEST(UncertainWeibull, HasACertainShapeWhereAllLevelsSpreadAlike) {
  for (const double rounding : {-1e-6, 0.0, 1e-6}) {  // of a search for an index
    std::array<FractileLevel, 3> levels = levelsOf({2.65, 0.82, 0.1, 0, 0}, 1.2);
    for (double& range : levels[1].range) range *= 1.03;
    levels[0].index[1] *= 1 + rounding;
    UncertainWeibull fit;
    ASSERT_EQ(STRF3P(levels, fit), Status::Ok);
    EXPECT_NEAR(fit.deviationLnA, 0.1, 1e-6);
    EXPECT_EQ(fit.deviationInverseB, 0);
  }
}

TEST(UncertainWeibull, WithoutASplitAllSpreadIsThatOfLnA) {
  std::array<FractileLevel, 3> levels = levelsOf({2.65, 0.82, 0.1, 0.03, 0}, 1.2);
  levels[1].index = {levels[1].index[0] * 0.8, levels[1].index[1] * 0.8};  // widest in the middle
  UncertainWeibull fit;
  ASSERT_EQ(STRF3P(levels, fit), Status::Ok);
  EXPECT_GT(fit.deviationLnA, 0.1);
  EXPECT_EQ(fit.deviationInverseB, 0);
  EXPECT_EQ(fit.correlation, 0);

  levels[2].index[1] = levels[2].index[0];
  EXPECT_EQ(STRF3P(levels, fit), Status::Failed);
}

}  // namespace korvelt
