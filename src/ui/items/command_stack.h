// The command that is being entered, as the items that were passed on the way. The last one waits
// for the next word. The start of all commands lies at the bottom; "#" puts it on top once more,
// and when that inserted command is done, the one below goes on.
//
// LOOP marks an item (Item::loop): every completed command returns to it, until END. A mark ends
// with the item's place on the stack.
// Code: command_stack.cpp
#pragma once

#include <span>
#include <string>
#include <utility>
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
  bool isBetweenCommands() const { return isAtLoop() && !current().isHalfEntered(); }
  // Whether one is, also when another one was inserted with "#" and is complete.
  bool isInsideCommand() const { return !isBetweenCommands() || !waitingLoops_.empty(); }
  bool holds(const Item& item) const;

  // The items that the present command has passed on the way to the current one.
  std::span<Item* const> itemsBefore() const;

  void push(Item& item) { items_.push_back(&item); }
  // Loops hold in their own command: those around an inserted one wait until it is done.
  void insertCommand();

  // To the last loop point, the command that "#" has interrupted, or the start.
  void returnToLoop();
  void returnToStart();
  void returnTo(const Item& item);
  // To the item before; false at the loop point.
  bool stepBack();

 private:
  using WaitingLoops = std::vector<std::pair<Item*, std::string>>;

  bool isAtLoop() const { return &current() == root_ || !current().loop.empty(); }
  void pop();

  Item* root_ = nullptr;
  std::vector<Item*> items_;
  std::vector<WaitingLoops> waitingLoops_;  // around each inserted command
};

CommandStack& commandStack();

// Whether a command that is being typed uses the dialog of this item.
bool QuTtyActive(Item& item);

}  // namespace korvelt
