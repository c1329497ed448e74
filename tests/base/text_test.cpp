#include "base/text.h"

#include <gtest/gtest.h>

#include "base/text_list.h"

namespace korvelt {
namespace {

using Strings = std::vector<std::string>;

TEST(Text, FieldsAreCutAndPaddedAtTheBorder) {
  EXPECT_EQ(trimEnd(std::string_view("AB \0 ", 5)), "AB");
  EXPECT_EQ(trimEnd("   "), "");
  EXPECT_EQ(padded("ABCDE", 3), "ABC");
  EXPECT_EQ(padded("AB", 4), "AB  ");
}

TEST(Text, Editing) {
  const struct {
    const char* text;
    Edit mode;
    int width;
    const char* edited;
  } cases[] = {
      {"AB", Edit::Centre, 10, "    AB"},
      {" ABC", Edit::Centre, 10, "   ABC"},
      {"ABC", Edit::CentreSpareLeft, 10, "    ABC"},
      {"AB", Edit::CentreSpareLeft, 2, "AB"},
      {"ABCDE", Edit::Centre, 3, "ABC"},
      {"AB", Edit::Right, 4, "  AB"},
      {"  A B", Edit::Left, 0, "A B"},
      {"   ", Edit::Centre, 4, "  "},
      {"HELLO WORLD", Edit::Initial, 0, "Hello World"},
      {"Hello WORLD", Edit::Initial, 0, "Hello WORLD"},
      {" A B ", Edit::BlanksToHyphens, 0, " A-B"},
      {" -A-B-", Edit::HyphensToBlanks, 0, " -A B-"},
  };
  for (const auto& c : cases) EXPECT_EQ(CSEDIT(c.text, c.mode, c.width), c.edited) << c.text;

  std::string line = "N ";
  CSADDI(line, 1, -3);
  CSADDD(line, 0, 2.5);
  CSADDT(line, 2, "kN");
  EXPECT_EQ(line, "N -32.5  kN");
}

TEST(Text, PiecesBetweenDelimiters) {
  std::string piece;
  EXPECT_TRUE(CSTOKN(",A,,B", 2, ",", piece));
  EXPECT_EQ(piece, "B");
  EXPECT_FALSE(CSTOKN("A,,B", 3, ",", piece));
  EXPECT_FALSE(CSTOKN("A,", 2, ",", piece));
  EXPECT_TRUE(CSTOKN("a::b:c", 2, "::", piece));
  EXPECT_EQ(piece, "b:c");
}

TEST(Text, QuotedTextsReadBackWhole) {
  for (const std::string text : {"it's", "'", "''a", "'a' or 'b'", "a b", "a'"}) {
    const std::string quoted = CsQuote(text);
    std::size_t position = 0;
    std::string back;
    ASSERT_TRUE(CsUnquote(quoted, '\'', position, back)) << quoted;
    EXPECT_EQ(back, text);
    EXPECT_EQ(position, quoted.size());
  }
  EXPECT_EQ(CsQuote(""), "' '");
  EXPECT_EQ(CsQuote("'a b'"), "'a b'");
  EXPECT_EQ(CsQuoteBl("it's"), "it's");
  EXPECT_EQ(CsQuoteBl("a b"), "'a b'");
  EXPECT_EQ(CsQuoteBl("'"), "''''");

  std::string text = "before";
  std::size_t position = 2;
  EXPECT_FALSE(CsUnquote("x 'open", '\'', position, text));
  EXPECT_EQ(position, 2U);
  EXPECT_EQ(text, "before");
  EXPECT_TRUE(CsUnquote("x '' y", '\'', position, text));
  EXPECT_EQ(text, " ");
  EXPECT_EQ(position, 4U);
}

TEST(Text, NaturalOrderOfNames) {
  EXPECT_EQ(CsCompNat("A2", "A10"), -1);
  EXPECT_EQ(CsCompNat("a10", "A10"), 0);
  EXPECT_EQ(CsCompNat("AB", "ABC"), -1);
  EXPECT_EQ(CsCompNat("10", "9"), 1);
  EXPECT_EQ(CsCompNat("", "A"), -1);
  Strings names = {"J10", "j2", "B1", "J1", "A", "J100", "B"};
  CsSortNat(names);
  EXPECT_EQ(names, (Strings{"A", "B", "B1", "J1", "j2", "J10", "J100"}));
  Strings circle = {"A1B", "A10", "A2", "A1B", "A10", "A2"};
  CsSortNat(circle);  // A2 < A10 < A1B < A2: any result will do
  EXPECT_EQ(circle.size(), 6U);
}

TEST(Text, CaseIsIgnored) {
  EXPECT_TRUE(CsEqualNc("Plot", "pLOT"));
  EXPECT_FALSE(CsEqualNc("Plot", "Plots"));
  EXPECT_EQ(CsFindNc("tyP", "plot-type"), 5U);
  EXPECT_EQ(CsFindNc("x", "plot-type"), std::string::npos);
}

TEST(TextList, Lookups) {
  const Strings list = {"Alpha", "beta", "BETA", "1.50", "1,5", "15e-1"};
  EXPECT_EQ(CsArrFind("BETA", list), 2);
  EXPECT_EQ(CsArrFindNc("BETA", list), 1);
  EXPECT_EQ(CsArrFind("gamma", list), -1);
  EXPECT_EQ(CsLstSearch(list, "ET"), 1);
  EXPECT_EQ(CsLstSearch(list, "ET", Case::Exact), 2);
  EXPECT_EQ(CsArrWild("&*t*", list), (std::vector<int>{1, 2}));
  EXPECT_EQ(CsArrEqDbl("1.5", list), (std::vector<int>{3, 5}));
  EXPECT_EQ(CsArrEqReal("x", list), std::vector<int>());
  EXPECT_EQ(CsArrMaxLen(list), 5);

  Strings names = {"A"};
  EXPECT_FALSE(CsLstAddU(names, "a", Case::Ignore));
  EXPECT_TRUE(CsLstAddU(names, "a", Case::Exact));
  EXPECT_TRUE(CsLstRemove(names, "A", Case::Exact));
  EXPECT_EQ(names, Strings{"a"});
}

TEST(TextList, Columns) {
  constexpr int widths[] = {3, 3};
  EXPECT_EQ(CsSplitCols("abcde", widths, 1), (Strings{"abc", "e"}));
  EXPECT_EQ(CsJoinCols({"a", "long"}, widths, 1), "a   lon");
}

}  // namespace
}  // namespace korvelt
