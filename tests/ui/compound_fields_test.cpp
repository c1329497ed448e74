// Fields that take several words, driven by typed lines.
#include "line_session.h"
#include "ui/dialogs/dialog_values.h"

namespace korvelt {
namespace {

std::string result;   // what the accepted dialog held
std::string actions;  // of the selection
std::string refusedAction;

constexpr std::string_view description = R"(
TEST:
DefineList "Point" Ident "Points" Type "Name" ActTxt "Points" CbkFil FILL
DefineList "Year" Ident "Years" Type "Integer" ActTxt "Years" CbkFil FILL
MenuBar
{
  DialogBox "Points" { MListBox "Points" Ident "A" List "Points"
                       FinalButtons CbkAcc ACT Action "OK" }
  DialogBox "Kept" { MListBox "Points" Ident "A" List "Points" AppDef Action "Only"
                     FinalButtons CbkAcc ACT Action "OK" }
  DialogBox "Years" { MListBox "Years" Ident "A" List "Years" Action "Required"
                      FinalButtons CbkAcc ACT Action "OK" }
  DialogBox "Table" { Matrix ("Table","Name","Size") Ident ("A","B") Type ("Text","Integer")
                      AppDef Bounds (*:*,<0:*) FinalButtons CbkAcc ACT Action "OK" }
  DialogBox "Column" { Matrix ("Column","Time") Ident "A" Type "Double"
                       FinalButtons CbkAcc ACT Action "OK" }
  DialogBox "Words" { Matrix ("Words","Word") Ident "A" Type "Text"
                      FinalButtons CbkAcc ACT Action "OK" }
  DialogBox "Factors" { PFListBox "Factors" Ident "A" Type "Real" ActTxt "Factors" CbkFil FILL
                        FinalButtons CbkAcc ACT Action "OK" }
  DialogBox "One factor" { PFListBox "Factors" Ident "A" Type "Text" ActTxt "Factors" CbkFil FILL
                           Select FinalButtons CbkAcc ACT Action "OK" }
  DialogBox "One number" { PFListBox "Factors" Ident "A" Type "Integer" ActTxt "Factors"
                           CbkFil FILL Select FinalButtons CbkAcc ACT Action "OK" }
  DialogBox "Select"
  {
    Selection "Objects" CbkAcc SELECT
              Action ("Clear","Include","Exclude","Intersect","Only","List")
      { MListBox "Points" Ident "A" List "Points" }
    FinalButtons CbkAcc ACT Action "OK"
  }
}
)";

Answer fill(std::string_view action) {
  if (action == "Points+Fil") XSPTVC("Points", std::vector<std::string>{"A1", "A2", "B1", "E"});
  if (action == "Years+Fil") XSPIVC("Years", std::vector<int>{1, 2, 3, 4, 5, 6, 7, 8, 9, 10});
  if (action == "Factors+Fil") XSPTVC("A", std::vector<std::string>{"low", "high"});
  return Answer::Done;
}

std::string valuesOf(std::string_view ident) {
  std::vector<std::string> texts;
  ValueType type = ValueType::Text;
  if (XSTEST(Inquiry::Ivc, ident)) type = ValueType::Integer;
  if (XSTEST(Inquiry::Rvc, ident)) type = ValueType::Real;
  if (XSTEST(Inquiry::Dvc, ident)) type = ValueType::Double;
  if (!QuAiGetVecAsText(ident, type, texts)) return "-";
  std::string all;
  for (const std::string& text : texts) all += (all.empty() ? "" : ",") + text;
  return all;
}

Answer act(std::string_view) {
  result = valuesOf("A");
  if (XSTEST(Inquiry::Ident, "B")) result += " " + valuesOf("B");
  return Answer::Done;
}

Answer select(std::string_view action) {
  int isFirst = 0;
  EXPECT_TRUE(XSGINT("FirstSelectn", isFirst));
  actions.append(isFirst ? "first " : "").append(action.substr(0, 4)).append(valuesOf("A")) += "; ";
  if (action == "+List+Acc") {
    XSPTVC("ShowThese", std::vector<std::string>{"A1", "B1"});
    XSPIVC("ShowSelect", std::vector<int>{1, 0});
  }
  return action == refusedAction ? Answer::Refused : Answer::Done;
}

class CompoundFields : public LineSession {
 protected:
  CompoundFields() {
    AIRGCB("FILL", fill);
    AIRGCB("ACT", act);
    AIRGCB("SELECT", select);
    start(description);
  }

