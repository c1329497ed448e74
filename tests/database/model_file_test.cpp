#include "database/model_file.h"

#include <signal.h>
#include <sys/resource.h>

#include <map>
#include <random>

#include "model_fixture.h"
#include "random_work.h"

using namespace korvelt;

using ModelFileTest = ModelTest;

TEST_F(ModelFileTest, HasTheLayoutThatOtherProgramsRead) {
  int directories = 10;
  ASSERT_EQ(DSDBFO(unit, FileStatus::Create, model, directories), Opening::Done);
  EXPECT_EQ(words(28),
            (std::vector<int32_t>{-13579, 941101, 28, 23, 1,  0,  4096, 0,  0,  0,  4, 4, 8,  2,
                                  3,      4096,   30, 16, 72, 29, 16,   72, 31, 10, 5, 1, 10, 1}));
  DirectoryShape shape{"Input data", 144, 432, 0};
  ASSERT_EQ(DSDIRO(unit, 1, DirectoryMode::Create, shape), Opening::Done);
  ASSERT_EQ(closeModel(), Status::Ok);
  EXPECT_EQ(readFile(model).size(), 114688);
  const auto stored = words(31);
  EXPECT_EQ(stored[4], 1);
  EXPECT_EQ(stored[5], 1);
  EXPECT_EQ((std::vector(stored.begin() + 27, stored.end())),
            (std::vector<int32_t>{7, 2, 19038, 16777216}));

  ASSERT_EQ(openModel(), Opening::Done);
  EXPECT_EQ(words(5)[4], 2);
  EXPECT_EQ(currentDirectory->title, "Input data");
  EXPECT_EQ(currentDirectory->control().tableSlots, 144);
}

TEST_F(ModelFileTest, TellsOfAFileThatWasNotClosed) {
  createModel();
  ASSERT_EQ(savePoint(), Status::Ok);
  abandonFiles();
  EXPECT_EQ(openModel(), Opening::NotClosedBefore);
  EXPECT_EQ(closeModel(), Status::Ok);
  EXPECT_EQ(openModel(), Opening::Done) << "told again, though it was found whole";
  EXPECT_EQ(closeModel(), Status::Ok);
}

TEST_F(ModelFileTest, KeepsASecondProgramOut) {
  createModel();
  ASSERT_EQ(closeModel(), Status::Ok);
  ASSERT_EQ(openModel(), Opening::Done);
  // Another unit of the same program is kept out like another program.
  int directories = 1;
  EXPECT_EQ(DSDBFO(13, FileStatus::Open, model, directories), Opening::NoAccess);
  EXPECT_EQ(DSDBFO(13, FileStatus::Create, model, directories), Opening::NoAccess);
  EXPECT_EQ(closeModel(), Status::Ok);
  EXPECT_EQ(DSDBFO(13, FileStatus::Create, model, directories), Opening::Done);
  EXPECT_TRUE(std::filesystem::exists(model + ".bak"));
}

TEST_F(ModelFileTest, IsNotSavedIntoADeletedFile) {
  createModel();
  std::filesystem::remove(model);
  EXPECT_EQ(savePoint(), Status::Failed);
  EXPECT_EQ(closeModel(), Status::Failed);
}

TEST_F(ModelFileTest, LeavesABackupAloneThatWasCopiedOverIt) {
  createModel();
  RandomWork::defineTables();
  ASSERT_EQ(closeModel(), Status::Ok);
  const std::string backup = readFile(model);
  ASSERT_EQ(openModel(), Opening::Done);
  RandomWork work(1);
  work.step();
  EXPECT_EQ(savePoint(), Status::Ok);
  // As network discs do.
  std::filesystem::last_write_time(model, std::filesystem::file_time_type::clock::now());
  work.step();
  EXPECT_EQ(savePoint(), Status::Ok);
  writeFile(model, backup);
  work.step();
  EXPECT_EQ(savePoint(), Status::Failed);
  EXPECT_EQ(closeModel(), Status::Failed);
  EXPECT_TRUE(readFile(model) == backup);
}

