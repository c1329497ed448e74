#include <algorithm>
#include <utility>

#include "ui/windows/layout.h"
#include "ui/windows/main_window.h"
#include "ui/windows/windows.h"

namespace korvelt {
namespace {

constexpr int gap = 7;

}  // namespace

// From the top: tools, pictures, messages, and the line to type in. On the right stand the words
// and buttons of the console.
void MainWindow::arrange() {
  const ScreenBox inside = window_.box();
  const int console = isConsoleOn_ ? consoleWidth() + gap : 0;
  const int width = std::max(1, inside.width - 2 * gap - console);
  const int top = placeTools(inside.width - 2 * gap);
  const int inputHeight = isConsoleOn_ ? 2 * units_.lineHeight + gap : 0;
  int height = std::max(1, inside.height - top - gap - inputHeight);

  int messagesTop = top;
  if (canvas_) {  // a square, and a third of the height is left for messages
    const int side = std::min(width, height * 2 / 3);
    canvas_->place({gap, top, width, side});
    messagesTop += side + gap;
    height -= side + gap;
  }
  messages_.place({gap, messagesTop, width, height});
  messages_.show(true, true);
  if (!prompt_) return;
  placeInput(inside.height - gap - inputHeight + gap, width);
  placeConsole({gap + width + gap, top, consoleWidth(), inside.height - top - gap});
}

// Gives the place below them.
int MainWindow::placeTools(int width) {
  int x = gap, height = 0;
  std::string_view group = tools_.front().hidingState;
  for (const Tool& tool : tools_) {
    const ScreenBox needs = tool.button->needs();
    height = std::max(height, needs.height);
    const bool isShown = isOffered(tool) && x + needs.width <= width;
    tool.button->show(isShown, true);
    if (!isShown) continue;
    if (std::exchange(group, tool.hidingState) != tool.hidingState) x += gap;
    tool.button->place({x, gap, needs.width, needs.height});
    x += needs.width;
  }
  return height + 2 * gap;
}

int MainWindow::consoleWidth() const {
  constexpr int columns = 24;
  return columns * units_.charWidth + units_.scrollBar + 2 * controlMargin;
}

void MainWindow::placeInput(int top, int width) {
  prompt_->place({gap, top, width, units_.lineHeight});
  input_->place({gap, top + units_.lineHeight, width, units_.lineHeight});
  prompt_->show(isConsoleOn_, true);
  input_->show(isConsoleOn_, true);
}

void MainWindow::placeConsole(ScreenBox box) {
  constexpr int inRow = 4;
  const int width = (box.width - (inRow - 1) * gap) / inRow;
  const int step = units_.lineHeight + gap;
  for (std::size_t i = 0; i < keys_.size(); ++i) {
    const int row = static_cast<int>(i) / inRow, column = static_cast<int>(i) % inRow;
    keys_[i]->place({box.x + column * (width + gap), box.y + row * step, width, units_.lineHeight});
    keys_[i]->show(isConsoleOn_, true);
  }
  const int rows = static_cast<int>(keys_.size()) / inRow * step;
  words_->place({box.x, box.y + rows, box.width, std::max(1, box.height - rows)});
  words_->show(isConsoleOn_, true);
}

// The other half is for dialogs and prints.
void MainWindow::takeHalfOfScreen() {
  constexpr int fewestColumns = 80;  // of a message
  const int textWidth = fewestColumns * units_.charWidth + units_.scrollBar + 3 * gap;
  const ScreenBox screen = desktop().screen();
  window_.place({screen.x, screen.y, std::max(textWidth, screen.width / 2), screen.height});
  arrange();
}

// The messages keep their width, as far as the screen allows.
void MainWindow::makeRoomForConsole() {
  if (isWidened_ == isConsoleOn_) return;
  ScreenBox box = window_.box();
  box.width += isConsoleOn_ ? consoleWidth() + gap : -consoleWidth() - gap;
  if (box.width > desktop().screen().width) return;
  window_.place(box);
  isWidened_ = isConsoleOn_;
}

}  // namespace korvelt
