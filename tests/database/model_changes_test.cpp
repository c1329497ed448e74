#include "database/model_changes.h"

#include "database/directory_check.h"
#include "database/open_file.h"
#include "model_fixture.h"
#include "random_work.h"

namespace korvelt {
namespace {

class Changes : public ModelTest {
 protected:
  void SetUp() override {
    createModel({"Input data", 20, 60, 0});
    RandomWork::defineTables();
  }
  static void work(RandomWork& random, int steps) {
    for (; steps > 0; --steps) random.step();
  }
};

// Whatever was done before and after, and whether it was saved or not.
TEST_F(Changes, AreUndoneAsIfTheyHadNeverBeenMade) {
  RandomWork random(1);
  for (int i = 0; i < 300; ++i) {
    work(random, i % 3);
    if (i % 7 == 0) {
      EXPECT_EQ(savePoint(), Status::Ok);
    }
    const uint64_t before = RandomWork::digest();
    const int pages = openFile(unit)->header().lastPage;
    ModelChanges changes;
    work(random, i % 11);
    const ModelChanges inner;  // is part of the outer ones
    work(random, 1);
    changes.undo();
    ASSERT_EQ(RandomWork::digest(), before) << i;
    ASSERT_EQ(findDamage(*currentDirectory), "") << i;
    EXPECT_EQ(openFile(unit)->header().lastPage, pages);
    RandomWork::readAll();
  }
  const uint64_t last = RandomWork::digest();
  ASSERT_EQ(closeModel(), Status::Ok);
  ASSERT_EQ(openModel(), Opening::Done);
  EXPECT_EQ(RandomWork::digest(), last);
}

TEST_F(Changes, StandWhereARunSaysSo) {
  RandomWork random(2);
  work(random, 20);
  ModelChanges changes;
  work(random, 20);
  keepChanges();
  work(random, 20);
  const uint64_t kept = RandomWork::digest();
  changes.undo();
  EXPECT_EQ(RandomWork::digest(), kept);
}

}  // namespace
}  // namespace korvelt
