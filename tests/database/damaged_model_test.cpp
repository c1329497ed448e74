// Models that are damaged at random are refused and left as they are, or they open and work.
#include <cstdlib>
#include <random>

#include "base/end_process.h"
#include "model_fixture.h"
#include "random_work.h"

using namespace korvelt;

namespace {

class DamagedModel : public ModelTest {
 protected:
  DamagedModel() {
    createModel({"Input data", 14, 18, 1 << 16});
    RandomWork::defineTables();
    RandomWork work(5);
    for (int i = 0; i < 60; ++i) work.step();
    EXPECT_EQ(closeModel(), Status::Ok);
    good = readFile(model);
  }

  // Writes a damaged model and works with it if it opens. Whether it was refused.
  bool tryModel(const std::string& bytes) {
    writeFile(model, bytes);
    if (!isOpen(openModel())) {
      EXPECT_TRUE(readFile(model) == bytes) << "a refused file was changed";
      return true;
    }
    RandomWork::defineTables();
    if (DSDIRU(unit, 1) != Status::Ok) {
      EXPECT_EQ(DSDBFS(unit, CloseMode::Forget), Status::Ok);
      return true;
    }
    RandomWork::readAll();
    RandomWork(1).step();
    EXPECT_EQ(DSDBFS(unit, CloseMode::Forget), Status::Ok);
    return false;
  }

  std::string good;
};

}  // namespace

TEST_F(DamagedModel, IsRefusedOrWorks) {
  replaceProcessEnd([](int) { throw std::runtime_error("the program ended"); });
  std::mt19937 random(7);
  const auto upTo = [&](size_t most) {
    return std::uniform_int_distribution<size_t>(0, most)(random);
  };
  const int trials = std::getenv("KORVELT_LONG_TESTS") ? 20000 : 700;
  for (int i = 0; i < trials; ++i) {
    std::string bytes = good;
    const int kind = upTo(9);
    if (kind == 0) bytes.resize(upTo(good.size()));
    for (int hits = kind < 6 ? 1 : upTo(5); hits >= 0; --hits) {
      if (bytes.size() < 4) break;
      const size_t word = 4 * upTo(bytes.size() / 4 - 1);
      const int32_t values[] = {0, -1, 1, INT32_MAX, INT32_MIN, static_cast<int32_t>(random())};
      if (upTo(1))
        bytes[word + upTo(3)] ^= 1 << upTo(7);
      else
        std::memcpy(&bytes[word], &values[upTo(5)], 4);
    }
    ASSERT_NO_THROW(tryModel(bytes)) << "trial " << i;
  }
  EXPECT_FALSE(tryModel(good));
}

TEST_F(DamagedModel, IsRefusedWhereverARecordBegins) {
  ASSERT_EQ(openModel(), Opening::Done);
  std::vector<size_t> blocks;  // where they stand in the file, in words
  Directory& directory = *currentDirectory;
  for (int word = 0; word < directory.control().usedWords;) {
    const Directory::Page& page = directory.page(word / pageWords);
    blocks.push_back(size_t{pageWords} * (directory.pageMap()[word / pageWords] - 1) +
                     word % pageWords);
    word += page.words[word % pageWords + 4];
  }
  ASSERT_GT(blocks.size(), 100);
  ASSERT_EQ(closeModel(), Status::Ok);
  good = readFile(model);
  for (size_t i = 0; i < blocks.size(); i += 3) {
    std::string bytes = good;
    bytes[4 * (blocks[i] + i % 3)] ^= 16;
    EXPECT_TRUE(tryModel(bytes)) << "word " << blocks[i] << " + " << i % 3;
  }
}

TEST_F(DamagedModel, IsRefusedWhenAKeyIsTooLongToBeUsed) {
  const auto isRefused = [&](int32_t FieldDescriptor::*length, int value) {
    createModel();
    DSTAB("THG", "Thing");
    DSFLD("THG.NAM", kind::textKey(longestTextKey, 10), "Name");
    currentDirectory->field(1).*length = value;
    currentDirectory->table(1).recordBytes *= 4;  // so that there is room for it
    EXPECT_EQ(closeModel(), Status::Ok);
    if (openModel() == Opening::NoModel) return true;
    DSKEYC(Field<std::string>("THG.NAM"), "Joint 12");
    int record;
    return DSRECN(Table("THG"), record) != Status::Ok;
  };
  EXPECT_TRUE(isRefused(&FieldDescriptor::textLength, 4 * longestTextKey));
  EXPECT_TRUE(isRefused(&FieldDescriptor::indexNodeEntries, INT32_MAX));
}
