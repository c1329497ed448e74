#include "ui/line/command_stack.h"

#include <algorithm>

namespace korvelt {

CommandStack& commandStack() {
  static CommandStack stack;
  return stack;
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
  Strings& loops = waitingLoops_.emplace_back();
  for (Item* item : items_) loops.push_back(item->loop);
  for (Item* item : items_) item->loop.clear();
  push(*root_);
}

void CommandStack::pop() {
  Item& item = current();
  items_.pop_back();
  if (&item == root_) {
    for (std::size_t i = 0; i < items_.size(); ++i) items_[i]->loop = waitingLoops_.back()[i];
    waitingLoops_.pop_back();
    return;
  }
  if (holds(item)) return;
  item.loop.clear();
  item.forgetInput();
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
