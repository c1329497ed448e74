#include "platform/disc_file.h"

#include <errno.h>
#include <gtest/gtest.h>
#include <sys/stat.h>

#include <array>

#include "platform/processes.h"
#include "support/temporary_folder.h"

using namespace korvelt;

TEST(DiscFile, ReadsWritesAndCuts) {
  TemporaryFolder folder;
  DiscFile file;
  EXPECT_EQ(file.open("x", DiscFile::Open::Existing), ENOENT);
  ASSERT_EQ(file.open("x", DiscFile::Open::New), 0);
  EXPECT_EQ(file.write(98, "abcd", 4), 0);
  EXPECT_EQ(file.sync(), 0);
  EXPECT_EQ(syncFolderOf("x"), 0);
  std::int64_t size = 0;
  EXPECT_EQ(file.size(size), 0);
  EXPECT_EQ(size, 102);

  char data[8] = {};
  std::size_t got = 0;
  EXPECT_EQ(file.read(100, data, sizeof data, got), 0);
  EXPECT_EQ(std::string(data, got), "cd");
  EXPECT_EQ(file.resize(101), 0);
  EXPECT_EQ(file.close(), 0);
  EXPECT_EQ(std::filesystem::file_size("x"), 101u);

  EXPECT_EQ(file.open("x", DiscFile::Open::New), EEXIST);
  ASSERT_EQ(file.open("", DiscFile::Open::Temporary), 0);
  EXPECT_EQ(file.write(0, "abcd", 4), 0);
}

TEST(DiscFile, LockKeepsOthersOutAndIsNotInherited) {
  TemporaryFolder folder;
  DiscFile mine, other;
  ASSERT_EQ(mine.open("x", DiscFile::Open::New), 0);
  ASSERT_EQ(mine.lock(), 0);
  ASSERT_EQ(other.open("x", DiscFile::Open::Existing), 0);
  EXPECT_EQ(other.lock(), EWOULDBLOCK);

  ASSERT_EQ(mkfifo("typed", 0600), 0);
  ASSERT_TRUE(run(std::array<std::string, 3>{"sh", "-c", "read line <typed"}, Wait::No).started);
  EXPECT_EQ(mine.close(), 0);
  EXPECT_EQ(other.lock(), 0);
  writeFile("typed", "the end\n");
}
