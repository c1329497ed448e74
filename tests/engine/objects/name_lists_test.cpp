#include "engine/objects/name_lists.h"

#include "engine/objects/objects_fixture.h"

namespace korvelt {
namespace {

class NameListTest : public ObjectTest {};

TEST_F(NameListTest, EachListHasItsObjectsInAlphabeticOrder) {
  ASSERT_EQ(normal("b", 10, 2), 0);
  ASSERT_EQ(normal("A", "b", 2), 0);
  ASSERT_EQ(PICRDV("M", "", "Multi-Normal", "Cor-StD-Mean", {0.5, 1, 1, 0, 0}, 2), 0);
  ASSERT_EQ(PICRCV("C", "", 1), 0);
  ASSERT_EQ(PICRSE("E", "", "A", "=", 0), 0);
  ASSERT_EQ(PICRSE("F", "", "A", "<", 0), 0);
  ASSERT_EQ(create("Twice", {{"X", ""}}, "2 * X"), 0);
  PISTWP(ModelObject::Variable, "A");

  const struct {
    std::string list;
    std::vector<std::string> names;
  } cases[] = {
      {"VarAll", {"A", "b", "C", "M"}},
      {"VarCha", {"b", "C", "M"}},
      {"VarDis1D", {"A", "b"}},
      {"VarDisUni", {"b"}},
      {"VarDisCoo", {"M-1", "M-2"}},
      {"VarParNu",
       {"A-Stand-Dev", "b-Mean", "b-Stand-Dev", "C", "M-Corr-1-2", "M-Mean-1", "M-Mean-2",
        "M-StDev-1", "M-StDev-2"}},
      {"EVENT-NOCOEQ", {"F"}},
      {"FunSym", {"Twice"}},
      {"SUBLIB-ALL", {"Distribution", "Math", "Misc", "Prob-Logical", "SpecialFu"}},
  };
  for (const auto& [list, names] : cases) EXPECT_EQ(PIFLNA(list), names) << list;

  EXPECT_TRUE(PIFLNA("Nothing").empty());
  EXPECT_TRUE(wasTold("Illegal fill object: Nothing"));
}

}  // namespace
}  // namespace korvelt
