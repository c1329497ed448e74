#pragma once

#include <span>

namespace korvelt {

// What a step of an analysis says to its caller. Whoever returns anything but Ok has told the user
// why, in a message; results are untouched then, unless a header says otherwise.
enum class [[nodiscard]] Status{
    Ok = 0,
    Failed = 1,  // this value, search or result cannot be had; the caller may go on without it
    Error = 2,   // the whole analysis must end
    Interrupted =
        11,  // the user asked to stop: ends everything at once, through every level, unchanged
};

// Numbers that a routine reads; containers and parts of them can be passed as they stand.
using Numbers = std::span<const double>;

// How results and samples keep a number that does not exist. Everywhere else std::optional says so.
inline constexpr double undefinedNumber = -738530410000.0;

}  // namespace korvelt
