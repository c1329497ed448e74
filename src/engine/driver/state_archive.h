// Plain data as three streams of values, and back. One description of the data serves both
// directions (model_archive.h).
//
// Whoever reads must expect a damaged file: a reader never runs beyond its end, gives zeros after
// the first fault, and says at the end whether all was good.
#pragma once

#include <algorithm>
#include <array>
#include <string>
#include <string_view>

#include "engine/results/result_parts.h"

namespace korvelt {

// The lists of a model in which others are found by their index.
enum class ModelList { Variables, Functions, Subproblems, Compounds, Events };
inline constexpr std::size_t modelLists = 5;

class StateWriter {
 public:
  static constexpr bool reads = false;

  void integer(int value) { state.integers.push_back(value); }
  void number(double value) { state.numbers.push_back(value); }
  void text(const std::string& value) {
    integer(static_cast<int>(value.size()));
    state.text += value;
  }
  void count(std::size_t value) { integer(static_cast<int>(value)); }
  void index(ModelList, int value) { integer(value); }
  void choice(int value, int, int) { integer(value); }

  StoredState state;
};

class StateReader {
 public:
  static constexpr bool reads = true;

  explicit StateReader(const StoredState& state) : state_(state) { highest_.fill(-1); }

  void integer(int& value) {
    value = check(integers_ < state_.integers.size()) ? state_.integers[integers_++] : 0;
  }
  void number(double& value) {
    value = check(numbers_ < state_.numbers.size()) ? state_.numbers[numbers_++] : 0;
  }
  void text(std::string& value) {
    std::size_t length;
    count(length, state_.text.size() - text_);
    value = state_.text.substr(text_, length);
    text_ += length;
  }
  // Of elements that have at least one value each.
  void count(std::size_t& value) {
    count(value, state_.integers.size() - integers_ + state_.numbers.size() - numbers_);
  }
  // -1 is none.
  void index(ModelList list, int& value) {
    integer(value);
    if (!check(value >= -1)) value = -1;
    int& highest = highest_[static_cast<std::size_t>(list)];
    highest = std::max(highest, value);
  }
  void choice(int& value, int first, int last) {
    integer(value);
    if (!check(value >= first && value <= last)) value = first;
  }

  bool check(bool condition) { return isGood_ = isGood_ && condition; }

  // The highest index into a list that was read.
  int highest(ModelList list) const { return highest_[static_cast<std::size_t>(list)]; }

  // Whether all could be read, and nothing is left.
  bool isComplete() const {
    return isGood_ && integers_ == state_.integers.size() && numbers_ == state_.numbers.size() &&
           text_ == state_.text.size();
  }

 private:
  void count(std::size_t& value, std::size_t left) {
    int read;
    integer(read);
    value = check(read >= 0 && static_cast<std::size_t>(read) <= left)
                ? static_cast<std::size_t>(read)
                : 0;
  }

  const StoredState& state_;
  std::size_t integers_ = 0, numbers_ = 0, text_ = 0;
  std::array<int, modelLists> highest_;
  bool isGood_ = true;
};

}  // namespace korvelt
