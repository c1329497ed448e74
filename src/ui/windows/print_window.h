// The window that shows print output. It comes to the front with the first line of every action,
// but leaves the keyboard where it is; the person can clear it, stop a long listing, or print what
// stands there on paper. Code: print_window.cpp
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/desktop.h"

namespace korvelt {

class PrintWindow {
 public:
  PrintWindow(Desktop& desktop, std::string_view program);

  // Nothing is added after Stop was pressed, until the next action begins its output. A window that
  // was closed meanwhile also waits for that, but then has all lines.
  void add(std::string_view line);
  bool isStopped() const { return isStopped_; }
  void beginOutput() {
    isStopped_ = false;
    isNewOutput_ = true;
  }

  Control& stopButton() { return *stop_; }

 private:
  Control& addButton(std::string_view label, std::string_view tip, std::function<void()> press);
  void open();
  void arrange();
  void print(const std::string& text);

  Desktop& desktop_;
  Window& window_;
  Control& pane_;
  std::vector<Control*> buttons_;
  Control* stop_;
  bool wasOpened_ = false;
  bool isNewOutput_ = true;
  bool isStopped_ = false;
};

// Takes over the print output that goes to the screen, and pictures that go to the printer.
void installPrintWindow(Desktop& desktop, std::string_view program);
PrintWindow& printWindow();

}  // namespace korvelt
