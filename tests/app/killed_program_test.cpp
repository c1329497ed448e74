// A killed program loses nothing that it had accepted.
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <array>
#include <string>

#include "app/model.h"
#include "app/parameters/service_life.h"
#include "support/places.h"
#include "support/shown_messages.h"
#include "support/temporary_folder.h"

namespace korvelt {
namespace {

// The program, typed to and read through pipes.
class RunningProgram {
 public:
  explicit RunningProgram(std::string_view options) {
    std::array<int, 2> in, out;
    if (pipe(in.data()) != 0 || pipe(out.data()) != 0) throw std::runtime_error("no pipe");
    process_ = fork();
    if (process_ == 0) {
      dup2(in[0], STDIN_FILENO);
      dup2(out[1], STDOUT_FILENO);
      execl(korveltProgram().c_str(), "korvelt", std::string(options).c_str(), nullptr);
      _exit(127);
    }
    close(in[0]);
    close(out[1]);
    typed_ = in[1];
    shown_ = out[0];
  }

  void type(std::string_view line) {
    ASSERT_EQ(write(typed_, line.data(), line.size()), std::ssize(line));
  }

  // Reads until the program waits for a command.
  void awaitPrompt() {
    char c;
    for (std::string text; !text.ends_with("\n# ") && !text.ends_with("# # "); text += c)
      ASSERT_EQ(read(shown_, &c, 1), 1) << text;
  }

  void killIt() {
    kill(process_, SIGKILL);
    waitpid(process_, nullptr, 0);
  }

 private:
  pid_t process_;
  int typed_, shown_;
};

TEST(KilledProgram, KeepsWhatItAccepted) {
  TemporaryFolder folder;
  ShownMessages shown;
  RunningProgram program("/NAME=beam/STATUS=NEW");
  program.awaitPrompt();
  for (const std::string_view line : {"DEFINE SERVICE-LIFE 5 30\n", "DEFINE SERVICE-LIFE 6 30\n"}) {
    program.type(line);
    program.awaitPrompt();
  }
  program.killIt();

  ASSERT_EQ(KRVOPN("", "beam", ModelStatus::IsOld), 0);
  ServiceLife life;
  ASSERT_EQ(CMNLIF(life), 0);
  EXPECT_EQ(life.start, 6);
  EXPECT_EQ(life.end, 30);
}

}  // namespace
}  // namespace korvelt
