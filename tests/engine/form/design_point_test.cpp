#include "engine/form/design_point.h"

#include <gtest/gtest.h>

#include <cmath>
#include <random>

#include "base/messages.h"
#include "engine/form/sample_states.h"
#include "numerics/constants.h"
#include "numerics/vectors.h"
#include "support/shown_messages.h"

namespace korvelt {
namespace {

SearchOptions accurate(SearchMethod method) {
  SearchOptions options = standardOptions().plain;
  options.method = method;
  options.sqp.accuracy = options.sqpal.accuracy = 1e-7;
  return options;
}

Status findFromOrigin(SampleStates& states, const SearchOptions& options, DesignPoint& point) {
  RunHistory history;
  return findDesignPoint(states, {.v = std::vector<double>(states.coordinates())}, options, {},
                         history, point);
}

// unit * (beta - alpha * v + bend * (the part of v across alpha)^2): the nearest point stays at
// beta * alpha as long as the surface bends less than the sphere.
SampleStates::State surface(double unit, double beta, std::vector<double> alpha, double bend) {
  return [=](Numbers v, std::span<double> slope) {
    const double along = DDOT(alpha, v);
    for (std::size_t i = 0; i < v.size(); ++i)
      slope[i] = unit * (-alpha[i] + 2 * bend * (v[i] - along * alpha[i]));
    return unit * (beta - along + bend * (DDOT(v, v) - along * along));
  };
}

TEST(DesignPointTest, FindsPlanesAndCurvedSurfacesInAnyUnit) {
  std::mt19937 generator(7);
  std::normal_distribution<double> normal;
  for (const SearchMethod method : {SearchMethod::Sqpal, SearchMethod::Sqp}) {
    for (const int n : {1, 2, 5, 20, 100}) {
      for (const double unit : {1e-12, 1e-6, 1.0, 1e6, 1e12, -1.0, -1e-9}) {
        for (const double beta : {0.05, 0.7, 2.5, 8.0}) {
          for (const double bend : {0.0, 0.2 / beta, -0.2 / beta}) {
            std::vector<double> alpha(n);
            for (double& a : alpha) a = normal(generator);
            DSCAL(1 / DNRM2(alpha), alpha);
            SampleStates states(n, {surface(unit, beta, alpha, bend)});
            DesignPoint point;
            SCOPED_TRACE(testing::Message()
                         << "method " << static_cast<int>(method) << " n " << n << " unit " << unit
                         << " beta " << beta << " bend " << bend);
            ASSERT_EQ(findFromOrigin(states, accurate(method), point), Status::Ok);
            EXPECT_NEAR(point.beta, beta, 1e-4);
            EXPECT_NEAR(DDOT(point.v, alpha), beta, 1e-4);
            EXPECT_NEAR(DNRM2(point.dg.column(0)) / std::abs(unit), 1, 0.02);
            EXPECT_EQ(states.last, point.v);
          }
        }
      }
    }
  }
}

}  // namespace
}  // namespace korvelt
