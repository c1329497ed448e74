#include "fefiles/results_file.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <random>

#include "base/messages.h"
#include "makeframe/results_writer.h"
#include "support/shown_messages.h"
#include "support/temporary_folder.h"

namespace korvelt {
namespace {

std::string smallFile() {
  makeframe::ResultsWriter writer;
  writer.record("SUPER", {3});
  writer.record("RDRESREF", {1, 0, 0, 0, 1});
  writer.record("GELMNT1", {70, 2, 15, 0, 1, 2});
  writer.record("GELMNT1", {50, 1, 15, 0, 2, 3});
  writer.record("BELOAD1", {1, 1, 0, 0, 2, 10});
  writer.record("BELOAD1", {1, 1, 0, 0, 1, 20});
  writer.record("BELOAD1", {1, 1, 0, 0, 2, 30});
  writer.record("BELOAD1", {1, 1, 0, 0, 2, 40});
  writer.record("SUPER", {5});
  writer.record("GNODE", {9, 4});
  return writer.finish();
}

// The same file as a machine with the other byte order writes it.
std::string swapped(std::string bytes) {
  const auto swapWord = [&](std::size_t at) { std::reverse(&bytes[at], &bytes[at] + 4); };
  swapWord(8);
  for (std::size_t at = 12; at < bytes.size();) {
    const auto count = static_cast<unsigned char>(bytes[at + 8]);
    for (int k = 0; k <= count; ++k) swapWord(at + 8 + 4 * k);
    at += 12 + 4 * count;
  }
  return bytes;
}

class ResultsFileTest : public testing::Test {
 protected:
  ResultsFile openBytes(const std::string& bytes) {
    writeFile("jacket.ZUN", bytes);
    const ResultsFile result = OPEN73(1, "", "jacket", ".ZUN");
    MSGCLR();
    return result;
  }

  TemporaryFolder folder;
  ShownMessages shown;
  ResultRecord record;
};

TEST_F(ResultsFileTest, FindsRecordsByTheirReferences) {
  for (const std::string& bytes : {smallFile(), swapped(smallFile())}) {
    ASSERT_EQ(openBytes(bytes), ResultsFile::Results);
    ASSERT_EQ(GRES73("GELMNT1", {1}, record), ResultStatus::Found);
    EXPECT_EQ(record[1], 50);
    EXPECT_EQ(record[7], 0);  // beyond its end
    EXPECT_EQ(GNRC73("GELMNT1"), 2);

    ASSERT_EQ(GRES73("BELOAD1", {1, 2}, record), ResultStatus::MoreFollow);
    EXPECT_EQ(record[6], 10);
    EXPECT_EQ(GREC73(record), ResultStatus::MoreFollow);
    EXPECT_EQ(record[6], 30);
    EXPECT_EQ(GREC73(record), ResultStatus::Last);
    EXPECT_EQ(record[6], 40);
    EXPECT_EQ(GREC73(record), ResultStatus::NotFound);

    EXPECT_EQ(GRES73("BELOAD1", {1, 3}, record), ResultStatus::NotFound);
    EXPECT_EQ(GRES73("GNODE", {4}, record), ResultStatus::NotFound);
    ASSERT_EQ(CSEL73(5), ResultStatus::Found);
    EXPECT_EQ(GRES73("GNODE", {4}, record), ResultStatus::Found);
    EXPECT_EQ(CSEL73(4), ResultStatus::NotFound);
  }
}

TEST_F(ResultsFileTest, RefusesWrongFilesAndKeepsTheFormerOne) {
  ASSERT_EQ(openBytes(smallFile()), ResultsFile::Results);
  const std::string good = smallFile();
  for (std::size_t length = 0; length < good.size(); ++length)
    EXPECT_EQ(openBytes(good.substr(0, length)), ResultsFile::Error) << length;
  EXPECT_EQ(openBytes(good + "x"), ResultsFile::Error);
  EXPECT_EQ(OPEN73(1, "", "missing", ".ZUN"), ResultsFile::Error);
  EXPECT_EQ(OPEN73(1, "/dev/", "zero", ""), ResultsFile::Error);

  makeframe::ResultsWriter notFinite;
  notFinite.record("SUPER", {1});
  notFinite.record("RDRESREF", {1, std::numeric_limits<float>::quiet_NaN()});
  EXPECT_EQ(openBytes(notFinite.finish()), ResultsFile::Error);

  makeframe::ResultsWriter noResults;
  noResults.record("SUPER", {1});
  EXPECT_EQ(openBytes(noResults.finish()), ResultsFile::Empty);

  EXPECT_EQ(GRES73("GELMNT1", {2}, record), ResultStatus::Found);
}

TEST_F(ResultsFileTest, SurvivesRandomDamage) {
  std::mt19937 random(1);
  const int trials = std::getenv("KORVELT_LONG_TESTS") ? 10000 : 300;
  for (int k = 0; k < trials; ++k) {
    std::string bytes = smallFile();
    for (int hits = 1 + random() % 3; hits > 0; --hits)
      bytes[random() % bytes.size()] = static_cast<char>(random());
    if (openBytes(bytes) != ResultsFile::Results) continue;
    for (const auto& [number, hasResults] : superelementsOfFile()) {
      EXPECT_EQ(CSEL73(number), ResultStatus::Found);
      for (auto status = GRES73("BELOAD1", {}, record); hasRecord(status);) status = GREC73(record);
    }
  }
}

}  // namespace
}  // namespace korvelt
