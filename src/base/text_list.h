// Lists of texts: looking up, matching, sorting, columns. A list that is kept is a
// std::vector<std::string>; positions count from 0.
#pragma once

#include <concepts>
#include <initializer_list>
#include <ranges>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/text.h"

namespace korvelt {

// A list of texts as an argument: a vector or array of any kind of text, or {"A", "B"}.
class TextList {
 public:
  template <std::ranges::contiguous_range Texts>
  requires std::convertible_to<std::ranges::range_reference_t<const Texts>, std::string_view>
  TextList(const Texts& texts)
      : texts_(std::ranges::data(texts)),
        size_(std::ranges::size(texts)),
        text_([](const void* all, std::size_t i) -> std::string_view {
          return static_cast<const std::ranges::range_value_t<Texts>*>(all)[i];
        }) {}
  TextList(std::initializer_list<std::string_view> texts)
      : TextList(std::span<const std::string_view>(texts.begin(), texts.size())) {}

  std::size_t size() const { return size_; }
  std::string_view operator[](std::size_t i) const { return text_(texts_, i); }

 private:
  const void* texts_;
  std::size_t size_;
  std::string_view (*text_)(const void*, std::size_t);
};

// Position of the first equal text, -1 when there is none.
int CsArrFind(std::string_view text, TextList list);
int CsArrFindNc(std::string_view text, TextList list);  // without regard to case

// Position of the first text that contains the pattern, -1 when there is none.
int CsLstSearch(TextList list, std::string_view pattern, Case letters = Case::Ignore);

// Positions of all texts that match a pattern with wildcards, or that are the same number.
std::vector<int> CsArrWild(std::string_view pattern, TextList list, Case letters = Case::Ignore);
std::vector<int> CsArrEqReal(std::string_view number, TextList list);
std::vector<int> CsArrEqDbl(std::string_view number, TextList list);

// Length of the longest text.
int CsArrMaxLen(TextList list);

// Appends the text unless the list has it; true when it was appended.
bool CsLstAddU(std::vector<std::string>& list, std::string_view text, Case letters);

// Removes the first equal text; true when there was one.
bool CsLstRemove(std::vector<std::string>& list, std::string_view text, Case letters);

// Sorts names in natural order (CsCompNat).
void CsSortNat(std::span<std::string> names);

// A line of columns with these widths and `gap` blanks between them, and back. A text too long
// for its column is cut.
std::string CsJoinCols(TextList texts, std::span<const int> widths, int gap);
std::vector<std::string> CsSplitCols(std::string_view line, std::span<const int> widths, int gap);

}  // namespace korvelt
