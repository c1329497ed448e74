// Drawing on the selected workstation, in world coordinates: lines, areas, markers and texts.
#pragma once

#include <span>
#include <string_view>

#include "graphics/drivers/driver.h"
#include "graphics/kernel/space.h"

namespace korvelt {

// Moves the pen (0) or draws to the point; from 1 on the pen code is the line type. A point that is
// not finite lifts the pen.
inline constexpr int penUp = 0, penDown = 1;
void GXPEN3(double x, double y, double z, int pen);
inline void GXPEN3(SpacePoint to, int pen) { GXPEN3(to.x, to.y, to.z, pen); }
void GXPEN2(double x, double y, int pen);  // at the z of the pen

// The width of the following lines, in tenths of the usual one.
inline constexpr int usualLineWidth = 10;
void setLineWidth(int tenths);

// Fills a polygon, in the current colour or with a pattern.
void GXFA3D(std::span<const SpacePoint> corners);
void GXFA3D(std::span<const SpacePoint> corners, const FillPattern& pattern);

// A marker at the pen, and the size of the following ones in page units.
void GXMARK(MarkerType type);
void GXSMKS(double size);

// ---- Texts

// Writes at the pen. Each character takes a cell; a capital is half a cell high. The escape
// character followed by "N" goes on below the start of the line.
void GXTEXT(std::string_view text);
void GXSESC(char escape);
char GXQESC();

// Width and height of the cells in world units.
struct Cell {
  double width = 0.01, height = 0.02;
};
void GXSCHS(double width, double height);
Cell GXQCHS();

// Which place of the text comes to the pen, in shares of its length and of the cell's height:
// (0, 0) its lower left corner, (0.5, 0) the middle of its baseline.
void GXSTAL(double horizontal, double vertical);

void setTextAngle(double degrees);  // counter-clockwise, about the pen
void GXSFNT(int font);              // 0 to 19

// ---- Colours

// The colour of what follows: an index in the table. 0 is the background.
void GXSCOL(int index);
int GXQCOL();

// Sets the colours of the selected workstation from index `first` on.
struct Hls {
  double hue, lightness, saturation;  // degrees with red at 0; shares of 1
};
void GXSCHL(int first, std::span<const Hls> table);

}  // namespace korvelt
