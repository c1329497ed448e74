// Fields that offer the values of lists: when the lists are filled, and what a typed word chooses.
#include <algorithm>

#include "base/text_list.h"
#include "line_session.h"
#include "ui/activation/named_lists.h"
#include "ui/dialogs/dialog_values.h"
#include "ui/dialogs/list_shortcuts.h"

namespace korvelt {
namespace {

constexpr std::string_view description = R"(
TEST:
DefineList "Point" Ident "Points" Type "Name" ActTxt "Points" CbkFil FILL
DefineList "Repair" Ident "Repairs" Type "Name" ActTxt "Repairs" CbkFil FILL
DefineList "Angle" Ident "Angles" Type "Real" ActTxt "Angles" CbkFil FILL
MenuBar
{
  DialogBox "Create" { Name "Name" Ident "Name" NotFromList "Points"
                       FinalButtons CbkAcc CREATE UpdateList "Points" Action "OK" }
  DialogBox "Print" IfFlag "Points" { ListBox "Point" Ident "Name" List "Points" LastAsDef
                                      FinalButtons CbkAcc ACT Action "OK" }
  DialogBox "Display" { MListBox "Points" Ident "Names" List "Points"
                        FinalButtons CbkAcc ACT Action "OK" }
  DialogBox "Compare" { ListBox "Point" Ident "Name" List "Points" Default "A1"
                        ListBox "With" Ident "With" List "Points"
                        FinalButtons CbkAcc ACT Action "OK" }
  DialogBox "Delete" IfFlag "Points" { MListBox "Points" Ident "Names" List "Points"
                       FinalButtons CbkAcc DELETE UpdateList "Points" Action "OK" }
  DialogBox "Weld"
  {
    RadioBox "Weld" Ident "Of"
    {
      RadioButton "Point" Transparent { ListBox "Point" Ident "Name" List "Points" AppDef }
      RadioButton "Repair" Transparent { ListBox "Repair" Ident "Repair" List "Repairs" }
      RadioButton "None"
    }
    FinalButtons CbkAcc ACT Action "OK"
  }
  DialogBox "Result" { ListBox "Point" Ident "Name" ActTxt "Some" CbkFil FILL
                       FinalButtons CbkAcc ACT Action "OK" }
  DialogBox "Turn" { ListBox "Angle" Ident "Angle" List "Angles"
                     FinalButtons CbkAcc ACT Action "OK" }
  DialogBox "Number" CbkUpd ACT { Real "Real" Ident "Real" AppDef
                                  Double "Double" Ident "Double" AppDef
                                  FinalButtons CbkAcc ACT Action "OK" }
}
)";

std::vector<std::string> points;
int fills = 0;
std::string chosen;
float real = 0;
double number = 0;

Answer fill(std::string_view action) {
  if (action == "Points+Fil") ++fills, XSPTVC("Points", points);
  if (action == "Some+Fil") XSPTVC("Name", std::vector<std::string>{"EAST"});
  if (action == "Repairs+Fil") XSPTVC("Repairs", std::vector<std::string>{"W1", "N", "B-R"});
  if (action == "Angles+Fil") XSPRVC("Angles", std::vector<float>{90, 150, 15, 0.78539816F});
  return Answer::Done;
}

Answer create(std::string_view) {
  std::string name;
  EXPECT_TRUE(XSGTXT("Name", name));
  points.push_back(name);
  return Answer::Done;
}

Answer remove(std::string_view) {
  std::vector<std::string> names;
  EXPECT_TRUE(XSGTVC("Names", names));
  std::erase_if(points, [&](const auto& point) { return std::ranges::count(names, point) > 0; });
  return Answer::Done;
}

Answer act(std::string_view action) {
  if (XSTEST(Inquiry::Upd, action)) {
    XSPREA("Real", real);
    XSPDBL("Double", number);
    return Answer::Done;
  }
  chosen.clear();
  std::vector<std::string> names;
  (void)XSGTXT("Name", chosen);
  if (std::string of; XSGTXT("Of", of) && of != "Point") {
    chosen = "no weld";
    if (of == "Repair") (void)XSGTXT("Repair", chosen);
  }
  if (XSGTVC("Names", names))
    for (const std::string& name : names) chosen += name + " ";
  (void)XSGREA("Real", real);
  (void)XSGREA("Angle", real);
  (void)XSGDBL("Double", number);
  return Answer::Done;
}

class Lists : public LineSession {
 protected:
  Lists() {
    AIRGCB("FILL", fill);
    AIRGCB("CREATE", create);
    AIRGCB("DELETE", remove);
    AIRGCB("ACT", act);
    points.clear();
    fills = 0;
  }
};

TEST_F(Lists, WithAShortcutAreFilledOnlyWhenSomebodyLooks) {
  fileListShortcut("Points",
                   {.any = [] { return !points.empty(); },
                    .find = [](std::string_view name) { return nameAmong(points, name); }});
  start(description);
  const struct {
    const char* line;
    const char* chosen;
    int fills;
  } steps[] = {
      {"CREATE B10", "", 0},
      {"CREATE b2", "", 0},
      {"PRINT b10", "B10", 0},
      {"CREATE A1", "B10", 0},
      {"PRINT ;", "B10", 0},
      {"DISPLAY ( b2 B10 a1 )", "A1 b2 B10 ", 0},
      {"PRINT A", "A1", 1},
      {"PRINT b", "A1", 1},
      {"DISPLAY b*", "b2 B10 ", 1},
      {"CREATE C", "b2 B10 ", 1},
      {"PRINT C", "C", 1},
      {"DISPLAY *", "A1 b2 B10 C ", 2},
      {"CREATE D", "A1 b2 B10 C ", 2},
      {"COMPARE C a", "C", 3},
  };
  EXPECT_NE(type("PRINT"), "Point? ");  // there is none yet
  for (const auto& step : steps) {
    type(step.line);
    type("..");
    EXPECT_EQ(chosen, step.chosen) << step.line;
    EXPECT_EQ(fills, step.fills) << step.line;
  }
  type("CREATE b10");
  EXPECT_EQ(said(), "Name: b10 matches the name of an existing Point.\n");
}

TEST_F(Lists, NeverTakeANameForAnother) {
  points = {"W10", "W2", "N-2", "B-P", "E", "EAST"};
  start(description);
  const struct {
    const char* line;
    const char* chosen;  // empty: refused
  } steps[] = {
      {"WELD W10", "W10"},       // the whole name in the first list
      {"WELD W1", "W1"},         // in the second one, though it begins a name of the first
      {"WELD N", "N"},           // though it abbreviates NONE
      {"WELD NO", "no weld"},    //
      {"WELD NONE", "no weld"},  //
      {"WELD B", "B-P"},         // the first list goes before B-R in the second one
      {"WELD B-R", "B-R"},       //
      {"WELD W", ""},            // W10 or W2, rather than W1
      {"PRINT W1", ""},          // ends inside a number
      {"PRINT N", "N-2"},        //
      {"DISPLAY E", "E "},       // though it abbreviates EXCLUDE
      {"RESULT E", ""},          // not for EAST, which is left
      {"RESULT EA", "EAST"},     //
      {"DISPLAY ( W2 W1 )", ""},
      {"DELETE W2", ""},
      {"DELETE W2", ""},
      {"PRINT W2", ""},
      {"WELD W10", "W10"},
      {"DELETE W10", ""},
      {"WELD :", ""},  // W10 is no longer offered
  };
  for (const auto& each : steps) {
    chosen.clear();
    type(each.line);
    EXPECT_EQ(chosen, each.chosen) << each.line << ": " << said();
    type("..");
  }
  EXPECT_EQ(points, (std::vector<std::string>{"N-2", "B-P", "E", "EAST"}));
}

TEST_F(Lists, ThatALoopHasEmptiedLetItEnd) {
  points = {"A1", "A2"};
  start(description);
  EXPECT_EQ(type("DELETE LOOP A1"), "Points (INCLUDE)? ");
  EXPECT_EQ(type("A2"), "Points (INCLUDE)? ");
  EXPECT_EQ(said(), "");
  EXPECT_EQ(type("END"), "# ");
  EXPECT_EQ(said(), "");
  points = {"A1"};
  type("CREATE B");
  type("DELETE LOOP *");
  EXPECT_EQ(type("A1"), "# ");
  EXPECT_NE(said().find("presently not valid"), std::string::npos);
}

TEST_F(Lists, OfNumbersAreChosenFromByValue) {
  start(description);
  const struct {
    const char* word;
    float value;  // 0: refused
  } cases[] = {{"9", 0}, {"15", 15}, {"90", 90}, {"1.5e2", 150}, {"0.785398", 0.78539816F}};
  for (const auto& each : cases) {
    real = 0;
    type(std::string("TURN ") + each.word);
    EXPECT_EQ(real, each.value) << each.word << said();
    type("..");
  }
}

TEST_F(Lists, AndDefaultsKeepTheWholeValue) {
  start(description);
  real = 1995.125F;
  number = 1.0 / 3;
  EXPECT_EQ(type("NUMBER"), "Real? /1995.12/ ");
  EXPECT_EQ(type(":"), "Double? /0.33333333333333/ ");
  type(":");
  EXPECT_EQ(real, 1995.125F);
  EXPECT_EQ(number, 1.0 / 3);
}

}  // namespace
}  // namespace korvelt
