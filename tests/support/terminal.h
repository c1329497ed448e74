// For tests: a program in a terminal of its own, and a person who reads and types there.
#pragma once

#include <gtest/gtest.h>
#include <pty.h>
#include <sys/wait.h>
#include <termios.h>
#include <unistd.h>

#include <functional>
#include <string>
#include <string_view>

namespace korvelt {

inline constexpr std::string_view ctrlC = "\x03", ctrlD = "\x04", ctrlU = "\x15";

class Terminal {
 public:
  // `program` runs in a process of its own.
  explicit Terminal(const std::function<void()>& program)
      : process_(forkpty(&terminal_, nullptr, nullptr, nullptr)) {
    if (process_ != 0) return;
    termios terminal;
    tcgetattr(STDIN_FILENO, &terminal);
    terminal.c_lflag |= NOFLSH;  // Ctrl-C would drop what the test waits for
    tcsetattr(STDIN_FILENO, TCSANOW, &terminal);
    program();
    _exit(127);
  }

  // Reads until the program has written this text; gives what came before it.
  std::string expect(const std::string& text) {
    while (output_.find(text) == std::string::npos) {
      char c;
      if (read(terminal_, &c, 1) != 1) {
        ADD_FAILURE() << "no " << text << " in:\n" << output_;
        return output_;
      }
      output_ += c;
    }
    const std::string before = output_.substr(0, output_.find(text));
    output_.erase(0, before.size() + text.size());
    return before;
  }

  void type(std::string_view keys) { (void)!write(terminal_, keys.data(), keys.size()); }

  pid_t process() const { return process_; }

  int exitCode() {
    int status;
    waitpid(process_, &status, 0);
    return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
  }

 private:
  int terminal_ = -1;
  pid_t process_;
  std::string output_;
};

}  // namespace korvelt
