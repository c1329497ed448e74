// The command that is being entered, as the items that were passed on the way. The last one waits
// for the next word. The start of all commands lies at the bottom; "#" puts it on top once more,
// and when that inserted command is done, the one below goes on.
//
// LOOP marks an item (Item::loop): every completed command returns to it, until END. A mark ends
// with the item's place on the stack.
// Code: command_stack.cpp
#pragma once

#include <vector>

#include "ui/items/item.h"

namespace korvelt {

class CommandStack {
 public:
  void start(Item& root);

  Item& root() const { return *root_; }
  Item& current() const { return *items_.back(); }
  const std::vector<Item*>& items() const { return items_; }  // from the bottom

  // Whether no command is half entered: at the start or at a loop point.
  bool isBetweenCommands() const { return isAtLoop() && !isHalfEntered_; }
  bool holds(const Item& item) const;

  void push(Item& item);
  // Loops hold in their own command: those around an inserted one wait until it is done.
  void insertCommand();

  // The current item has taken a word and expects more.
  void expectMore() { isHalfEntered_ = true; }

  // To the last loop point, the command that "#" has interrupted, or the start.
  void returnToLoop();
  void returnToStart();
  void returnTo(const Item& item);
  // So many words back, the present one counted.
  void goBack(int steps);

 private:
  bool isAtLoop() const { return &current() == root_ || !current().loop.empty(); }
  void pop();

  Item* root_ = nullptr;
  std::vector<Item*> items_;
  std::vector<Texts> waitingLoops_;  // of the items below each inserted command
  bool isHalfEntered_ = false;
};

CommandStack& commandStack();

}  // namespace korvelt
