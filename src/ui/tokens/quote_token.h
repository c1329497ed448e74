// The one way to write a value into a command: the journal, and everything else that builds a line
// to be read again, goes through here. Code: quote_token.cpp
#pragma once

#include <string>
#include <string_view>

namespace korvelt {

// The value as it stands when the line reader gives it back as one plain word or number with the
// same text, else in single quotes.
std::string quoteToken(std::string_view value);

// Always in single quotes, for places where a plain word could be a keyword (INCLUDE, GROUP ...).
std::string quoteAlways(std::string_view value);

}  // namespace korvelt
