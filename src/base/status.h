#pragma once

namespace korvelt {

// What a routine that can fail says to its caller. Whoever returns anything but Ok has told the
// user why, in a message; results are untouched then, unless a header says otherwise.
enum class [[nodiscard]] Status{
    Ok = 0,
    Failed = 1,  // this value, search or result cannot be had; the caller may go on without it
    Error = 2,   // the whole analysis must end
    Interrupted =
        11,  // the user asked to stop: ends everything at once, through every level, unchanged
};

}  // namespace korvelt
