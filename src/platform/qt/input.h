// Which widgets take input now, and which control knows that it has the focus.
#pragma once

#include <QWidget>
#include <optional>
#include <vector>

namespace korvelt {

class WidgetControl;

// While it lives, mouse, keys and requests to close reach only these widgets, what they hold and
// what they open. Other input is dropped. Without widgets in the call: everything takes input
// again.
class InputReaches {
 public:
  explicit InputReaches(std::optional<std::vector<const QWidget*>> widgets);
  ~InputReaches();
  InputReaches(const InputReaches&) = delete;
  InputReaches& operator=(const InputReaches&) = delete;

 private:
  std::optional<std::vector<const QWidget*>> before_;
};

bool takesInput(const QWidget* widget);

// Called once, when the application stands.
void watchInput();

// Tells the controls when the focus went from one to another. A message box, a menu or another
// program that has it in between doesn't count.
void tellFocus();

// The text control that last had the focus; nullptr when there was none.
WidgetControl* lastTextControl();

}  // namespace korvelt
