// A program is killed while it works on a model and saves it all the time.
#include <signal.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <cstdlib>
#include <random>

#include "model_fixture.h"
#include "random_work.h"

using namespace korvelt;

namespace {

// What the killed program tells: the state it is about to save and the last one that it has saved.
struct Told {
  std::atomic<uint64_t> saved, next;
  std::atomic<bool> working;  // the model is open, or cannot be opened
};

class KilledWriter : public ModelTest {
 protected:
  KilledWriter()
      : told(*static_cast<Told*>(mmap(nullptr, sizeof(Told), PROT_READ | PROT_WRITE,
                                      MAP_SHARED | MAP_ANONYMOUS, -1, 0))) {}

  [[noreturn]] void work(unsigned seed) {
    const bool opened = isOpen(openModel());
    told.working = true;
    if (!opened) _exit(1);
    for (RandomWork work(seed);;) {
      work.step();
      told.next = RandomWork::digest();
      if (savePoint() != Status::Ok) _exit(2);
      told.saved = told.next.load();
    }
  }

  Told& told;
};

}  // namespace

TEST_F(KilledWriter, LeavesTheStateOfASavePoint) {
  createModel({"Input data", 20, 40, 1 << 20});
  RandomWork::defineTables();
  told.saved = told.next = RandomWork::digest();
  ASSERT_EQ(closeModel(), Status::Ok);

  std::mt19937 random(20);
  const int kills = std::getenv("KORVELT_LONG_TESTS") ? 1000 : 40;
  int between = 0;
  for (int i = 0; i < kills; ++i) {
    told.working = false;
    const pid_t child = fork();
    if (child == 0) work(random());
    // Some are killed while they open the model. On a busy machine those would be all.
    while (i % 4 != 0 && !told.working) usleep(1000);
    usleep(std::uniform_int_distribution(1000, 60000)(random));
    kill(child, SIGKILL);
    int status = 0;
    waitpid(child, &status, 0);
    ASSERT_TRUE(WIFSIGNALED(status)) << "the program ended by itself with " << status;

    ASSERT_TRUE(isOpen(openModel()));
    const uint64_t found = RandomWork::digest();
    ASSERT_TRUE(found == told.saved || found == told.next) << "kill " << i;
    between += told.saved != told.next;
    RandomWork::readAll();
    told.saved = told.next = found;
    ASSERT_EQ(closeModel(), Status::Ok);
  }
  EXPECT_GT(between, kills / 10) << "too few kills hit a save";
  EXPECT_LT(readFile(model).size(), 60 * pageBytes) << "the file grows with every kill";
}
