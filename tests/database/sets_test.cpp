#include "database/sets.h"

#include <climits>
#include <map>
#include <random>

#include "database/key_tree.h"
#include "database/tables.h"
#include "model_fixture.h"
#include "support/shown_messages.h"

namespace korvelt {
namespace {

class Sets : public DirectoryTest {
 protected:
  Sets() {
    DMDTB();
    for (const char* table : {"MEM", "JNT"}) {
      DSTAB(table, "");
      DSFLD(std::string(table) + ".NUM", kind::integer, "");
    }
    for (int i = 0; i < 5; ++i) {
      records.push_back(noRecord);
      EXPECT_EQ(DSRECN(members, records.back()), Status::Ok);
    }
  }

  static int create(const ObjectType& type) {
    int set = noRecord;
    EXPECT_EQ(DMNEW(set), Status::Ok);
    EXPECT_EQ(DMADDT(set, type), Status::Ok);
    return set;
  }

  const Table members{"MEM"}, joints{"JNT"};
  std::vector<int> records;
  ShownMessages shown;
};

using Records = std::vector<int>;

// Against a standard container: entries come, go and are walked in order.
TEST_F(Sets, KeepTheirKeysInTrees) {
  int tree;
  ASSERT_EQ(D1BNEW(TreeKeys::Repeated, 1, tree), Status::Ok);
  const Table nodes("D1BTRE");
  std::multimap<int, int> expected;
  std::mt19937 random(3);
  for (int i = 0; i < 6000; ++i) {
    const int key = std::uniform_int_distribution(0, 1500)(random);
    if (i % 3000 < 2000) {
      ASSERT_EQ(D1BPUT(tree, std::span(&key, 1), i), Status::Ok);
      expected.emplace(key, i);
    } else {
      const auto last = expected.upper_bound(key);
      const bool there = expected.count(key) > 0;
      ASSERT_EQ(D1BREM(tree, std::span(&key, 1)), there);
      if (there) expected.erase(std::prev(last));
    }
    if (i == 21 || i == 22) {
      EXPECT_EQ(DSNREC(nodes), i == 21 ? 1 : 3);
    }
  }
  TreeEntry entry{{INT_MIN}};
  for (const auto& [key, address] : expected) {
    ASSERT_TRUE(D1BNXT(tree, entry));
    EXPECT_EQ(entry.key.front(), key);
    EXPECT_EQ(entry.address, address);
  }
  EXPECT_FALSE(D1BNXT(tree, entry));
  for (const auto& [key, address] : expected) ASSERT_TRUE(D1BREM(tree, std::span(&key, 1)));
  EXPECT_EQ(DSNREC(nodes), 1);
  const int key = 5;
  ASSERT_EQ(D1BPUT(tree, std::span(&key, 1), 50), Status::Ok);
  EXPECT_TRUE(D1BFND(tree, std::span(&key, 1)));
  D1BDLT(tree);
  EXPECT_EQ(DSNREC(nodes), 0);
}

TEST_F(Sets, AreFilledAndCombined) {
  const ObjectType type{members, 1, 0};
  const int set = create(type), other = create(type);
  EXPECT_EQ(membersOf(set), Records());
  for (const int record : {records[3], records[1], records[3]})
    ASSERT_EQ(DMADDM(set, type, record), Status::Ok);
  EXPECT_EQ(membersOf(set), (Records{records[1], records[3]}));
  EXPECT_EQ(DMNMEM(set, type).listed, 2);

  DMFILL(other, type);
  EXPECT_EQ(membersOf(other), records);
  ASSERT_EQ(DMSUBS(other, set), Status::Ok);
  EXPECT_EQ(membersOf(other), (Records{records[0], records[2], records[4]}));
  EXPECT_TRUE(DMNMEM(other, type).allBut);
  ASSERT_EQ(DMUNIO(set, other), Status::Ok);
  EXPECT_EQ(membersOf(set), records);
  ASSERT_EQ(DMUNIO(set, set), Status::Ok);
  ASSERT_EQ(DMSUBS(set, set), Status::Ok);
  EXPECT_EQ(membersOf(set), Records());
  EXPECT_TRUE(shown.empty());

  const int ofJoints = create({joints, 1, 0});
  EXPECT_EQ(DMUNIO(ofJoints, other), Status::Failed);
  EXPECT_EQ(shown.size(), 1);

  const Field<std::string> name("SET.NAM");
  for (const int each : {set, ofJoints}) put(each, name, " DEFAULT");
  EXPECT_EQ(DMSNAM(" DEFAULT", joints), ofJoints);
  EXPECT_EQ(DMSNAM(" DEFAULT SET", members), set) << "names are cut";
  EXPECT_EQ(DMSNAM("OTHER", members), noRecord);
}

TEST_F(Sets, AreSorted) {
  const ObjectType type{members};
  const int set = create(type);
  DMFILL(set, type);
  const auto pairs = [&](int record, std::span<int> key) {  // 0 0 1 1 2
    key[0] = static_cast<int>(std::ranges::find(records, record) - records.begin()) / 2;
  };
  ASSERT_EQ(DMSORT(set, type, 1, SortOrder::Descending, pairs), Status::Ok);
  EXPECT_EQ(membersOf(set), (Records{records[4], records[2], records[3], records[0], records[1]}));
  ASSERT_EQ(DMREMM(set, type, records[2]), Status::Ok);
  EXPECT_EQ(membersOf(set), (Records{records[0], records[1], records[3], records[4]}));
  EXPECT_EQ(DSNREC(Table("D1BTRE")), 1);
}

}  // namespace
}  // namespace korvelt
