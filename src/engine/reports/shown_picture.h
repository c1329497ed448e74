// Pictures of the engine as plain data. What a display shows is worked out first and drawn then, so
// that PLOT draws the same once more, whatever has been run or deleted since.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "drawing/graph.h"

namespace korvelt {

struct ShownCurve {
  std::string name = {};  // blank: not in the legend
  CurveType type = CurveType::Points;
  std::vector<double> x, y;
  std::vector<double> z = {};  // of surfaces and contours: at every (x, y), row after row
  double width = 0;            // of the columns of a histogram
  CurveLine line = CurveLine::Default;
  CurveMarker marker = CurveMarker::Default;
  std::string colour = {};
};

struct ShownPie {
  std::string name;
  std::vector<std::string> labels;
  std::vector<double> shares;
};

struct ShownGraph {
  std::vector<std::string> titles = {};  // below the user's own; blank ones take no room
  std::string xTitle = {}, yTitle = {}, zTitle = {}, legendTitle = {};
  std::vector<std::string> texts = {};  // in a box
  std::vector<ShownCurve> curves = {};
  std::vector<ShownPie> pies = {};
  std::optional<ContourLevels> levels = {};
};

// Draw a picture on the current device, and keep it as the last one of the engine. 0, or a status
// after a message; then the last one is still there.
[[nodiscard]] int showGraph(ShownGraph graph);
[[nodiscard]] int showPicture(std::function<int()> draw);

// Draws the last picture again. There is none until one has been shown since the model was opened.
bool hasLastPicture();
[[nodiscard]] int showLastPicture();

// To be called when a model is opened.
void forgetLastPicture();

// A line of a box of texts: a label, and a value behind it.
std::string labelledText(std::string_view label, std::string_view value);
std::string labelledText(std::string_view label, double value);

// The abscissae between which the user has fixed the X axis; nothing: it follows the data.
std::optional<Range> fixedAbscissae();

}  // namespace korvelt
