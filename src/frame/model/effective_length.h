#pragma once

#include <optional>

namespace korvelt {

// How much of its length counts when a member buckles, about both axes: less for a brace, which its
// chords hold. Nothing when it does not end in the frame at both ends.
std::optional<float> BRKEFF(int member);

}  // namespace korvelt
