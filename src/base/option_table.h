// The options that KORVELT knows. Every other name is accepted too and keeps its value as text;
// some of those are read.
#pragma once

#include <span>
#include <string_view>

namespace korvelt {

enum class OptionKind { Switch, Keyword, Text, Integer, Real };

struct KnownOption {
  std::string_view name;
  OptionKind kind;
  bool canBeNegated = false;  // /NONAME is accepted
  std::span<const std::string_view> keywords = {};
  bool asksForWork = false;  // a second one doesn't take the place of the first
};

std::span<const KnownOption> knownOptions();
std::span<const std::string_view> furtherOptions();

}  // namespace korvelt
