#include "database/searches.h"
#include "database/tables.h"
#include "model_fixture.h"

namespace korvelt {
namespace {

const Table things("THG");
const Field<int> number("THG.NUM");

class KeysInAFile : public ModelTest, public ::testing::WithParamInterface<int> {
 protected:
  void expectKeys(const std::vector<std::pair<int, int>>& keysAtPositions) {
    for (const auto& [position, key] : keysAtPositions)
      EXPECT_EQ(get(DSADIX(number, position), number), key) << position;
  }
};

TEST_P(KeysInAFile, LastsThroughDeletionAndReopening) {
  createModel();
  DSTAB("THG", "Thing");
  DSFLD("THG.NUM", kind::integerKey(GetParam()), "Number");
  std::vector<int> records(1000);
  int64_t value = 1;
  for (int& record : records) {
    value = (1103515245 * value + 12345) % (int64_t{1} << 31);
    ASSERT_EQ(DSRECN(things, record), Status::Ok);
    put(record, number, static_cast<int>(value % 100000));
  }
  EXPECT_EQ(get(records[0], number), 27590);

  const auto expectAll = [&] {
    expectKeys({{1, 23}, {250, 23213}, {500, 46985}, {1000, 99972}});
    int position;
    EXPECT_EQ(DSKEYI(number, 50000, &position), noRecord);
    EXPECT_EQ(position, 536);
  };
  expectAll();
  ASSERT_EQ(closeModel(), Status::Ok);
  ASSERT_EQ(openModel(), Opening::Done);
  expectAll();

  for (size_t i = 2; i < records.size(); i += 3) DSRECD(records[i]);
  const auto expectRest = [&] {
    EXPECT_EQ(DSNREC(things), 667);
    expectKeys({{1, 128}, {334, 47073}, {667, 99844}});
  };
  expectRest();
  ASSERT_EQ(closeModel(), Status::Ok);
  ASSERT_EQ(openModel(), Opening::Done);
  expectRest();
  ASSERT_EQ(closeModel(), Status::Ok);
}

INSTANTIATE_TEST_SUITE_P(NodeSizes, KeysInAFile, ::testing::Values(2, 500));

}  // namespace
}  // namespace korvelt
