#include "ui/activation/activation.h"

#include <gtest/gtest.h>

#include "base/call_registry.h"
#include "base/interrupt.h"
#include "support/shown_messages.h"
#include "support/temporary_folder.h"
#include "ui/activation/callback_exchange.h"
#include "ui/activation/named_lists.h"
#include "ui/description/description.h"
#include "ui/dialogs/dialog_callback.h"
#include "ui/dialogs/dialog_values.h"
#include "ui/dialogs/message_output.h"
#include "ui/items/conditions.h"
#include "ui/items/item_queries.h"
#include "ui/journal/journal.h"
#include "ui/session.h"

namespace korvelt {
namespace {

// The callback of all items: notes its action texts and does what the test says.
std::vector<std::string> calls;
std::function<Answer(std::string_view)> answer;

Answer act(std::string_view action) {
  calls.emplace_back(action);
  return answer ? answer(action) : Answer::Done;
}

// A field with a text as its value.
class Field : public Item {
 public:
  explicit Field(std::string ownIdent, bool isAppDef) : Item(ItemType::InputField) {
    ident = {std::move(ownIdent)};
    appDef = isAppDef;
  }
  void ItemToAi() override { XSPTXT(key(), text); }
  void AiToItem() override { (void)XSGTXT(key(), text); }

  std::string text = "typed";
};

constexpr std::string_view description = R"(TEST:
DefineList "Point" Ident "Points" Type "Name" ActTxt "Points" CbkFil ACT
DefineList "Note" Ident "Notes" ActTxt "Notes" CbkFil ACT
MenuBar
{
  PullDownMenu "Run" ActTxt "Run"
  {
    RefCopy DialogBox Fail
    MenuButton "Stop" ActTxt "+Stop" CbkAcc ACT IfFlag "Points"
  }
  PullDownMenu "Set" ActTxt "Set" CbkUpd ACT
  {
    RefCopy DialogBox Graph
  }
  MenuButton "Exit" ActTxt "Exit" CbkAcc ACT Exit
}
Graph: { DialogBox "Graph" Ident "Graph" Validate { Label "Axes" } }
Fail:
{
  DialogBox "Failure" ActTxt "+SNM" CbkUpd ACT
  {
    ListBox "Fractile" Ident "Fractile" ActTxt "+Fra" CbkFil ACT
    ListBox "Method" Ident "Method" ActTxt "+Met" CbkFil ACT
    PushButton "Accept" CbkAcc ACT UpdateList "Notes"
  }
}
)";

class ActivationTest : public testing::Test {
 protected:
  ActivationTest() {
    AIRGCB("ACT", act);
    std::string error;
    root = readDescription(description, error);
    EXPECT_TRUE(root) << error;
    dialog = DialogFind(*root, "Fail");
    button = dialog->children().back().get();
  }

