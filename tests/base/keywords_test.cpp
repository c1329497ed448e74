#include "base/keywords.h"

#include <gtest/gtest.h>

namespace korvelt {
namespace {

TEST(Keywords, Abbreviations) {
  const struct {
    const char *keyword, *given;
    Match match;
  } cases[] = {
      {"PLOT-TYPE", "p-t", Match::Abbreviated},
      {"PLOT-TYPE", "Plot-Type", Match::Exact},
      {"PLOT-TYPE", "-t", Match::None},
      {"PLOT-TYPE", "PLOT-TYPES", Match::None},
      {"PLOT-TYPE", "P-T-X", Match::None},
      {"Plot type-x", "P-x", Match::None},
      {"EXIT", "ex", Match::None},
      {"EXIT", "exit", Match::Exact},
      {"PLOT", "", Match::None},
  };
  for (const auto& c : cases) EXPECT_EQ(CsAbbrev(c.keyword, c.given), c.match) << c.given;
}

TEST(Keywords, LookUpInLists) {
  EXPECT_EQ(CsArrAbbrev({"PRINT", "PLOT", "PRINTER"}, "print"), 0);
  EXPECT_EQ(CsArrAbbrev({"PRINT", "PLOT", "PRINTER"}, "PRI"), -1);
  EXPECT_EQ(CsArrAbbrev({"PRINT", "PLOT", "PRINTER"}, "PL"), 1);
  EXPECT_EQ(CsArrAbbrev({"PRINT", "PLOT"}, "X"), -2);
  EXPECT_EQ(CsArrAbbrev({"PRINT", "Print"}, "print"), -1);

  const struct {
    const char* given;
    int place;
  } names[] = {{"W1", noMatch},       {"W10", 0},    {"W10-", 1},         {"W1-S", noMatch},
               {"W10-S", 1},          {"A", 2},      {"A1", noMatch},     {"A12", 2},
               {"w", ambiguousMatch}, {"A12B-L", 2}, {"A12B3-L", noMatch}};
  for (const auto& each : names)
    EXPECT_EQ(abbreviatedName({"W10", "W10-SNFail", "A12B34-Life"}, each.given), each.place)
        << each.given;

  constexpr std::string_view keywords[] = {"PRINT", "PLOT", "PLOT-TYPE"};
  EXPECT_EQ(CSABBR("P", keywords), -3);
  EXPECT_EQ(CSABBR("pr", keywords), 1);
  EXPECT_EQ(CSABBR("PLOT", keywords), 2);
  EXPECT_EQ(CSABBR("P-T", keywords), 3);
  EXPECT_EQ(CSABBR("PRINTER", keywords), 1);
  EXPECT_EQ(CSABBR("X", keywords), 0);
  EXPECT_EQ(CSABBR("", keywords), 0);
}

TEST(Keywords, Patterns) {
  const struct {
    const char *pattern, *text;
    bool match;
  } cases[] = {
      {"*", "", true},       {"&", "", false},         {"a*C", "Abc", true},   {"*&", "abc", true},
      {"A*&", "ABCD", true}, {"A&C*", "ABCABC", true}, {"*b*d", "abcd", true}, {"*b", "abc", false},
      {"", "", true},        {"", "a", false},         {"a**", "a", true},
  };
  for (const auto& c : cases) EXPECT_EQ(CsWildMatch(c.pattern, c.text), c.match) << c.pattern;
  EXPECT_FALSE(CsWildMatch("a*", "Abc", Case::Exact));
  EXPECT_TRUE(CsMatch("PLOT-TYPE", "*type"));
  EXPECT_TRUE(CsMatch("PLOT-TYPE", "pl"));

  std::string stars;
  for (int i = 0; i < 50; ++i) stars += "*a";
  EXPECT_FALSE(CsWildMatch(stars + "b", std::string(2000, 'a')));  // at once, not after years
}

}  // namespace
}  // namespace korvelt