  // What the dialog held after this command, or why it was refused.
  std::string run(std::string_view command) {
    result.clear();
    const std::string prompt = type(command);
    if (prompt == "# ") return result;
    const std::string why = said();
    type("..");
    return why.substr(0, why.find("You may use"));
  }

  struct Case {
    const char* command;
    const char* result;
  };
  void check(std::initializer_list<Case> cases) {
    for (const Case& each : cases) EXPECT_EQ(run(each.command), each.result) << each.command;
  }
};

TEST_F(CompoundFields, SeveralValuesOfAList) {
  check({
      {"POINTS A1", "A1"},
      {"POINTS b", "B1"},
      {"POINTS *", "A1,A2,B1,E"},
      {"POINTS ( A* EXCL A1 )", "A2"},
      {"POINTS ( * ONLY B1 A1 )", "A1,B1"},
      {"POINTS ( A1 ONLY )", "-"},
      {"POINTS e", "E"},
      {"POINTS EXCLUDE x", "-"},
      {"POINTS x", "Points: Cannot match: x\n"},
      {"POINTS a", "Ambiguous input: a\nPoints: Cannot match: a\n"},
      {"POINTS :", "There is no default value\n"},
      // The application keeps these: ":" takes them again.
      {"KEPT ( A1 B1 )", "A1,B1"},
      {"KEPT :", "A1,B1"},
      {"KEPT INCLUDE A2", "A1,A2,B1"},
      {"KEPT A2", "A2"},
      {"KEPT ( INCLUDE A1 ..", ""},
      {"KEPT ;", "A2"},
      {"YEARS ONLY GROUP 2 8 3", "2,5,8"},
      {"YEARS INCLUDE GROUP 8 2 -3", "2,5,8"},
      {"YEARS INCLUDE 2.5", "Cannot understand: 2.5. Please give a whole number.\n"},
      {"YEARS 3", "Cannot understand: 3. Please select an action.\n"},
      {"YEARS INCLUDE GROUP 1 x", "Cannot understand: x. Please finish the group specification.\n"},
      {"YEARS INCLUDE GROUP 1 5 0", "The step cannot be 0\n"},
      {"YEARS INCLUDE GROUP 1 5 1.5", "Cannot understand: 1.5. Please give a whole number.\n"},
  });
  // A person can correct a series, also when it was closed in the same line.
  for (const char* const mistyped : {"POINTS ( A1 x", "POINTS ( A1 x )"}) {
    EXPECT_EQ(type(mistyped), "Points (INCLUDE)? /)/ ");
    EXPECT_EQ(run("B1 )"), "A1,B1");
  }
  EXPECT_EQ(type("YEARS"), "Years (Select Action)? /INCLUDE/ ");
  EXPECT_EQ(type("ONLY GROUP 1"), "Years (Group To)? ");
  type("..");
  // None of these is on offer: all three are asked for again.
  EXPECT_EQ(type("YEARS ONLY GROUP 50 60 1"), "Years (Group From)? ");
  EXPECT_EQ(said(), "Years: Cannot match: GROUP 50.0 60.0 1.0\n");
  EXPECT_EQ(type("2 8 3"), "# ");
  EXPECT_EQ(result, "2,5,8");
}

TEST_F(CompoundFields, Tables) {
  check({
      {"TABLE ( a 1 b 2 )", "a,b 1,2"},
      {"TABLE OVERWRITE a 1 x 9", "x,b 9,2"},
      {"TABLE INSERT-BEFORE b 2 c 3", "x,c,b 9,3,2"},
      {"TABLE ( INSERT b * d 4 f 5 )", "x,c,d,f,b 9,3,4,5,2"},
      {"TABLE ( OVERWRITE f 5 'E' 6 g 7 h 8 )", "x,c,d,E,g,h 9,3,4,6,7,8"},
      {"TABLE EXCLUDE * *", "- -"},
      {"WORDS ( ONLY G H )", "G,H"},
      {"WORDS ( ONLY GROUP 1 3 1 )", "1.0,2.0,3.0"},
      {"TABLE ( 'E' 1 'it''s' 2 )", "E,it's 1,2"},
      {"TABLE :", "E,it's 1,2"},
      {"TABLE ( z 3 ..", ""},
      {"TABLE ;", "E,it's 1,2"},
      {"TABLE ( ONLY )", "- -"},
      {"TABLE INSERT", "Cannot select a value, there is none available.\n"},
      {"TABLE a 0", "Size: 0 is too small. It must be > 0.0.\n"},
      {"TABLE a b", "Size: b is not a whole number.\n"},
      {"COLUMN GROUP 0 0.3 0.1", "0.0,0.1,0.2,0.3"},
      {"COLUMN ( GROUP 1 0 -0.25 EXCLUDE 0.5 )", "0.0,0.25,0.75,1.0"},
      {"COLUMN ( 3 INSERT 3 GROUP 1 2 1 ONLY 5 4 )", "5.0,4.0"},
      {"COLUMN GROUP 1 1.0",
       "The group TO value: 1.0 must be different from the group FROM value\n"},
      {"COLUMN GROUP 0 1 1e-9",
       "The group STEP value: 1.0e-09 will create an infinite number of values\n"
       "Group FROM: 0.0    Group TO: 1.0\n"},
  });
  EXPECT_EQ(type("TABLE ( INSERT"), "Name (Include)? /)/ ");
  EXPECT_EQ(type("a 1 OVERWRITE"), "Name (Overwrite at)? ");
  EXPECT_EQ(type("<<<"), "Name (Include)? /)/ ");
  EXPECT_EQ(type("LIST"), "Name (Include)? /)/ ");
  EXPECT_EQ(said(), "     Name   Size\n     a      1\n");
}

TEST_F(CompoundFields, NamedValues) {
  result.clear();
  EXPECT_EQ(type("ONE-NUMBER high 3"), "# ");
  EXPECT_EQ(said(), "Factors: There is no value for low.\n");
  EXPECT_EQ(result, "");

  EXPECT_EQ(type("FACTORS"), "low? ");
  EXPECT_EQ(type("1"), "high? ");
  EXPECT_EQ(type("x"), "high? ");
  EXPECT_EQ(type("2.5"), "# ");
  EXPECT_EQ(result, "1.0,2.5");
  check({{"ONE-FACTOR hi 'a b'", "a b"},
         {"ONE-FACTOR x", "Input: x does not match alternative list.\n"}});
}

TEST_F(CompoundFields, Selections) {
  const auto select = [&](std::string_view command) {
    actions.clear();
    const std::string prompt = type(command);
    return actions + (prompt == "# " ? "" : prompt);
  };
  EXPECT_EQ(select("SELECT INCLUDE A*"), "first +IncA1,A2; ");
  EXPECT_EQ(select("SELECT B1"), "first +IncB1; ");
  EXPECT_EQ(select("SELECT E"), "first +IncE; ");  // not EXCLUDE: there is an object of this name
  EXPECT_EQ(select("SELECT ( A1 EXCL A2 CLEAR 'E' )"), "first +IncA1; +ExcA2; +CleA2; +ExcE; ");
  EXPECT_EQ(select("SELECT ONLY ( A1 B1 )"), "first +OnlA1,B1; ");
  EXPECT_EQ(select("SELECT ( LIST A1 INCLUDE A1 B1"),
            "first +LisA1; first +IncA1; +IncB1; Objects (Include)? /)/ ");
  EXPECT_NE(said().find("     (A1)   B1"), std::string::npos);
  EXPECT_EQ(select("EXCLUDE <<< B1 )"), "+ExcB1; ");

  EXPECT_EQ(select("SELECT IN"), "Objects (Include)? ");
  EXPECT_EQ(said().substr(0, 20), "Ambiguous input: IN\n");
  type("..");
  refusedAction = "+Exclude+Acc";
  EXPECT_EQ(select("SELECT ( EXCLUDE A1 INCLUDE A1 )"), "first +ExcA1; first +IncA1; ");
  EXPECT_EQ(select("SELECT EXCLUDE A1"), "first +ExcA1; ");
}

}  // namespace
}  // namespace korvelt
