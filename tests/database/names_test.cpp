// Names, relations, lists and sessions: what models know of their records beyond the tables.
#include "database/names.h"

#include "database/id_dictionary.h"
#include "database/integer_lists.h"
#include "database/relations.h"
#include "database/session_record.h"
#include "database/tables.h"
#include "model_fixture.h"
#include "support/shown_messages.h"

namespace korvelt {
namespace {

const Table things("THG");

class NamedRecords : public DirectoryTest {
 protected:
  NamedRecords() {
    DEIDDF();
    dedydf();
    DSTAB("THG", "Thing");
    DSFLD("THG.NUM", kind::integer, "");
    DENMDF();
    DEYRDF();
    EXPECT_EQ(DEIDRG(), Status::Ok);
  }

  static int thing() {
    int record = noRecord;
    EXPECT_EQ(DERECN(things, record), Status::Ok);
    return record;
  }

  ShownMessages shown;
};

using enum NameAction;

TEST_F(NamedRecords, AreFoundByNameAndOwner) {
  const int name = DENAME(Create, "Pt1", "A*");
  ASSERT_NE(name, noRecord);
  EXPECT_EQ(DENAME(Create, "PT1", "A*"), noRecord);
  EXPECT_NE(DENAME(Create, "Pt1", "B*"), noRecord);
  EXPECT_EQ(DENAME(Find, "pt1", "A*"), name);
  EXPECT_EQ(DENAME(name).text, "Pt1");

  const int owner = thing();
  setDENOWN(name, owner);
  EXPECT_EQ(DENOWN(name), owner);
  EXPECT_EQ(nameOf(owner), name);
  DENDEL(name);
  EXPECT_TRUE(DSRECX(name)) << "its owner lives";
  EXPECT_EQ(shown.size(), 1);
  DERDEL(owner);
  EXPECT_EQ(nameOf(owner), noRecord);
  DENDEL(name);
  EXPECT_FALSE(DSRECX(name));
}

TEST_F(NamedRecords, AreFoundByPatterns) {
  for (const char* text : {"P3", "Q1", "p1", "P2", "R"}) {
    ASSERT_NE(DENAME(Create, text, "A"), noRecord);
    ASSERT_NE(DENAME(Create, text, "B"), noRecord);
  }
  using Texts = std::vector<std::string>;
  EXPECT_EQ(DENLST("p*", "B"), (Texts{"P3", "p1", "P2"}));  // in the order of their creation
  EXPECT_EQ(DENLST("&1", "A"), (Texts{"Q1", "p1"}));
  EXPECT_EQ(DENLST("P*", "*"), (Texts{"p1", "p1", "P2", "P2", "P3", "P3"}));
  EXPECT_EQ(DENLST("X", "*"), Texts{});
  EXPECT_EQ(DENAME(Count, "*", ""), 10);
  EXPECT_EQ(DENAME(Count, "*", "A"), 5);

  const int first = DENAME(Find, "P*", "A");
  const int second = DENAME(Next, "P*", "A", first);
  const int third = DENAME(Next, "P*", "A", second);
  EXPECT_EQ(DENAME(second).text, "p1");
  EXPECT_EQ(DENAME(third).text, "P2");
  EXPECT_EQ(DENAME(Next, "P*", "A", third), noRecord);
  EXPECT_EQ(DENAME(Next, "P*", "A", first), second);
  setDENAME(first, "Z", "A");
  EXPECT_EQ(DENAME(Next, "P*", "A", first), noRecord);
  EXPECT_EQ(DENAME(Next, "P*", "A", second), third);
  setDENAME(third, "Y", "A");
  EXPECT_EQ(DENAME(Next, "P*", "A", third), noRecord);
}

TEST_F(NamedRecords, AreRelated) {
  const int point = thing(), other = thing(), value = thing();
  const RelationEnd from{"FAP-SCF", point}, to{"SDV", value};
  ASSERT_EQ(DERELA(from, to), Status::Ok);
  ASSERT_EQ(DERELA(from, to), Status::Ok);
  ASSERT_EQ(DERELA({"FAP-AREA", point}, {"SDV", other}), Status::Ok);
  ASSERT_EQ(DERELA({"FAP-SCF", other}, to), Status::Ok);

  EXPECT_EQ(DERELL({}, {}).size(), 3);
  EXPECT_EQ(DERELF(from, {"SDV"}).to.record, value);
  EXPECT_EQ(DERELF({}, {"", value}), (Relation{from, to}));
  EXPECT_EQ(DERELF({"FAP-SCF", value}, {}), Relation{});
  EXPECT_EQ(DERELL({"", point}, {"SDV"}).size(), 2);

  DERELD({"FAP-AREA"}, {});
  EXPECT_EQ(DERELL({}, {}).size(), 2);
  DERDEL(value);
  EXPECT_TRUE(DERELL({}, {}).empty());
  EXPECT_FALSE(DSRECX(value));
}

TEST_F(NamedRecords, AreKeptInLists) {
  int list = noRecord;
  ASSERT_EQ(DEILSA(list, {}), Status::Ok);
  EXPECT_EQ(list, noRecord);
  ASSERT_EQ(DEILSA(list, std::array{1, 2, 3}), Status::Ok);
  ASSERT_EQ(DEILSA(list, std::array{4}), Status::Ok);
  EXPECT_EQ(DEILSN(list), 4);
  EXPECT_EQ(DEILSG(list, 3, 5), (std::vector{3, 4}));
  EXPECT_EQ(DEILSG(list, 5), std::vector<int>());
  DEILSD(list);
  EXPECT_EQ(DEILSG(list), std::vector<int>());
  EXPECT_TRUE(shown.empty());
}

TEST_F(DirectoryTest, TellsWhoWroteIt) {
  Session session{"KORVELT", "1.0", 1, "Input data"}, found;
  EXPECT_EQ(DASESS(SessionAction::Last, found), Status::Failed);
  DAADMT();
  EXPECT_EQ(DASESS(SessionAction::Change, session), Status::Failed);
  EXPECT_EQ(DEADM(AdministrationAction::Read, found), Status::Failed);
  ASSERT_EQ(DASESS(SessionAction::Init, session), Status::Ok);
  EXPECT_EQ(DASESS(SessionAction::Init, session), Status::Failed);
  EXPECT_EQ(DEADM(AdministrationAction::Write, session), Status::Failed);
  ASSERT_EQ(DEADM(AdministrationAction::Read, found), Status::Ok);
  EXPECT_EQ(found.title, "Input data");

  session.program = "A program with a long name";
  ASSERT_EQ(DASESS(SessionAction::Change, session), Status::Ok);
  ASSERT_EQ(DASESS(SessionAction::Enter, found), Status::Ok);
  EXPECT_EQ(found.program, "A program with a");
  const int last = DSADAD(Table("ADM"), Step::Previous, noRecord);
  EXPECT_EQ(get(last, Field<int>("ADM.INX")), 3);
  const Field<std::string> end("ADM.DTE");
  EXPECT_EQ(get(last, end), "*** NOT CLOSED ***");
  ASSERT_EQ(DASESS(SessionAction::Exit, session), Status::Ok);
  EXPECT_EQ(get(last, end).size(), 20);
}

}  // namespace
}  // namespace korvelt
