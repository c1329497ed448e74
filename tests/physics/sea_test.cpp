#include <gtest/gtest.h>

#include <cmath>
#include <numbers>
#include <random>

#include "base/messages.h"
#include "physics/sea/long_term.h"
#include "support/shown_messages.h"

namespace korvelt {
namespace {

using std::numbers::pi;

std::vector<double> steps(double first, double step, int count) {
  std::vector<double> values;
  for (int i = 0; i < count; ++i) values.push_back(first + i * step);
  return values;
}

void expectRelative(double value, double expected, double tolerance) {
  EXPECT_NEAR(value, expected, tolerance * std::abs(expected));
}

// One transfer function for all directions: amplitude 10 up to 3 rad/s.
StressTransfer flatTransfer(std::size_t directions) {
  const DirectionResponse response{steps(0.05, 0.05, 60),
                                   std::vector<std::complex<double>>(60, 10)};
  return {.coefficientFactors = {1},
          .linearisations = {{.responses = {std::vector(directions, response)}}}};
}

// Two sea states from one direction.
WaveClimate smallClimate() {
  return {.shapes = {{}},
          .spreadings = {{}},
          .statistics = {{.cells = {{2, 6, 0.7}, {4, 9, 0.3}}}},
          .directions = {{0, 1, 0}}};
}

SeaFactors factorsOf(const WaveClimate& climate, std::vector<double> coefficients = {1}) {
  SeaFactors factors;
  factors.waves.resize(climate.statistics.size());
  factors.coefficients = std::move(coefficients);
  return factors;
}

}  // namespace

TEST(LongTermStress, OfTwoSeaStates) {
  const WaveClimate climate = smallClimate();
  const SeaFactors factors = factorsOf(climate);
  LongTermStress sea;
  ASSERT_EQ(sea.load(climate, flatTransfer(1)), 0);

  LongTermExceedance exceedance;
  ASSERT_EQ(sea.LSVLTP(factors, 40, exceedance), 0);
  expectRelative(exceedance.cyclesPerSecond, 0.146702993, 1e-8);
  expectRelative(exceedance.probability, 0.0306289864, 1e-8);

  double value = 1;
  ASSERT_EQ(sea.LSVLTS(factors, 0.95, 35.0454676, value), 0);
  EXPECT_NEAR(value, 0, 1e-7);
  ASSERT_EQ(sea.LSVLTS(factors, 0.99, 49.8860495, value), 0);
  EXPECT_NEAR(value, 0, 1e-7);
  ASSERT_EQ(sea.LSVLTS(factors, 0.99, 1e6, value), 0);
  EXPECT_TRUE(std::isfinite(value));

  SnCurve curve;
  ASSERT_EQ(snCurve({.m0 = 3, .logK0 = 12.164, .logN0 = 20}, 0, curve), 0);
  FatigueDamage damage;
  ASSERT_EQ(sea.LSVLTF(factors, curve, damage), 0);
  double life = 0;
  ASSERT_EQ(LSVSNT(1, damage, life), 0);
  expectRelative(life, 32.650770, 1e-7);
}

}  // namespace korvelt
