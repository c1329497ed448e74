#include "engine/optim/sqp.h"

#include "engine/engine_model.h"
#include "engine/optim/test_problems.h"

using namespace korvelt;

TEST(Sqp, FindsKnownSolutions) {
  for (int mostPlain : {100, 0}) {  // the matrix itself, and its factors
    Sqp search({.accuracy = 1e-10, .maxIterations = 100, .mostPlain = mostPlain});
    expectKnownSolutions(search);
  }
}

TEST(Sqp, FindsDesignPointsInAllUnits) {
  Sqp usual({.accuracy = 0.0025}), exact({.accuracy = 1e-9});
  expectDesignPoints(usual, exact);
}

// Linearised constraints that contradict one another, although the constraints don't.
TEST(Sqp, GetsAroundContradictions) {
  BoundedProblem problem{{0.01, 0.01}, {-25, -25}, {25, 25}, 2, 0};
  const auto evaluate = [](Iterate& at) {
    const double a = at.x[0], b = at.x[1];
    at.f = (a * a + b * b) / 2;
    at.df = {a, b};
    at.g = {a * a + b - 4, -b - 0.01 * a - 1};  // b > 4 near the origin, and b < -1
    at.dg = {{2 * a, -0.01}, {1, -1}};
  };
  for (bool relaxesAlways : {false, true}) {
    Sqp search({.accuracy = 1e-10, .maxIterations = 100, .relaxesAlways = relaxesAlways});
    ASSERT_EQ(solve(search, problem, evaluate), Status::Ok);
    ASSERT_EQ(search.summary().end, OptimiserEnd::Converged);
    EXPECT_NEAR(std::abs(search.iterate().x[0]), std::sqrt(5), 0.01);
    EXPECT_NEAR(search.iterate().x[1], -1, 0.03);
  }
}

TEST(Sqp, LearnsFromTheLastRun) {
  const KnownProblem known = knownProblems().front();
  Sqp search({.accuracy = 1e-8});
  ASSERT_EQ(solve(search, known.bounds, known.evaluate), Status::Ok);
  const int iterations = search.summary().iterations;
  BoundedProblem near = known.bounds;
  near.start = {0.1, 0.9, 2.1, -1.1};
  search.resume(near);
  ASSERT_EQ(solveStarted(search, known.evaluate), Status::Ok);
  EXPECT_EQ(search.summary().end, OptimiserEnd::Converged);
  EXPECT_NEAR(search.iterate().f, known.f, 1e-6);
  EXPECT_LT(search.summary().iterations, iterations);
}

TEST(Sqp, NeverCallsAFailureASolution) {
  std::mt19937 generator(23);
  const RandomLimitState state(generator, 3, 0);
  struct Case {
    const char* name;
    SqpOptions options;
    std::function<void(Iterate&)> evaluate;
  };
  const auto spoilt = [&](int from) {
    return [&state, from, calls = 0](Iterate& at) mutable {
      state(at);
      if (++calls >= from) at.g[0] = std::nan("");
    };
  };
  const auto nowhere = [](Iterate& at) {
    at.f = DDOT(at.x, at.x);
    for (int i = 0; i < 3; ++i) at.df[i] = at.dg(i, 0) = 2 * at.x[i];
    at.g[0] = 1 + at.f;
  };
  const Case cases[] = {
      {"too few iterations", {.accuracy = 1e-12, .maxIterations = 2}, state},
      {"no trial points", {.maxTrials = 1}, state},
      {"no value at the start", {}, spoilt(1)},
      {"no value anywhere else", {}, spoilt(2)},
      {"a surface that does not exist", {}, nowhere},
      {"the same, with restarts", {.restarts = true}, nowhere},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.name);
    Sqp search(c.options);
    EXPECT_EQ(solve(search, state.problem(), c.evaluate), Status::Ok);
    EXPECT_GT(search.summary().end, OptimiserEnd::Converged);
  }
}

namespace {

class SqpHistory : public EngineTest {
 protected:
  // The lines of a search for the point of a circle's tangent, without empty ones.
  std::string report(const SqpOptions& options) {
    RunHistory history({.stored = true});
    Sqp search(options, &history);
    const BoundedProblem problem{{0, 0}, {-25, -25}, {25, 25}, 1, 1};
    EXPECT_EQ(solve(search, problem,
                    [](Iterate& at) {
                      at.f = DDOT(at.x, at.x) / 2;
                      at.df = at.x;
                      at.g[0] = 2 - at.x[1];
                      at.dg = {{0}, {-1}};
                    }),
              Status::Ok);
    std::string text;
    for (const std::string& line : historyLines())
      if (!line.empty()) text += line + '\n';
    clearHistory();
    return text;
  }
};

}  // namespace

TEST_F(SqpHistory, TellsHowItWent) {
  EXPECT_EQ(report({}), "");

  const std::string table = report({.report = SqpReportLevel::Table});
  const std::string expected = R"(
  IT         F          SCV     NA  I    ALPHA    DELTA     DLAN      KT
  ---------------------------------------------------------------------------
     OBJECTIVE AND CONSTRAINT FUNCTIONS WILL BE SCALED
   1  0.00000000E+00  0.20E+01   1  0  0.00E+00  0.00E+00  0.20E+01  0.40E+01
   2  0.20000000E+01  0.00E+00   1  1  0.10E+01  0.00E+00  0.00E+00  0.00E+00
     * FINAL CONVERGENCE ANALYSIS
        OBJECTIVE FUNCTION VALUE:  F(X) =  2.00000000E+00
APPROXIMATION OF SOLUTION:  X =
     I    VALUE      I    VALUE
     1    0.0000     2    2.0000
)";
  EXPECT_NE(table.find(expected), std::string::npos) << table;

  const std::string details = report({.report = SqpReportLevel::Details});
  const std::size_t from = details.find("CONSTRAINTS: G(X)"),
                    to = details.find("     ITERATION   1");
  ASSERT_LT(from, to);
  EXPECT_EQ(details.substr(from, to - from), R"(CONSTRAINTS: G(X) =
     I    VALUE
     1   2.000D+00
        SUM OF CONSTRAINT VIOLATIONS:                    SCV =   2.0000E+00
        NUMBER OF ACTIVE CONSTRAINTS:                    NAC =   1
        KUHN-TUCKER OPTIMALITY CONDITION:                KTO =   4.0000E+00
        NORM OF LAGRANGIAN GRADIENT:                     NLG =   2.0000E+00
        PRODUCT OF SEARCH DIRECTION WITH BFGS-MATRIX:    DBD =   4.0000E+00
PENALTY PARAMETER:  R =
     I    VALUE        I    VALUE        I    VALUE        I    VALUE
     1   1.600D+00     2   1.000D-02     3   1.000D-02     4   1.000D-02
     5   1.000D-02
        PRODUCT LAGRANGIAN GRADIENT WITH SEARCH DIRECTION:  DLP =  -2.4000E+00
        LINE SEARCH SUCCESSFUL AFTER ONE STEP:  ALPHA = 1.
)");

  const std::string failure = report({.maxIterations = 1, .report = SqpReportLevel::End});
  EXPECT_NE(failure.find("\n      **MORE THAN MAXIT ITERATIONS\n     * FINAL"), std::string::npos);
}
