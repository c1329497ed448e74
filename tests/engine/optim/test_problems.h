// Problems with known solutions, for both optimisers.
#pragma once

#include <gtest/gtest.h>

#include <cmath>
#include <functional>
#include <random>
#include <vector>

#include "engine/optim/optimiser.h"
#include "numerics/vectors.h"
#include "support/random_trials.h"

namespace korvelt {

struct KnownProblem {
  const char* name;
  BoundedProblem bounds;
  std::function<void(Iterate&)> evaluate;  // values and gradients of everything at x
  std::vector<double> solution;
  double f;
};

// Answers every request, but fills in only what was asked for, so that a test would notice the use
// of anything else.
inline Status solveStarted(Optimiser& optimiser, const std::function<void(Iterate&)>& evaluate) {
  Iterate all;
  return minimise(optimiser, [&](Request request, Iterate& at) {
    if (request == Request::Iteration) return Status::Ok;
    all = at;
    evaluate(all);
    if (request != Request::Gradients) {
      at.f = all.f;
      for (int j : at.wantedValues) at.g[j] = all.g[j];
    }
    if (request != Request::Values) {
      at.df = all.df;
      for (int j : at.wantedGradients) {
        const auto gradient = std::as_const(all.dg).column(j);
        std::copy(gradient.begin(), gradient.end(), at.dg.column(j).begin());
      }
    }
    return Status::Ok;
  });
}

inline Status solve(Optimiser& optimiser, const BoundedProblem& problem,
                    const std::function<void(Iterate&)>& evaluate) {
  optimiser.start(problem);
  return solveStarted(optimiser, evaluate);
}

inline std::vector<KnownProblem> knownProblems() {
  constexpr double infinite = std::numeric_limits<double>::infinity();
  const auto unbounded = [=](std::vector<double> start, int constraints, int equalities) {
    const std::size_t n = start.size();
    return BoundedProblem{std::move(start), std::vector<double>(n, -infinite),
                          std::vector<double>(n, infinite), constraints, equalities};
  };
  return {
      {"three curved inequalities",
       unbounded({0, 0, 0, 0}, 3, 0),
       [](Iterate& at) {
         const double a = at.x[0], b = at.x[1], c = at.x[2], d = at.x[3];
         at.f = a * a + b * b + 2 * c * c + d * d - 5 * a - 5 * b - 21 * c + 7 * d;
         at.df = {2 * a - 5, 2 * b - 5, 4 * c - 21, 2 * d + 7};
         at.g = {8 - a * a - b * b - c * c - d * d - a + b - c + d,
                 10 - a * a - 2 * b * b - c * c - 2 * d * d + a + d,
                 5 - 2 * a * a - b * b - c * c - 2 * a + b + d};
         at.dg = {{-2 * a - 1, -2 * a + 1, -4 * a - 2},
                  {-2 * b + 1, -4 * b, -2 * b + 1},
                  {-2 * c - 1, -2 * c, -2 * c},
                  {-2 * d + 1, -4 * d + 1, 1}};
       },
       {0, 1, 2, -1},
       -44},
      {"an equality, an inequality and a bound",
       {{1, 5, 5, 1}, {1, 1, 1, 1}, {5, 5, 5, 5}, 2, 1},
       [](Iterate& at) {
         const double a = at.x[0], b = at.x[1], c = at.x[2], d = at.x[3];
         at.f = a * d * (a + b + c) + c;
         at.df = {d * (2 * a + b + c), a * d, a * d + 1, a * (a + b + c)};
         at.g = {a * a + b * b + c * c + d * d - 40, a * b * c * d - 25};
         at.dg = {{2 * a, b * c * d}, {2 * b, a * c * d}, {2 * c, a * b * d}, {2 * d, a * b * c}};
       },
       {1, 4.742999637, 3.821149984, 1.379408293},
       17.0140173},
      {"trial points where a logarithm is undefined",
       {{0.007, 0.007}, {-25, -25}, {25, 25}, 1, 1},
       [](Iterate& at) {
         const double a = at.x[0], b = at.x[1];
         at.f = a * a + b * b;
         at.df = {2 * a, 2 * b};
         at.g = {3 + std::log(1 - a / 2) + 0.1 * b};
         at.dg = {{-0.5 / (1 - a / 2)}, {0.1}};
       },
       {1.900236918, -0.018957349},
       1.900331478 * 1.900331478},
      {"the joint design point of two events",
       unbounded({0.007, 0.007}, 2, 0),
       [](Iterate& at) {
         const double a = at.x[0], b = at.x[1];
         at.f = (a * a + b * b) / 2;
         at.df = {a, b};
         at.g = {a + 0.2 * b * b - 3, 1 - 2 * a - b};
         at.dg = {{1, -2}, {0.4 * b, -1}};
       },
       {1.75, -2.5},
       3.05163890 * 3.05163890 / 2},
      {"as many active constraints as variables",
       {std::vector<double>(30, 0), std::vector<double>(30, -infinite),
        std::vector<double>(30, 0.47), 1, 1},
       [](Iterate& at) {
         at.f = DDOT(at.x, at.x);
         at.g[0] = -0.999 * 0.47 * 60;
         for (int i = 0; i < 30; ++i) {
           const double a = 1 + 2 * i / 29.0;
           at.df[i] = 2 * at.x[i];
           at.g[0] += a * at.x[i];
           at.dg(i, 0) = a;
         }
       },
       [] {
         std::vector<double> x(30, 0.47);
         x[0] -= 0.001 * 0.47 * 60;
         return x;
       }(),
       29 * 0.47 * 0.47 + 0.4418 * 0.4418},
  };
}

inline void expectKnownSolutions(Optimiser& search) {
  for (const KnownProblem& known : knownProblems()) {
    SCOPED_TRACE(known.name);
    ASSERT_EQ(solve(search, known.bounds, known.evaluate), Status::Ok);
    ASSERT_EQ(search.summary().end, OptimiserEnd::Converged);
    EXPECT_NEAR(search.iterate().f, known.f, 1e-6);
    for (std::size_t i = 0; i < known.solution.size(); ++i)
      EXPECT_NEAR(search.iterate().x[i], known.solution[i], 1e-5) << i;
  }
}

// The point of a curved surface nearest to the origin, in any units: a limit state of `n` variables
// with its design point at the distance |beta|.
struct RandomLimitState {
  std::vector<double> normal;
  double beta, curvature, units;

