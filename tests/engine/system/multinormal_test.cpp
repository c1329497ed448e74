#include "engine/system/multinormal.h"

#include <gtest/gtest.h>

#include <cmath>
#include <random>

#include "distributions/standard_normal.h"
#include "engine/system/factor_integral.h"
#include "engine/system/multinormal_slopes.h"
#include "engine/system/normal_sample.h"
#include "numerics/constants.h"
#include "support/random_trials.h"

namespace korvelt {
namespace {

double probability(int equalities, const Matrix& correlations, std::vector<double> bounds) {
  const auto log = YNORE(equalities, correlations, bounds);
  return log ? std::exp(*log) : 0;
}

TEST(Multinormal, KnownValues) {
  const double far = std::pow(normalProbability(-1), 2);
  struct {
    const char* name;
    int equalities;
    Matrix correlations;
    std::vector<double> bounds;
    double expected;
  } cases[] = {
      {"one", 0, {{1}}, {-5}, 2.866515719e-7},
      {"two", 0, {{1, 0.5}, {0.5, 1}}, {-2, -2}, 0.00405294624},
      {"orthants", 0, {{1, 0.5, 0.5}, {0.5, 1, 0.5}, {0.5, 0.5, 1}}, {0, 0, 0}, 0.25},
      {"negative", 0, {{1, -0.5, 0}, {-0.5, 1, 0}, {0, 0, 1}}, {0, 0, 0}, 1.0 / 12},
      {"certain", 0, {{1, 0.3}, {0.3, 1}}, {-1, 40}, normalProbability(-1)},
      {"twice the same", 0, {{1, 1}, {1, 1}}, {-1, -0.5}, normalProbability(-1)},
      {"between", 0, {{1, -1}, {-1, 1}}, {1, 1}, 1 - 2 * normalProbability(-1)},
      {"none between", 0, {{1, -1}, {-1, 1}}, {-1, 0.5}, 0},
      {"no common point", 0, {{1, -.5, -.5}, {-.5, 1, -.5}, {-.5, -.5, 1}}, {-1, -1, -1}, 0},
      // X > 1 and Y > 1 lies inside 0.6 X + 0.8 Y > 1.2 and 0.8 X + 0.6 Y > 1.2.
      {"more constraints than coordinates",
       0,
       {{1, 0, 0.6, 0.8}, {0, 1, 0.8, 0.6}, {0.6, 0.8, 1, 0.96}, {0.8, 0.6, 0.96, 1}},
       {-1, -1, -1.2, -1.2},
       far},
      // The third and the fourth leave a narrow strip, far from where the first one holds.
      {"in a strip",
       0,
       {{1, -0.2746, 0.3932, -0.4106},
        {-0.2746, 1, -0.8422, 0.8338},
        {0.3932, -0.8422, 1, -0.9985},
        {-0.4106, 0.8338, -0.9985, 1}},
       {-5.58, 1.49, -2.34, 2.53},
       1.45813e-10},
      {"density", 1, {{1}}, {-2}, normalDensity(2)},
      {"density counted once", 2, {{1, 1}, {1, 1}}, {-1, -1}, normalDensity(1)},
      {"through the origin", 2, {{1, -1}, {-1, 1}}, {0, 0}, normalDensity(0)},
      {"contradiction", 2, {{1, 1}, {1, 1}}, {-1, -1.1}, 0},
      {"density of two",
       2,
       {{1, 0.6}, {0.6, 1}},
       {1, 1.4},
       normalDensity(1) * normalDensity(1) / 0.8},
      {"condition", 1, {{1, 0.6}, {0.6, 1}}, {1, -1}, normalDensity(1) * normalProbability(-2)},
      {"implied", 1, {{1, 1}, {1, 1}}, {-1, -0.5}, normalDensity(1)},
      {"excluded", 1, {{1, 1}, {1, 1}}, {-1, -1.5}, 0},
  };
  for (const auto& c : cases) {
    EXPECT_NEAR(probability(c.equalities, c.correlations, c.bounds), c.expected, 1e-4 * c.expected)
        << c.name;
  }
}

// Variables that share one factor are independent given its value, so that one integral gives the
// truth. A share of +-1 makes them the factor itself.
struct OneFactor {
  std::vector<double> shares, bounds;

  Matrix correlations() const {
    const int n = static_cast<int>(shares.size());
    Matrix r = Matrix::identity(n);
    for (int i = 0; i < n; ++i) {
      for (int j = 0; j < n; ++j)
        if (i != j) r(i, j) = shares[std::size_t(i)] * shares[std::size_t(j)];
    }
    return r;
  }

