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

void CommandStack::push(Item& item) {
  items_.push_back(&item);
  isHalfEntered_ = false;
}

void CommandStack::insertCommand() {
  Texts& loops = waitingLoops_.emplace_back();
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
  isHalfEntered_ = false;
  while (!isAtLoop()) pop();
  if (&current() == root_ && items_.size() > 1) pop();
}

void CommandStack::returnToStart() {
  isHalfEntered_ = false;
  while (items_.size() > 1) pop();
}

void CommandStack::returnTo(const Item& item) {
  while (&current() != &item && &current() != root_) pop();
}

void CommandStack::goBack(int steps) {
  isHalfEntered_ = false;
  for (; steps > 1 && &current() != root_; --steps) pop();
}

}  // namespace korvelt
