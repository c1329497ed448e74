#include "database/tables.h"

#include <array>
#include <tuple>

#include "database/current_directory.h"
#include "database/records.h"
#include "model_fixture.h"

namespace korvelt {
namespace {

class Tables : public DirectoryTest {
 protected:
  Tables() : DirectoryTest({"", 6, 9}) {}

  static int errors() { return currentDirectory->descriptionErrors; }
};

const Table things("THG");

TEST_F(Tables, LayTheirFieldsOutAsOtherProgramsExpect) {
  DSTAB("ONE", "");
  DSTAB("THG", "");
  for (const char* name : {"THG.A", "THG.B", "THG.C", "THG.D"}) DSFLD(name, kind::integer, "");
  DSFLD("THG.VI", kind::varyingIntegers, "");
  DSFLD("THG.KEY", kind::integersKeyBothWays(2, 10), "");
  const TableDescriptor& table = currentDirectory->table(2);
  const FieldDescriptor& varying = currentDirectory->field(5);
  const FieldDescriptor& key = currentDirectory->field(6);
  EXPECT_EQ(varying.offset, 9);
  EXPECT_EQ(key.offset, 12);
  EXPECT_EQ(table.recordBytes, -56);
  EXPECT_EQ(table.variableFields, 1);
  EXPECT_EQ(table.firstKeyField, 6);
  EXPECT_EQ(key.indexTable, 3);
  EXPECT_EQ(currentDirectory->access(3).indexOrders, 3);

  EXPECT_EQ(currentDirectory->control().shortestBlock, 6);
  DSTAB("TWO", "");
  EXPECT_EQ(currentDirectory->control().shortestBlock, 16);
}

// A model that was made by an earlier version of a module, and the definitions of the present one.
TEST_F(Tables, AreComparedWithThoseThatExist) {
  const auto define = [](const FieldKind& second) {
    DSTAB("THG", "Thing");
    DSFLD("THG.A", kind::integers(2), "");
    DSFLD("THG.WITH-A-LONG-NAME", second, "");
    DSTAB("OTHER", "");
  };
  define(kind::text(8));
  const long stamp = currentDirectory->stamp();
  define(kind::text(8));
  EXPECT_EQ(currentDirectory->stamp(), stamp);
  EXPECT_EQ(errors(), 0);
  define(kind::text(9));
  EXPECT_EQ(errors(), 1);
  define(kind::real);
  EXPECT_EQ(errors(), 3);  // the kind and the length
  DSFLD("THG.A", kind::integers(2), "");
  EXPECT_EQ(errors(), 4);  // it belongs to another table
  DSFLD("OTHER.A", kind::integers(0), "");
  DSFLD("OTHER.B", kind::textKey(81, 10), "");
  DSFLD("OTHER.C", kind::integerKey(1), "");
  EXPECT_EQ(errors(), 7);
  EXPECT_EQ(DSDIRU(0, 1), Status::Failed);
  DirectoryShape shape;
  EXPECT_EQ(DSDIRO(0, 1, DirectoryMode::Create, shape), Opening::Done);
}

TEST_F(Tables, GetNewFieldsBesideOldRecords) {
  const Field<int> old("THG.OLD"), fresh("THG.FRE"), owner("THG.OWN");
  const Field<std::string> text("THG.TXT");
  DSTAB("THG", "");
  DSFLD("THG.OLD", kind::integer, "");
  int first, second;
  ASSERT_EQ(DSRECN(things, first), Status::Ok);
  ASSERT_EQ(DSRECN(things, second), Status::Ok);
  put(first, old, 1);
  put(second, old, 2);

  DSTAB("THG", "");
  DSFLD("THG.FRE", kind::integer, "");  // before the first one
  DSFLD("THG.OLD", kind::integer, "");
  DSFLD("THG.OWN", kind::record, "");
  DSFLD("THG.TXT", kind::text(12), "");
  EXPECT_EQ(errors(), 0);
  EXPECT_EQ(currentDirectory->table(things).firstField, 2);
  put(first, fresh, 7, owner, second, text, "nowhere");  // refused where there is no room
  EXPECT_EQ(get(first, text), "");
  EXPECT_EQ(get(first, owner), noRecord);
  EXPECT_EQ(get(second, old), 2);
  int third;
  ASSERT_EQ(DSRECN(things, third), Status::Ok);
  put(third, fresh, 7, owner, second, text, "here");
  EXPECT_EQ(get(third, text), "here");
  EXPECT_EQ(get(third, owner), second);

  // An index could not hold the old records, and values of varying length have no place in them.
  DSFLD("THG.KEY", kind::integerKey(10), "");
  DSFLD("THG.VAR", kind::varyingText, "");
  EXPECT_EQ(errors(), 2);
}

TEST_F(Tables, RunOutOfSlots) {
  for (int i = 0; i < 7; ++i) DSTAB("T" + std::to_string(i), "");
  EXPECT_EQ(errors(), 1);
  DSFLD("T6.A", kind::integer, "");  // no table, no field
  EXPECT_EQ(errors(), 2);
  DSTAB("T0", "");
  DSFLD("T0.KEY", kind::integerKey(10), "");  // its index has no room
  EXPECT_EQ(errors(), 3);
  for (int i = 0; i < 10; ++i) DSFLD("T0." + std::to_string(i), kind::integer, "");
  EXPECT_EQ(errors(), 4);
}

TEST_F(Tables, AreFoundByHandlesInEveryDirectory) {
  const Field<int> value("THG.VAL");
  EXPECT_FALSE(things.exists());
  DSTAB("THG", "");
  DSFLD("THG.VAL", kind::integer, "");
  int first;
  ASSERT_EQ(DSRECN(things, first), Status::Ok);
  put(first, value, 1);

  DirectoryShape shape;
  ASSERT_EQ(DSDIRO(0, 2, DirectoryMode::Create, shape), Opening::Done);
  EXPECT_FALSE(value.exists());
  DSTAB("ELSE", "");
  DSTAB("THG", "");
  DSFLD("THG.GAP", kind::doubleReal, "");
  DSFLD("THG.VAL", kind::integer, "");
  int second;
  ASSERT_EQ(DSRECN(things, second), Status::Ok);
  put(second, value, 2);
  EXPECT_EQ(things, 2);

  setDEDIR(1);
  EXPECT_EQ(things, 1);
  EXPECT_EQ(get(first, value), 1);
  {
    const InDirectory other({0, 2});
    EXPECT_EQ(get(second, value), 2);
    EXPECT_EQ(DEDIR(), 2);
  }
  EXPECT_EQ(DEDIR(), 1);
  setDEDIR(3);  // is not open
  EXPECT_EQ(DEDIR(), 1);
  EXPECT_EQ(DSDIRS(0, 2, CloseMode::Forget), Status::Ok);
}

TEST_F(Tables, AreListedInTheDictionaryOfNames) {
  int table = 0, field = 0, kind = 0;
  EXPECT_FALSE(DSFLDN("THG.VAL", table, field, kind));  // there is no dictionary yet
  DSTAB("ID", "");
  DSFLD("ID.KEY", kind::textKey(16, 100), "");
  DSFLD("ID.TBL", kind::integers(3), "");
  int entry;
  ASSERT_EQ(DSRECN(Table("ID"), entry), Status::Ok);
  put(entry, Field<std::string>("ID.KEY"), "A-NAME-OF-SIXTEE", Field<int[]>("ID.TBL"),
      std::array{5, 7, 104});
  EXPECT_FALSE(DSFLDN("THG.VAL", table, field, kind));
  EXPECT_TRUE(DSFLDN("A-NAME-OF-SIXTEEN", table, field, kind));
  EXPECT_EQ(std::tuple(table, field, kind), std::tuple(5, 7, 104));
}

}  // namespace
}  // namespace korvelt
