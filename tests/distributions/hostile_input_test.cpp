// Whatever comes in, the routines return: with a finite result that can be true, or with a status
// that says there is none. Every family and input sequence meets the same odd numbers.
#include <gtest/gtest.h>

#include <array>
#include <cmath>
#include <cstdlib>
#include <random>

#include "distributions/correlation.h"
#include "distributions/distribution.h"
#include "distributions/tables.h"

namespace korvelt {
namespace {

constexpr double infinity = std::numeric_limits<double>::infinity();
const double oddNumbers[] = {NAN, infinity, -infinity, 0,    1e-200, 1e-30, 1e-9,  -1e-9, 0.3,
                             0.5, 1,        1.5,       2,    3,      -1,    -2.5,  10,    1000.7,
                             1e6, -1e6,     1e9,       1e16, 1e30,   1e200, -1e300};

class OddNumbers {
 public:
  double next() { return oddNumbers[generator_() % std::size(oddNumbers)]; }
  // Mostly something that a distribution may have.
  double nextParameter() { return generator_() % 4 ? std::abs(next()) : next(); }
  int nextExtreme() {
    constexpr std::array extremes{0, 0, 1, 2, -3, 1000, -1000000000, INT_MAX, INT_MIN};
    return extremes[generator_() % extremes.size()];
  }

 private:
  std::mt19937 generator_{1};
};

void expectStatus(int status, double result, const char* what) {
  EXPECT_TRUE(status >= -1 && status <= 5) << what;
  if (status <= 0) {
    EXPECT_TRUE(std::isfinite(result)) << what << " " << result;
  }
}

void callEverything(const Distribution& variable, double argument) {
  double x = 0, z = 0, slope = 0;
  const int status = DISVTZ(variable, argument, x, Report::off);
  expectStatus(status, x, "value");
  expectStatus(DISZTV(variable, argument, z, Report::off), z, "fractile");
  if (status <= 0) expectStatus(DISZVP(variable, argument, x, slope), slope, "slope");
  for (int mode = 1; mode <= 8; ++mode) {
    DensityResult result;
    if (DISDDI(variable, static_cast<DensityMode>(mode), argument, result, Report::off) != 0) {
      continue;
    }
    EXPECT_FALSE(std::isnan(result.density) || std::isnan(result.probability)) << mode;
    if (mode <= 5) {
      EXPECT_TRUE(result.density >= 0 && result.probability >= 0 && result.probability <= 1)
          << mode << " " << result.density << " " << result.probability;
    }
  }
}

// How far from 0 the distribution is attached.
double placeOf(const Distribution& variable) {
  int sequence = 0;
  EXPECT_EQ(DISIQC(variable.family(), sequence), 0);
  double place = 0;
  for (const int parameter : {parameter::lowerBound, parameter::upperBound, parameter::mean}) {
    const int position = DISPPO(sequence, parameter);
    if (position > 0) place = std::max(place, std::abs(variable.parameters()[position - 1]));
  }
  return place;
}

// F at a value must be the probability of its fractile, as nearly as the value's last places allow.
void expectRightValue(const Distribution& variable, double z) {
  double x = 0;
  if (DISVTZ(variable, z, x, Report::off) != 0) return;
  const double rounding = 1e-13 * (std::abs(x) + placeOf(variable)) + 1e-300;
  const bool isDiscrete = DISPRP(variable.family(), FamilyProperty::discrete);
  const double down = isDiscrete ? std::max(rounding, 1.0) : rounding;
  const DensityMode mode = z < 0 ? DensityMode::lower : DensityMode::upper;
  DensityResult below, above;
  if (DISDDI(variable, mode, x - down, below, Report::off) != 0 ||
      DISDDI(variable, mode, x + rounding, above, Report::off) != 0) {
    return;
  }
  const double right = normalProbability(-std::abs(z));
  const auto [least, most] = std::minmax(below.probability, above.probability);
  EXPECT_LE(least / right - 1, 1e-9) << "value " << x << " at " << z;
  EXPECT_GE(most / right - 1, -1e-9) << "value " << x << " at " << z;
}

TEST(HostileInput, NeverGetsAResultThatCannotBeTrue) {
  const int rounds = std::getenv("KORVELT_LONG_TESTS") ? 2000 : 100;
  OddNumbers numbers;
  for (int family = 1; family < family::end; ++family) {
    std::span<const int> sequences;
    ASSERT_EQ(DISIQ(family, sequences), 0);
    for (const int sequence : sequences) {
      int count = 0;
      if (family == family::multiNormal) {
        count = 9;
      } else if (family == family::spline) {
        count = 3 * 6 + 12;
      } else {
        ASSERT_EQ(DISNPM(sequence, 1, count), 0);
      }
      for (int round = 0; round < rounds; ++round) {
        std::vector<double> input(static_cast<std::size_t>(count));
        for (double& value : input) value = numbers.nextParameter();
        Distribution variable;
        if (DISPAR(family, sequence, input, variable, Report::off) != 0) continue;
        DISATR(variable, numbers.nextExtreme());
        SCOPED_TRACE(std::string(DISNAM(family)) + " " + std::string(DISNAM(sequence)) +
                     testing::PrintToString(input) + " " + std::to_string(variable.extreme()));
        for (const double argument : {numbers.next(), numbers.next(), 0.5, -3.0}) {
          if (family == family::multiNormal) continue;
          SCOPED_TRACE(argument);
          callEverything(variable, argument);
        }
        if (family != family::multiNormal) {
          expectRightValue(variable, 0.5);
          expectRightValue(variable, -3);
          expectRightValue(variable, 7);
        }
        if (round % 10 != 0 || family == family::multiNormal) continue;
        for (int moment = 0; moment < 5; ++moment) {
          double value = 0;
          expectStatus(DISMOM(variable, static_cast<Moment>(moment), value), value, "moment");
        }
      }
    }
  }
}

}  // namespace
}  // namespace korvelt
