#include "ui/help/help.h"

#include "base/banners.h"
#include "base/call_registry.h"
#include "line_session.h"
#include "support/temporary_folder.h"
#include "ui/activation/run.h"
#include "ui/dialogs/dialog_values.h"
#include "ui/items/item_queries.h"

namespace korvelt {
namespace {

class Help : public LineSession {
 protected:
  TemporaryFolder folder;  // where the help file is looked for
};

TEST_F(Help, SectionsOfTheHelpFile) {
  writeFile("Test.hlp",
            "lost\n..KEY..  Note \n% comment\nfirst\n..ONLYGRAPHICS..\nwindows\n..ONLYOFF..\n"
            "..HEADER.. Support\n..ONLYGRAPHICS..\n..KEY.. Other\nother\n"
            "..KEY.. note\nwindows\n..ONLYOFF..\n..NO MORE..\nsecond\r\n");
  start("TEST: MenuBar HelpKey \"Other\" { MenuButton \"Run\" }");
  EXPECT_EQ(QuHelpShow({"missing"}, HelpPlace::Prompt), HelpFound::No);
  EXPECT_EQ(QuHelpShow({"NOTE"}, HelpPlace::Prompt), HelpFound::NothingMore);
  EXPECT_EQ(said(), "     first\n     " + std::string(30, '-') + " Support " +
                        std::string(31, '-') + "\n\n     second\n");
  shown.clear();
  EXPECT_EQ(QuHelpShow({"NOTE"}, HelpPlace::Window), HelpFound::NothingMore);
  EXPECT_NE(said().find("     first\n     windows\n"), std::string::npos) << said();
  type("HELP OVERALL");
  EXPECT_EQ(said(), "     other\n");
}

TEST_F(Help, TheMenuExplainsLineMode) {
  REGVRS({"KORVELT", "", "2.2-05", "", "", " 6-OCT-2010"});
  REGVRS(textBanner);
  start("TEST: MenuBar { MenuButton \"Run\"  PullDownMenu \"Help\" { MenuButton \"Own\" } }");
  const struct {
    const char* entry;
    const char* line;
  } entries[] = {
      {"ABOUT-TALVO", " About TALVO "},
      {"ABOUT-HELP", "     Select: Support "},
      {"SUPPORT", "     TXTLIB       2.5-02       6-OCT-2010\n"},
      {"COMMAND-INPUT-FILE", "     Type: @..            to close"},
      {"LINE-MODE COMMANDS", "     Type: LOOP "},
      {"LINE-MODE DEFAULTS", "     Type: ; "},
      {"LINE-MODE SELECTING", "----  Wildcards:\n"},
      {"LINE-MODE OTHER", "     Type: \\ "},
      {"PROG OVERVIEW", " Programming mode "},
      {"PROG EXPRESSIONS", "     $ ? x\n"},
      {"PROG BUILT-IN", "ingamma"},
      {"PROG VARIABLES", "No variables have been defined"},
  };
  for (const auto& each : entries) {
    EXPECT_EQ(type("HELP " + std::string(each.entry)), "# ");
    EXPECT_NE(said().find(each.line), std::string::npos) << said();
  }
  type("HELP STATUS-LIST-PROGRAM");
  EXPECT_NE(said().find("Cannot find status list program\n"), std::string::npos);
  EXPECT_EQ(topItem().children().size(), 2u);
}

TEST_F(Help, TheDebugMenuIsShownFromACommandFile) {
  AIRGCB("ACT", [](std::string_view) { return Answer::Refused; });
  start(R"(TEST: MenuBar {
    MenuButton "Run" ActTxt "R" CbkAcc ACT
    PullDownMenu "Debug" Obsolete {
      MenuButton "Visible" ActTxt "Dbg+Vis" CbkAcc QuDebugVisCbk Nolog
      DialogBox "Callback" ActTxt "Dbg+Cbk" CbkUpd QuDebugCbkCbk Select Nolog {
        OptionMenu "Header" Ident "Header" AppDef { OptionButton "Off" OptionButton "Error" OptionButton "All" }
        OptionMenu "XS" Ident "XSPr" AppDef { OptionButton "Off" OptionButton "Error" OptionButton "All" }
        OptionMenu "Buffer" Ident "Buffer" AppDef { OptionButton "Off" OptionButton "All" }
        FinalButtons CbkAcc QuDebugCbkCbk Action "OK" } } })");
  type("DEBUG");
  EXPECT_EQ(said().substr(0, 6), "Input:");
  writeFile("show.jnl", "DEBUG VISIBLE\n");
  type("@show");
  EXPECT_EQ(type("DEBUG CALLBACK HEADER ERROR"), "# ");
  EXPECT_EQ(said(), "Setting Callback Header Debug option to: Error\n");
  type("RUN");
  EXPECT_EQ(said(), "Call of: ACT(R+Acc) returned status = 1\n");
  EXPECT_EQ(type("DEBUG CALLBACK HEADER"), "Header? /ERROR/ ");
  XSSPSW(1);
  EXPECT_EQ(type(".. DEBUG CALLBACK XS"), "XS? /ERROR/ ");
}

}  // namespace
}  // namespace korvelt
