#include "distributions/presentation.h"

#include <gtest/gtest.h>

#include <cmath>

namespace korvelt {
namespace {

struct PresentationCase {
  const char* option;
  double value, deviation, level;
  bool possible;
  double first, second;
};

TEST(Presentation, ShowsResultsAsTheUserAsks) {
  const PresentationCase cases[] = {
      {"prob", 3, 0, 0, true, 1.3498980316301e-3, 7},
      {"BETA", 0.5, 0, 0, true, 0, 7},
      {"BETA", 0, 0, 0, false, 0, 7},
      {"CoV Prob", 0.01, 0.002, 0, true, 0.2, 7},
      {"LOG10(P)", 1e-5, 0, 0, true, -5, 7},
      {"LOG10(P)", 0, 0, 0, false, 7, 7},
      {"CONF", 10, 1, 95, true, 8.040036015, 11.959963985},
      {"CONF", 10, 1, 100, false, 7, 7},
      {"CONF PROB", 0.01, 0.01, 90, true, 0, 0.026448536},
      {"CONF BETA", 0.01, 0.01, 90, true, 1.9358, 1.1e10},
  };
  for (const PresentationCase& c : cases) {
    SCOPED_TRACE(testing::Message() << c.option << " " << c.value);
    double first = 7;
    double second = 7;
    EXPECT_EQ(DISTRA(c.value, c.deviation, c.level, c.option, first, second), c.possible);
    EXPECT_NEAR(first, c.first, 1e-4 * std::abs(c.first));
    EXPECT_NEAR(second, c.second, 1e-4 * std::abs(c.second));
  }
}

}  // namespace
}  // namespace korvelt
