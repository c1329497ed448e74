// For tests: the whole program, typed to and read through pipes.
#pragma once

#include <fcntl.h>
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <array>
#include <stdexcept>
#include <string>
#include <string_view>

namespace korvelt {

class RunningProgram {
 public:
  explicit RunningProgram(const std::string& options) {
    std::array<int, 2> in, out;
    if (pipe2(in.data(), O_CLOEXEC) != 0 || pipe2(out.data(), O_CLOEXEC) != 0)
      throw std::runtime_error("no pipe");
    process_ = fork();
    if (process_ == 0) {
      dup2(in[0], STDIN_FILENO);
      dup2(out[1], STDOUT_FILENO);
      dup2(out[1], STDERR_FILENO);
      execlp("korvelt", "korvelt", options.c_str(), nullptr);
      _exit(127);
    }
    close(in[0]);
    close(out[1]);
    typed_ = in[1];
    shown_ = out[0];
  }
  RunningProgram(const RunningProgram&) = delete;

  void type(std::string_view text) {
    ASSERT_EQ(write(typed_, text.data(), text.size()), std::ssize(text));
  }

  // Reads until the program waits for a command.
  void awaitPrompt() {
    char c;
    for (std::string text; !text.ends_with("\n# ") && !text.ends_with("# # "); text += c)
      ASSERT_EQ(read(shown_, &c, 1), 1) << text;
  }

  void awaitText(std::string_view text) {
    char c;
    for (std::string shown; !shown.ends_with(text); shown += c)
      ASSERT_EQ(read(shown_, &c, 1), 1) << shown;
  }

  // What it shows until it ends.
  std::string rest() {
    std::string text;
    for (char c; read(shown_, &c, 1) == 1;) text += c;
    return text;
  }

  void send(int signal) { kill(process_, signal); }

  // Its exit code, once it has ended.
  int end() {
    int status = -1;
    close(shown_);
    waitpid(process_, &status, 0);
    close(typed_);
    return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
  }

  void killIt(int signal = SIGKILL) {
    send(signal);
    end();
  }

 private:
  pid_t process_;
  int typed_, shown_;
};

}  // namespace korvelt
