// "GROUP <from> <to> <step>": numbers in equal steps, for fields that take many values. The words
// come one by one. Code: number_group.cpp
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "ui/items/item.h"
#include "ui/tokens/tokens.h"

namespace korvelt {

class NumberGroup {
 public:
  void begin() {
    isPending_ = true;
    given_.clear();
  }
  void clear() { isPending_ = false; }

  bool isPending() const { return isPending_; }
  bool isComplete() const { return given_.size() == 3; }

  // Takes the next of the three numbers; false, with a message pending, when it is refused.
  bool take(const Token& token);

  // " (Group From)" and so on, for the prompt; "" while no group is pending.
  std::string question() const;
  // Whether the two ends are the same number, when only these are given.
  bool hasEqualEnds() const { return given_.size() == 2 && given_[0] == given_[1]; }

  // Adds the answer to "?"; the words say what the ends and the step are ("numerical value" and
  // "numerical").
  void listInput(std::string_view end, std::string_view step) const;

  // Whether the value is one of the numbers.
  bool contains(double value) const;
  // All numbers from the lower to the upper end. Empty, with a message pending, when there are too
  // many or the step leads away from the end.
  std::vector<double> values() const;
  // The three words with GROUP in front.
  std::string text() const;

  // Asks for all numbers again, because `item` has no use for them.
  void beginAgain(const Item& item);

  // Asks for the last number again.
  void takeBack() { given_.pop_back(); }

 private:
  double lower() const;
  double upper() const;
  double step() const;

  bool isPending_ = false;
  std::vector<double> given_;
};

}  // namespace korvelt
