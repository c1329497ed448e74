#include "base/keywords.h"

namespace korvelt {
namespace {

struct Progress {
  std::size_t keyword = 0;
  std::size_t given = 0;
};

// Compares character by character; a hyphen in the given text may skip the rest of the keyword's
// current part, if `maySkip` agrees. True when one of the two ends without a difference.
template <class MaySkip>
bool agree(std::string_view keyword, std::string_view given, Progress& at, MaySkip maySkip) {
  for (; at.keyword < keyword.size() && at.given < given.size(); ++at.keyword, ++at.given) {
    if (upperCase(keyword[at.keyword]) == upperCase(given[at.given])) continue;
    const std::size_t hyphen = keyword.find('-', at.keyword);
    if (given[at.given] != '-' || hyphen == std::string_view::npos || !maySkip(at, hyphen))
      return false;
    at.keyword = hyphen;
  }
  return true;
}

enum class Numbers { MayBeCut, AreWhole };

bool isInsideNumber(std::string_view text, std::size_t place) {
  return place > 0 && place < text.size() && isDigit(text[place - 1]) && isDigit(text[place]);
}

Match match(std::string_view keyword, std::string_view given, Numbers numbers) {
  Progress at;
  const bool oneWord = keyword.find(' ') == std::string_view::npos;
  const auto mayEndAt = [&](std::size_t place) {
    return numbers == Numbers::MayBeCut || !isInsideNumber(keyword, place);
  };
  const auto maySkip = [&](const Progress& now, std::size_t) {
    return now.given > 0 && oneWord && mayEndAt(now.keyword);
  };
  if (given.empty() || !agree(keyword, given, at, maySkip) || at.given < given.size())
    return Match::None;
  if (given.size() == keyword.size()) return Match::Exact;
  return CsEqualNc(keyword, "EXIT") || !mayEndAt(at.keyword) ? Match::None : Match::Abbreviated;
}

int findOnly(TextList keywords, std::string_view given, Numbers numbers) {
  int exact = noMatch, abbreviated = noMatch;
  for (std::size_t i = 0; i < keywords.size(); ++i) {
    const Match found = match(keywords[i], given, numbers);
    if (found == Match::None) continue;
    int& place = found == Match::Exact ? exact : abbreviated;
    place = place == noMatch ? static_cast<int>(i) : ambiguousMatch;
  }
  return exact != noMatch ? exact : abbreviated;
}

}  // namespace

Match CsAbbrev(std::string_view keyword, std::string_view given) {
  return match(keyword, given, Numbers::MayBeCut);
}

int CsArrAbbrev(TextList keywords, std::string_view given) {
  return findOnly(keywords, given, Numbers::MayBeCut);
}

int abbreviatedName(TextList names, std::string_view given) {
  return findOnly(names, given, Numbers::AreWhole);
}

int CSABBR(std::string_view text, TextList keywords) {
  text = trimEnd(text);
  if (text.empty()) return 0;
  int matches = 0, position = 0;
  for (std::size_t i = 0; i < keywords.size(); ++i) {
    const std::string_view keyword = trimEnd(keywords[i]);
    if (CsEqualNc(keyword, text)) return static_cast<int>(i) + 1;
    Progress at;
    const auto maySkip = [&](const Progress& now, std::size_t hyphen) {
      return keyword.find(' ', now.keyword) > hyphen;
    };
    if (!agree(keyword, text, at, maySkip)) continue;
    ++matches;
    position = static_cast<int>(i) + 1;
  }
  return matches == 1 ? position : -matches;
}

bool CsHasWild(std::string_view pattern) {
  return pattern.find_first_of("*&") != std::string_view::npos;
}

bool CsWildMatch(std::string_view pattern, std::string_view text, Case letters) {
  constexpr std::size_t none = std::string_view::npos;
  const auto same = [letters](char a, char b) {
    return letters == Case::Exact ? a == b : upperCase(a) == upperCase(b);
  };
  std::size_t p = 0, t = 0;
  std::size_t star = none, starText = 0;  // the last "*", and the text that is left to it
  while (t < text.size()) {
    if (p < pattern.size() && pattern[p] == '*') {
      star = p++;
      starText = t;
    } else if (p < pattern.size() && (pattern[p] == '&' || same(pattern[p], text[t]))) {
      ++p;
      ++t;
    } else if (star != none) {
      p = star + 1;
      t = ++starText;
    } else {
      return false;
    }
  }
  return pattern.find_first_not_of('*', p) == none;
}

bool CsMatch(std::string_view keyword, std::string_view given) {
  if (CsHasWild(given)) return CsWildMatch(given, keyword);
  return CsAbbrev(keyword, given) != Match::None;
}

}  // namespace korvelt
