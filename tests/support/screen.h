// For tests: a screen of its own (Xvfb), and a person who types and clicks there (xdotool). There
// is no window manager, so a window gets the keyboard only by focus().
#pragma once

#include <signal.h>
#include <stdlib.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <array>
#include <cstdio>
#include <stdexcept>
#include <string>

#include "support/shell.h"

namespace korvelt {

class Screen {
 public:
  // The programs that the test starts from now on use it.
  Screen() {
    std::array<int, 2> number;
    if (pipe(number.data()) != 0) throw std::runtime_error("no pipe");
    process_ = fork();
    if (process_ == 0) {
      prctl(PR_SET_PDEATHSIG, SIGTERM);  // a test that crashes leaves no screen behind
      if (!freopen("/dev/null", "w", stderr)) _exit(127);
      // Without -r a key that a busy machine releases late repeats, and leads to another menu.
      execlp("Xvfb", "Xvfb", "-r", "-displayfd", std::to_string(number[1]).c_str(), "-screen", "0",
             "1280x1024x24", nullptr);
      _exit(127);
    }
    close(number[1]);
    std::string display;
    for (char c; read(number[0], &c, 1) == 1 && c != '\n';) display += c;
    close(number[0]);
    if (display.empty()) throw std::runtime_error("Xvfb doesn't start");
    setenv("DISPLAY", (":" + display).c_str(), 1);
  }
  ~Screen() { turnOff(); }
  Screen(const Screen&) = delete;

  void turnOff() {
    if (process_ <= 0) return;
    kill(process_, SIGTERM);
    waitpid(process_, nullptr, 0);
    process_ = 0;
  }

  pid_t process() const { return process_; }

  // Waits until a window with this title is there, and gives it the keyboard.
  void focus(const std::string& title) { xdotool("windowfocus --sync " + find(title)); }
  void type(const std::string& text) { xdotool("type --delay 5 -- \"" + text + '"'); }
  void press(const std::string& keys) { xdotool("key --delay 30 " + keys); }

  // Puts a window into the upper left corner, in front of the others, and tells which stands there.
  void putInFront(const std::string& title) {
    const std::string window = find(title);
    xdotool("windowmove --sync " + window + " 1 1 windowraise " + window);
  }
  std::string titleInFront() {
    const std::string place = xdotool("mousemove 40 40 getmouselocation --shell");
    return xdotool("getwindowname " + place.substr(place.find("WINDOW=") + 7));
  }

  // A place in the window, from its lower left corner, or from the upper one with a negative y.
  // Button 5 is the wheel that turns.
  void click(const std::string& title, int x, int y, int button = 1) {
    const std::string window = find(title);
    const std::string geometry = xdotool("getwindowgeometry --shell " + window);
    const int height = std::stoi(geometry.substr(geometry.find("HEIGHT=") + 7));
    xdotool("mousemove --window " + window + ' ' + std::to_string(x) + ' ' +
            std::to_string(y < 0 ? -y : height - y) + " click " + std::to_string(button));
  }

 private:
  // The number of the window. A search ends in an error when any window closes meanwhile; then it
  // begins again.
  static std::string find(const std::string& title) {
    const std::string search = "search --sync --onlyvisible --name '^" + title + "$'";
    constexpr int isLate = 124;  // how timeout ends a search: the window doesn't come
    for (int tries = 0; tries < 5; ++tries) {
      const ShellResult result = runInShell("timeout 100 xdotool " + search);
      if (result.status == 0) return result.output.substr(0, result.output.find('\n'));
      if (WEXITSTATUS(result.status) == isLate) break;
    }
    throw std::runtime_error("xdotool " + search);
  }

  static std::string xdotool(const std::string& arguments) {
    const ShellResult result = runInShell("timeout 60 xdotool " + arguments);
    if (result.status != 0) throw std::runtime_error("xdotool " + arguments);
    return result.output;
  }

  pid_t process_;
};

}  // namespace korvelt
