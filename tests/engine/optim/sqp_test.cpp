#include "engine/optim/sqp.h"

#include "engine/optim/test_problems.h"

using namespace korvelt;

TEST(Sqp, findsKnownSolutions) {
  for (int mostPlain : {100, 0}) {  // the matrix itself, and its factors
    Sqp search({.accuracy = 1e-10, .maxIterations = 100, .mostPlain = mostPlain});
    for (const KnownProblem& known : knownProblems()) {
      SCOPED_TRACE(known.name);
      ASSERT_EQ(solve(search, known.bounds, known.evaluate), Status::Ok);
      ASSERT_EQ(search.summary().end, OptimiserEnd::Converged);
      EXPECT_NEAR(search.iterate().f, known.f, 1e-6);
      for (std::size_t i = 0; i < known.solution.size(); ++i) {
        EXPECT_NEAR(search.iterate().x[i], known.solution[i], 1e-5) << i;
      }
    }
  }
}
