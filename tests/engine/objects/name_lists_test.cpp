#include "engine/objects/name_lists.h"

#include "engine/objects/objects_fixture.h"

namespace korvelt {
namespace {

class NameListTest : public ObjectTest {};

TEST_F(NameListTest, EachListHasItsObjectsInAlphabeticOrder) {
  ASSERT_EQ(normal("b", 10, 2), Status::Ok);
  ASSERT_EQ(normal("A", "b", 2), Status::Ok);
  ASSERT_EQ(PICRDV("M", "", "Multi-Normal", "Cor-StD-Mean", {0.5, 1, 1, 0, 0}, 2), Status::Ok);
  ASSERT_EQ(PICRCV("C", "", 1), Status::Ok);
  ASSERT_EQ(PICRSE("E", "", "A", "=", 0), Status::Ok);
  ASSERT_EQ(PICRSE("F", "", "A", "<", 0), Status::Ok);
  ASSERT_EQ(create("Twice", {{"X", ""}}, "2 * X"), Status::Ok);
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

TEST_F(NameListTest, OneNameIsFoundWithoutTheOthers) {
  ASSERT_EQ(PICRCV("C1", "", 1), Status::Ok);
  ASSERT_EQ(normal("Load", "C1", 2), Status::Ok);
  ASSERT_EQ(PICRCV("c2", "", 1), Status::Ok);

  EXPECT_EQ(nameInList("VarFix", "C2"), "c2");
  EXPECT_EQ(nameInList("VarFix", "Load"), "");
  EXPECT_EQ(nameInList("VarAll", "Load-Mean"), "");
  EXPECT_EQ(nameInList("VarPar", "load-mean"), "Load-Mean");

  // From where the name stands, and around.
  EXPECT_EQ(nextInList("VarFix", ""), "C1");
  EXPECT_EQ(nextInList("VarFix", "C11"), "c2");
  EXPECT_EQ(nextInList("VarFix", "D"), "C1");
  EXPECT_EQ(nextInList("VarGen", ""), "");

  std::string lists;
  for (const ListEntry& entry : listsWith(ModelObject::Variable, record("Load")))
    lists += std::string(entry.list) + ":" + entry.name + " ";
  EXPECT_EQ(lists,
            "VarAll:Load VarCha:Load VarDis1D:Load VarDisUni:Load VarPar:Load-Mean "
            "VarParNu:Load-Stand-Dev ");
}

}  // namespace
}  // namespace korvelt
