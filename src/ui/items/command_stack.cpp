#include "ui/items/command_stack.h"

#include <algorithm>
#include <utility>

#include "ui/items/item_queries.h"

namespace korvelt {

CommandStack& commandStack() {
  static CommandStack stack;
  return stack;
}

bool QuTtyActive(Item& item) {
  const Item* dialog = QuItemDialogBox(item);
  return dialog && commandStack().holds(*dialog);
}

void CommandStack::start(Item& root) {
  items_.clear();
  waitingLoops_.clear();
  root_ = &root;
  push(root);
}

bool CommandStack::holds(const Item& item) const {
  return std::find(items_.begin(), items_.end(), &item) != items_.end();
}

std::span<Item* const> CommandStack::itemsBefore() const {
  const auto start = std::find(items_.rbegin(), items_.rend(), root_);
  return {start.base() - 1, items_.end() - 1};
}

void CommandStack::insertCommand() {
  WaitingLoops& loops = waitingLoops_.emplace_back();
  for (Item* item : items_)
    if (!item->loop.empty()) loops.emplace_back(item, std::exchange(item->loop, {}));
  push(*root_);
}

void CommandStack::pop() {
  Item& item = current();
  items_.pop_back();
  if (&item == root_) {
    for (const auto& [waiting, loop] : waitingLoops_.back()) waiting->loop = loop;
    waitingLoops_.pop_back();
    return;
  }
  if (&current() != &item) item.loop.clear();
  if (!holds(item)) item.forgetInput();
}

void CommandStack::returnToLoop() {
  while (!isAtLoop()) pop();
  current().forgetInput();
  if (&current() == root_ && items_.size() > 1) pop();
}

void CommandStack::returnToStart() {
  while (items_.size() > 1) pop();
}

void CommandStack::returnTo(const Item& item) {
  while (&current() != &item && &current() != root_) pop();
}

bool CommandStack::stepBack() {
  if (isAtLoop()) return false;
  pop();
  return true;
}

}  // namespace korvelt
