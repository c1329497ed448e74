#include "enginedesk/dialogs/dialog_parts.h"

#include <gtest/gtest.h>

#include "support/shown_messages.h"

namespace korvelt {
namespace {

// The words that a name is told to resemble, in order.
std::string resembled(std::string_view name) {
  ShownMessages shown;
  const bool warned = CBRSWD(name);
  std::string words;
  const std::string text = shown.text();
  constexpr std::string_view mark = "reserved word: ";
  for (std::size_t at = 0; (at = text.find(mark, at)) != text.npos;) {
    at += mark.size();
    words += text.substr(at, text.find('\n', at) - at) + " ";
  }
  EXPECT_EQ(warned, !words.empty()) << name;
  return words;
}

TEST(ReservedWords, AreMatchedAsCommandsAre) {
  struct Case {
    std::string_view name, words;
  };
  for (const auto& [name, words] :
       {Case{"INC", "INCLUDE "}, Case{"Include", "INCLUDE "}, Case{"IN", "INCLUDE INSERT-BEFORE "},
        Case{"O", "ONLY OVERWRITE "}, Case{"LISTING", "LIST "}, Case{"INS-BEF", "INSERT-BEFORE "},
        Case{"loop", "LOOP "}, Case{"LOOPS", ""}, Case{"INSERT_B", ""}, Case{" ", ""}})
    EXPECT_EQ(resembled(name), words) << name;
}

}  // namespace
}  // namespace korvelt
