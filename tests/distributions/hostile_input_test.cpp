// Whatever comes in, the routines return: with a finite result that can be true, or with a status
// that says there is none. Every family and input sequence meets the same odd numbers.
#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdlib>
#include <numeric>
#include <random>

#include "base/messages.h"
#include "distributions/correlation.h"
#include "distributions/distribution.h"
#include "distributions/families.h"
#include "distributions/tables.h"
#include "support/random_trials.h"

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
  std::mt19937 generator_{randomSeed(1)};
};

void expectFinite(Status status, double result, const char* what) {
  EXPECT_TRUE(status != Status::Ok || std::isfinite(result)) << what << " " << result;
}

void callEverything(const Distribution& variable, double argument) {
  double x = 0, z = 0, slope = 0;
  const Status status = DISVTZ(variable, argument, x, Report::Off);
  expectFinite(status, x, "value");
  expectFinite(DISZTV(variable, argument, z, Report::Off), z, "fractile");
  if (status == Status::Ok) expectFinite(DISZVP(variable, argument, x, slope), slope, "slope");
  for (int mode = 1; mode <= 8; ++mode) {
    DensityResult result;
    if (DISDDI(variable, static_cast<DensityMode>(mode), argument, result, Report::Off) !=
        Status::Ok)
      continue;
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
  EXPECT_EQ(DISIQC(variable.family(), sequence), Status::Ok);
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
  if (DISVTZ(variable, z, x, Report::Off) != Status::Ok) return;
  // Formulas take the logarithms of values, which have fewer places left for very large ones.
  const double places = 1e-13 * (1 + std::abs(std::log(std::abs(x) + 1e-300)) / 100);
  const double rounding = places * (std::abs(x) + placeOf(variable)) + 1e-300;
  const bool isDiscrete = DISPRP(variable.family(), FamilyProperty::Discrete);
  const double down = isDiscrete ? std::max(rounding, 1.0) : rounding;
  const DensityMode mode = z < 0 ? DensityMode::Lower : DensityMode::Upper;
  DensityResult below, above;
  if (DISDDI(variable, mode, x - down, below, Report::Off) != Status::Ok ||
      DISDDI(variable, mode, x + rounding, above, Report::Off) != Status::Ok)
    return;
  const double right = normalProbability(-std::abs(z));
  const auto [least, most] = std::minmax(below.probability, above.probability);
  EXPECT_LE(least / right - 1, 1e-9) << "value " << x << " at " << z;
  EXPECT_GE(most / right - 1, -1e-9) << "value " << x << " at " << z;
}

int valueCount(int family, int sequence) {
  if (family == family::multiNormal) return 9;  // three dimensions
  if (family == family::spline) return 3 * 6 + 12;
  int count = 0;
  EXPECT_EQ(DISNPM(sequence, 1, count), Status::Ok);
  return count;
}

// Calls `check` with every distribution that odd numbers make. Messages are hidden.
template <typename Check>
void eachDistribution(int rounds, Check check) {
  const HiddenMessages hidden(Hidden::All);
  if (std::getenv("KORVELT_LONG_TESTS")) rounds *= 20;
  OddNumbers numbers;
  for (int family = 1; family < family::end; ++family) {
    std::span<const int> sequences;
    ASSERT_EQ(DISIQ(family, sequences), Status::Ok);
    for (const int sequence : sequences) {
      for (int round = 0; round < rounds; ++round) {
        std::vector<double> input(static_cast<std::size_t>(valueCount(family, sequence)));
        for (double& value : input) value = numbers.nextParameter();
        Distribution variable;
        if (DISPAR(family, sequence, input, variable) != Status::Ok) continue;
        DISATR(variable, numbers.nextExtreme());
        SCOPED_TRACE(std::string(DISNAM(family)) + " " + std::string(DISNAM(sequence)) +
                     testing::PrintToString(input) + " " + std::to_string(variable.extreme()));
        check(variable, numbers);
      }
    }
  }
}

TEST(HostileInput, NeverGetsAResultThatCannotBeTrue) {
  eachDistribution(100, [](const Distribution& variable, OddNumbers& numbers) {
    if (variable.family() == family::multiNormal) return;
    for (const double argument : {numbers.next(), numbers.next(), 0.5, -3.0}) {
      SCOPED_TRACE(argument);
      callEverything(variable, argument);
    }
    for (const double z : {0.5, -3.0, 7.0}) expectRightValue(variable, z);
  });
}

TEST(HostileInput, HasMomentsDerivativesAndCorrelationsOrAStatus) {
  Distribution before;
  eachDistribution(10, [&](const Distribution& variable, OddNumbers& numbers) {
    const auto n = static_cast<std::size_t>(variable.dimension());
    std::vector<double> z(n, -1.5), x(n), dxdz(n * n), dxdp(n * variable.input().size());
    std::vector<int> positions(variable.input().size());
    std::iota(positions.begin(), positions.end(), 1);
    if (DISVTZ(variable, z, x) == Status::Ok) {
      const Status status = DISZVP(variable, z, x, dxdz, positions, dxdp);
      for (const double value : dxdp) expectFinite(status, value, "derivative");
    }
    if (n > 1) return;
    double value = 0;
    for (int moment = 0; moment < 5; ++moment)
      expectFinite(DISMOM(variable, static_cast<Moment>(moment), value), value, "moment");
    expectFinite(DISPTZ(variable, numbers.next(), value), value, "value of a probability");
    if (before.family() != 0)
      expectFinite(DISCOR(CorrelationOf::Fractiles, before, variable, numbers.next(), value), value,
                   "correlation");
    before = variable;
  });
}

// Some callers have no distribution that was checked before.
TEST(HostileInput, IsRefusedByTheRoutinesOfTheFamilies) {
  const HiddenMessages hidden(Hidden::All);
  OddNumbers numbers;
  for (int number = 1; number < family::end; ++number) {
    const FamilyRoutines& routines = *familyRoutines(number);
    if (number == family::multiNormal) continue;
    int sequence = 0;
    ASSERT_EQ(DISIQC(number, sequence), Status::Ok);
    for (int round = 0; round < 500; ++round) {
      std::vector<double> parameters(
          static_cast<std::size_t>(number == family::spline ? 20 : valueCount(number, sequence)));
      for (double& value : parameters) value = numbers.next();
      const double argument = numbers.next();
      SCOPED_TRACE(std::string(DISNAM(number)) + testing::PrintToString(parameters) +
                   std::to_string(argument));
      double x = 0, z = 0;
      DensityResult density;
      const ValuePlace place = routines.vtz(parameters, argument, x);
      const Status statusZ = routines.ztv(parameters, argument, z);
      const Status statusF =
          routines.ddi(parameters, DensityMode::DensityAndUpper, argument, density);
      // What is no number may come out again; nothing else may turn into one.
      parameters.push_back(argument);
      if (!std::ranges::all_of(parameters, [](double value) { return std::isfinite(value); }))
        continue;
      EXPECT_FALSE(place != ValuePlace::None && std::isnan(x));
      EXPECT_FALSE(statusZ == Status::Ok && std::isnan(z));
      EXPECT_FALSE(statusF == Status::Ok &&
                   (std::isnan(density.density) || std::isnan(density.probability)));
    }
  }
}

}  // namespace
}  // namespace korvelt
