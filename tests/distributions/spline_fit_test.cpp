#include "distributions/spline_fit.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <random>

using namespace korvelt;

namespace {

struct Points {
  std::vector<double> values, probabilities, weights;
  double lower, upper;

  SplineData data() const { return {lower, upper, values, probabilities, weights}; }
};

// P = 3u^2 - 2u^3 at u = 0.1 .. 0.9, with u = (x - lower) / (upper - lower).
Points cubic(double lower, double upper) {
  Points points{{}, {}, std::vector<double>(9, 1.0), lower, upper};
  for (int i = 1; i < 10; ++i) {
    const double u = i / 10.0;
    points.values.push_back(lower + u * (upper - lower));
    points.probabilities.push_back((3 - 2 * u) * u * u);
  }
  return points;
}

double at(const BSpline& spline, double x) {
  return SPLVAL(spline.order, spline.knots, spline.coefficients, x);
}

const SplineOptions plain{.basisFunctions = 6, .endCondition = SplineOptions::zeroEnds};
const SplineOptions unimodal{.basisFunctions = 8,
                             .endCondition = SplineOptions::zeroEnds,
                             .unimodal = true,
                             .topMethod = SplineOptions::givenTop,
                             .top = 0.5,
                             .shape = 0.1,
                             .leftInflections = SplineOptions::anyBend,
                             .rightInflections = SplineOptions::anyBend};

}  // namespace

TEST(SplineFit, GivesACubicBackInAnyUnits) {
  for (const auto& [lower, upper] :
       {std::pair{0.0, 1.0}, {0.0, 1000.0}, {-1e-12, 1e-12}, {5e9, 7e9}}) {
    const double range = upper - lower;
    for (SplineOptions options : {plain, unimodal}) {
      for (int method : {1, 2, 3, 4}) {
        options.topMethod = method;
        options.top = lower + 0.5 * range;
        SplineFit fit;
        ASSERT_EQ(SplFitCdf(cubic(lower, upper).data(), options, fit), SplineFault::None);
        EXPECT_NEAR(at(fit.distribution, lower + 0.25 * range), 0.15625, 1e-7);
        EXPECT_NEAR(at(fit.density, lower + 0.25 * range) * range, 1.125, 1e-6);
        EXPECT_NEAR(fit.residual, 0, 1e-14);
        if (options.unimodal) {
          EXPECT_NEAR((fit.top - lower) / range, 0.5, 1e-6);
        }
      }
    }
  }
}

TEST(SplineFit, Errors) {
  const Points good = cubic(0, 1);
  const auto faultOf = [&](auto change) {
    Points points = good;
    SplineOptions options = unimodal;
    change(points, options);
    SplineFit fit;
    const SplineFault result = SplFitCdf(points.data(), options, fit);
    EXPECT_TRUE(result == SplineFault::None || fit.distribution.knots.empty());
    return result;
  };
  using enum SplineFault;
  const double nan = std::nan("");
  EXPECT_EQ(faultOf([](Points&, SplineOptions& o) { o.topMethod = 5; }), BadTopMethod);
  EXPECT_EQ(faultOf([](Points&, SplineOptions& o) { o.leftInflections = 0; }), BadLeftInflections);
  EXPECT_EQ(faultOf([](Points&, SplineOptions& o) { o.rightInflections = 4; }),
            BadRightInflections);
  EXPECT_EQ(faultOf([](Points&, SplineOptions& o) { o.basisFunctions = 15; }), BadBasisFunctions);
  EXPECT_EQ(faultOf([](Points&, SplineOptions& o) { o.basisFunctions = 14; }), None);
  EXPECT_EQ(faultOf([](Points&, SplineOptions& o) { o.shape = -1; }), BadShape);
  EXPECT_EQ(faultOf([](Points& p, SplineOptions&) { p.values[3] = p.values[4]; }),
            ValuesNotIncreasing);
  EXPECT_EQ(faultOf([=](Points& p, SplineOptions&) { p.values[3] = nan; }), ValuesNotIncreasing);
  EXPECT_EQ(faultOf([](Points& p, SplineOptions&) { p.weights[3] = 0; }), BadWeights);
  EXPECT_EQ(faultOf([](Points&, SplineOptions& o) { o.top = 1; }), BadTop);
  EXPECT_EQ(faultOf([](Points&, SplineOptions& o) { o.endCondition = 0; }), UnimodalNeedsZeroEnds);
  EXPECT_EQ(faultOf([](Points& p, SplineOptions&) { p.lower = 0.1, p.upper = 0.9; }),
            OutsideBothBounds);
  EXPECT_EQ(faultOf([](Points& p, SplineOptions&) { p.lower = 0.1; }), OutsideLowerBound);
  EXPECT_EQ(faultOf([](Points& p, SplineOptions&) { p.upper = 0.9; }), OutsideUpperBound);
  EXPECT_EQ(faultOf([=](Points& p, SplineOptions&) { p.probabilities[3] = nan; }), Inaccurate);
  // Convex at the left end and concave curvature demands that can't go together.
  EXPECT_EQ(faultOf([](Points&, SplineOptions& o) {
              o.basisFunctions = 6;
              o.extraSmooth = true;
              o.leftInflections = o.rightInflections = 1;
              o.shape = 1e5;
              o.top = 0.999;
            }),
            NoSolution);

  const auto plainFault = [&](int ends, int basisFunctions) {
    return faultOf([=](Points&, SplineOptions& o) {
      o = {.basisFunctions = basisFunctions, .endCondition = ends};
    });
  };
  EXPECT_EQ(plainFault(0, 11), None);
  EXPECT_EQ(plainFault(0, 12), BadBasisFunctions);
  EXPECT_EQ(plainFault(1, 13), None);
  EXPECT_EQ(plainFault(2, 13), None);
  EXPECT_EQ(plainFault(3, 6), BadBasisFunctions);

  Points many{{}, {}, std::vector<double>(120, 1.0), 0, 121};
  for (int i = 1; i <= 120; ++i) {
    many.values.push_back(i);
    many.probabilities.push_back(i / 121.0);
  }
  SplineFit fit;
  EXPECT_EQ(SplFitCdf(many.data(), {.basisFunctions = 111}, fit), TooManyBasisFunctions);
  EXPECT_EQ(SplFitCdf(many.data(), {.basisFunctions = 110}, fit), None);
}

