// Every family in each of its input sequences with ordinary values. What the routines return must
// fit together: the density is the slope of F, the derivatives those of the value, the moments
// those of the values at all fractiles.
#include <gtest/gtest.h>

#include <cmath>

#include "distributions/distribution.h"
#include "distributions/families.h"
#include "distributions/tables.h"

namespace korvelt {
namespace {

struct OrdinaryVariable {
  int family, sequence;
  std::vector<double> input;
};

const OrdinaryVariable variables[] = {
    {family::beta, sequence::meanDeviationLimits, {2, 0.5, 1, 5}},
    {family::beta, sequence::meanCoVLimits, {-2, 0.2, -3, 5}},
    {family::beta, sequence::rtLimits, {2, 5, -1, 1}},
    {family::beta, sequence::rsLimits, {0.6, 2, 0, 1}},
    {family::beta, sequence::lowMostLikelyUpper, {-3, -2, -1}},
    {family::burr, sequence::mckLow, {3, 4, 2.5, 1}},
    {family::chiSquare, sequence::meanLow, {6, 1}},
    {family::chiSquare, sequence::degreesLow, {5, 1}},
    {family::exponential, sequence::meanLow, {6, 1}},
    {family::exponential, sequence::rateLow, {0.5, 1}},
    {family::gamma, sequence::meanDeviationLow, {10, 3, 1}},
    {family::gamma, sequence::meanCoVLow, {-10, 0.3, -12}},
    {family::gamma, sequence::kLambdaLow, {2.5, 0.5, 1}},
    {family::generalizedGamma, sequence::alphaBCLow, {2, 1.5, 3, 1}},
    {family::generalizedGamma, sequence::alphaBCLow, {4, -1.5, 3, 1}},
    {family::gumbel, sequence::meanDeviation, {10, 3}},
    {family::gumbel, sequence::meanCoV, {-10, 0.3}},
    {family::gumbel, sequence::alphaB, {0.5, 2}},
    {family::hermite, sequence::moments, {10, 2, 0.3, 4}},
    {family::hermite, sequence::centralMoments, {10, 4, 1, 70}},
    {family::hermiteSecondOrder, sequence::moments, {10, 2, 0, 2.6}},
    {family::inverseGauss, sequence::meanDeviationLow, {10, 3, 1}},
    {family::inverseGauss, sequence::meanDeviationLow, {15, 3, 10}},
    {family::inverseGauss, sequence::ksiLambdaLow, {10, 30, 1}},
    {family::lognormal, sequence::meanDeviationLow, {10, 3, 1}},
    {family::lognormal, sequence::meanCoVLow, {-10, 0.3, -12}},
    {family::lognormal, sequence::sigmaMuLow, {0.5, 1, 1}},
    {family::longuetHiggins, sequence::cyclesDelta, {100, 1.5}},
    {family::maxwell, sequence::meanLow, {6, 1}},
    {family::maxwell, sequence::thetaLow, {6, 1}},
    {family::normal, sequence::meanDeviation, {10, 3}},
    {family::normal, sequence::meanCoV, {-10, 0.3}},
    {family::oneSidedNormal, sequence::meanLow, {6, 1}},
    {family::oneSidedNormal, sequence::sigmaLow, {6, 1}},
    {family::oval, sequence::meanScale, {6, 2}},
    {family::generalizedPareto, sequence::sigmaKsiPLow, {2, 0.1, 1}},
    {family::generalizedPareto, sequence::sigmaKsiPLow, {2, -0.3, 1}},
    {family::podCurve, sequence::medianBetaLow, {3, 6, 1}},
    {family::rayleigh, sequence::meanLow, {6, 1}},
    {family::rayleigh, sequence::thetaLow, {6, 1}},
    {family::studentT, sequence::degreesMean, {12, 3}},
    {family::triangle, sequence::lowMostLikelyUpper, {1, 2, 5}},
    {family::triangle, sequence::lowMeanUpper, {1, 3, 5.5}},
    {family::truncatedNormal, sequence::muSigmaLimits, {1, 2, -1, 4}},
    {family::truncatedNormal, sequence::muCoVLimits, {-3, 0.5, -5, 4}},
    {family::uniform, sequence::limits, {1, 5}},
    {family::uniform, sequence::meanLow, {3, 1}},
    {family::uniform, sequence::meanDeviation, {3, 1}},
    {family::uniform, sequence::meanCoV, {-3, 0.2}},
    {family::weibull, sequence::meanDeviationLow, {10, 3, 1}},
    {family::weibull, sequence::meanCoVLow, {-10, 0.3, -12}},
    {family::weibull, sequence::deltaBetaLow, {0.5, 2, 1}},
    {family::weibull, sequence::alphaBetaLow, {3, 2, 1}},
};

template <typename Check>
void eachVariable(Check check) {
  for (const OrdinaryVariable& row : variables) {
    SCOPED_TRACE(std::string(DISNAM(row.family)) + " " + std::string(DISNAM(row.sequence)));
    Distribution variable;
    ASSERT_EQ(DISPAR(row.family, row.sequence, row.input, variable), Status::Ok);
    check(variable);
  }
}

double valueAt(const Distribution& variable, double z) {
  double x = NAN;
  EXPECT_EQ(DISVTZ(variable, z, x), Status::Ok);
  return x;
}

// A difference that is right to about 1e-10 of the function.
template <typename Function>
double slopeOf(Function f, double at, double step) {
  return (8 * (f(at + step) - f(at - step)) - (f(at + 2 * step) - f(at - 2 * step))) / (12 * step);
}

TEST(InputSequences, DensityIsTheSlopeOfTheDistributionFunction) {
  eachVariable([](Distribution& variable) {
    for (const int extreme : {0, 3, -3}) {
      DISATR(variable, extreme);
      for (const double z : {-2.0, 0.4, 2.5}) {
        const double x = valueAt(variable, z);
        const double step = 1e-3 * (valueAt(variable, z + 0.5) - valueAt(variable, z - 0.5));
        DensityResult result;
        ASSERT_EQ(DISDDI(variable, DensityMode::DensityAndLower, x, result), Status::Ok);
        EXPECT_NEAR(result.probability, normalProbability(z), 1e-12);
        const auto lower = [&](double at) {
          DensityResult beside;
          EXPECT_EQ(DISDDI(variable, DensityMode::Lower, at, beside), Status::Ok);
          return beside.probability;
        };
        EXPECT_NEAR(result.density, slopeOf(lower, x, step), 1e-7 * result.density) << z;
      }
    }
  });
}

TEST(InputSequences, DerivativesAreThoseOfTheValue) {
  eachVariable([](Distribution& variable) {
    const std::size_t count = variable.input().size();
    for (const int extreme : {0, 4}) {
      DISATR(variable, extreme);
      for (const double z : {-3.0, -0.3, 2.0}) {
        const double x = valueAt(variable, z);
        std::vector<int> positions(count);
        for (std::size_t i = 0; i < count; ++i) positions[i] = static_cast<int>(i) + 1;
        double dxdz = 0;
        std::vector<double> dxdp(count);
        ASSERT_EQ(DISZVP(variable, {&z, 1}, {&x, 1}, {&dxdz, 1}, positions, dxdp), Status::Ok);
        const double right = slopeOf([&](double at) { return valueAt(variable, at); }, z, 1e-3);
        EXPECT_NEAR(dxdz, right, 1e-8 * right + 1e-12 * std::abs(x)) << z;

        for (std::size_t i = 0; i < count; ++i) {
          const auto value = [&](double at) {
            std::vector<double> input(variable.input().begin(), variable.input().end());
            input[i] = at;
            Distribution changed;
            DISATR(changed, extreme);
            EXPECT_EQ(DISPAR(variable.family(), variable.sequence(), input, changed), Status::Ok);
            return valueAt(changed, z);
          };
          const double expected = slopeOf(value, variable.input()[i], 1e-3);
          EXPECT_NEAR(dxdp[i], expected, 1e-6 * (1 + std::abs(expected))) << z << " " << i + 1;
        }
      }
    }
  });
}

TEST(InputSequences, MomentsAreThoseOfTheValues) {
  eachVariable([](Distribution& variable) {
    constexpr double step = 1.0 / 64;
    const auto mean = [&](auto function) {
      double sum = 0;
      for (double z = -12; z <= 12; z += step)
        sum += std::exp(-z * z / 2) * function(valueAt(variable, z));
      return sum * step / std::sqrt(2 * M_PI);
    };
    double center = 0, deviation = 0;
    ASSERT_EQ(DISMOM(variable, Moment::Mean, center), Status::Ok);
    ASSERT_EQ(DISMOM(variable, Moment::Deviation, deviation), Status::Ok);
    EXPECT_NEAR(mean([&](double x) { return (x - center) / deviation; }), 0, 1e-6);
    const std::pair<Moment, int> powers[] = {
        {Moment::Deviation, 2}, {Moment::Skewness, 3}, {Moment::Kurtosis, 4}};
    for (const auto& [moment, power] : powers) {
      double value = 0;
      ASSERT_EQ(DISMOM(variable, moment, value), Status::Ok) << power;
      const double right =
          mean([&](double x) { return std::pow((x - center) / deviation, power); });
      EXPECT_NEAR(moment == Moment::Deviation ? 1 : value, right, 1e-6 * (1 + std::abs(right)))
          << power;
    }
  });
}

TEST(InputSequences, ValuesCanAlsoBeSearchedFor) {
  eachVariable([](Distribution& variable) {
    DISATR(variable, 3);
    for (const double z : {-4.0, 1.5}) {
      double x = 0;
      ASSERT_EQ(GENVTZ(variable, z, x), ValuePlace::Inside);
      const double right = valueAt(variable, z);
      EXPECT_NEAR(x, right, 1e-10 * std::abs(right));
    }
  });
}

}  // namespace
}  // namespace korvelt
