#include "ui/windows/print_window.h"

#include <utility>

#include "base/hooks.h"
#include "base/interrupt.h"
#include "ui/windows/add_button.h"
#include "ui/windows/free_place.h"

namespace korvelt {
namespace {

constexpr int columns = 80;  // at the start
constexpr int gap = 4;

PrintWindow* installed = nullptr;

}  // namespace

PrintWindow::PrintWindow(Desktop& desktop, std::string_view program)
    : desktop_(desktop),
      window_(desktop.newWindow(nullptr)),
      pane_(window_.add(ControlKind::Pane)) {
  addButton("Clear", "Remove all text from window", [this] { pane_.setText(""); });
  stop_ = &addButton("Stop", "Stop adding text to window", [this] { isStopped_ = true; });
  addButton("Print All", "Hardcopy of all text", [this] { print(pane_.text()); });
  addButton("Print Selected", "Hardcopy of selected text", [this] { print(pane_.markedText()); });
  window_.setTitle(std::string(program) + "    Print");
  window_.onClose = [this] { window_.show(false); };
  window_.closesAlways = true;
  window_.onResize = [this] { arrange(); };
}

// Under the dialogs, which open at the top.
void PrintWindow::open() {
  const LayoutUnits units = desktop_.units();
  ScreenBox box{0, 0, (columns + 1) * units.charWidth + units.scrollBar,
                desktop_.screen().height / 2 - units.lineHeight};
  window_.place(box);
  const ScreenBox frame = freePlace(desktop_, window_.frame(), Prefer::Bottom);
  const ScreenBox screen = desktop_.screen();
  box.x = frame.x;
  box.y = frame.y;
  box.width += screen.x + screen.width - frame.x - frame.width;  // to the edge of the screen
  window_.place(box);
  arrange();
}

Control& PrintWindow::addButton(std::string_view label, std::string_view tip,
                                std::function<void()> press) {
  return *buttons_.emplace_back(&korvelt::addButton(window_, label, tip, std::move(press)));
}

// The buttons give way when hardly any text would be left.
void PrintWindow::arrange() {
  constexpr int fewestRows = 4;
  const ScreenBox inside = window_.box();
  const int rowHeight = buttons_.front()->needs().height + 2 * gap;
  const bool hasButtons = inside.height - rowHeight >= fewestRows * pane_.needs().height;
  const int textHeight = inside.height - (hasButtons ? rowHeight : 0);
  pane_.place({0, 0, inside.width, textHeight});
  pane_.show(true, true);
  int x = gap;
  for (Control* const button : buttons_) {
    const ScreenBox needed = button->needs();
    const int width = needed.width + 2 * gap;
    button->place({x, textHeight + gap, width, needed.height});
    button->show(hasButtons, true);
    x += width + gap;
  }
}

void PrintWindow::add(std::string_view line) {
  if (isStopped_) return;
  pane_.append(std::string(line) + '\n');
  if (std::exchange(isNewOutput_, false)) {
    if (!std::exchange(wasOpened_, true)) open();
    window_.appear();
  }
  tellWorkGoesOn();
}

void PrintWindow::print(const std::string& text) {
  if (text.empty()) return;
  if (!desktop_.hasPrinter())
    desktop_.messageBox(
        BoxIcon::Warning, "Warning",
        "There is no printer. Select Printer, in the File menu, can print into a file.");
  else if (!desktop_.print("Print", text))
    desktop_.messageBox(BoxIcon::Error, "Error", "The text could not be printed.");
}

void installPrintWindow(Desktop& desktop, std::string_view program) {
  installed = new PrintWindow(desktop, program);  // for the rest of the run
  hooks().printPicture = [&desktop, title = std::string(program)](const Picture& picture) {
    return desktop.hasPrinter() && desktop.print(title, picture);
  };
  hooks().showPrintLine = [](std::string_view line) { installed->add(line); };
  hooks().isPrintStopped = [] { return installed->isStopped(); };
}

PrintWindow& printWindow() { return *installed; }

}  // namespace korvelt