// The ends of the support are far from the data, which hardly say anything there.
TEST(SplineFit, FindsADensityWhereThereIsOne) {
  const struct {
    std::vector<double> values;
    int basisFunctions, left, right;
  } cases[] = {{{0.27, 0.28, 0.46, 0.51, 0.53, 0.54}, 9, 2, 1},
               {{0.29, 0.3, 0.33, 0.36, 0.4, 0.44, 0.59, 0.6}, 10, 1, 1},
               {{0.31, 0.32, 0.38, 0.46, 0.49, 0.51, 0.54, 0.63, 0.64}, 11, 1, 2}};
  for (const auto& [values, basisFunctions, left, right] : cases) {
    Points points{values, {}, std::vector<double>(values.size(), 1.0), 0, 1};
    for (std::size_t i = 0; i < values.size(); ++i) {
      points.probabilities.push_back((static_cast<double>(i) + 0.5) /
                                     static_cast<double>(values.size()));
    }
    SplineFit fit;
    EXPECT_EQ(SplFitCdf(points.data(),
                        {.basisFunctions = basisFunctions,
                         .endCondition = 1,
                         .unimodal = true,
                         .shape = 0.1,
                         .leftInflections = left,
                         .rightInflections = right},
                        fit),
              SplineFault::None);
  }
}

// Whatever the data, F rises from 0 to 1, and a unimodal density has one top.
TEST(SplineFit, IsADistributionForAnyData) {
  std::mt19937 generator(11);
  std::uniform_real_distribution<double> uniform(0, 1);
  for (int round = 0; round < 300; ++round) {
    const int count = 1 + static_cast<int>(generator() % 30);
    Points points{std::vector<double>(count), std::vector<double>(count),
                  std::vector<double>(count), -0.01, 1.01};
    for (double& value : points.values) value = uniform(generator);
    for (double& value : points.probabilities) value = uniform(generator);
    for (double& value : points.weights) value = std::exp(4 * uniform(generator));
    std::sort(points.values.begin(), points.values.end());
    std::sort(points.probabilities.begin(), points.probabilities.end());

    SplineOptions options;
    options.unimodal = round % 2 == 1;
    options.endCondition = options.unimodal ? 1 : static_cast<int>(generator() % 3);
    options.topMethod = 1 + static_cast<int>(generator() % 3);
    options.leftInflections = options.rightInflections = 3;
    options.shape = 0.1;
    const int least = options.unimodal ? 6 : 4;
    const int most = options.unimodal            ? count + 5
                     : options.endCondition == 0 ? count + 2
                                                 : count + 4;
    if (most < least) continue;
    options.basisFunctions = least + static_cast<int>(generator() % (most - least + 1));
    SplineFit fit;
    const SplineFault fault = SplFitCdf(points.data(), options, fit);
    if (options.unimodal && fault == SplineFault::NoSolution) continue;
    ASSERT_EQ(fault, SplineFault::None);
    EXPECT_EQ(at(fit.distribution, points.lower), 0);
    EXPECT_EQ(at(fit.distribution, points.upper), 1);
    double before = 0;
    int changes = 0;
    bool rising = true;
    for (int i = 1; i < 500; ++i) {
      const double x = points.lower + i / 500.0 * (points.upper - points.lower);
      const double density = at(fit.density, x);
      EXPECT_GE(density, 0);
      if (rising != (density > before)) {
        rising = !rising;
        ++changes;
      }
      before = density;
    }
    if (options.unimodal) {
      EXPECT_EQ(changes, 1);
    }
  }
}
