// The fields below a table or a list of names, in which its new values are typed. Return in them
// enters the values, so the dialog's button must not be pressed by it.
// Code: entry_fields.cpp
#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "ui/windows/dialog_window.h"

namespace korvelt {

class EntryFields {
 public:
  // `enter` is called at Return in the last field.
  EntryFields(DialogWindow& in, Item& owner, std::function<void()> enter);

  // The values, when all fields have one; otherwise the first one without gets the cursor, and a
  // wrong one is told.
  std::optional<Strings> values();
  Strings texts() const;                    // as they stand there
  Strings textsBehind(Strings rows) const;  // the same, behind the rows above them
  bool areBlank() const;
  void setValues(const Strings& texts);
  void clear() { setValues(Strings(fields_.size())); }
  void focus() {
    if (!fields_.empty()) fields_.front().control->focus();
  }

  // One below the other, each beside its label; the fields begin at this column. Gives the row
  // behind them.
  Position show(Position first, double column, Standing standing);

 private:
  struct Entry {
    Item* item;
    Control* control;
    Control* label;
  };
  void handle(std::size_t place, ControlEvent event);

  DialogWindow& window_;
  std::vector<Entry> fields_;
  std::function<void()> enter_;
};

}  // namespace korvelt
