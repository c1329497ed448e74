// How the readers of the command line and of the argument file hand over what they find.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace korvelt {

enum class Repeated { Replaces, IsIgnored };  // an option that was given before

// Takes an option as it was typed. Returns what is wrong with it, empty when nothing is.
std::string giveOption(std::string_view name, const std::optional<std::string>& value,
                       Repeated repeated);

// How much the readers print, in the order of the keywords of /ARGINFO, which sets it.
enum class OptionMessages { None, Errors, All };
OptionMessages optionMessages();

}  // namespace korvelt
