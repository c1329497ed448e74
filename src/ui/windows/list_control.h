// The list that stands in all views of lists and tables. Code: list_control.cpp
#pragma once

#include <functional>
#include <span>
#include <vector>

#include "ui/windows/dialog_window.h"

namespace korvelt {

class ListControl {
 public:
  ListControl(DialogWindow& in, Item& shown, ControlKind kind,
              std::function<void(ControlEvent)> handler);

  Control& control() { return control_; }
  const Strings& entries() const { return entries_; }
  Strings chosen() const;

  // Nothing happens for the entries that it has already.
  void setEntries(const Strings& entries);
  void select(const std::vector<int>& places);

  // As high as the item says, and as wide as it says or as the longest entry.
  void show(Position position, Standing standing);

 private:
  DialogWindow& window_;
  Item& item_;
  Control& control_;
  Strings entries_;
  int longest_ = 0;  // entry, in characters
};

}  // namespace korvelt
