// All families against true values, from closed forms and 40-digit arithmetic.
#include "distributions/families.h"

#include <gtest/gtest.h>

#include <cmath>

#include "distributions/tables.h"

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
    ASSERT_EQ(routines.ddi(row.parameters, DensityMode::densityAndLower, row.x, result), 0);
    EXPECT_CLOSE(result.density, row.density, 1e-9);
    EXPECT_CLOSE(result.probability, row.lower, 1e-9);
    ASSERT_EQ(routines.ddi(row.parameters, DensityMode::upper, row.x, result), 0);
    EXPECT_CLOSE(result.probability, 1 - row.lower, 1e-9);
    ASSERT_EQ(routines.ddi(row.parameters, DensityMode::logDensity, row.x, result), 0);
    EXPECT_CLOSE(std::exp(result.density), row.density, 1e-9);
    double z = 0, x = 0;
    ASSERT_EQ(routines.ztv(row.parameters, row.x, z), 0);
    EXPECT_CLOSE(z, row.z, 1e-9);
    ASSERT_EQ(routines.vtz(row.parameters, z, x), 0);
    EXPECT_CLOSE(x, row.x, 1e-12);
  }
}

}  // namespace
}  // namespace korvelt
