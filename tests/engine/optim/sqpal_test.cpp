#include "engine/optim/sqpal.h"

#include "engine/optim/test_problems.h"
#include "support/random_trials.h"

using namespace korvelt;

TEST(Sqpal, FindsKnownSolutions) {
  Sqpal search({.accuracy = 1e-10, .violation = 1e-9, .maxIterations = 100});
  expectKnownSolutions(search);
}

TEST(Sqpal, FindsDesignPointsInAllUnits) {
  Sqpal usual({.accuracy = 0.0025, .violation = 0.05, .maxStep = 5});
  Sqpal exact({.accuracy = 1e-8, .violation = 1e-4, .maxStep = 5});
  expectDesignPoints(usual, exact);
}

TEST(Sqpal, GivesMultipliersAndActiveConstraints) {
  Sqpal search({.accuracy = 1e-10, .violation = 1e-9});
  const KnownProblem known = knownProblems().front();
  ASSERT_EQ(solve(search, known.bounds, known.evaluate), Status::Ok);
  EXPECT_NEAR(search.summary().multipliers[0], 1, 1e-4);
  EXPECT_NEAR(search.summary().multipliers[1], 0, 1e-4);
  EXPECT_NEAR(search.summary().multipliers[2], 2, 1e-4);
  EXPECT_EQ(search.summary().activeConstraints, (std::vector<int>{0, 2}));

  // The same when the search starts at its solution.
  BoundedProblem solved = known.bounds;
  solved.start = known.solution;
  ASSERT_EQ(solve(search, solved, known.evaluate), Status::Ok);
  EXPECT_EQ(search.summary().iterations, 1);
  EXPECT_EQ(search.summary().activeConstraints, (std::vector<int>{0, 2}));
}

// Components of a system: the nearest point that meets several inequalities, some of them no
// matter.
TEST(Sqpal, MeetsTheConditionsOfAMinimum) {
  std::mt19937 generator(randomSeed(12));
  std::normal_distribution<double> normal;
  Sqpal search({.accuracy = 1e-8, .violation = 1e-7, .maxIterations = 100, .maxStep = 5});
  int unsolved = 0;
  for (int round = 0; round < 1000; ++round) {
    const int n = 2 + static_cast<int>(generator() % 30);
    const int m = 1 + static_cast<int>(generator() % std::min(n, 8));
    std::vector<RandomLimitState> states;
    for (int j = 0; j < m; ++j) {
      states.emplace_back(generator, n, 6);
      states.back().curvature /= 20;  // so that they have common points
    }
    BoundedProblem problem = states.front().problem();
    problem.constraints = m;
    problem.equalities = 0;
    const auto evaluate = [&](Iterate& at) {
      Iterate one = at;
      for (int j = 0; j < m; ++j) {
        states[j](one);
        at.g[j] = one.g[0];
        std::copy(one.dg.column(0).begin(), one.dg.column(0).end(), at.dg.column(j).begin());
      }
      at.f = one.f;
      at.df = one.df;
    };
    ASSERT_EQ(solve(search, problem, evaluate), Status::Ok);
    if (search.summary().end != OptimiserEnd::Converged) {
      ++unsolved;
      continue;
    }
    Iterate at = search.iterate();
    evaluate(at);
    const std::vector<double>& multipliers = search.summary().multipliers;
    std::vector<double> slope = at.df;
    for (int j = 0; j < m; ++j) {
      const double units = std::abs(states[j].units);
      EXPECT_GE(multipliers[j], 0) << round;
      EXPECT_GT(at.g[j] / units, -1e-6) << round;
      EXPECT_LT(std::abs(multipliers[j] * at.g[j]), 1e-6) << round;
      DAXPY(-multipliers[j], at.dg.column(j), slope);
    }
    for (int i = 0; i < n; ++i) slope[i] -= multipliers[m + i] - multipliers[m + n + i];
    EXPECT_LT(DNRM2(slope), 1e-3) << round;
  }
  EXPECT_LT(unsolved, 10);  // there are surfaces without common points
}

