#include <gtest/gtest.h>

#include "ui/dialogs/value_checks.h"
#include "ui/fields/final_buttons.h"
#include "ui/fields/item_factory.h"
#include "ui/items/conditions.h"
#include "ui/items/item_queries.h"
#include "ui/items/root.h"

namespace korvelt {
namespace {

TEST(ValueChecks, TellValuesAndBounds) {
  using enum ValueCheck;
  const std::vector<Interval> positive{{Interval::End{0, false}, {}}};
  const std::vector<Interval> unit{{Interval::End{0, true}, Interval::End{1, false}}};
  EXPECT_EQ(QuCheckInteger("2.1e3"), Valid);
  EXPECT_EQ(QuCheckInteger("2.5"), NoValue);
  EXPECT_EQ(QuCheckInteger("2147483647"), Valid);
  EXPECT_EQ(QuCheckInteger("-2147483648"), NoValue);
  EXPECT_EQ(QuCheckInteger("0", positive), TooSmall);
  EXPECT_EQ(QuCheckReal("1e39"), NoValue);
  EXPECT_EQ(QuCheckDouble("1e39", positive), Valid);
  EXPECT_EQ(QuCheckDouble("0", unit), Valid);
  EXPECT_EQ(QuCheckDouble("1", unit), TooLarge);
  EXPECT_EQ(QuCheckDouble("x"), NoValue);
  EXPECT_TRUE(QuCheckName("a_b-1"));
  for (const char* name : {"", "_a", "a b", "a.b", "\xe6"}) EXPECT_FALSE(QuCheckName(name)) << name;
}

TEST(Conditions, DecideWhatIsShown) {
  Item item(ItemType::MenuButton);
  EXPECT_TRUE(QuItemShown(item));

  item.ifFlag = {"Points", "Years"};
  EXPECT_FALSE(QuItemShown(item));
  QuAppFlagSet({"YEARS", "Other"});
  EXPECT_TRUE(QuItemShown(item));

  item.ifAppState = {"Nested"};
  EXPECT_FALSE(QuItemShown(item));
  QuAppStateSet({"nested"});
  EXPECT_TRUE(QuItemShown(item));

  item.ifState = {"Env"};
  EXPECT_TRUE(QuItemShown(item));  // no state is set yet
  QuSetState("All");
  EXPECT_FALSE(QuItemShown(item));
  QuSetState("ENV");
  EXPECT_TRUE(QuItemShown(item));

  item.validate = true;
  item.validationState = 0;
  EXPECT_FALSE(QuItemShown(item));
  item.validationState = -1;

  item.obsolete = true;
  EXPECT_FALSE(QuItemShown(item));
  offerObsoleteItems(true);
  EXPECT_TRUE(QuItemShown(item));

  QuAppFlagClear({"years"});
  EXPECT_FALSE(QuItemShown(item));
}

TEST(Items, KnowTheirPlaceInTheDialog) {
  Root root;
  Item& button = QuMenuItemNew(root, ItemType::PushButton);
  Item& dialog = QuMenuItemNew(button, ItemType::DialogBox);
  Item& box = QuMenuItemNew(dialog, ItemType::RadioBox);
  Item& first = QuMenuItemNew(box, ItemType::RadioButton);
  Item& second = QuMenuItemNew(box, ItemType::RadioButton);
  Item& field = QuMenuItemNew(second, ItemType::InputField, ValueType::Real);
  Item& inner = QuMenuItemNew(dialog, ItemType::PushButton);
  Item& innerDialog = QuMenuItemNew(inner, ItemType::DialogBox);
  QuMenuItemNew(innerDialog, ItemType::InputField).ident = {"Hidden"};
  Item& last = QuMenuItemNew(dialog, ItemType::Label);
  last.ident = {"Label"};

  std::vector<Item*> walk;
  for (Item* item = &dialog; item; item = QuItemNextInDialog(*item)) walk.push_back(item);
  EXPECT_EQ(walk, (std::vector<Item*>{&dialog, &box, &first, &second, &field, &inner, &last}));
  EXPECT_EQ(QuItemFindIdent(dialog, "Label"), &last);
  EXPECT_EQ(QuItemFindIdent(dialog, "Hidden"), nullptr);
  EXPECT_EQ(QuItemDialog(field), &dialog);
  EXPECT_EQ(rootOf(field), &root);

  EXPECT_FALSE(QuItemEffective(field));
  box.choice = &second;
  EXPECT_TRUE(QuItemEffective(field));
  EXPECT_TRUE(QuItemEnabled(field));
  box.choice = &first;
  EXPECT_FALSE(QuItemEnabled(field));
}

TEST(FinalButtons, TakeOverTheCallbacks) {
  Root root;
  Item& buttons = QuMenuItemNew(root, ItemType::FinalButtons);
  buttons.acceptCallback = "ACCEPT";
  buttons.updateCallback = "UPDATE";
  buttons.init = true;
  EXPECT_TRUE(addFinalButtons(buttons, {"ok", "Apply", "OK", "Reset", "Cancel"}));
  ASSERT_EQ(buttons.children().size(), 4u);
  const Item& ok = *buttons.children()[0];
  const Item& reset = *buttons.children()[2];
  const Item& cancel = *buttons.children()[3];
  EXPECT_TRUE(ok.closes && ok.returnKey && ok.init);
  EXPECT_FALSE(buttons.children()[1]->returnKey);
  EXPECT_EQ(reset.updateCallback, "UPDATE");
  EXPECT_EQ(reset.actionText, "+Reset");
  EXPECT_TRUE(cancel.closes && !cancel.init && cancel.acceptCallback.empty());
}

}  // namespace
}  // namespace korvelt
