// Keywords as people type them: in any case, abbreviated, or as a pattern. Each part of a keyword
// between hyphens may be cut short: P-T stands for PLOT-TYPE. In a pattern "*" stands for any
// characters and "&" for exactly one.
#pragma once

#include <string_view>

#include "base/text.h"
#include "base/text_list.h"

namespace korvelt {

enum class Match { None, Abbreviated, Exact };

// How the given text stands for the keyword. EXIT is never abbreviated.
Match CsAbbrev(std::string_view keyword, std::string_view given);

// Position (from 0) of the keyword that the text stands for, exactly or as the only abbreviated
// one; the first of these numbers when several do, the second when none does.
inline constexpr int ambiguousMatch = -1, noMatch = -2;
int CsArrAbbrev(TextList keywords, std::string_view given);

// The same among names that a person has given. There an abbreviation never ends inside a number:
// where W1 has been deleted, W1 is not W10.
int abbreviatedName(TextList names, std::string_view given);

// For names that code or a model gives. Position (from 1) of the keyword that the text stands
// for; -n when n do, 0 when none does. A text that goes on after a whole keyword matches as well.
int CSABBR(std::string_view text, TextList keywords);

bool CsHasWild(std::string_view pattern);
bool CsWildMatch(std::string_view pattern, std::string_view text, Case letters = Case::Ignore);

// By pattern when the given text has wildcards, otherwise by abbreviation.
bool CsMatch(std::string_view keyword, std::string_view given);

}  // namespace korvelt