TEST(Sqpal, NeverCallsAFailureASolution) {
  std::mt19937 generator(13);
  const RandomLimitState state(generator, 3, 0);
  BoundedProblem impossible = state.problem();
  impossible.constraints = 2;
  impossible.equalities = 2;
  struct Case {
    const char* name;
    SqpalOptions options;
    BoundedProblem problem;
    std::function<void(Iterate&)> evaluate;
    OptimiserEnd end;
  };
  const auto spoilt = [&](int from, double value) {
    return [&state, from, value, calls = 0](Iterate& at) mutable {
      state(at);
      if (++calls >= from) at.g[0] = value;
    };
  };
  const Case cases[] = {
      {"too few iterations",
       {.accuracy = 1e-12, .maxIterations = 1},
       state.problem(),
       state,
       OptimiserEnd::IterationLimit},
      {"no trial points", {.maxTrials = 1}, state.problem(), state, OptimiserEnd::LineSearchLimit},
      {"no value at the start",
       {},
       state.problem(),
       spoilt(1, std::nan("")),
       OptimiserEnd::EvaluationFailed},
      {"no value anywhere else",
       {},
       state.problem(),
       spoilt(2, INFINITY),
       OptimiserEnd::LineSearchLimit},
      {"a surface that does not exist",
       {},
       state.problem(),
       [](Iterate& at) {
         at.f = DDOT(at.x, at.x);
         for (int i = 0; i < 3; ++i) at.df[i] = at.dg(i, 0) = 2 * at.x[i];
         at.g[0] = 1 + at.f;
       },
       OptimiserEnd::NoDescent},
      {"contradicting constraints",
       {},
       impossible,
       [&](Iterate& at) {
         state(at);
         at.g[1] = at.g[0] + 1;
         std::copy_n(at.dg.column(0).begin(), 3, at.dg.column(1).begin());
       },
       OptimiserEnd::InconsistentConstraints},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.name);
    Sqpal search(c.options);
    EXPECT_EQ(solve(search, c.problem, c.evaluate), Status::Ok);
    EXPECT_EQ(search.summary().end, c.end);
  }

  Sqpal search;
  int calls = 0;
  search.start(state.problem());
  EXPECT_EQ(minimise(search,
                     [&](Request, Iterate& at) {
                       state(at);
                       return ++calls == 3 ? Status::Interrupted : Status::Ok;
                     }),
            Status::Interrupted);
  EXPECT_EQ(calls, 3);
}

// The functions have no value at the first trial of any step, and f falls for ever.
TEST(Sqpal, EndsWhenEveryStepIsCutShort) {
  Sqpal search({.maxIterations = 400});
  search.start({{0, 0}, {-INFINITY, -INFINITY}, {INFINITY, INFINITY}, 1, 1});
  bool isFirstTrial = false;
  const Status status = minimise(search, [&](Request request, Iterate& at) {
    const bool hasValue = request != Request::Values || !isFirstTrial;
    isFirstTrial = request == Request::Iteration;
    if (isFirstTrial) return Status::Ok;
    at.f = -at.x[0];
    at.df = {-1, 0};
    at.g = {at.x[1]};
    at.dg = {{0}, {1}};
    return hasValue ? Status::Ok : Status::Failed;
  });
  EXPECT_EQ(status, Status::Ok);
  EXPECT_EQ(search.summary().end, OptimiserEnd::IterationLimit);
}

// As distributions are fitted: a likelihood that ends at the bounds, far from quadratic.
TEST(Sqpal, MinimisesAlongDirections) {
  const std::vector<double> data{0.3, 0.9, 1.4, 1.7, 2.2, 2.6, 3.9, 5.1};
  const auto weibull = [&](Iterate& at) {  // minus the log-likelihood of scale and shape
    const double scale = at.x[0], shape = at.x[1];
    at.f = 0;
    at.df = {0, 0};
    for (double value : data) {
      const double logarithm = std::log(value / scale), power = std::pow(value / scale, shape);
      at.f -= std::log(shape / value) + shape * logarithm - power;
      at.df[0] += shape / scale * (1 - power);
      at.df[1] -= 1 / shape + logarithm * (1 - power);
    }
  };
  Sqpal search({.accuracy = 1e-10,
                .violation = 1e-3,
                .maxIterations = 25,
                .maxTrials = 40,
                .maxStep = 4,
                .minimisesAlong = true});
  for (const std::vector<double>& start :
       {std::vector<double>{1, 1}, std::vector<double>{10, 0.3}, std::vector<double>{0.5, 4}}) {
    ASSERT_EQ(solve(search, {start, {1e-3, 1e-3}, {100, 100}}, weibull), Status::Ok);
    ASSERT_EQ(search.summary().end, OptimiserEnd::Converged) << start[0];
    Iterate at = search.iterate();
    weibull(at);
    EXPECT_LT(DNRM2(at.df), 1e-4);
  }
  // The maximum lies beyond a bound.
  ASSERT_EQ(solve(search, {{1, 1}, {1e-3, 1e-3}, {2, 100}}, weibull), Status::Ok);
  EXPECT_EQ(search.summary().end, OptimiserEnd::Converged);
  EXPECT_EQ(search.iterate().x[0], 2);
}