  // P, and 1 - P.
  std::pair<double, double> truth() const {
    double from = -40, to = 40;
    for (std::size_t i = 0; i < shares.size(); ++i) {
      if (shares[i] == 1) to = std::min(to, bounds[i]);
      if (shares[i] == -1) from = std::max(from, -bounds[i]);
    }
    if (from >= to) return {0, 1};
    double below = 0, above = normalProbability(from) + normalProbability(-to);
    const int steps = 20000;
    const double width = (to - from) / steps;
    for (int k = 0; k < steps; ++k) {
      const double x = from + (k + 0.5) * width;
      double log = 0;
      for (std::size_t i = 0; i < shares.size(); ++i) {
        const double own = std::sqrt(1 - shares[i] * shares[i]);
        if (own > 0) log += DISLNP((bounds[i] - shares[i] * x) / own);
      }
      below += width * normalDensity(x) * std::exp(log);
      above -= width * normalDensity(x) * std::expm1(log);
    }
    return {below, above};
  }
};

TEST(Multinormal, AgreesWithQuadrature) {
  std::mt19937 random(randomSeed(1));
  std::uniform_real_distribution<double> uniform(-1, 1);
  for (std::size_t n = 2; n <= 5; ++n) {
    for (const double shift : {-4.0, -2.0, 0.0, 2.0, 4.0}) {
      for (int repeat = 0; repeat < 8; ++repeat) {
        OneFactor model;
        for (std::size_t i = 0; i < n; ++i) {
          const bool isFactor = i < 2 && repeat % 4 == 3;
          model.shares.push_back(isFactor ? (i == 0 ? 1 : -1) : 0.99 * uniform(random));
          model.bounds.push_back(shift + uniform(random));
        }
        const auto [below, above] = model.truth();
        const auto log = YNORE(0, model.correlations(), model.bounds);
        SCOPED_TRACE(testing::Message() << n << " variables around " << shift << ": " << below);
        if (below == 0) {
          EXPECT_FALSE(log);
          continue;
        }
        ASSERT_TRUE(log);
        const double tolerance = n == 2 ? 1e-6 : 5e-4;
        EXPECT_NEAR(std::exp(*log) / below, 1, tolerance);
        EXPECT_NEAR(-std::expm1(*log) / above, 1, tolerance);
      }
    }
  }
}

TEST(Multinormal, ManyVariablesWithCommonFactors) {
  std::mt19937 random(randomSeed(2));
  std::uniform_real_distribution<double> uniform(0, 1);
  for (const double shift : {-3.0, 0.0, 2.0, 5.0}) {
    OneFactor model;
    for (int i = 0; i < 60; ++i) {
      model.shares.push_back(0.4 + 0.5 * uniform(random));
      model.bounds.push_back(shift + uniform(random));
    }
    const auto [below, above] = model.truth();
    const auto log = YNORE(0, model.correlations(), model.bounds);
    ASSERT_TRUE(log);
    EXPECT_NEAR(std::exp(*log) / below, 1, 1e-5) << shift;
    EXPECT_NEAR(-std::expm1(*log) / above, 1, 1e-5) << shift;
  }
}

// One of them shares so little with its group that it shows only beside the member with most.
TEST(Multinormal, HardlyAMemberOfItsGroup) {
  const int n = 20;
  const auto slope = [&](double shareOfFirst) {
    std::vector<double> shares(n, 0);
    shares[0] = shareOfFirst;
    shares[3] = 0.3;
    shares[4] = 0.4;
    shares[5] = 0.7;
    Matrix correlations = Matrix::identity(n);
    for (int i = 0; i < n; ++i) {
      for (int j = 0; j < n; ++j)
        if (i != j) correlations(i, j) = 0.25 + shares[i] * shares[j];
    }
    const auto found =
        integrateOverFactors(correlations, std::vector<double>(n, 1), FactorSlopes::Wanted);
    return found ? found->byCorrelations(5, 3) : notANumber;
  };
  EXPECT_NEAR(slope(2e-8) / slope(0), 1, 1e-4);
}

// Five groups of twenty, by an integral inside an integral.
TEST(Multinormal, ManyVariablesInGroups) {
  const int n = 100;
  Matrix correlations(n, n);
  for (int i = 0; i < n; ++i)
    for (int j = 0; j < n; ++j) correlations(i, j) = i == j ? 1 : i % 5 == j % 5 ? 0.7 : 0.3;
  const auto log = [&](double bound) { return *YNORE(0, correlations, std::vector(n, bound)); };
  EXPECT_NEAR(log(-1), -10.77415479, 1e-6);
  EXPECT_NEAR(log(2), -0.5161798077, 1e-6);
  EXPECT_NEAR(log(4) / -0.002108113281, 1, 1e-6);
}

TEST(Multinormal, FarTails) {
  // Independent: the logarithms add up. A union of ten with the index 12 (by a 30-digit
  // quadrature).
  EXPECT_NEAR(*YNORE(0, Matrix::identity(3), std::vector<double>{-30, -20, -10}),
              DISLNP(-30) + DISLNP(-20) + DISLNP(-10), 1e-6);
  Matrix half(10, 10, 0.5);
  for (int i = 0; i < 10; ++i) half(i, i) = 1;
  const double log = *YNORE(0, half, std::vector<double>(10, 12));
  EXPECT_NEAR(-DISLNI(std::log(-log)), 11.80790685, 1e-4);
}

TEST(MultinormalSlopes, KnownValues) {
  // By each beta, then by the correlations 12, 13, 23; the first variable is an equality.
  auto slopes =
      MultinormalSlopes::at({1, {{1, 0.4, 0.3}, {0.4, 1, 0.5}, {0.3, 0.5, 1}}, {-1.5, -1, -2}});
  ASSERT_TRUE(slopes);
  const double byBeta[] = {-0.678708, -0.611877, -1.921804};
  const double byCorrelation[] = {0.630119, 1.505725, 1.437655};
  for (int i = 0; i < 3; ++i) {
    std::vector<double> bounds(3, 0);
    bounds[std::size_t(i)] = -1;
    EXPECT_NEAR(slopes->along(Matrix(3, 3), bounds), byBeta[i], 2e-6);
    Matrix correlations(3, 3);
    const int row = i == 0 ? 0 : i - 1, column = i == 0 ? 1 : 2;
    correlations(row, column) = correlations(column, row) = 1;
    EXPECT_NEAR(slopes->along(correlations, std::vector<double>(3, 0)), byCorrelation[i], 2e-6);
  }
}

TEST(MultinormalSlopes, AgreeWithDifferences) {
  const Matrix correlations{
      {1, 0.3, -0.2, 0.5}, {0.3, 1, 0.1, 0.4}, {-0.2, 0.1, 1, 0.2}, {0.5, 0.4, 0.2, 1}};
  const Matrix turn{{0, 1, 0.5, -1}, {1, 0, 0.3, 0.2}, {0.5, 0.3, 0, 1}, {-1, 0.2, 1, 0}};
  const std::vector<double> bounds{-1, -0.5, 0.5, -1.5}, move{1, -0.5, 0.2, 0.4};
  for (int equalities = 0; equalities <= 4; ++equalities) {
    const auto at = [&](double distance) {
      Matrix r = correlations;
      std::vector<double> c = bounds;
      for (std::size_t i = 0; i < r.elements().size(); ++i)
        r.elements()[i] += distance * turn.elements()[i];
      for (std::size_t i = 0; i < c.size(); ++i) c[i] += distance * move[i];
      return *YNORE(equalities, r, c);
    };
    auto slopes = MultinormalSlopes::at({equalities, correlations, bounds});
    ASSERT_TRUE(slopes);
    EXPECT_NEAR(slopes->along(turn, move), (at(0.01) - at(-0.01)) / 0.02, 2e-3) << equalities;
  }
}

// Three factors, one of them behind two variables only; the last variable stands there twice.
TEST(MultinormalSlopes, OfManyVariablesAgreeWithDifferences) {
  const int n = 40;
  Matrix shares(n, 3);
  for (int i = 0; i < n; ++i) {
    shares(i, 0) = 0.6 + 0.01 * (i % 7);
    shares(i, 1) = 0.05 * (i % 5);
  }
  shares(3, 2) = shares(4, 2) = 0.5;
  Matrix correlations = Matrix::identity(n);
  std::vector<double> bounds;
  for (int i = 0; i < n; ++i) {
    bounds.push_back(1 + 0.1 * (i % 9));
    for (int j = 0; j < n; ++j) {
      if (i == j) continue;
      for (int f = 0; f < 3; ++f) correlations(i, j) += shares(i, f) * shares(j, f);
    }
  }
  for (int i = 0; i < n - 1; ++i)
    correlations(i, n - 1) = correlations(n - 1, i) = i == n - 2 ? 1 : correlations(i, n - 2);
  bounds[n - 1] = bounds[n - 2];

  auto slopes = MultinormalSlopes::at({0, correlations, bounds});
  ASSERT_TRUE(slopes);
  const auto differ = [&](const Matrix& turn, const std::vector<double>& move) {
    const auto at = [&](double distance) {
      Matrix r = correlations;
      std::vector<double> c = bounds;
      r(3, 4) = r(4, 3) = r(3, 4) + distance * turn(3, 4);
      for (std::size_t i = 0; i < c.size(); ++i) c[i] += distance * move[i];
      return *YNORE(0, r, c);
    };
    EXPECT_NEAR(slopes->along(turn, move) / ((at(0.001) - at(-0.001)) / 0.002), 1, 1e-3);
  };
  std::vector<double> move(n, 0);
  Matrix turn(n, n);
  turn(3, 4) = turn(4, 3) = 1;
  differ(turn, move);
  move[3] = move[10] = 1;
  differ(Matrix(n, n), move);
}

// Given the second and the third the first one is normal around 0.64 with the variance 0.36; the
// others are independent.
TEST(NormalSample, TellsTheOthersGivenTwo) {
  Matrix correlations = Matrix::identity(10);
  correlations(0, 1) = correlations(1, 0) = 0.8;
  std::vector<double> bounds(10, 1.5);
  bounds[1] = 0.8;
  const double first = normalProbability((1.5 - 0.64) / 0.6);
  EXPECT_NEAR(NormalSample(correlations).partBelow(bounds, 1, 2),
              first * std::pow(normalProbability(1.5), 7), 0.03);
}

}  // namespace
}  // namespace korvelt
