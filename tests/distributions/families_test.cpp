// All families against true values, from closed forms and 40-digit arithmetic.
#include "distributions/families.h"

#include <gtest/gtest.h>

#include <array>
#include <cmath>

#include "distributions/tables.h"
#include "support/shown_messages.h"

namespace korvelt {
namespace {

// What stands beside a value x: density, distribution function and standard normal fractile.
struct KnownValue {
  int family;
  std::vector<double> parameters;  // the computation parameters
  double x;
  double density;
  double lower;
  double z;
};

const KnownValue knownValues[] = {
    {family::beta, {2, 5, 1, 3}, 1.5, 0.84375, 0.26171875, -0.63805558092},
    {family::beta, {1e9, 4e9, 0, 1}, 0.250005, 44629.580277097, 0.76739645857806, 0.73029958337697},
    {family::binomial, {10, 0.3}, 3, 0.266827932, 0.6496107184, 0.38426969989},
    {family::burr, {2, 3, 4, 0}, 1.5, 0.58071986907, 0.75534486997, 0.69140627778},
    {family::chiSquare, {4, 1}, 6, 0.10260624828, 0.71270250482, 0.56129714085},
    {family::exponential, {2, 1}, 1.5, 0.73575888234, 0.63212055883, 0.33747496376},
    {family::gamma, {2.5, 0.5, 0}, 4, 0.14397591070, 0.45058404865, -0.12418588572},
    {family::generalizedGamma, {2, 1.5, 3, 0}, 4, 0.19063708184, 0.45534017138, -0.11218043384},
    {family::gumbel, {2, 1}, 1.5, 0.50929276009, 0.69220062756, 0.50209777550},
    {family::hermite, {10, 2, 0.3, 4}, 11.861791766, 0.11217718508, 0.84134474607, 1},
    {family::inverseGauss, {2, 3, 0}, 3, 0.11735510892, 0.81618692346, 0.90092884560},
    {family::lognormal, {0.5, 0.5, 1}, 3, 0.37025985838, 0.65036066190, 0.38629436112},
    {family::longuetHiggins, {100, 1.5}, 3, 0.78226286543, 0.16016289484, -0.99378861565},
    {family::maxwell, {2, 0}, 1.5, 0.36164872642, 0.22895733176, -0.74228502400},
    {family::normal, {10, 2}, 13, 0.064758797833, 0.93319279873, 1.5},
    {family::oneSidedNormal, {2, 1}, 4, 0.12951759567, 0.86638559746, 1.1094669252},
    {family::oval, {1, 2}, 2, 0.27566444771, 0.80449889052, 0.85780125084},
    {family::generalizedPareto, {2, 0.2, 1}, 4, 0.10358810552, 0.73067092566, 0.61484339387},
    {family::podCurve, {2, 3, 0}, 3, 0.17632653061, 0.77142857143, 0.74355975688},
    {family::poisson, {3}, 4, 0.16803135574, 0.81526324452, 0.89745999539},
    {family::rayleigh, {2, 1}, 4, 0.24348935052, 0.67534753264, 0.45472799953},
    {family::studentT, {5, 1}, 2.5, 0.12451734465, 0.90304815988, 1.2991172902},
    {family::studentT, {1e10, 0}, 0.5, 0.3520653267516, 0.6914624612685, 0.4999999999844},
    {family::triangle, {0, 1, 4}, 2, 0.33333333333, 0.66666666667, 0.43072729930},
    {family::truncatedNormal, {1, 2, -1, 4}, 2, 0.22727453893, 0.68790365415, 0.48991691688},
    {family::uniform, {1, 5}, 2, 0.25, 0.25, -0.67448975020},
    {family::weibull, {0.5, 2, 1}, 2.5, 0.48697870104, 0.67534753264, 0.45472799953},
};

#define EXPECT_CLOSE(value, known, relative) \
  EXPECT_NEAR(value, known, (relative)*std::abs(known)) << DISNAM(row.family)

TEST(Families, KnownValues) {
  for (const KnownValue& row : knownValues) {
    const FamilyRoutines& routines = *familyRoutines(row.family);
    DensityResult result;
    ASSERT_EQ(routines.ddi(row.parameters, DensityMode::DensityAndLower, row.x, result),
              Status::Ok);
    EXPECT_CLOSE(result.density, row.density, 1e-9);
    EXPECT_CLOSE(result.probability, row.lower, 1e-9);
    ASSERT_EQ(routines.ddi(row.parameters, DensityMode::Upper, row.x, result), Status::Ok);
    EXPECT_CLOSE(result.probability, 1 - row.lower, 1e-9);
    ASSERT_EQ(routines.ddi(row.parameters, DensityMode::LogDensity, row.x, result), Status::Ok);
    EXPECT_CLOSE(std::exp(result.density), row.density, 1e-9);
    double z = 0, x = 0;
    ASSERT_EQ(routines.ztv(row.parameters, row.x, z), Status::Ok);
    EXPECT_CLOSE(z, row.z, 1e-9);
    ASSERT_EQ(routines.vtz(row.parameters, z, x), ValuePlace::Inside);
    EXPECT_CLOSE(x, row.x, 1e-12);
  }
}

// The computation parameters that follow from what a user gives.
struct KnownParameters {
  int family;
  int sequence;
  std::vector<double> input;
  std::vector<double> parameters;
};

const KnownParameters knownParameters[] = {
    {family::beta, sequence::meanDeviationLimits, {2, 0.5, 1, 5}, {2.75, 11, 1, 5}},
    {family::beta, sequence::meanCoVLimits, {2, 0.25, 1, 5}, {2.75, 11, 1, 5}},
    {family::beta, sequence::lowMostLikelyUpper, {-3, -2, -1}, {4, 8, -3, -1}},
    {family::beta, sequence::rsLimits, {2, 3, 0, 1}, {2, 5, 0, 1}},
    {family::chiSquare, sequence::meanLow, {6, 1}, {5, 1}},
    {family::exponential, sequence::meanLow, {3, 1}, {0.5, 1}},
    {family::gamma, sequence::meanDeviationLow, {10, 3, 1}, {9, 1, 1}},
    {family::gumbel, sequence::meanDeviation, {10, 3}, {0.427516610054, 8.649840377363}},
    {family::hermite, sequence::centralMoments, {10, 4, 2.4, 64}, {10, 2, 0.3, 4}},
    {family::inverseGauss, sequence::meanCoVLow, {15, 0.2, 5}, {10, 1000.0 / 9, 5}},
    {family::lognormal,
     sequence::meanDeviationLow,
     {10, 3, 0},
     {0.2935603792085, 2.259496244874, 0}},
    {family::maxwell, sequence::meanLow, {3, 1}, {1.7724538509055, 1}},
    {family::normal, sequence::meanCoV, {-10, 0.3}, {-10, 3}},
    {family::oneSidedNormal, sequence::meanLow, {3, 1}, {2.506628274631, 1}},
    {family::rayleigh, sequence::meanLow, {3, 1}, {1.595769121606, 1}},
    {family::triangle, sequence::lowMeanUpper, {0, 2, 5}, {0, 1, 5}},
    {family::truncatedNormal, sequence::muCoVLimits, {-4, 0.5, -9, 0}, {-4, 2, -9, 0}},
    {family::uniform, sequence::meanLow, {3, 1}, {1, 5}},
    {family::uniform, sequence::meanDeviation, {3, 1}, {1.2679491924311, 4.7320508075689}},
    {family::weibull, sequence::alphaBetaLow, {2, 3, 1}, {0.125, 3, 1}},
    {family::weibull, sequence::meanDeviationLow, {10, 3, 0}, {1.32134211365e-4, 3.713772366, 0}},
    {family::weibull, sequence::meanCoVLow, {5, 0.8, 1}, {0.25, 1, 1}},
};

TEST(Families, KnownParameters) {
  for (const KnownParameters& row : knownParameters) {
    ValueList parameters;
    ASSERT_EQ(familyRoutines(row.family)->par(row.sequence, row.input, parameters), Status::Ok);
    ASSERT_GE(parameters.size(), row.parameters.size());
    for (std::size_t i = 0; i < row.parameters.size(); ++i)
      EXPECT_CLOSE(parameters[i], row.parameters[i], 1e-9);
    EXPECT_EQ(familyRoutines(row.family)->par(sequence::splineParameters, row.input, parameters),
              Status::Failed);
  }
}

// The values at the fractiles -20, -8, 8 and 20.
struct TailValues {
  int family;
  std::vector<double> parameters;
  double x[4];
};

const TailValues tailValues[] = {
    {family::beta,
     {2, 5, -1, 0},
     {-1.0, -0.999999989817531, -5.37773919596698e-6, -1.90231115770139e-30}},
    {family::beta,
     {500, 600, 0, 1},
     {0.438330898766127, 0.69117611079901, 0.930396494885954, 0.990557589511083}},
    {family::burr,
     {2, 3, 4, 0},
     {3.8046223154028e-30, 1.0755463931875e-5, 36.998632891943, 47977536.103571}},
    {family::chiSquare,
     {4, 0},
     {1.4842167277339e-44, 7.0546215890352e-8, 77.389307340569, 418.53105303019}},
    {family::exponential,
     {2, 0},
     {1.3768120593031e-89, 3.1104802871359e-16, 17.506718579957, 101.95857768555}},
    {family::gamma,
     {2.5, 0.5, 0},
     {1.21793003834e-35, 2.6742599758543e-6, 80.621305819402, 423.34421630131}},
    {family::gamma,
     {10000, 1, 0},
     {8130.7563096216, 9220.8717522037, 10821.125107261, 12135.124556118}},
    {family::generalizedGamma,
     {2, -1.5, 3, 0},
     {0.085111738408582, 0.26223296096873, 278927.9937608, 7.8851453608277e+29}},
    {family::gumbel,
     {2, 1},
     {-1.6588569051204, -0.77786595333306, 18.506718579957, 102.95857768555}},
    {family::lognormal,
     {0.5, 0.5, 0},
     {7.4851829887701e-5, 0.030197383422319, 90.017131300522, 36315.502674247}},
    {family::maxwell,
     {2, 0},
     {6.6406452624048e-30, 1.877274922041e-5, 12.157680665868, 28.754547224802}},
    {family::oneSidedNormal,
     {2, 0},
     {6.9023120734043e-89, 1.5593635670834e-15, 16.169822014783, 40.069083353028}},
    {family::generalizedPareto,
     {2, 0.2, 0},
     {5.5072482372125e-89, 1.2441921148544e-15, 10985.842491035, 5.1525126727862e+18}},
    {family::generalizedPareto,
     {2, -0.5, -4},
     {-4.0, -4.0, -9.9767414113201e-8, -2.0989994258622e-44}},
    {family::podCurve,
     {2, 3, 0},
     {6.0394614658121e-30, 1.7073234759865e-5, 234284.83566589, 6.6231070810585e+29}},
    {family::rayleigh,
     {2, 0},
     {1.4842167277339e-44, 7.0546215060891e-8, 16.736412318036, 40.389816079908}},
    {family::studentT,
     {5, 0},
     {-8.08116253666285e+17, -1724.57851185775, 1724.57851185775, 8.08116253666285e+17}},
    {family::triangle, {0, 1, 4}, {1.0494997129311e-44, 4.98837070566e-8, 3.9999999135989, 4.0}},
    {family::triangle,
     {-3, 0, 0},
     {-3.0, -2.9999999251744, -9.3314408614077e-16, -4.1304361779094e-89}},
    {family::uniform, {-4, 0}, {-4.0, -4.0, -2.4883842297087e-15, -1.1014496474425e-88}},
    {family::weibull,
     {0.5, 2, 0},
     {7.4210836386693e-45, 3.5273107530445e-8, 8.3682061590181, 20.194908039954}},
    {family::longuetHiggins,
     {0.5, 1.5},
     {8.9657712538506e-45, 4.2615152844061e-8, 8.9061408446686, 21.432515268168}},
    {family::longuetHiggins,
     {100, 1.5},
     {4.0810102229134e-24, 1.5366314224545, 9.4414970491062, 21.660453192476}},
    {family::longuetHiggins,
     {1e6, 1.5},
     {4.3726471024287, 4.8046333851212, 10.481656947507, 22.133650813645}},
    {family::oval, {2, 2}, {2.5630900171488e-59, 2.048325887579e-10, 3.9999999997952, 4.0}},
    {family::truncatedNormal,
     {0, 2, 0, 1000},
     {6.9023120734043e-89, 1.5593635670834e-15, 16.169822014783, 40.069083353028}},
    {family::truncatedNormal,
     {-30, 2, 0, 5},
     {3.6553939323392e-90, 8.2582300840771e-17, 4.3367230796409, 5.0}},
    {family::truncatedNormal,
     {3, 1, -9, 0},
     {-9.0, -5.7769596343965, -1.8948442395812e-16, -8.3872719282162e-90}},
    {family::inverseGauss,
     {2, 3, 0},
     {0.0074189490005583, 0.043929537881751, 81.237274867867, 524.33267800031}},
    {family::inverseGauss,
     {2, 200, 0},
     {0.34249884318046, 0.91340387693816, 4.3398605519042, 11.606394440854}},
    {family::inverseGauss,
     {2, 0.0002, 0},
     {4.9827713245495e-7, 3.0596954350253e-6, 799058.21228373, 7423920.8417699}},
};

TEST(Families, TailValues) {
  for (const TailValues& row : tailValues) {
    const FamilyRoutines& routines = *familyRoutines(row.family);
    for (int i = 0; i < 4; ++i) {
      const double z = std::array{-20, -8, 8, 20}[i];
      double x = 0, back = 0;
      const ValuePlace place = routines.vtz(row.parameters, z, x);
      EXPECT_NE(place, ValuePlace::None);
      EXPECT_CLOSE(x, row.x[i], 1e-12) << z;
      // The 14 digits above may not tell a value from the bound next to it.
      if (place == ValuePlace::Inside && std::abs(x) < 1e-6 * std::abs(row.x[3 - i])) {
        EXPECT_EQ(routines.ztv(row.parameters, row.x[i], back), Status::Ok)
            << DISNAM(row.family) << z;
        EXPECT_CLOSE(back, z, 1e-10);
      }
    }
  }
}

TEST(Families, ValuesWithoutAFractileAreExplained) {
  ShownMessages shown;
  double z = 0;
  EXPECT_EQ(WBLZTV(std::array{1e-9, 2.0, 0.0}, 1e-150, z), Status::Failed);
  EXPECT_EQ(GUMZTV(std::array{1.0, 0.0}, 1000, z), Status::Failed);
  EXPECT_EQ(OVAZTV(std::array{1.0, 2.0}, 3, z), Status::Failed);
  ASSERT_EQ(shown.size(), 3u);
  EXPECT_NE(shown[0].text.find("Error from WBLZTV: The Weibull distribution fractile 1.0E-150"),
            std::string::npos);
  EXPECT_NE(shown[1].text.find("too close to 0.0 or 1.0 so that"), std::string::npos);
  EXPECT_NE(shown[2].text.find("(X-Mean)/Scale)= 1.0"), std::string::npos) << shown[2].text;
}

}  // namespace
}  // namespace korvelt
