#include "ui/tokens/tokens.h"

#include <gtest/gtest.h>

#include "support/shown_messages.h"
#include "ui/expressions/typed_line.h"
#include "ui/tokens/quote_token.h"

namespace korvelt {
namespace {

std::vector<Token> tokensOf(std::string_view line) {
  QuTokenLine(line);
  std::vector<Token> tokens;
  while (auto token = QuTokenNext()) tokens.push_back(*token);
  return tokens;
}

TEST(Tokens, AreCutFromALine) {
  using enum TokenKind;
  const struct {
    const char* line;
    std::vector<std::pair<TokenKind, const char*>> tokens;
  } cases[] = {
      {"  \n", {}},
      {"DE-PO 'it''s' -7 1.5D-3 a/b.c",
       {{Name, "DE-PO"}, {Quoted, "it's"}, {Integer, "-7"}, {Real, "1.5D-3"}, {Word, "a/b.c"}}},
      {"(a b))", {{Open, "("}, {Name, "a"}, {Name, "b"}, {Close, ")"}, {Close, ")"}}},
      {"loop End .. <<< : ;",
       {{Loop, "loop"},
        {EndLoop, "End"},
        {Abort, ".."},
        {BackToLoop, "<<<"},
        {Default, ""},
        {Defaults, ""}}},
      {"? ab? ?ab ?? ab?? -? @? @..",
       {{Help, ""},
        {Help, "ab"},
        {Help, "ab"},
        {ExtendedHelp, ""},
        {ExtendedHelp, "ab"},
        {ShowInput, "-?"},
        {ShowFiles, "@?"},
        {CloseFile, "@.."}}},
      {"#PRINT @'my file' 3 %rest 'of",
       {{Insert, "#"},
        {Name, "PRINT"},
        {CommandFile, "@"},
        {Quoted, "my file"},
        {Integer, "3"},
        {Comment, "rest 'of"}}},
  };
  for (const auto& each : cases) {
    const std::vector<Token> tokens = tokensOf(each.line);
    ASSERT_EQ(tokens.size(), each.tokens.size()) << each.line;
    for (std::size_t i = 0; i < tokens.size(); ++i) {
      EXPECT_EQ(tokens[i].kind, each.tokens[i].first) << each.line << ": " << i;
      EXPECT_EQ(tokens[i].text, each.tokens[i].second) << each.line << ": " << i;
    }
  }
}

TEST(Tokens, AMissingQuoteIsAdded) {
  const ShownMessages shown;
  const std::vector<Token> tokens = tokensOf("a 'b ''c\n");
  ASSERT_EQ(tokens.size(), 2u);
  EXPECT_EQ(tokens[1].text, "b 'c");
  EXPECT_EQ(tokens[1].journal, "'b ''c'");
  EXPECT_EQ(shown.at(0).text, "Warning: Added missing ' at end of: 'b ''c\n");
}

TEST(QuoteToken, GivesEveryValueBack) {
  for (const char* value :
       {"a",  "12",   "1E5", "beam.MOD", "a'b",       "x*y&", "-",     "END",   "loop",     "<<<",
        "..", "x..y", "'x'", "'",        "a'b c",     "a b",  "(",     "a)",    "?",        "x?",
        "#a", "$x$",  "!rm", ";",        "C:\\run\\", "50%",  "@file", " lead", "\xc3\xa9", "x;"}) {
    for (const std::string& quoted : {quoteToken(value), quoteAlways(value)}) {
      const std::vector<Token> tokens = tokensOf(quoted);
      ASSERT_EQ(tokens.size(), 1u) << quoted;
      EXPECT_EQ(tokens[0].text, value) << quoted;
      EXPECT_TRUE(isWord(tokens[0].kind)) << quoted;
      EXPECT_NE(quoted.back(), '\\');
    }
  }
  EXPECT_EQ(quoteToken("plain-word"), "plain-word");
  EXPECT_EQ(quoteToken("a'b c"), "'a''b c'");
  EXPECT_EQ(quoteToken(""), "' '");
  EXPECT_EQ(quoteToken("two\nlines"), "'two lines'");
}

}  // namespace
}  // namespace korvelt