  RandomLimitState(std::mt19937& generator, int n, double largestExponent) : normal(n) {
    std::normal_distribution<double> gauss;
    std::uniform_real_distribution<double> uniform(-1, 1);
    for (double& a : normal) a = gauss(generator);
    DSCAL(1 / DNRM2(normal), normal);
    beta = 8 * uniform(generator);
    curvature = 0.7 * uniform(generator) / std::max(1.0, std::abs(beta));
    units = std::pow(10.0, largestExponent * uniform(generator)) * (generator() % 2 == 0 ? 1 : -1);
  }

  BoundedProblem problem() const {
    const std::size_t n = normal.size();
    const double start = 0.01 / std::sqrt(static_cast<double>(n));
    return {std::vector<double>(n, start), std::vector<double>(n, -25), std::vector<double>(n, 25),
            1, 1};
  }

  void operator()(Iterate& at) const {
    const double along = DDOT(normal, at.x), square = DDOT(at.x, at.x);
    at.f = square / 2;
    at.df = at.x;
    at.g[0] = units * (beta - along + curvature / 2 * (square - along * along));
    for (std::size_t i = 0; i < at.x.size(); ++i) {
      at.dg(static_cast<int>(i), 0) =
          units * (-normal[i] + curvature * (at.x[i] - along * normal[i]));
    }
  }
};

// Limit states of 1 to 100 variables in units from 1e-12 to 1e12, with the usual accuracy of an
// analysis and with a high one.
inline void expectDesignPoints(Optimiser& usual, Optimiser& exact) {
  std::mt19937 generator(randomSeed(11));
  for (int round = 0; round < 1500; ++round) {
    const int n = 1 + static_cast<int>(generator() % (round % 20 == 0 ? 100 : 10));
    const RandomLimitState state(generator, n, 12);
    for (Optimiser* search : {&usual, &exact}) {
      ASSERT_EQ(solve(*search, state.problem(), state), Status::Ok);
      ASSERT_EQ(search->summary().end, OptimiserEnd::Converged) << round;
      EXPECT_NEAR(DNRM2(search->iterate().x), std::abs(state.beta), search == &exact ? 1e-6 : 1e-3)
          << round;
    }
  }
}

}  // namespace korvelt