  ShownMessages shown;
  std::unique_ptr<Root> root;
  Item* dialog;
  Item* button;
};

TEST_F(ActivationTest, AcceptCallsWithTheValuesOfTheDialog) {
  dialog->append(std::make_unique<Field>("Life", false));
  std::string life;
  answer = [&](std::string_view action) {
    if (XSTEST(Inquiry::Acc, action) && !XSGTXT("Life", life)) return Answer::Refused;
    return Answer::Done;
  };
  EXPECT_EQ(QuItemActivate(*button, From::Line), Answer::Done);
  EXPECT_EQ(life, "typed");
  EXPECT_EQ(calls, (std::vector<std::string>{"Run+SNM+Acc", "Notes+Fil"}));
}

TEST_F(ActivationTest, ARefusalStopsEverything) {
  answer = [](std::string_view) {
    XSPTXT("NextCallback", "ACT");
    XSPINT("Points", 1);
    return Answer::Refused;
  };
  EXPECT_EQ(QuItemActivate(*button, From::Line), Answer::Refused);
  EXPECT_EQ(calls.size(), 1u);
}

TEST_F(ActivationTest, WhatIsPartlyDoneGoesOnAndCountsAsRefused) {
  answer = [](std::string_view) {
    return partlyDone() == Status::Ok ? Answer::Done : Answer::Refused;
  };
  const int refusals = refusedCommands();
  EXPECT_EQ(QuItemActivate(*button, From::Line), Answer::Done);
  EXPECT_EQ(refusedCommands(), refusals + 1);
}

// Whoever plays it gets more than the model had.
TEST_F(ActivationTest, TheJournalTellsBehindACommandThatItWasInterrupted) {
  const TemporaryFolder folder;
  ASSERT_TRUE(QuJnlOpen("a.jnl", true));
  answer = [](std::string_view action) {
    if (!XSTEST(Inquiry::Acc, action)) return Answer::Done;
    QuInterruptSet();
    return partlyDone() == Status::Ok ? Answer::Done : Answer::Refused;
  };
  EXPECT_EQ(QuItemActivate(*button, From::Window), Answer::Done);
  QuJnlAdd(TokenKind::Word, "TYPED", nullptr);
  EXPECT_EQ(QuItemActivate(*button, From::Line), Answer::Done);
  QuJnlWrite();
  QuInterruptClear();
  QuJnlFooter();
  const std::string note = "\n%% This command was interrupted. Played again, it may do more.\n";
  const std::string journal = readFile("a.jnl");
  EXPECT_NE(journal.find("RUN FAILURE ' ' ' '" + note + "TYPED" + note), journal.npos) << journal;
}

TEST_F(ActivationTest, CallbacksChainUntilOneFails) {
  constexpr Answer notDone{7};
  answer = [](std::string_view action) {
    if (action == "Run+SNM+Acc") {
      XSPTXT("NextCallback", "ACT");
      XSPTXT("NextAction", "View+Refresh");
    }
    if (action == "View+Refresh") XSPTXT("NextCallback", "ACT");
    return action == "View+Refresh" ? notDone : Answer::Done;
  };
  EXPECT_EQ(QuItemActivate(*button, From::Line), notDone);
  EXPECT_EQ(calls, (std::vector<std::string>{"Run+SNM+Acc", "Notes+Fil", "View+Refresh"}));
}

TEST_F(ActivationTest, AnUnknownCallbackWarnsAndCountsAsDone) {
  button->acceptCallback = "NOBODY";
  EXPECT_EQ(QuItemActivate(*button, From::Line), Answer::Done);
  ASSERT_EQ(shown.size(), 1u);
  EXPECT_EQ(shown[0].text, "Unknown: NOBODY(Run+SNM+Acc). Not installed.\n");
  EXPECT_EQ(shown[0].kind, MessageKind::Warning);
  EXPECT_EQ(calls, std::vector<std::string>{"Notes+Fil"});
}

TEST_F(ActivationTest, AnOpenedDialogIsUpdatedAndItsListsAreFilled) {
  auto& own = static_cast<Field&>(dialog->append(std::make_unique<Field>("Own", false)));
  auto& defined = static_cast<Field&>(dialog->append(std::make_unique<Field>("Defined", true)));
  dialog->updateLists = {"Notes"};
  answer = [](std::string_view action) {
    std::string text;
    if (XSTEST(Inquiry::Upd, action)) {
      XSPTXT("Own", "new");
      XSPTXT("Defined", "new");
    } else if (action != "Notes+Fil") {
      // Filling a named list in between has not cost the other callbacks the dialog's values.
      EXPECT_TRUE(XSGTXT("Defined", text)) << action;
      EXPECT_EQ(text, "new");
    }
    return Answer::Done;
  };
  EXPECT_EQ(QuItemActivate(*dialog, From::Line), Answer::Done);
  EXPECT_EQ(calls, (std::vector<std::string>{"Run+SNM+Upd", "Notes+Fil", "Run+SNM+Fra+Fil",
                                             "Run+SNM+Met+Fil"}));
  EXPECT_EQ(own.text, "typed");
  EXPECT_EQ(defined.text, "new");
}

TEST_F(ActivationTest, ACallbackHidesAMenuEntry) {
  Item& menu = *root->menuBar->children()[1];
  Item& entry = *menu.firstChild();
  EXPECT_TRUE(QuItemShown(entry));
  answer = [](std::string_view) { return XSPVAL("Graph", 0), Answer::Done; };
  EXPECT_EQ(QuItemActivate(menu, From::Line), Answer::Done);
  EXPECT_EQ(calls, std::vector<std::string>{"Set+Upd"});
  EXPECT_FALSE(QuItemShown(entry));
  answer = [](std::string_view) { return XSPVAL("Graph", -1), Answer::Done; };
  EXPECT_EQ(QuItemActivate(menu, From::Line), Answer::Done);
  EXPECT_TRUE(QuItemShown(entry));
}

TEST_F(ActivationTest, CallbacksSetFlagsAndStates) {
  answer = [](std::string_view) {
    EXPECT_TRUE(XSTEST(Inquiry::Flag, "alwaysactive"));
    EXPECT_FALSE(XSTEST(Inquiry::AppState, "Nested"));
    XSSETS("Nested");
    XSSETF("Open");
    XSCLRF("AlwaysActive");
    return Answer::Done;
  };
  button->updateLists = {};
  EXPECT_EQ(QuItemActivate(*button, From::Line), Answer::Done);
  EXPECT_EQ(applicationStates(), Strings{"Nested"});
  EXPECT_EQ(applicationFlags(), Strings{"Open"});
}

TEST_F(ActivationTest, ACallbackWritesItsOwnJournalText) {
  answer = [](std::string_view action) {
    if (action != "Run+SNM+Acc") return Answer::Done;
    XSPTXT("JnlTextReplace", "VIEW ROTATE UP 10");
    XSPTXT("NextCallback", "ACT");
    XSPTXT("NextAction", "View+Refresh");
    return Answer::Done;
  };
  EXPECT_EQ(QuItemActivate(*button, From::Line), Answer::Done);
  EXPECT_TRUE(callbackRequests().journalReplaced);  // also after the callbacks that followed
  EXPECT_EQ(QuItemActivate(*root->menuBar->children()[1], From::Line), Answer::Done);
  EXPECT_FALSE(callbackRequests().journalReplaced);
}

TEST_F(ActivationTest, AWindowWaitsForTheTypedCommand) {
  QuJnlAdd(TokenKind::Word, "RUN", nullptr);
  EXPECT_EQ(QuItemActivate(*button, From::Window), Answer::Refused);
  EXPECT_TRUE(calls.empty());
  ASSERT_EQ(shown.size(), 1u);
  EXPECT_EQ(shown[0].text, "Complete linemode command first.\n");
  QuJnlWrite(true);
  EXPECT_EQ(QuItemActivate(*button, From::Window), Answer::Done);
  EXPECT_EQ(calls.size(), 2u);
}

TEST_F(ActivationTest, MinusOneEndsTheProgramInOrder) {
  int closed = 0;
  atExit([&] { return ++closed, true; });
  answer = [](std::string_view) { return Answer::EndProgram; };
  try {
    QuItemActivate(*button, From::Line);
    FAIL();
  } catch (const ProcessEnded& end) {
    EXPECT_EQ(end.code, 0);
  }
  EXPECT_EQ(closed, 1);
  EXPECT_THROW(QuExit(), ProcessEnded);
  EXPECT_EQ(closed, 1);
}

TEST_F(ActivationTest, AnApplicationThatDoesNotCloseGivesExitCodeOne) {
  atExit([] { return false; });
  try {
    QuItemActivate(*root->exitItem, From::Line);
    FAIL();
  } catch (const ProcessEnded& end) {
    EXPECT_EQ(end.code, 1);
  }
  EXPECT_EQ(calls, std::vector<std::string>{"Exit+Acc"});
}

TEST_F(ActivationTest, NamedListsAreSortedAndRaiseTheirFlag) {
  Item& stop = *root->menuBar->firstChild()->children()[1];
  Strings points{"B10", "b2", "A"};
  answer = [&](std::string_view action) {
    if (action == "Points+Fil") XSPTVC("Points", points);
    if (action == "Notes+Fil") XSPTVC("Notes", Strings{"z", "a"});
    return Answer::Done;
  };
  EXPECT_FALSE(QuItemShown(stop));
  ListFillAll();
  ListFillAll();
  EXPECT_EQ(calls, std::vector<std::string>{"Points+Fil"});  // no item asks for the other's flag
  EXPECT_EQ(ListValues("Points"), (Strings{"A", "b2", "B10"}));
  EXPECT_TRUE(QuItemShown(stop));
  ListFillNamed({"Notes", "Unknown"});
  EXPECT_EQ(ListJoinValues({"Notes", "Points"}), (Strings{"z", "a", "A", "b2", "B10"}));

  // A callback asks for the list; it is empty now.
  points.clear();
  answer = [](std::string_view action) {
    if (XSTEST(Inquiry::Acc, action)) XSPINT("Points", 1);
    return Answer::Done;
  };
  EXPECT_EQ(QuItemActivate(stop, From::Line), Answer::Done);
  EXPECT_TRUE(ListValues("Points").empty());
  EXPECT_FALSE(QuItemShown(stop));
}

TEST_F(ActivationTest, ARefusedFillKeepsTheList) {
  answer = [](std::string_view) { return XSPTVC("Points", Strings{"A"}), Answer::Done; };
  ListFillNamed({"Points"});
  answer = [](std::string_view) { return Answer::Refused; };
  button->updateLists = {"Points"};
  EXPECT_TRUE(ListRefreshAfter(*button));
  EXPECT_EQ(ListValues("Points"), Strings{"A"});
  EXPECT_EQ(shown.size(), 1u);
}

TEST(MessageOutput, StandsInColumns) {
  const ShownMessages shown;
  QuMsgColumns({"a", "bb", "ccc"});
  QuMsgEmit(MessageKind::Information);
  QuMsgAppend("dropped");
  QuMsgDiscard();
  QuMsgEmit(MessageKind::Error);
  ASSERT_EQ(shown.size(), 1u);
  EXPECT_EQ(shown[0].text, "     a     bb    ccc\n");
}

}  // namespace
}  // namespace korvelt
