// What several drivers need: the standard colours, the strokes of markers, national letters, and
// how a text lies on the page.
#pragma once

#include <span>
#include <string>
#include <string_view>

#include "graphics/drivers/driver.h"

namespace korvelt {

// The colours 0 to 15 of every device until it is given others. 0 is the paper, 1 the usual ink.
std::span<const Rgb> standardColours();

// A marker as strokes on a grid from 0 to 4; the marked point is (2, 2).
struct MarkerStroke {
  int x, y;
  bool draw;
};
std::span<const MarkerStroke> markerStrokes(MarkerType type);

// Texts use the national letters of the system: brackets, braces and the bar stand for AE, O with a
// stroke and A with a ring. Gives the ISO 8859-1 character to write.
char nationalLetter(char c);

// The printable characters of a text, in 7 bits: others could end it and command the device.
std::string printable(std::string_view text);

// Where and how a text is written, in device units. Its capitals fill 0.7 of a cell's width and
// half of its height.
inline constexpr double letterWidth = 0.7, letterHeight = 0.5;
struct TextLayout {
  double length, cell;  // of the baseline; of one character along it
  double height;        // of a capital
  double slant;         // 0: upright letters
  double degrees;       // of the baseline, from 0 to below 360
  double dx, dy;        // the baseline
  bool isVisible;       // at least one device unit in size
  PagePoint anchor;     // of the text's share `align`
};
TextLayout layOut(const PageText& text, double unitsPerPage);

// The date and time as plot files tell it: Mon Jan 01 12:00:00 2024.
std::string fileDate();

}  // namespace korvelt
