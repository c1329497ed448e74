// The rows of the tables behind tables.h and constraints.h. Everything else reaches them through
// those.
#pragma once

#include <array>
#include <initializer_list>
#include <span>
#include <string_view>

#include "distributions/constraints.h"

namespace korvelt {

// Up to ten numbers in place.
class NumberList {
 public:
  constexpr NumberList() = default;
  constexpr NumberList(std::initializer_list<int> numbers) {
    for (const int number : numbers) add(number);
  }
  constexpr void add(int number) { numbers_[count_++] = number; }
  constexpr std::size_t size() const { return count_; }
  constexpr const int* begin() const { return numbers_.data(); }
  constexpr const int* end() const { return begin() + count_; }

 private:
  std::array<int, 10> numbers_{};
  std::size_t count_ = 0;
};

struct ParameterRow {
  std::string_view name;
  std::string_view text;
  ParameterBounds bounds;
};

struct SequenceRow {
  std::string_view name;
  std::string_view text;
  NumberList parameters;  // empty: their number depends on the variable
};

struct FamilyRow {
  std::string_view name;
  std::string_view text;
  NumberList sequences;
  int computationSequence;
  int dimension = 1;  // 0: that of the variable
};

struct ConstraintRow {
  std::string_view text;  // "$" stands for the name of the next parameter
  NumberList parameters;
  int function;  // as DISFU numbers them; 0: not tested, the row keeps the numbers of the others
  Comparison comparison;
  NumberList families = {};  // empty: all
};

inline constexpr int firstConstraint = 151;

// nullptr for a number that is not in the table.
const ParameterRow* parameterRow(int number);
const SequenceRow* sequenceRow(int number);
const FamilyRow* familyRow(int number);
const ConstraintRow* constraintRow(int number);

}  // namespace korvelt
