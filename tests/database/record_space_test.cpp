#include "database/record_space.h"

#include "database/directory_check.h"
#include "database/records.h"
#include "database/work_area.h"
#include "model_fixture.h"

using namespace korvelt;

namespace {

class RecordSpace : public DirectoryTest {
 protected:
  RecordSpace() : DirectoryTest({"", 1, 1, 4 * pageWords}) {
    currentDirectory->table(1).code = 22;
    currentDirectory->table(1).recordBytes = 20;
    currentDirectory->access(1).oldest = currentDirectory->access(1).newest = noRecord;
  }
  ~RecordSpace() override { EXPECT_EQ(findDamage(*currentDirectory), ""); }

  int32_t create(int length) {
    int32_t address = noRecord;
    if (DSIDAL(length, address) == Status::Ok) linkRecord(1, address);
    return address;
  }
  void remove(int32_t address) {
    DSIRCD(1, address);
    DSIDLB(address);
  }
  int length(int32_t address) { return currentDirectory->head(address).length; }
  const DirectoryControl& control() { return currentDirectory->control(); }
};

}  // namespace

TEST_F(RecordSpace, NeverGivesAnAddressTwiceInARow) {
  EXPECT_EQ(create(10), 1);
  int32_t second = create(10);
  EXPECT_EQ(second, 81);
  EXPECT_EQ(create(10), 161);
  for (const int32_t next : {82, 83, 84, 85, 86, 87, 81}) {
    remove(second);
    EXPECT_FALSE(currentDirectory->isLive(second));
    second = create(10);
    EXPECT_EQ(second, next);
  }
}

TEST_F(RecordSpace, CountsOnWhereAnAreaWasMerged) {
  create(10), create(10), create(10), create(10);
  remove(1), remove(81);
  EXPECT_EQ(control().deletedAreas, 1);
  EXPECT_EQ(create(10), 82);  // the upper half of the area
  remove(82);
  EXPECT_EQ(create(10), 83);
}

TEST_F(RecordSpace, JoinsNeighboursThatAreDeleted) {
  const int32_t lower = create(20), middle = create(20), upper = create(20);
  create(20);
  for (const int32_t each : {middle, lower, upper}) {
    remove(each);
    EXPECT_EQ(control().deletedAreas, 1);
  }
  EXPECT_EQ(control().deletedWords, 60);
  EXPECT_EQ(length(create(40)), 60);  // the rest would be shorter than the block
  EXPECT_EQ(control().deletedArea, noRecord);
}

TEST_F(RecordSpace, KeepsShortBlocksInOnePageAndLongOnesInWholePages) {
  for (int i = 0; i < 135; ++i) create(30);
  EXPECT_EQ(create(100), pageWords * addressesPerWord + 1);
  EXPECT_EQ(control().deletedWords, 46);
  const int32_t longer = create(5000);
  EXPECT_EQ(longer, 2 * pageWords * addressesPerWord + 1);
  EXPECT_EQ(length(longer), 2 * pageWords);

  // Its pages serve only long blocks again, until there are no others.
  remove(longer);
  EXPECT_EQ(create(5000), longer + 1);
  remove(longer + 1);
  EXPECT_EQ(create(3900) / addressesPerPage, 1);
  EXPECT_EQ(create(4000) / addressesPerPage, 3);
  EXPECT_EQ(create(5000), noRecord);
  EXPECT_EQ(create(4000) / addressesPerPage, 2);
  EXPECT_EQ(create(4000), noRecord);
}

TEST_F(RecordSpace, IsNotSearchedAgainWhereAllIsTooShort) {
  const int32_t longer = create(5000);
  const int32_t first = create(40);
  create(10);
  const int32_t second = create(40);
  create(10);
  const int32_t shorter = create(20);
  create(10);
  for (const int32_t each : {longer, first, second, shorter}) remove(each);
  EXPECT_EQ(create(40), first + 1);
  EXPECT_EQ(control().deletedArea, second);
  EXPECT_EQ(create(40), second + 1);
  create(40);
  EXPECT_EQ(currentDirectory->longestShortArea, 20);
}

TEST_F(RecordSpace, StaysWholeWhenItIsFull) {
  create(3 * pageWords);
  create(1000), create(1000);
  // No room: the rest of the page is a deleted area now and must not be given out twice.
  EXPECT_EQ(create(3000), noRecord);
  const int32_t first = create(500), second = create(500);
  EXPECT_NE(first, noRecord);
  EXPECT_NE(second, noRecord);
  EXPECT_EQ(create(1 << 30), noRecord);
}

TEST(WorkArea, GrowsInWholePagesAndKeepsItsValues) {
  std::vector<double> area;
  DSWKAL(area, 2000);
  ASSERT_EQ(area.size(), 2048);
  area[2047] = 0.5;
  DSWKAL(area, 3000);
  EXPECT_EQ(area.size(), 4096);
  EXPECT_EQ(area[2047], 0.5);
  DSWKDA(area);
  EXPECT_EQ(area.capacity(), 0);
}
