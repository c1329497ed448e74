#pragma once

namespace korvelt {

// How much of its length counts when a member buckles, about both axes: less for a brace, which its
// chords hold. Returns 0; 1 when it does not end in the frame at both ends.
[[nodiscard]] int BRKEFF(int member, float& factor);

}  // namespace korvelt
