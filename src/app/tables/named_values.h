#pragma once

#include <string_view>

namespace korvelt {

// The value of a parameter that has this name in lists, such as "W1-lnA": quickly, by its owner. A
// few values are only found by going through all of them.
enum class Search { ByOwner, All };
int valueNamed(std::string_view name, Search search);

}  // namespace korvelt
