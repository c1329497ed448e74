#include "base/record_files.h"

#include <gtest/gtest.h>

#include <numeric>
#include <vector>

#include "base/files.h"
#include "base/io_status.h"
#include "support/temporary_folder.h"

using namespace korvelt;

namespace {
constexpr int unit = 12;
}

TEST(RecordFiles, RecordsLieSideBySide) {
  TemporaryFolder folder;
  writeFile("hull.MOD", "older");
  ASSERT_EQ(UTOPDA(unit, "", "hull", ".MOD", RecordFileStatus::New, 4096), 0);
  EXPECT_EQ(readFile("hull.MOD.bak"), "older");

  // A listing on the same unit must not push the model out.
  EXPECT_EQ(UTOPEN(unit, "", "X", ".LIS", FileMode::New, FileForm::Formatted),
            ios::unitAlreadyOpen);

  std::vector<std::int32_t> page(4096);
  std::iota(page.begin(), page.end(), 1);
  EXPECT_EQ(UTRWDA(Transfer::Write, unit, 3, page), 0);
  EXPECT_EQ(std::filesystem::file_size("hull.MOD"), 3 * 16384u);

  std::vector<std::int32_t> words(2, -1);
  EXPECT_EQ(UTRWDA(Transfer::Read, unit, 3, words), 0);
  EXPECT_EQ(words, (std::vector<std::int32_t>{1, 2}));
  EXPECT_EQ(UTRWDA(Transfer::Read, unit, 4, words), recordMissing);
  EXPECT_EQ(UTRWDA(Transfer::Read, unit, 0, words), ios::recordOutsideRange);
  page.push_back(0);
  EXPECT_EQ(UTRWDA(Transfer::Write, unit, 1, page), ios::badRecordLength);
  EXPECT_EQ(words, (std::vector<std::int32_t>{1, 2}));

  EXPECT_EQ(UTCLDA(unit, CloseFile::Delete), 0);
  EXPECT_FALSE(std::filesystem::exists("hull.MOD"));
  EXPECT_EQ(UTRWDA(Transfer::Read, unit, 1, words), ios::unitNotOpen);
}

TEST(RecordFiles, OpeningWhatIsNotThere) {
  TemporaryFolder folder;
  EXPECT_EQ(UTOPDA(unit, "", "hull", ".MOD", RecordFileStatus::Old, 4096), ios::fileNotFound);
  EXPECT_EQ(UTOPDA(unit, "nowhere/", "hull", ".MOD", RecordFileStatus::New, 4096),
            ios::fileNotFound);
  EXPECT_EQ(recordFile(unit), nullptr);
}
