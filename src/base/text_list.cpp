#include "base/text_list.h"

#include <algorithm>
#include <bit>

#include "base/keywords.h"
#include "base/numbers.h"

namespace korvelt {
namespace {

template <class Test>
int findFirst(TextList list, Test test) {
  for (std::size_t i = 0; i < list.size(); ++i)
    if (test(list[i])) return static_cast<int>(i);
  return -1;
}

template <class Test>
std::vector<int> findAll(TextList list, Test test) {
  std::vector<int> positions;
  for (std::size_t i = 0; i < list.size(); ++i)
    if (test(list[i])) positions.push_back(static_cast<int>(i));
  return positions;
}

template <class Number>
std::vector<int> sameNumber(std::string_view number, TextList list,
                            bool (*read)(std::string_view, Number&)) {
  Number wanted{};
  if (!read(number, wanted)) return {};
  return findAll(list, [&](std::string_view text) {
    Number value{};
    return read(text, value) && value == wanted;
  });
}

int find(std::string_view text, TextList list, Case letters) {
  return letters == Case::Exact ? CsArrFind(text, list) : CsArrFindNc(text, list);
}

std::size_t columnWidth(int width) { return std::max(width, 0); }

}  // namespace

int CsArrFind(std::string_view text, TextList list) {
  return findFirst(list, [&](std::string_view entry) { return entry == text; });
}

int CsArrFindNc(std::string_view text, TextList list) {
  return findFirst(list, [&](std::string_view entry) { return CsEqualNc(entry, text); });
}

int CsLstSearch(TextList list, std::string_view pattern, Case letters) {
  return findFirst(list, [&](std::string_view entry) {
    const std::size_t at = letters == Case::Exact ? entry.find(pattern) : CsFindNc(pattern, entry);
    return at != std::string_view::npos;
  });
}

std::vector<int> CsArrWild(std::string_view pattern, TextList list, Case letters) {
  return findAll(list,
                 [&](std::string_view entry) { return CsWildMatch(pattern, entry, letters); });
}

std::vector<int> CsArrEqReal(std::string_view number, TextList list) {
  return sameNumber<float>(number, list, CsToReal);
}

std::vector<int> CsArrEqDbl(std::string_view number, TextList list) {
  return sameNumber<double>(number, list, CsToDbl);
}

int CsArrMaxLen(TextList list) {
  std::size_t longest = 0;
  for (std::size_t i = 0; i < list.size(); ++i) longest = std::max(longest, list[i].size());
  return static_cast<int>(longest);
}

bool CsLstAddU(std::vector<std::string>& list, std::string_view text, Case letters) {
  if (find(text, list, letters) >= 0) return false;
  list.emplace_back(text);
  return true;
}

bool CsLstRemove(std::vector<std::string>& list, std::string_view text, Case letters) {
  const int position = find(text, list, letters);
  if (position < 0) return false;
  list.erase(list.begin() + position);
  return true;
}

void CsSortNat(std::span<std::string> names) {
  // Shell sort: the one that ends well although the natural order can go in circles.
  for (std::size_t gap = std::bit_ceil(names.size() + 1) - 1; gap > 0; gap /= 2)
    for (std::size_t i = gap; i < names.size(); ++i)
      for (std::size_t j = i; j >= gap && CsCompNat(names[j], names[j - gap]) < 0; j -= gap)
        std::swap(names[j], names[j - gap]);
}

std::string CsJoinCols(TextList texts, std::span<const int> widths, int gap) {
  std::string line;
  std::size_t start = 0;
  for (std::size_t i = 0; i < texts.size() && i < widths.size(); ++i) {
    line.resize(start, ' ');
    line.append(texts[i].substr(0, columnWidth(widths[i])));
    start += columnWidth(widths[i]) + columnWidth(gap);
  }
  return line;
}

std::vector<std::string> CsSplitCols(std::string_view line, std::span<const int> widths, int gap) {
  std::vector<std::string> texts;
  std::size_t start = 0;
  for (const int width : widths) {
    const std::size_t from = std::min(start, line.size());
    texts.emplace_back(trimEnd(line.substr(from, columnWidth(width))));
    start += columnWidth(width) + columnWidth(gap);
  }
  return texts;
}

}  // namespace korvelt
