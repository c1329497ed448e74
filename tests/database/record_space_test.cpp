#include "database/record_space.h"

#include <gtest/gtest.h>

#include "database/directories.h"
#include "database/records.h"

using namespace korvelt;

namespace {

struct RecordSpace : testing::Test {
  RecordSpace() {
    DirectoryShape shape;
    EXPECT_EQ(DSDIRO(0, 1, DirectoryMode::create, shape), 0);
  }
  int32_t create(int length) {
    int32_t address = 0;
    EXPECT_EQ(DSIDAL(length, address), 0);
    return address;
  }
  const DirectoryControl& control() { return currentDirectory->control(); }
};

}  // namespace

TEST_F(RecordSpace, givesAddressesAndNeverTheSameAgain) {
  EXPECT_EQ(create(10), 1);
  EXPECT_EQ(create(10), 81);
  EXPECT_EQ(create(10), 161);
  DSIDLB(81);
  EXPECT_FALSE(currentDirectory->isLive(81));
  EXPECT_EQ(create(10), 82);
}
