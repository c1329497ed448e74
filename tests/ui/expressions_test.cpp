#include "ui/expressions/expressions.h"

#include <gtest/gtest.h>

#include <cmath>

#include "support/shown_messages.h"
#include "ui/tokens/tokens.h"

namespace korvelt {
namespace {

class Expressions : public testing::Test {
 protected:
  // The tokens that the text leaves, or what it said.
  std::string run(std::string_view text) {
    shown_.clear();
    QuTokenClear();
    const bool done = QuProgRun(text);
    std::string result;
    while (const auto token = QuTokenNext()) result += (result.empty() ? "" : " ") + token->text;
    result += shown_.text();
    EXPECT_EQ(done, shown_.empty() || shown_.back().kind != MessageKind::Error) << text;
    return result;
  }

  ShownMessages shown_;
};

TEST_F(Expressions, AreComputed) {
  const struct {
    const char* text;
    const char* result;
  } cases[] = {
      {"4/2", "2"},
      {"2.111**3", "9.407293631"},
      {"-2**2", "-4"},
      {"(-2)**2", "4"},
      {"2**3**2", "512"},
      {"2**-1", "0.5"},
      {"-3*-2 - -1", "7"},
      {"1d2 + 1.5E+1 + .5 + 1.", "116.5"},
      {"3000000000", "3000000000.0"},
      {"1 2 (3)(4)", "1 2 3 4"},
      {"x = 3 x*x", "9"},
      {"X+1", "4"},
      {"? x", "  x = 3 is a variable\n"},
      {"show 1/3", "    0.3333333333\n"},
      {"show max", "  max(x1,x2,...) : the maximum of one or more values\n"},
      {"?", "  show  item    gives information on that item\n"},
      {"? nothing", "  nothing is undefined\n"},
      {"\"PRINT 'a b'\"", "PRINT a b"},
      {"max(1,4,3) MIN(2,1)", "4 1"},
      {"mod(-7,2) mod(1,0.1) frac(-1.25) int(-1.75)", "-1 0 0.75 -1"},
      {"irnd(0) stdnorminv(0.5)", "-1 0"},
      {"gamma(5) ingamma(3,0)", "24 2"},
      {"setseed(7) irnd(1000) irnd(1000) irnd(1000)", "957 759 318"},
      // Mistakes
      {"1 +", "syntax error\n"},
      {"2^3", "syntax error\n"},
      {"? 1 +", "syntax error\nshow  item    gives information on that item\n"},
      {"a = b = 1", "syntax error\n"},
      {"sin(*)", "syntax error\nIllegal argument in sin\n"},
      {"pi = 3", "pi is a constant\n"},
      {"sin = 1", "sin is a builtin function\n"},
      {"y + 1", "Cannot evaluate undefined variable y\n"},
      {"max()", "Illegal number of arguments:  max\n"},
      {"sqrt(-1)", "Illegal argument value: sqrt\n"},
      {"ingamma(1.5,-1)", "Illegal argument value: ingamma\n"},
      {"(-8)**0.5", "Illegal argument value: exponentiation\n"},
      {"gamma(0)", "Cannot calculate function: gamma\n"},
      {"1/0", "The expression has no finite value\n"},
      {"sqr(2)", "sqr is undefined\n"},
  };
  for (const auto& each : cases) EXPECT_EQ(run(each.text), each.result) << each.text;
}

TEST_F(Expressions, AMistakeAnywhereKeepsAllFromBeingDone) {
  run("z = 1 7 +");
  EXPECT_EQ(run("? z"), "  z is undefined\n");
  run("z = sqrt(-1)");
  EXPECT_EQ(run("? z"), "  z is undefined\n");
}

TEST_F(Expressions, FunctionsHaveTheirValues) {
  const struct {
    const char* text;
    double value;
  } cases[] = {
      {"((x+2)/(sin(0.55)-sin(0.40))-sin(x))*0 + x", std::log(10)},
      {"ingamma(1,1)", std::exp(-1)},
      {"ingamma(2.5,0.5)", 1.27957755865651},
      {"ingamma(3,-1)", std::exp(1)},  // 2! e (1 - 1 + 1/2)
      {"normaldens(1,1,2)", 0.5 / std::sqrt(2 * M_PI)},
      {"normaldist(3,1,2)", 0.8413447460685429},
      {"normalinv(0.975,10,2)", 13.919927969080},
      {"acos(-1)*deg", 180},
  };
  run("x = log(10)");
  for (const auto& each : cases)
    EXPECT_NEAR(std::stod(run(each.text)), each.value, 2e-9) << each.text;
}

TEST_F(Expressions, DeepNestingIsRefused) {
  EXPECT_EQ(run(std::string(900, '(') + "1" + std::string(900, ')')), "1");
  EXPECT_EQ(run(std::string(100000, '(')), "Stack overflow\nComputation is too complex\n");
}

}  // namespace
}  // namespace korvelt
