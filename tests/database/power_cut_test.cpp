// The power fails while a program saves its model. Then the disc holds what was written before the
// last sync, and of what came later any part.
#include <sys/stat.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <cstdlib>
#include <functional>
#include <random>

#include "model_fixture.h"
#include "random_work.h"

using namespace korvelt;

namespace {

std::function<void(int synced)> beforeCall;  // that changes or syncs a file; -1: a change

long watched(int synced, auto... call) {
  if (beforeCall) beforeCall(synced);
  return syscall(call...);
}

}  // namespace

// In the place of the system's own.
extern "C" {
ssize_t pwrite(int file, const void* data, size_t bytes, off_t position) {
  return watched(-1, SYS_pwrite64, file, data, bytes, position);
}
int ftruncate(int file, off_t bytes) noexcept { return watched(-1, SYS_ftruncate, file, bytes); }
int remove(const char* name) noexcept {
  struct stat about;
  if (lstat(name, &about) == 0 && S_ISDIR(about.st_mode)) return rmdir(name);
  return watched(-1, SYS_unlink, name);
}
int fsync(int file) { return watched(file, SYS_fsync, file); }
}

namespace {

class PowerCut : public ModelTest {
 protected:
  struct File {
    std::string name;
    bool exists = false;     // on the disc
    std::string bytes = "";  // as they were synced last
  };

  // The file as it may be found: every block is the old one or the new one.
  std::string found(const File& synced) {
    const bool exists = std::filesystem::exists(synced.name);
    const std::string now = exists ? readFile(synced.name) : synced.bytes;
    std::string bytes = either() ? now : synced.bytes;
    constexpr size_t blockBytes = 4096;
    for (size_t at = 0; at < bytes.size(); at += blockBytes) {
      const std::string& source = either() ? now : synced.bytes;
      const size_t part = std::min(blockBytes, bytes.size() - at);
      std::string block = at < source.size() ? source.substr(at, part) : "";
      block.resize(part);
      bytes.replace(at, part, block);
    }
    return bytes;
  }

  void cutPower() {
    cuts.push_back({found(file), "", saved, next});
    if (either() ? undo.exists : std::filesystem::exists(undo.name)) cuts.back().undo = found(undo);
  }

  void noteSync(int handle) {
    const std::string name =
        std::filesystem::read_symlink("/proc/self/fd/" + std::to_string(handle));
    for (File* each : {&file, &undo})
      if (name == each->name) each->bytes = readFile(name);
    if (std::filesystem::is_directory(name)) undo.exists = std::filesystem::exists(undo.name);
  }

  bool either() { return random() % 2; }

  struct Cut {
    std::string model, undo;
    uint64_t saved, next;
  };
  std::vector<Cut> cuts;
  File file{model}, undo{model + ".undo"};
  uint64_t saved = 0, next = 0;
  std::mt19937 random{3};
};

}  // namespace

TEST_F(PowerCut, LeavesTheStateOfASavePoint) {
  createModel({"Input data", 20, 40, 1 << 18});
  RandomWork::defineTables();
  saved = next = RandomWork::digest();
  ASSERT_EQ(closeModel(), Status::Ok);
  file.bytes = readFile(model);

  beforeCall = [&](int synced) {
    if (random() % 3 == 0) cutPower();
    if (synced >= 0) noteSync(synced);
  };
  RandomWork work(4);
  const int sessions = std::getenv("KORVELT_LONG_TESTS") ? 50 : 10;
  for (int i = 0; i < sessions; ++i) {
    ASSERT_EQ(openModel(), Opening::Done);
    for (int save = 0; save < 5; ++save) {
      work.step();
      next = RandomWork::digest();
      ASSERT_EQ(save == 4 ? closeModel() : savePoint(), Status::Ok);
      saved = next;
    }
  }
  beforeCall = nullptr;

  EXPECT_GT(cuts.size(), 10 * sessions);
  for (size_t i = 0; i < cuts.size(); ++i) {
    const Cut& cut = cuts[i];
    writeFile(model, cut.model);
    if (!cut.undo.empty()) writeFile(undo.name, cut.undo);
    ASSERT_TRUE(isOpen(openModel())) << "cut " << i;
    const uint64_t digest = RandomWork::digest();
    EXPECT_TRUE(digest == cut.saved || digest == cut.next) << "cut " << i;
    ASSERT_EQ(closeModel(), Status::Ok);
  }
}