// Long records leave room for short ones, which must survive a reopening whatever lies there.
TEST_F(ModelFileTest, KeepsItsRecordsWhenItIsFull) {
  createModel({"", 2, 4, 12 * pageWords});
  const Table things("THG");
  const Field<int[]> values("THG.VAL");
  DSTAB("THG", "Thing");
  DSFLD("THG.VAL", kind::varyingIntegers, "Values");
  std::mt19937 random(5);
  std::map<int, std::vector<int>> expected;
  int refused = 0;
  for (int step = 0; step < 3000; ++step) {
    const int length = random() % 8 == 0 ? 1 + random() % 20000 : 1 + random() % 900;
    int record;
    if (DSRECV(things, {{values, length}}, record) == Status::Ok) {
      expected[record] = std::vector<int>(length, step);
      put(record, values, expected[record]);
    } else {
      ++refused;
      for (int i = expected.size() / 2; i >= 0; --i) {
        const auto each = std::next(expected.begin(), random() % expected.size());
        DSRECD(each->first);
        expected.erase(each);
      }
    }
    if (step % 50 != 0) continue;
    ASSERT_EQ(closeModel(), Status::Ok);
    ASSERT_EQ(openModel(), Opening::Done);
    for (const auto& [each, numbers] : expected) ASSERT_EQ(get(each, values), numbers);
  }
  EXPECT_GT(refused, 100);
}

TEST_F(ModelFileTest, ComesBackWhenItsSuccessorIsGivenUp) {
  createModel();
  ASSERT_EQ(closeModel(), Status::Ok);
  const std::string before = readFile(model);
  createModel();
  EXPECT_EQ(DSDBFS(unit, CloseMode::Remove), Status::Ok);
  EXPECT_TRUE(readFile(model) == before);

  // No room for the first page of a new one.
  signal(SIGXFSZ, SIG_IGN);
  rlimit limit = {0, RLIM_INFINITY};
  ASSERT_EQ(setrlimit(RLIMIT_FSIZE, &limit), 0);
  int directories = 1;
  EXPECT_EQ(DSDBFO(unit, FileStatus::Create, model, directories), Opening::Failed);
  EXPECT_TRUE(readFile(model) == before);
}

TEST_F(ModelFileTest, HoldsSeveralDirectories) {
  const DirectoryShape shape{"One of two", 20, 40, 1 << 20};
  std::array<uint64_t, 2> digests;
  createModel(shape);
  DirectoryShape second = shape;
  ASSERT_EQ(DSDIRO(unit, 2, DirectoryMode::Create, second), Opening::Done);
  for (int number : {1, 2}) {
    makeCurrent(DSIDRL(unit, number));
    RandomWork::defineTables();
    RandomWork work(number);
    for (int i = 0; i < 50; ++i) work.step();
    digests[number - 1] = RandomWork::digest();
  }
  ASSERT_EQ(closeModel(), Status::Ok);

  ASSERT_EQ(openModel(), Opening::Done);
  EXPECT_EQ(RandomWork::digest(), digests[0]);
  ASSERT_EQ(DSDIRO(unit, 2, DirectoryMode::ReadWrite, second), Opening::Done);
  EXPECT_EQ(second.title, "One of two");
  EXPECT_EQ(RandomWork::digest(), digests[1]);

  // Work that is forgotten, and a directory that is removed.
  RandomWork(3).step();
  EXPECT_EQ(DSDIRS(unit, 2, CloseMode::Forget), Status::Ok);
  ASSERT_EQ(DSDIRO(unit, 2, DirectoryMode::ReadWrite, second), Opening::Done);
  EXPECT_EQ(RandomWork::digest(), digests[1]);
  EXPECT_EQ(DSDIRS(unit, 2, CloseMode::Remove), Status::Ok);
  ASSERT_EQ(closeModel(), Status::Ok);
  ASSERT_EQ(openModel(), Opening::Done);
  EXPECT_EQ(RandomWork::digest(), digests[0]);
  DirectoryInquiry inquiry;
  EXPECT_EQ(DSDIRI(unit, 2, inquiry), Status::Ok);
  EXPECT_FALSE(inquiry.defined);
  EXPECT_EQ(closeModel(), Status::Ok);
}

TEST_F(ModelFileTest, CanBeAScratchFile) {
  int directories = 1;
  DirectoryShape shape;
  ASSERT_EQ(DSDBFO(unit, FileStatus::Scratch, "", directories), Opening::Done);
  ASSERT_EQ(DSDIRO(unit, 1, DirectoryMode::Create, shape), Opening::Done);
  RandomWork::defineTables();
  RandomWork(1).step();
  EXPECT_EQ(savePoint(), Status::Ok);
  EXPECT_EQ(closeModel(), Status::Ok);
}
