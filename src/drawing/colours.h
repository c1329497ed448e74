// The colour table: every colour by its name and number. Numbers 0 and 1 are the paper and the ink
// of the device.
#pragma once

#include <optional>
#include <string_view>

namespace korvelt {

// The colour with this name or abbreviation, usualColour for "DEFAULT". Nothing, and a message,
// when there is none.
std::optional<int> colourNumber(std::string_view name);

// Give the selected workstation the standard colours, and behind them greys from light to dark. No
// number ever changes its colour: some programs that read plot files keep the first one.
inline constexpr int firstGrey = 34;
void loadStandardColours();
void loadGreys(int count);

// The colour in which something is drawn: the one it was given; the usual one of its kind
// (ObjectKind); or, for the m-th curve or segment, the next one of a cycle. Without colours
// everything but the paper is ink.
int colourOfKind(int kind, int colour);
int colourOfCurve(int m, int colour);

}  // namespace korvelt
