// What the journal keeps of typed commands repeats them.
#include <gtest/gtest.h>

#include <fstream>
#include <sstream>

#include "shown_messages.h"
#include "ui/dialogs/dialog_values.h"
#include "ui/items/named_lists.h"
#include "ui/journal/journal.h"
#include "ui/line/loop.h"
#include "ui/session.h"

namespace korvelt {
namespace {

std::string accepted;  // the values that the callback found

int act(std::string_view action) {
  if (!XSTEST(Inquiry::Acc, action)) return 0;
  accepted.append(action) += ":";
  for (const char* ident : {"Name", "File", "Remark", "To", "Model", "Other", "Unit"})
    if (std::string text; XSTEST(Inquiry::Txt, ident) && XSGTXT(ident, text) == 0)
      accepted += " " + text;
  if (std::vector<std::string> lines; XSTEST(Inquiry::Tvc, "Lines") && XSGTVC("Lines", lines) == 0)
    for (const std::string& line : lines) accepted += " |" + line;
  accepted += "\n";
  return 0;
}

int fillList(std::string_view action) {
  const std::vector<std::string> names{"12", "END", "A-B"};
  if (action == "Points+Fil") XSPTVC("Points", names);
  return 0;
}

std::string fileText(const std::string& path) {
  std::stringstream text;
  text << std::ifstream(path).rdbuf();
  return text.str();
}

// Without the comments, which hold dates.
std::vector<std::string> commandsOf(const std::string& path) {
  std::vector<std::string> lines;
  std::istringstream text(fileText(path));
  for (std::string line; std::getline(text, line);)
    if (!line.starts_with("%%")) lines.push_back(line);
  return lines;
}

// Gives the lines to the program and returns what the callback saw.
std::string run(const std::vector<std::string>& lines, const std::string& journal) {
  accepted.clear();
  EXPECT_TRUE(QuJnlOpen(journal, true));
  for (const std::string& line : lines) try {
      QuLineInput(line);
    } catch (const ProcessEnded&) {
      ADD_FAILURE() << "refused: " << line;
      break;
    }
  QuJnlFooter();
  return accepted;
}

TEST(Replay, OfTypedCommandsGivesTheSame) {
  const ShownMessages shown;
  AIRGCB("TESTACT", act);
  AIRGCB("TESTFILL", fillList);
  QuInit("Test", fileText(TEST_DATA_DIR "/every_item.txt"));
  ListFillAll();

  const std::vector<std::string> typed{
      "% a comment",
      "cr po End-1 : 1 : 'my file' : 'it''s (100%) @home; x..y \\'",
      "CREATE POINT 'loop' : 1 : '!ls' : ''''",
      "CREATE NOTE 'END' ( 'END' 'LOOP' ')' '?' 12 ) OF x",
      "CREATE NOTE 12 'one line' ON '<<<'",
      "CREATE CHOICE a-model ;",
      "CREATE LOOP CHOICE BIL 2 ME ;",
      "NOTE A # PRINT SUMMARY",
      "( a",
      "<<<",
      "POINT P1 ..",
      "PRINT VALUES F 3",
  };
  const std::string folder = testing::TempDir() + "replay_test_";
  const std::string first = run(typed, folder + "1.jnl");
  const std::vector<std::string> commands = commandsOf(folder + "1.jnl");
  EXPECT_EQ(commands.back(), "PRINT VALUES FIRST 3");
  EXPECT_EQ(run(commands, folder + "2.jnl"), first);
  EXPECT_EQ(commandsOf(folder + "2.jnl"), commands);
}

}  // namespace
}  // namespace korvelt
