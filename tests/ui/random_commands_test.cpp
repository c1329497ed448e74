// Random words at the prompt: those that are offered, values that read like something else, control
// words, noise. Nothing breaks, and the journal repeats what was done in the end, whatever was
// refused, given up or inserted on the way.
#include <cstdlib>
#include <random>

#include "line_session.h"
#include "support/temporary_folder.h"
#include "ui/activation/run.h"
#include "ui/dialogs/dialog_values.h"
#include "ui/items/command_input.h"
#include "ui/items/offered_items.h"
#include "ui/journal/journal.h"
#include "ui/line/commands.h"

namespace korvelt {
namespace {

constexpr std::string_view description = R"(
TEST:
DefineList "Name" Ident "Names" Type "Name" ActTxt "Names" CbkFil FILL
DefineList "Year" Ident "Years" Type "Integer" ActTxt "Years" CbkFil FILL
MenuBar
{
  PullDownMenu "Make" LastAsDef
  {
    DialogBox "Everything" ActTxt "Every" CbkUpd UPDATE
    {
      Name "Name" Ident "Name" Default "A"
      Integer "Number" Ident "Number" LastAsDef
      Double "Life" Ident "Life" Default "20" Bounds <0:*
      Filename "File" Ident "File" Default " "
      ListBox "Like" Ident "Like" List "Names" LastAsDef
      ToggleButton "Visible" Ident "Visible" Default "On"
      TextEdit "Lines" Ident "Lines" AppDef
      RadioBox "Model" Ident "Model"
      {
        RadioButton "Linear"
        RadioButton "Other" Transparent { Text "Model name" Ident "Other" }
      }
      RadioBox "Choice" Default "None"
      {
        RadioButton "None"
        RadioButton "Some" Transparent { Matrix ("Some","Word") Ident "Some" }
      }
      OptionMenu "Unit" Ident "Unit" Default "Metre"
        { OptionButton "Metre" OptionButton "End" { Real "In metres" Default "1" } }
      MListBox "Names" Ident "Kept" List "Names" AppDef
      MListBox "Years" Ident "Years" List "Years" Action "Required"
      Matrix ("Table","Text","Size","Name") Ident ("TableText","Sizes","TableName")
             Type ("Text","Double","Name") AppDef
      Matrix ("Column","Word") Ident "Column" Type "Integer"
      PFListBox "Values" Ident "Values" AppDef CbkFil FILL ActTxt "+Values"
      FinalButtons CbkAcc ACT Action ("OK","Apply")
    }
    DialogBox "Objects" ActTxt "Objects"
    {
      Selection "Selected" Ident "Selected" CbkAcc ACT
                Action ("Clear","Include","Exclude","List","Only","Undo")
        { MListBox "Object" Ident "Object" List "Names" AppDef }
      FinalButtons CbkAcc ACT Action "OK"
    }
    DialogBox "One" Select
    {
      Text "First" Ident "First"
      Matrix ("Column","Word") Ident "Column"
      PFListBox "Values" Ident "Values" AppDef CbkFil FILL ActTxt "+Values" Select
      FinalButtons CbkAcc CBKDumOK Action "OK"
    }
    MenuButton "Summary" ActTxt "Sum" CbkAcc ACT
    MenuButton "Short" ActTxt "Short" CbkAcc ACT JnlReplace ("MAKE","SHORT")
  }
}
)";

// Some begin commands that random words alone would seldom find.
constexpr const char* words[] = {"MAKE",
                                 "MA",
                                 "(",
                                 ")",
                                 "(",
                                 ")",
                                 "..",
                                 "<<<",
                                 "#",
                                 "END",
                                 ":",
                                 ";",
                                 "?",
                                 "??",
                                 "-?",
                                 ".. MAKE ONE LOOP",
                                 "A1",
                                 "E",
                                 "12",
                                 "1",
                                 "2.5",
                                 "1E5",
                                 "1e999",
                                 "-1",
                                 "'x'",
                                 "'a b'",
                                 "'it''s'",
                                 "' lead'",
                                 "'",
                                 "''",
                                 "'%'",
                                 "*",
                                 "A*",
                                 "&",
                                 "(b",
                                 "a)",
                                 "a\\",
                                 "a;b:c",
                                 "x?",
                                 "*??",
                                 "INCLUDE",
                                 "EXCL",
                                 "ONLY",
                                 "GROUP",
                                 "INSERT",
                                 "OVERWR",
                                 "LIST",
                                 "CLEAR",
                                 "$1+1$",
                                 "$x=2$",
                                 "$x$",
                                 "$1/0$",
                                 "$\"END\"$",
                                 "$",
                                 "% c",
                                 "%%",
                                 "@?",
                                 "@..",
                                 "@",
                                 "HELP",
                                 "\t",
                                 "\xc3\xa9",
                                 "1 2 3",
                                 ": ; : ;",
                                 ".. MAKE LOOP",
                                 "MAKE OBJECTS (",
                                 "MAKE EVERYTHING",
                                 "MAKE EVERYTHING N 1 ; LINEAR",
                                 "MAKE EVERYTHING N 1 2 f A1 ON x LINEAR METRE A1 INCL 1",
                                 "MAKE ONE COLUMN",
                                 "MAKE ONE VALUES"};

std::string done;  // the accepted actions with their values

Answer fill(std::string_view action) {
  if (action == "Names+Fil") XSPTVC("Names", std::vector<std::string>{"A1", "A2", "E", "12"});
  if (action == "Years+Fil") XSPIVC("Years", std::vector<int>{1, 2, 3, 4});
  if (action.ends_with("Values+Fil")) XSPTVC("Values", std::vector<std::string>{"a", "END", "c"});
  return Answer::Done;
}

// Every command begins with the same values in the items that the application defines.
Answer update(std::string_view action) {
  if (action != "Every+Upd") return Answer::Done;
  XSPTVC("Kept", std::vector<std::string>{"A1"});
  for (const char* ident : {"Lines", "TableText", "TableName"})
    XSPTVC(ident, std::vector<std::string>{"r1", "r2"});
  XSPDVC("Sizes", std::vector<double>{1, 2});
  XSPTVC("Values", std::vector<std::string>{"v1", "v2", "v3"});
  return Answer::Done;
}

std::string valueOf(const char* ident) {
  std::string text;
  for (ValueType type : {ValueType::Text, ValueType::Integer, ValueType::Double}) {
    Strings texts;
    if (!QuAiGetVecAsText(ident, type, texts)) continue;
    for (const std::string& each : texts) text += "|" + each;
    break;
  }
  return text;
}

// Refuses a part of the actions, always the same ones.
Answer act(std::string_view action) {
  if (action == "Objects+List+Acc") return Answer::Done;
  std::string text(action);
  if (action == "Every+Acc")
    for (const char* ident :
         {"Name", "Number", "Life", "File", "Like", "Visible", "Lines", "Model", "Unit", "Kept",
          "Years", "TableText", "Sizes", "TableName", "Column", "Values"})
      text += valueOf(ident);
  if (action == "Objects+Include+Acc" || action == "Objects+Exclude+Acc") text += valueOf("Object");
  if (const std::size_t hash = std::hash<std::string>()(text); hash % 5 == 0) {
    XSNTRY(static_cast<int>(hash / 5 % 4));
    return Answer::Refused;
  }
  done += text + "\n";
  return Answer::Done;
}

class RandomCommands : public LineSession {
 protected:
  std::size_t below(std::size_t end) { return random_() % end; }

