#include "database/page_file.h"

#include <signal.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include "database/file_layout.h"
#include "model_fixture.h"

using namespace korvelt;

namespace {

constexpr int pages = 60, lastWritable = 50;

class PageFileTest : public ModelTest {
 protected:
  // A file whose pages all hold zeros, except that it was opened once.
  PageFileTest() {
    std::vector<int32_t> words(size_t{pages} * pageWords);
    words[timesOpenedWord] = 1;
    EXPECT_EQ(file.create(model), 0);
    EXPECT_EQ(file.begin(words), 0);
    before = readFile(model);
  }

  // Overwrites pages 2 and 55.
  int commit() {
    const std::vector<int32_t> words(pageWords, 7);
    const PageFile::Change changes[] = {{2, words.data()}, {55, words.data()}};
    return file.commit(changes);
  }

  // Lets writes behind page 50 fail; the system also sends a signal, which ends the program unless
  // it is ignored.
  static void limitFiles(rlim_t bytes) {
    const rlimit limit = {bytes, RLIM_INFINITY};
    ASSERT_EQ(setrlimit(RLIMIT_FSIZE, &limit), 0);
  }

  PageFile file{7};
  std::string before;
};

}  // namespace

TEST_F(PageFileTest, HoldsAllPagesOfACommitOrNone) {
  signal(SIGXFSZ, SIG_IGN);
  limitFiles(lastWritable * pageBytes);
  EXPECT_NE(commit(), 0);
  EXPECT_TRUE(readFile(model) == before);

  limitFiles(RLIM_INFINITY);
  EXPECT_EQ(commit(), 0);
  const std::string after = readFile(model);
  EXPECT_EQ(after[pageBytes], 7);
  EXPECT_EQ(after[54 * pageBytes], 7);
  EXPECT_FALSE(std::filesystem::exists(model + ".undo"));
}

TEST_F(PageFileTest, IsPutBackAfterAProgramDiedInACommit) {
  const pid_t child = fork();
  if (child == 0) {
    signal(SIGXFSZ, SIG_DFL);
    EXPECT_EQ(file.reserve(pages + 1, 1), 0);
    limitFiles(lastWritable * pageBytes);
    _exit(commit());
  }
  int status = 0;
  waitpid(child, &status, 0);
  ASSERT_TRUE(WIFSIGNALED(status));
  EXPECT_EQ(file.close(), 0);
  EXPECT_FALSE(readFile(model) == before);  // one of the pages was written
  const std::string undo = readFile(model + ".undo");
  const std::string halfWritten = readFile(model);

  EXPECT_EQ(file.open(model), 0);
  EXPECT_TRUE(readFile(model) == before);
  EXPECT_FALSE(std::filesystem::exists(model + ".undo"));
  EXPECT_EQ(file.close(), 0);

  // An undo file that isn't whole was not trusted by its writer either, and one that belongs to
  // another file must not touch this one: that was opened another number of times, or closed.
  const auto isLeftAlone = [&](const std::string& bytes, const std::string& undoBytes) {
    writeFile(model, bytes);
    writeFile(model + ".undo", undoBytes);
    EXPECT_EQ(file.open(model), 0);
    EXPECT_TRUE(readFile(model) == bytes);
    EXPECT_FALSE(std::filesystem::exists(model + ".undo"));
    EXPECT_EQ(file.close(), 0);
  };
  isLeftAlone(halfWritten, undo.substr(1));
  isLeftAlone(halfWritten, undo.substr(0, undo.size() - 1));
  std::string openedAgain = halfWritten, closed = halfWritten;
  openedAgain[4 * timesOpenedWord] = 2;
  closed[4 * timesClosedWord] = 1;
  isLeftAlone(openedAgain, undo);
  isLeftAlone(closed, undo);

  // One that can't be read may be needed.
  writeFile(model, halfWritten);
  std::filesystem::create_directory(model + ".undo");
  EXPECT_NE(file.open(model), 0);
  EXPECT_TRUE(std::filesystem::exists(model + ".undo"));
}
