#include "app/menu_text.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "app/program.h"
#include "ui/description/description.h"
#include "ui/description/references.h"

namespace korvelt {
namespace {

const Item* childNamed(const Item& parent, std::string_view name) {
  for (const auto& child : parent.children())
    if (child->name() == name) return child.get();
  return nullptr;
}

TEST(MenuText, HasAllListsAndOffersWhatThereIs) {
  KRVAPI();
  std::string error;
  const std::unique_ptr<Root> root = readDescription(menuText, error);
  ASSERT_TRUE(root) << error;
  const auto isList = [](const auto& item) { return item->type == ItemType::DefineList; };
  EXPECT_EQ(std::ranges::count_if(root->children(), isList), 75);

  removeUnserved(*root);
  const Item* file = childNamed(*root->menuBar, "File");
  ASSERT_TRUE(file);
  EXPECT_TRUE(childNamed(*file, "Exit"));
  EXPECT_FALSE(childNamed(*file, "Plot"));  // nothing can be drawn yet
}

}  // namespace
}  // namespace korvelt
