// For tests that type lines and read what the program answers.
#pragma once

#include <fcntl.h>
#include <gtest/gtest.h>
#include <pty.h>
#include <unistd.h>

#include <string>

#include "support/shown_messages.h"
#include "ui/activation/named_lists.h"
#include "ui/line/loop.h"
#include "ui/session.h"

namespace korvelt {

// At a terminal a wrong word is reported, elsewhere it ends the program.
enum class Input { Terminal, File };

class LineSession : public testing::Test {
 protected:
  void start(std::string_view description, Input input = Input::Terminal) {
    int master, terminal = open("/dev/null", O_RDONLY);
    if (input == Input::Terminal && openpty(&master, &terminal, nullptr, nullptr, nullptr) != 0) {
      ADD_FAILURE() << "no terminal";
    }
    dup2(terminal, STDIN_FILENO);
    QuInit("Test", description);
    ListFillAll();
    shown.clear();
  }

  // The prompt that follows the line.
  std::string type(std::string_view line) {
    shown.clear();
    return QuLineInput(line);
  }

  std::string said() const {
    std::string all;
    for (const ShownMessage& each : shown) all += each.text;
    return all;
  }

  ShownMessages shown;
};

}  // namespace korvelt
