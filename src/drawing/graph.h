// Graphs: curves, histograms, surfaces, contours and pies, with everything around them.
//
//   setPVOTIT(5, "SN curve");
//   setPVOATI(Axis::X, "Number of cycles");
//   setPVOASP(Axis::X, Spacing::Logarithmic);
//   int curve;
//   if (PVCUR2(cycles, stresses, "NS-D-SEA", CurveType::Points, curve))
//     setPVOTYP(curve, CurveLine::Dashed);
//   const Status status = PVDGRA();
//
// drawGraph (graph_display.h) is the frame for such lines.
//
// Options belong to the graph display that is selected (displays.h) and last until PVIDIS. What a
// routine reads under its name, setNAME changes.
#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "base/status.h"
#include "base/text_list.h"
#include "graphics/charts/axes.h"
#include "graphics/charts/pies.h"
#include "graphics/charts/surfaces.h"

namespace korvelt {

// ---- Data. There is room for 100 vectors with 20,000 values and 50,000 characters, and for 100
// curves, 50 in a graph. The routines that store and add return false when there is none left.

enum class CurveType { Points, Histogram, Bar2D, Bar3D, Pie2D, Surface, Contour };

// One call for a curve of the selected graph: stores the values, names it in the legend (60
// characters; blank: no legend) and adds it. `curve` is its number for the options below.
[[nodiscard]] bool PVCUR2(std::span<const double> x, std::span<const double> y,
                          std::string_view name, CurveType type, int& curve);

// The same for a surface or contours: z at every (x, y), row after row, or at as many points.
[[nodiscard]] bool PVCUR3(std::span<const double> x, std::span<const double> y,
                          std::span<const double> z, std::string_view name, CurveType type,
                          int& curve);

// A pie with one segment for each value; as many labels, or none.
[[nodiscard]] bool PVDPIE(std::span<const double> values, TextList labels, std::string_view name,
                          int& curve);

// Forgets all curves and their vectors. Graph displays must be initialised (PVIDIS) afterwards.
void PVKCUR();

// The same in steps, for vectors that several curves share. A vector with the ident newVector gets
// one; an existing one is replaced. PVDDAT deletes a vector.
inline constexpr int newVector = 0;
[[nodiscard]] bool PVSDAT(int& ident, std::span<const double> values);
[[nodiscard]] bool PVSLBL(int& ident, TextList labels);
void PVDDAT(int ident);

struct CurveVectors {  // idents; 0: none
  int x = 0, y = 0, z = 0, labels = 0, widths = 0;
};
[[nodiscard]] bool PVNCUR(const CurveVectors& vectors, std::string_view name, int& curve);
[[nodiscard]] bool PVOCUR(int curve, CurveType type);

// ---- Drawing

// Draws the selected graph, whose display must have begun (PVBDIS). Curves that can't be drawn are
// reported and left out; fails when none is left.
Status PVDGRA();

// ---- Options of a curve. Default: chosen so that curves can be told apart.

enum class CurveLine { Default = -1, Blank, Solid, EndPoints, Dotted, Dashed, DashDot };
enum class CurveMarker { Default = -1, None, Delta, Nabla, Plus, Cross, Square, Diamond, Circle };
enum class CurveFill { Default = -1, Hollow, Hatched, Solid };
void setPVOTYP(int curve, CurveLine line);
void setPVOTYP(int curve, CurveMarker marker);
void setPVOTYP(int curve, CurveFill fill);

// A colour by its name, such as "RED", "ANTI-BACKGROUND" or "DEFAULT".
void setPVOCOL(int curve, std::string_view colour);

// ---- Options of the graph

// Title lines 1 to 8, of 80 characters; 1 to 4 are the user's own. They are the same for all
// graphs.
std::string PVOTIT(int line);
void setPVOTIT(int line, std::string_view text);

// A title that the user has set for an axis stays.
std::string PVOATI(Axis axis);
void setPVOATI(Axis axis, std::string_view title);

// The limits that the user or a display has fixed; nothing: they follow the data.
struct AxisLimits {
  double minimum, maximum, step;
};
std::optional<AxisLimits> PVOALM(Axis axis);
void setPVOALM(Axis axis, std::optional<AxisLimits> limits);

enum class Spacing { Linear, Logarithmic };
Spacing PVOASP(Axis axis);
void setPVOASP(Axis axis, Spacing spacing);

// Whether the margins follow the texts around the plot area.
enum class Margins { Fixed, Adjust };
void setPVOGAD(Margins margins);

void setPVOLTI(std::string_view legendTitle);

// Up to 20 lines of 26 characters in a box of their own.
void setPVOPTX(TextList lines);

// The levels of the contours that were added last.
void setPVOCON(const ContourLevels& levels);

struct PieOptions {
  bool labels = true;
  bool numbers = false;
  bool percent = true;  // numbers as percentages
  std::string prefix;   // before each number; PVOESC() and "N" begin a new line
  PieLabelPlace position = PieLabelPlace::Automatic;
  bool rotated = false;
  std::string explode;  // label of the segment that is pulled out
};
PieOptions PVOPIE();
void setPVOPIE(const PieOptions& options);

// The character that introduces special ones in texts.
char PVOESC();

}  // namespace korvelt