  std::string word() {
    const std::size_t kind = below(20);
    Item& item = QuCurMenu();
    const Strings offered = choosesChild(item) ? QuItemMatch(item, {}) : item.inputWords();
    if (kind < 10 && !offered.empty()) return offered[below(offered.size())];
    if (kind < 19) return words[below(std::size(words))];
    std::string noise;
    for (std::size_t size = below(100); size > 0; --size) noise += static_cast<char>(below(256));
    // Nothing that runs other programs or reads other files.
    std::erase_if(noise, [](char c) { return c == '!' || c == '@' || c == '\n'; });
    return noise;
  }

  std::string line() {
    std::string text = word();
    while (below(3) == 0) text += " " + word();
    return text;
  }

 private:
  std::mt19937 random_{1};
};

TEST_F(RandomCommands, AreRepeatedByTheirJournal) {
  const TemporaryFolder folder;
  AIRGCB("FILL", fill);
  AIRGCB("UPDATE", update);
  AIRGCB("ACT", act);
  const bool isLong = std::getenv("KORVELT_LONG_TESTS") != nullptr;
  for (int run = 0; run < (isLong ? 100 : 2); ++run) {
    start(description);
    static auto& trees = *new std::vector<Root*>;  // the program never deletes its tree
    trees.push_back(&rootItem());
    done.clear();
    ASSERT_TRUE(QuJnlOpen("typed.jnl", true));
    for (int i = 0; i < 5000; ++i) type(line());
    type("");  // a line that waits for its end
    type("..");
    const std::string typed = done;
    EXPECT_GT(typed.size(), 1000u);

    start(description);
    trees.push_back(&rootItem());
    done.clear();
    ASSERT_TRUE(QuJnlOpen("again.jnl", true));
    type("@typed");
    ASSERT_FALSE(lineFailed()) << said();
    ASSERT_EQ(done, typed);
  }
}

}  // namespace
}  // namespace korvelt
