// What the parts of the drawing library share. Nobody else includes this.
#pragma once

#include <array>
#include <deque>
#include <string>
#include <string_view>
#include <vector>

#include "drawing/devices.h"
#include "drawing/displays.h"
#include "drawing/graph.h"
#include "drawing/model_view.h"

namespace korvelt {

inline constexpr int usualColour = -1;  // chosen by the library
inline constexpr int background = 0, foreground = 1;

struct CurveEntry {
  int curve;
  CurveType type;
  int colour = usualColour;
  CurveMarker marker = CurveMarker::Default;
  CurveLine line = CurveLine::Default;
  CurveFill fill = CurveFill::Default;
  std::optional<ContourLevels> contours{};  // nothing: as the data ask for
  bool isDrawable = true;                   // false once its data were found to be unusable
};

struct GraphAxis {
  std::string title;
  bool titleIsFixed = false;
  Spacing spacing = Spacing::Linear;
  bool isFixed = false;
  AxisLimits limits{0, 1, 0.1};
  LabelForm labels = LabelForm::Automatic;
};

struct Graph {
  std::vector<CurveEntry> curves;
  std::vector<int> lineStyles, markerStyles;  // that the user has set, by position in the list
  std::array<GraphAxis, 3> axes{{{"X"}, {"Y"}, {"Z"}}};
  std::string legendTitle;
  std::vector<std::string> texts;
  Margins margins = Margins::Adjust;
  int gridLine = 3;  // line type; 0: no grid
  bool hasMarkers = true;
  double markerSize = 2;  // millimetres
  PieOptions pie;
};

struct NamedDisplay {
  DisplayType type;
  std::string name;
  Rotation transformation{};
  Rectangle viewport{};
  // What was drawn last, fitted, about its middle in the world; what is shown, in the coordinates
  // that the transformation gives.
  Box frame{}, window{};
  SpacePoint centre{};        // of what was drawn last: rotations turn about it
  bool eyeIsPending = false;  // the view from the eye is set at the next selection
  int font = 0;
  double characterFactor = 1;
  std::array<int, 9> colours{};  // by ObjectKind
  Graph graph{};
};

// The extent of what is drawn into a display: of all points, and of those that can be seen.
class Extent {
 public:
  void add(SpacePoint point, bool isVisible);
  const Box& visible() const { return visible_; }
  const Box& all() const { return all_; }
  int visibleCount() const { return visibleCount_; }
  int count() const { return count_; }

 private:
  Box all_, visible_;
  int count_ = 0, visibleCount_ = 0;
};

struct Drawing {
  bool isReady = false;
  bool hasBegun = false;
  int number = 0;            // of the drawing, since the library was started
  bool isInDisplay = false;  // the selected one
  NamedDisplay* selected = nullptr;
  std::deque<NamedDisplay> displays;  // the first one takes the header line of every page
  SpacePoint eye{0.6, -1, 0.5};

  // The page
  std::string program, version, header, company;
  double pageHeight = 1;    // share that the displays have below the header line
  Rectangle surface, area;  // what a picture takes of the device; the display being drawn of that
  Box shown;                // the part of the world in the current display
  Extent extent;
  std::vector<Rectangle> labels;  // what they cover in the current display

  // Texts
  enum class FontSize { Millimetres = 1, Relative = 2 } fontSize = FontSize::Relative;
  double fontFactor = 1, fontMillimetres = 2;

  // Colour
  bool isOnPaper = false;  // the current drawing goes to a plot device
  bool hasPens = false;    // eight at most, which draw it
  bool hasColour = true;
  bool displayColour = true, plotColour = false;

  std::array<std::string, 8> titles;
  CurveFill histogramFill = CurveFill::Default, barFill = CurveFill::Default,
            pieFill = CurveFill::Default;
};

Drawing& drawing();

// The picture that PLOT repeats (graph_display.h), when the library is started anew.
void forgetLastPicture();

// What a routine needs to be called. When that is missing, a message tells of the programming error
// and the routine does nothing.
enum class Need {
  Started,
  NoDrawing,
  Drawing,
  NoDisplayDrawn,
  DisplayDrawn,
  GraphDrawn,
  ViewDrawn,
  DisplaySelected,
  GraphSelected,
};
bool lacks(Need need, std::string_view routine);

inline Graph& selectedGraph() { return drawing().selected->graph; }

// ---- Displays

NamedDisplay* findDisplay(DisplayType type, std::string_view name);
void selectDisplay(NamedDisplay& display);

// Widens a window to the proportions of its place on the page.
void fitWindow(const Rectangle& viewport, Box& window);

void moveBox(Box& box, SpacePoint by);

// Adds points of the world to the extent of the display.
void addToExtent(std::span<const SpacePoint> points);

// The viewport of the selected display on the page.
Rectangle scaledViewport(const NamedDisplay& display);

// ---- Texts

// Some fonts go a little beyond their cells; frames leave room for that.
inline constexpr double wideLetters = 1.03;

// The size of texts in the display being drawn: as the settings say, times a factor that the
// display keeps.
void setTextSize(double factor);

// Writes at a point of the world, upright in any view.
void writeUpright(SpacePoint at, std::string_view text);

}  // namespace korvelt
