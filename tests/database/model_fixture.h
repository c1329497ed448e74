// Models in a folder of the test's own, and directories in memory.
#pragma once

#include <gtest/gtest.h>

#include <cstring>
#include <string>
#include <vector>

#include "database/directories.h"
#include "database/model_file.h"
#include "support/temporary_folder.h"

namespace korvelt {

class ModelTest : public testing::Test {
 protected:
  static constexpr int unit = 12;

  // A new model with directory 1.
  void createModel(DirectoryShape shape = {"Input data", 144, 432, 0}) {
    int directories = 10;
    ASSERT_EQ(DSDBFO(unit, FileStatus::Create, model, directories), Opening::Done);
    ASSERT_EQ(DSDIRO(unit, 1, DirectoryMode::Create, shape), Opening::Done);
  }
  // Opens the file and its directory 1; a file that is refused is closed again.
  Opening openModel() {
    int directories = 0;
    const Opening status = DSDBFO(unit, FileStatus::Open, model, directories);
    if (!isOpen(status)) return status;
    DirectoryShape shape;
    const Opening opened = DSDIRO(unit, 1, DirectoryMode::ReadWrite, shape);
    if (opened == Opening::Done) return status;
    EXPECT_EQ(DSDBFS(unit, CloseMode::Save), Status::Ok);
    return opened;
  }
  Status closeModel() { return DSDBFS(unit, CloseMode::Save); }

  std::vector<int32_t> words(int count) const {
    std::vector<int32_t> result(count);
    const std::string bytes = readFile(model);
    std::memcpy(result.data(), bytes.data(), std::min<size_t>(4 * count, bytes.size()));
    return result;
  }

  const TemporaryFolder folder;
  const std::string model = folder.path() / "hull.MOD";
};

// An empty directory without a file.
class DirectoryTest : public testing::Test {
 protected:
  explicit DirectoryTest(DirectoryShape shape = {}) {
    EXPECT_EQ(DSDIRO(0, 1, DirectoryMode::Create, shape), Opening::Done);
  }
  ~DirectoryTest() override { EXPECT_EQ(DSDIRS(0, 1, CloseMode::Forget), Status::Ok); }
};

}  // namespace korvelt
