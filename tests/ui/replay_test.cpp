// What the journal keeps of typed commands repeats them.
#include <gtest/gtest.h>

#include <map>
#include <sstream>

#include "base/text.h"
#include "base/value_buffers.h"
#include "support/places.h"
#include "support/shown_messages.h"
#include "support/temporary_folder.h"
#include "ui/activation/activation.h"
#include "ui/activation/named_lists.h"
#include "ui/dialogs/dialog_values.h"
#include "ui/items/item_queries.h"
#include "ui/journal/journal.h"
#include "ui/line/loop.h"
#include "ui/session.h"

namespace korvelt {
namespace {

std::string accepted;  // the values that the callback found

Answer act(std::string_view action) {
  if (!XSTEST(Inquiry::Acc, action)) return Answer::Done;
  accepted.append(action) += ":";
  for (const char* ident : {"Name", "File", "Remark", "To", "Model", "Other", "Unit"})
    if (std::string text; XSTEST(Inquiry::Txt, ident) && XSGTXT(ident, text))
      accepted += " " + text;
  if (std::vector<std::string> lines; XSTEST(Inquiry::Tvc, "Lines") && XSGTVC("Lines", lines))
    for (const std::string& line : lines) accepted += " |" + line;
  accepted += "\n";
  return Answer::Done;
}

Answer fillList(std::string_view action) {
  const std::vector<std::string> names{"12", "END", "A-B"};
  if (action == "Points+Fil") XSPTVC("Points", names);
  return Answer::Done;
}

// Without the comments, which hold dates.
std::vector<std::string> commandsOf(const std::string& path) {
  std::vector<std::string> lines;
  std::istringstream text(readFile(path));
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

TEST(ReplayOfTypedCommands, GivesTheSame) {
  const TemporaryFolder folder;  // of the journals
  const ShownMessages shown;
  AIRGCB("TESTACT", act);
  AIRGCB("TESTFILL", fillList);
  QuInit("Test", readFile(projectFile("tests/ui/every_item.txt")));
  ListFillAll();

  const std::vector<std::string> typed{
      "% a comment \\ ",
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
  const std::string first = run(typed, "first.jnl");
  const std::vector<std::string> commands = commandsOf("first.jnl");
  EXPECT_EQ(commands.back(), "PRINT VALUES FIRST 3");
  EXPECT_EQ(run(commands, "again.jnl"), first);
  EXPECT_EQ(commandsOf("again.jnl"), commands);
}

// ---- Every kind of item, with values that read like something else

const std::vector<std::string> texts{
    "END",   "loop",    "<<<",  "..",    "E",      "GROUP", "12",   "1E5",       "it's",
    "'x'",   "'",       "a)",   "(b",    "?",      "x??",   "-?",   "@f",        "!ls",
    "$1+1$", "% no",    "#",    "a;b:c", "a\\",    " lead", "a  b", "tab\there", "A*",
    "&",     "INCLUDE", "ONLY", ")",     "LINEAR", "\"q\"", "%%"};
const std::vector<std::string> names{"END", "LOOP", "E", "12", "1E5", "ONLY", "GROUP", "I"};

constexpr std::string_view everyItem = R"(
TEST:
DefineList "Name" Ident "Names" Type "Name" ActTxt "Names" CbkFil FILL
DefineList "Text" Ident "Texts" Type "Text" ActTxt "Texts" CbkFil FILL
MenuBar
{
  PullDownMenu "Make (all)?"
  {
    DialogBox "Everything" ActTxt "Every"
    {
      Name "Name" Ident "Name"
      Integer "Number" Ident "Number"
      Real "Real" Ident "Real"
      Double "Double" Ident "Double"
      Filename "File" Ident "File"
      Text "Text" Ident "Text" JnlNewline
      ListBox "Chosen" Ident "Chosen" List "Texts"
      TextEdit "Lines" Ident "Lines" AppDef
      ToggleButton "Switch" Ident "Switch"
      RadioBox "Model" Ident "Model"
      {
        RadioButton "Linear"
        RadioButton "Other" Transparent { Text "Model name" Ident "Other" }
      }
      OptionMenu "Unit" Ident "Unit"
      {
        OptionButton "Metre"
        OptionButton "End" { Real "In metres" Ident "Metres" }
      }
      MListBox "Names" Ident "ManyNames" List "Names" AppDef
      MListBox "Texts" Ident "ManyTexts" List "Texts" AppDef
      Matrix ("Table","Text","Number","Name") Ident ("TableText","TableNumber","TableName")
             Type ("Text","Double","Name") AppDef
      Matrix ("Column","Word") Ident "Column" AppDef
      PFListBox "Values" Ident "Values" AppDef CbkFil FILL ActTxt "+Values"
      FinalButtons CbkAcc ACT Action ("OK","Apply")
    }
    DialogBox "Objects" ActTxt "Objects"
    {
      Selection "Selected" Ident "Selected" CbkAcc ACT Action ("Clear","Include","Exclude","List")
        { MListBox "Object" Ident "Object" List "Names" AppDef }
    }
    DialogBox "One" ActTxt "One" Select
    {
      Text "First" Ident "First"
      Text "Last" Ident "Last"
      FinalButtons CbkAcc ACT Action "OK"
    }
    MenuButton "Summary" ActTxt "Sum" CbkAcc ACT
  }
  MenuButton "Short" ActTxt "Sum" CbkAcc ACT JnlReplace ("MAKE-(ALL)?","SUMMARY")
}
)";

std::string state;    // all that the callbacks have found
std::string lastOne;  // with Select a dialog is entered in several commands: the last one counts

template <class Value>
void describe(std::ostream& text, const Value& value) {
  text << '|' << value;
}
template <class Value>
void describe(std::ostream& text, const std::vector<Value>& values) {
  for (const Value& each : values) text << '|' << each;
}

Answer recordState(std::string_view action) {
  std::ostringstream text;
  text << "== " << action << '\n';
  const SelectedBuffer dialogValues("Quoran");
  std::map<std::string, const BufferEntry*> sorted;
  for (const BufferEntry& entry : BfEntries()) sorted[entry.key] = &entry;
  for (const auto& [key, entry] : sorted) {
    text << key;
    std::visit([&](const auto& value) { describe(text, value); }, entry->value);
    text << '\n';
  }
  if (action == "One+Acc")
    lastOne = text.str();
  else
    state += text.str();
  return Answer::Done;
}

Answer fillEverything(std::string_view action) {
  if (action == "Names+Fil") XSPTVC("Names", names);
  if (action == "Texts+Fil") XSPTVC("Texts", texts);
  if (action == "Every+Values+Fil") XSPTVC("Values", std::vector<std::string>{"a", "END", "c d"});
  return Answer::Done;
}

class Windows {
 public:
  explicit Windows(const char* dialog) {
    for (const auto& entry : topItem().firstChild()->children())
      if (entry->firstChild() && entry->firstChild()->name() == dialog)
        dialog_ = entry->firstChild();
    EXPECT_EQ(QuItemActivate(*dialog_, From::Window), Answer::Done);
  }

  void give(const char* ident, std::string_view value) {
    EXPECT_TRUE(item(ident).setValue(value)) << ident;
  }
  void give(const char* ident, const std::vector<std::string>& values) {
    XSPTVC(ident, values);
    item(ident).AiToItem();
  }
  void giveTable(const std::vector<std::string>& rows) {
    std::vector<double> numbers;
    for (std::size_t i = 0; i < rows.size(); ++i) numbers.push_back(static_cast<double>(i) / 4);
    XSPTVC("TableText", rows);
    XSPDVC("TableNumber", numbers);
    XSPTVC("TableName", std::vector<std::string>(rows.size(), "LOOP"));
    item("TableText").AiToItem();
  }
  void press(const char* label) {
    for (Item* each = dialog_->firstChild(); each; each = QuItemNextInDialog(*each))
      if (each->type == ItemType::PushButton && CsTrim(each->name()) == label) {
        EXPECT_EQ(QuItemActivate(*each, From::Window), Answer::Done);
        return;
      }
    ADD_FAILURE() << "no button " << label;
  }

 private:
  Item& item(const char* ident) { return *QuItemFindIdent(*dialog_, ident); }

  Item* dialog_ = nullptr;
};

void startSession(const char* journal) {
  QuInit("Test", everyItem);
  static auto& trees = *new std::vector<Root*>;  // the program never deletes its tree
  trees.push_back(&rootItem());
  ListFillAll();
  state.clear();
  EXPECT_TRUE(QuJnlOpen(journal, true));
}

void workInWindows() {
  for (std::size_t i = 0; i < texts.size(); ++i) {
    const std::string& text = texts[i];
    std::vector<std::string> some{text};
    if (i + 1 < texts.size()) some.push_back(texts[i + 1]);
    Windows window("Everything");
    window.give("Name", names[i % names.size()]);
    window.give("Number", std::to_string(i));
    window.give("Real", "0.1");
    window.give("Double", "1e-300");
    for (const char* ident : {"File", "Text", "Chosen"}) window.give(ident, text);
    window.give("Switch", i % 2 ? "On" : "Off");
    window.give("Model", i % 3 ? "Other" : "Linear");
    if (i % 3) window.give("Other", text);
    window.give("Unit", i % 2 ? "End" : "Metre");
    if (i % 2) window.give("Metres", std::to_string(i));
    for (const char* ident : {"Lines", "ManyTexts", "Column"}) window.give(ident, some);
    window.give("ManyNames", i % 4 ? std::vector<std::string>{names[i % names.size()]}
                                   : std::vector<std::string>());
    window.give("Values", {text, "2", "3"});
    window.giveTable(i % 5 ? some : std::vector<std::string>());
    window.press(i % 2 ? "OK" : "Apply");
  }
  Windows("Objects").press("Clear");
  for (const std::string& name : names) {
    Windows window("Objects");
    window.give("Object", std::vector<std::string>{name});
    window.press("Include");
  }
  Windows window("One");
  window.give("First", "END");
  window.give("Last", "a b");
  window.press("OK");
  QuItemActivate(*topItem().children()[1], From::Window);
}

class Replay : public testing::Test {
 protected:
  Replay() {
    AIRGCB("ACT", recordState);
    AIRGCB("FILL", fillEverything);
  }

  // Reads the first journal in a new session.
  void repeat() {
    const std::string before = state + lastOne;
    startSession("again.jnl");
    (void)QuLineInput("@first");
    EXPECT_FALSE(lineFailed());
    EXPECT_EQ(state + lastOne, before);
    EXPECT_EQ(commandsOf("again.jnl"), commandsOf("first.jnl"));
  }

  TemporaryFolder folder;
  ShownMessages shown;
};

TEST_F(Replay, OfEveryKindOfItemGivesTheSame) {
  startSession("first.jnl");
  workInWindows();
  repeat();
}

TEST_F(Replay, OfOperationsGivesTheSame) {
  const char* typed[] = {
      "MAKE OBJECTS ( EXCL 'E' 12 LIST IN O* INCLUDE '1E5' CLEAR )",
      "MAKE OBJECTS 'E'",
      "MAKE OBJECTS INCLUDE ( I 12 EXCL 12 GROUP 1 20 1 )",
      "MAKE OBJECTS ( 'END' # MAKE SUMMARY",
      "% in the middle",
      "# MAKE ONE LOOP FIRST 'x)' LAST '(' END",
      "EXCLUDE <<< 'ONLY' )",
      "MAKE OBJECTS ( 'LOOP' ..",
      "MAKE SUMMARY",
      "MAKE EVERYTHING e 1 $2/3$ 3 f t 'A*' ( a b ) ON LINEAR METRE ( * EXCL 'E' ) \\",
      "   'it''s' ( a 1 n b 2 m OVERWRITE a * * 'E' 3 o ) ( x INSERT x y ) 1 2 3",
      "MAKE EVERYTHING F 1 2 3 f t 'A*' : : ) OF 'linear' 'END' 2 ( ) ( ONLY ) : ( EXCLUDE y ) ;",
  };
  startSession("first.jnl");
  for (const char* line : typed) {
    (void)QuLineInput(line);
    EXPECT_FALSE(lineFailed()) << line << shown.back().text;
  }
  repeat();
}

}  // namespace
}  // namespace korvelt
