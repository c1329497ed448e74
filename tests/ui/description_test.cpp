#include "ui/description/description.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>

#include "base/options.h"
#include "support/places.h"
#include "support/temporary_folder.h"
#include "ui/items/item_queries.h"

namespace korvelt {
namespace {

const std::string everyItem = projectFile("tests/ui/every_item.txt");

std::string contents(const std::string& path) {
  std::ifstream file(path);
  return {std::istreambuf_iterator<char>(file), {}};
}

std::unique_ptr<Root> load(const std::string& text) {
  std::string error;
  auto root = readDescription(text, error);
  EXPECT_TRUE(root) << error;
  return root;
}

std::string errorOf(const std::string& text) {
  std::string error;
  EXPECT_FALSE(readDescription(text, error)) << text;
  return error;
}

// An item below `item` by the labels on the way to it; menu buttons and dialogs count as one step.
Item* at(Item& item, std::initializer_list<std::string_view> labels) {
  Item* found = &item;
  for (std::string_view label : labels) {
    Item* next = nullptr;
    for (const auto& child : found->children()) {
      Item* candidate =
          child->name().empty() && child->firstChild() ? child->firstChild() : child.get();
      if (candidate->name() == label) next = candidate;
    }
    if (!next) return nullptr;
    found = next;
  }
  return found;
}

TEST(Description, BuildsEveryKindOfItem) {
  std::string error;
  const auto root = readDescription(readFile(everyItem), error);
  ASSERT_TRUE(root) << error;
  EXPECT_EQ(root->application, "TEST");
  Item& bar = *root->menuBar;
  EXPECT_EQ(bar.prompt, Strings{"# "});
  EXPECT_EQ(root->exitItem, at(bar, {"Exit"}));

  // Both statements filled one menu; its conditions added up.
  ASSERT_EQ(bar.children().size(), 4u);
  Item& create = *at(bar, {"Create"});
  EXPECT_EQ(create.ifState, Strings{"All"});
  ASSERT_EQ(create.children().size(), 5u);

  // The dialog stands where its reference stood, under a button that shares its conditions.
  Item& note = *create.children()[1]->firstChild();
  EXPECT_EQ(note.name(), "Note");
  EXPECT_EQ(note.ifFlag, Strings{"Points"});
  EXPECT_EQ(note.parent()->ifFlag, Strings{"Points"});
  EXPECT_EQ(note.helpKey, Strings{"Note"});
  EXPECT_EQ(DialogFind(*root, "CreNote"), &note);

  Item& point = *at(bar, {"Create", "Point"});
  EXPECT_FLOAT_EQ(point.screenPosition->y, 115);
  const Item& factor = *QuItemFindIdent(point, "Factor");
  EXPECT_EQ(factor.valueType, ValueType::Real);
  EXPECT_FLOAT_EQ(factor.labelPosition->y, 3.8F);
  ASSERT_EQ(factor.bounds.size(), 1u);
  EXPECT_FALSE(factor.bounds[0].lower->included);
  EXPECT_FALSE(factor.bounds[0].upper);
  EXPECT_EQ(QuItemFindIdent(point, "Remark")->defaultTexts, Strings{"no \"remark\""});
  EXPECT_EQ(QuItemFindIdent(point, "File")->filePatterns.size(), 2u);
  EXPECT_FALSE(QuItemFindIdent(point, "Fact"));

  Item& buttons = *point.children().back();
  ASSERT_EQ(buttons.children().size(), 3u);
  EXPECT_TRUE(buttons.children()[0]->returnKey);   // OK
  EXPECT_FALSE(buttons.children()[1]->returnKey);  // Apply
  EXPECT_EQ(buttons.children()[1]->acceptCallback, "TESTACT");
  EXPECT_TRUE(buttons.children()[2]->closes);  // Cancel
  EXPECT_FLOAT_EQ(buttons.labelPosition->y, 5.3F);

  // A block that is named twice stands in both places.
  Item& own = *at(bar, {"Create", "Choice", "Unit", "Own"});
  Item& copy = *at(bar, {"Create", "Choice", "Second unit", "Own"});
  EXPECT_NE(&own, &copy);
  EXPECT_EQ(at(copy, {"In metres"})->key(), "Metres");

  const Item& curve = *at(bar, {"Change", "Table", "Curve"});
  EXPECT_EQ(curve.columnTypes[0], ValueType::Double);
  EXPECT_EQ(curve.columnTypes[1], ValueType::Text);
  EXPECT_EQ(curve.ident.size(), 2u);
  EXPECT_EQ(at(bar, {"Change", "Old Table"})->jumpTarget, at(bar, {"Change", "Table"}));
}

// With any character missing, and cut off anywhere, a description loads or says where it is wrong.
TEST(Description, EveryMissingCharacterIsSurvived) {
  const std::string whole = contents(everyItem);
  const std::size_t step = std::getenv("KORVELT_LONG_TESTS") ? 1 : 11;
  std::size_t refused = 0;
  for (std::size_t i = 0; i < whole.size(); i += step)
    for (const std::string& text : {whole.substr(0, i) + whole.substr(i + 1), whole.substr(0, i)}) {
      std::string error;
      if (readDescription(text, error)) {
        EXPECT_EQ(error, "");
        continue;
      }
      ++refused;
      EXPECT_NE(error.find("Error near line "), std::string::npos) << error;
    }
  EXPECT_GT(refused, whole.size() / step);
}

TEST(Description, SaysWhatIsWrong) {
  const auto dialog = [](const std::string& items) {
    return "T:\nMenuBar { RefCopy DialogBox D }\nD: { DialogBox \"d\" {\n" + items + "\n} }\n";
  };
  const std::pair<std::string, std::string> table[] = {
      {"T: MenuBar { }", "syntax error\nError near line 1 in menu description (C source)\n"},
      {"T:\nx = 1\n", "The description has no MenuBar\nError near line 3"},
      {"T: MenuBar \"a\n\" { Separator }", "The text is not closed on its line"},
      {"T: MenuBar \"\" { }", "SCAN:Character constant cannot be empty.Line 1"},
      {"T: X: { Separator }", "There is no RefCopy to: X\n"},
      {"T: MenuBar { PullDownMenu \"p\" { RefJump DialogBox D } }",
       "Cannot set a RefJump on a menuitem of type: PullDown\n"},
      {dialog("Separator \"s\""), "Separator cannot have a label.\nError near line 4"},
      {dialog("Real Ident \"r\""), "Real must have a label.\n"},
      {dialog("Slider \"s\""), "The menu item Slider is not yet implemented\n"},
      {dialog("DialogBox \"s\""), "DialogBox cannot be a child of: DialogBox\n"},
      {dialog("Integer \"i\" NoLog Ident \"i\""),
       "NOTE: NoLog looks like Nolog, but uses different case.\nsyntax error\n"},
      {dialog("Integer \"i\" Length -1"), "syntax error"},
      {dialog("Integer \"i\" Length 99999999999"), "The number is too large or too small"},
      {dialog("Integer \"i\" Tip \"t\""), "The Tip attribute cannot be used with Integer\n"},
      {dialog("Name \"n\" Bounds <0:1>"), "The Bounds attribute cannot be used with Name\n"},
      {dialog("ListBox \"l\" List \"No\""),
       "There is no List with Ident: No\nError in the argument for the List attribute in ListBox "
       "declaration\n"},
      {dialog("ListBox \"l\" Type \"Number\""), "Illegal type specification: Number\n"},
      {"T: MenuBar { RefCopy DialogBox D }\nD: { DialogBox \"d\" { RefCopy DialogBox D } }",
       "The block D has a RefCopy to itself\n"},
      {"T: MenuBar { RefCopy PushButton D }\nD: { DialogBox \"d\" { Separator } }", "DialogBox"},
      {dialog("FinalButtons Action (\"OK\",\"No\")"), "The Action attribute cannot be used with"},
      {dialog(std::string(5000, '{')), "yacc stack overflow"},
      {dialog("x=" + std::string(5000, '-') + "1"), "yacc stack overflow"},
  };
  for (const auto& [text, message] : table)
    EXPECT_NE(errorOf(text).find(message), std::string::npos) << message << errorOf(text);
}

TEST(Description, IncludesFilesAndNamesTheirLines) {
  const TemporaryFolder folder;
  std::filesystem::create_directories("inc/menus");
  setenv("TALVO_MAIN", folder.path().c_str(), 1);
  const std::string main = "T:\nMenuBar {\n#include \"menus\\menu.txt\"\nMenuButton \"b\"\n}\n";
  writeFile("inc/menus/menu.txt", "% menus\nPullDownMenu \"p\" { MenuButton \"a\" }");
  std::string error;
  const auto root = readDescription(main, error);
  ASSERT_TRUE(root) << error;
  EXPECT_TRUE(at(*root->menuBar, {"p", "a"}));
  EXPECT_TRUE(at(*root->menuBar, {"b"}));

  writeFile("inc/menus/menu.txt", "% menus\nPullDownMenu \"p\" MenuButton \"a\" }\n}");
  EXPECT_FALSE(readDescription(main, error));
  EXPECT_EQ(error, "syntax error\nError near line 3 in " +
                       (folder.path() / "inc/menus/menu.txt").string() +
                       "\nIncluded at line 3 in menu description (C source)\n");

  writeFile("inc/menus/menu.txt", "#include \"menus/menu.txt\"");  // itself
  EXPECT_FALSE(readDescription(main, error));
  EXPECT_NE(error.find("Too many menu files include each other"), std::string::npos);
}

// The program's own text stands in for a file that is not there, but not for a wrong one.
TEST(Description, LoadsMenufile) {
  const TemporaryFolder folder;
  EXPECT_EQ(UtCmdLine("test", "/MENUFILE=menus.txt"), 0);
  EXPECT_EQ(QuDescLoad("BUILTIN: MenuBar { MenuButton \"b\" }")->application, "BUILTIN");
  writeFile("menus.txt", "FILE: MenuBar { RefCopy DialogBox No MenuButton \"b\" }");
  EXPECT_EQ(QuDescLoad("BUILTIN: MenuBar { MenuButton \"b\" }")->application, "FILE");
  writeFile("menus.txt", "FILE: MenuBar {");
  EXPECT_FALSE(QuDescLoad("BUILTIN: MenuBar { MenuButton \"b\" }"));
}

TEST(Description, ComputesPositions) {
  const auto root = load(
      "T: x = hlb  w = wtb  h = htb  x = x + 0  a = 10-2-3  b = -2+5\n"
      "MenuBar { MenuButton \"m\" } ToolBar \"t\" { PushButton \"1\" PosLab (x,w) PushButton \"2\" "
      "PosLab (h,a) PushButton \"3\" PosLab (B,2-(1-.5e1)) }");
  const Item& tools = *root->mainWindow->children()[1];
  const auto position = [&](int i) {
    return *tools.children()[static_cast<std::size_t>(i)]->labelPosition;
  };
  EXPECT_NEAR(position(0).x, 4.885714, 1e-6);
  EXPECT_NEAR(position(0).y, 3.717143, 1e-6);
  EXPECT_NEAR(position(1).x, 1.396190, 1e-6);
  EXPECT_FLOAT_EQ(position(1).y, 5);
  EXPECT_FLOAT_EQ(position(2).x, 3);
  EXPECT_FLOAT_EQ(position(2).y, 6);
}

// A menu entry appears only when its dialog exists.
TEST(Description, DropsEntriesWithoutTheirDialog) {
  const auto root = load(
      "T: MenuBar { MenuButton \"gone\" Exit { RefCopy DialogBox No } "
      "PullDownMenu \"gone\" { RefCopy DialogBox No Separator } PullDownMenu \"kept\" "
      "{ RefCopy DialogBox D RefCopy DialogBox No PushButton \"jump\" { RefJump DialogBox No } } "
      "}\n"
      "D: { DialogBox \"d\" { RefCopy DialogBox No Separator } }");
  ASSERT_EQ(root->menuBar->children().size(), 1u);
  EXPECT_FALSE(root->exitItem);
  const Item& kept = *root->menuBar->firstChild();
  ASSERT_EQ(kept.children().size(), 1u);
  EXPECT_EQ(kept.firstChild()->firstChild()->children().size(), 1u);
}

// References inside a block that is placed twice are there for both copies.
TEST(Description, CopiesBlocksWithOpenReferences) {
  const auto root = load(
      "T: MenuBar { PullDownMenu \"p\" { RefCopy DialogBox A RefCopy DialogBox A PosGlob (7,8) } "
      "}\n"
      "A: { DialogBox \"a\" IfFlag \"f\" { OptionMenu \"o\" { RefCopy OptionButton B OptionButton "
      "\"c\" { RefJump DialogBox D } } RefCopy DialogBox D } }\n"
      "B: { OptionButton \"b\" { Real \"r\" } }  D: { DialogBox \"d\" { Separator } }");
  const Item& menu = *root->menuBar->firstChild();
  ASSERT_EQ(menu.children().size(), 2u);
  for (const auto& button : menu.children()) {
    Item& dialog = *button->firstChild();
    EXPECT_EQ(button->ifFlag, Strings{"f"});
    EXPECT_TRUE(at(dialog, {"o", "b", "r"}));
    EXPECT_TRUE(at(dialog, {"d"}));
    ASSERT_TRUE(at(dialog, {"o", "c"})->jumpTarget);
    EXPECT_EQ(at(dialog, {"o", "c"})->jumpTarget->name(), "d");
  }
  EXPECT_FLOAT_EQ(menu.children()[1]->firstChild()->screenPosition->x, 7);
}

}  // namespace
}  // namespace korvelt
