// Expected values: 40-digit arithmetic.
#include "numerics/special_functions.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

#include "numerics/constants.h"
#include "numerics/error_record.h"
#include "numerics/formula_functions.h"
#include "numerics/incomplete_beta.h"
#include "numerics/incomplete_gamma.h"
#include "numerics/point_masses.h"

namespace korvelt {
namespace {

void expectClose(double value, double expected, double tolerance = 1e-12) {
  EXPECT_NEAR(value, expected, tolerance * std::abs(expected));
}

TEST(SpecialFunctions, HaveTheirValues) {
  expectClose(DGAMMA(5.5), 52.342777784553520181);
  expectClose(DGAMMA(-2.5), -0.94530872048294188123);
  expectClose(DPSI(12.3), 2.4683984003011888231);
  expectClose(DPSI(-0.5), 0.036489973978576520559);
  expectClose(DLBETA(20, 30), -33.968820791977386018);
  expectClose(DLBETA(3, 4e9), std::log(2) - std::log(4e9) - std::log(4e9 + 1) - std::log(4e9 + 2));
  expectClose(DBETA(2, 3), 1.0 / 12);
  expectClose(DEXPRL(1e-9), 1 + 0.5e-9, 1e-15);
  expectClose(DCOT(std::numbers::pi / 4), 1);
  EXPECT_EQ(DGAMR(-3), 0);
  expectClose(DGAMR(100.5), 1.07285050786434865e-157, 1e-15);
  expectClose(logRemainder(1e-8), -0.5e-16, 1e-7);
  expectClose(logRemainder(0.39999), std::log1p(0.39999) - 0.39999, 1e-14);
}

TEST(SpecialFunctions, RecordABadArgumentAndGoOn) {
  EXPECT_TRUE(std::isnan(DGAMMA(-1)));
  EXPECT_EQ(lastNumericalError().text, "DGAMMA  X IS A NEGATIVE INTEGER");
  EXPECT_EQ(lastNumericalError().number, 4);
  EXPECT_EQ(DGAMMA(172), infinity);
  EXPECT_EQ(DERFC(40), 2.225073859E-308);
  EXPECT_EQ(DBETA(1e5, 1e5), -1);
  EXPECT_EQ(DEXPRL(infinity), infinity);
  EXPECT_TRUE(std::isnan(DLBETA(2, std::nan(""))));
  ERROFF();
  EXPECT_TRUE(lastNumericalError().text.empty());
}

TEST(SpecialFunctions, TellAFormulaWhatIsWrong) {
  double value = 7;
  EXPECT_EQ(DGAMFL(-2, value), GammaArgument::Pole);
  EXPECT_EQ(value, 0);
  EXPECT_EQ(DGAMFL(200, value), GammaArgument::TooLarge);
  EXPECT_EQ(DGAMFL(-2.0000000001, value), GammaArgument::BesidePole);
  EXPECT_LT(value, -1e9);
  EXPECT_EQ(DPSIFL(-20, value), GammaArgument::Pole);
  EXPECT_EQ(DPSIFL(-20.5, value), GammaArgument::Good);
  EXPECT_EQ(DLNGFL(-20, value), GammaArgument::Pole);
  EXPECT_EQ(DLNGFL(1e306, value), GammaArgument::TooLarge);
  EXPECT_EQ(DLNGFL(12, value), GammaArgument::Good);
  expectClose(value, std::log(39916800.0));
}

struct TailCase {
  double x, a, b;  // b = 0: gamma
  double lower, upper;
};

// One case for each way of computing them, and far tails of each.
TEST(IncompleteFunctions, GiveBothTails) {
  const TailCase cases[] = {
      {2, 2.5, 0, -0.79721065186088566, -0.598899471609245572},
      {4, 2.5, 0, -0.169882002958515373, -1.85638997809894509},
      {40, 2.5, 0, -8.39182511483161361e-16, -34.7141034565379365},
      {1e-66, 0.25, 0, -37.8943821979799406, -3.48882283557001982e-17},
      {1e-66, 0.25, 0.5, -38.2634661894733453, -2.41205816019710021e-17},
      {1e-06, 2.5, 0, -35.7397507115434512, -3.00900896296188454e-16},
      {0.3, 0.4, 0, -0.443961459954476727, -1.02579912534619354},
      {0.9, 1e-09, 0, -2.60183939605687778e-10, -22.0696322751531124},
      {2, 1e-09, 0, -4.89005107856429803e-11, -23.7412332740125547},
      {10, 0.5, 0, -7.74424641764296431e-6, -11.7685642601568747},
      {99000, 1e5, 0, -7.18559274078970261, -0.000757706908565725911},
      {101500, 1e5, 0, -1.17368520249037688e-6, -13.6553626003363694},
      {20000, 10000, 0, 0, -3074.05251137313759},
      {70000, 1e5, 0, -5672.9659009280045, 0},
      {0.25, 1000, 1001, -291.303969968643704, -3.07817485439889414e-127},
      {0.3, 2.5, 4, -1.04356293726843081, -0.434169545649146143},
      {0.9, 2.5, 4, -0.00079666894944238701, -7.13546964433174111},
      {0.75, 30, 9, -1.00900564935966126, -0.453471160450191197},
      {0.95, 30, 9, -0.000084582110538686078, -9.37783006382355084},
      {0.0001, 1e-09, 8, -6.61818312488590486e-9, -18.8334449604097009},
      {0.999, 2e5, 0.5, -203.32407305067049, -4.98284107722535096e-89},
      {0.99999, 2e5, 0.5, -3.09004605273601972, -0.0465674880566576172},
      {0.49, 3e4, 3e4, -14.548378727022728, -4.80528889382650826e-7},
      {0.5125, 3e4, 3e4, -4.54398692145039493e-10, -21.5120461269548857},
      {0.99, 0.01, 0.02, -0.36263672420179527, -1.19019866852406488},
  };
  for (const auto& [x, a, b, lower, upper] : cases) {
    SCOPED_TRACE(testing::Message() << "x " << x << " a " << a << " b " << b);
    const LogTails tails = b == 0 ? logIncompleteGamma(a, x) : logIncompleteBeta(x, 1 - x, a, b);
    expectClose(tails.lower, lower, 5e-12);
    expectClose(tails.upper, upper, 5e-12);
  }
}

TEST(IncompleteFunctions, HaveTheirValues) {
  expectClose(DGAMIC(2.5, 3), 0.407069175871302998);
  expectClose(DGAMIC(-1, 0.5), 0.65328772464910604);
  expectClose(DGAMIC(0, 0.5), 0.55977359477616084);
  expectClose(DGAMIC(-3.7, 2), 0.00171735919811413267);
  expectClose(DGAMI(120, 10), 4.12389428126926e113);
  expectClose(DGAMIT(2, 3), DGAMI(2, 3) / 9);
  expectClose(DGAMIT(std::ldexp(1, -30) - 19, 0.75), 2704157.63514525697);
  expectClose(DGAMIT(-1.5, 0.99999), DGAMIT(-1.5, 1.00001), 1e-4);
  expectClose(DBETAI(0.3, 2.5, 4), 0.3521975859068);
  expectClose(DBETIN(0.5, 2, 2), -std::numbers::ln2);
  EXPECT_EQ(DBETIN(0, 2, 3), 1);
  EXPECT_EQ(DBETIN(1, 2, 3), 0);
  EXPECT_EQ(DBETIN(-0.1, 2, 2), 1);
  EXPECT_TRUE(std::isnan(DGAMIC(-1, 0)));
  EXPECT_TRUE(std::isnan(DGAMI(0, 1)));
}

TEST(IncompleteFunctions, EndForEveryInput) {
  const double wild[] = {-infinity, -1e300, -5.5, -1,   0,     1e-310,   1e-20,       0.3,
                         1,         17,     1e5,  1e16, 1e300, infinity, std::nan("")};
  for (const double a : wild) {
    for (const double x : wild) {
      (void)DGAMIC(a, x);
      (void)DGAMIT(a, x);
      const LogTails gamma = logIncompleteGamma(a, x);
      EXPECT_FALSE(gamma.lower > 1e-12 || gamma.upper > 1e-12) << a << " " << x;
      for (const double b : wild) {
        const LogTails beta = logIncompleteBeta(x, 1 - x, a, b);
        EXPECT_FALSE(beta.lower > 1e-12 || beta.upper > 1e-12) << x << " " << a << " " << b;
      }
    }
  }
}

TEST(PointMasses, KeepTheirDigitsForLargeCounts) {
  expectClose(logPoissonMass(3, 2), std::log(8.0 / 6) - 2);
  expectClose(logPoissonMass(0, 2), -2);
  // Stirling's formula at the top.
  expectClose(logPoissonMass(1e12, 1e12), -0.5 * std::log(2e12 * std::numbers::pi));
  expectClose(logBinomialMass(3, 7, 0.3, 0.7), std::log(0.266827932));
  expectClose(logBinomialMass(0, 2, 0.25, 0.75), 2 * std::log(0.75));
}

}  // namespace
}  // namespace korvelt
