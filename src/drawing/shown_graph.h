// Graphs as plain data. What a display shows is worked out first and drawn then, so that PLOT draws
// the same once more, whatever has been run or deleted since:
//
//   const Status status = showGraph({.titles = {"SN failure analysis", "Fatigue point: W1"},
//                                    .xTitle = "Time",
//                                    .yTitle = "Reliability index",
//                                    .curves = {{.x = times, .y = indices}}});
//   rememberDisplay("SNMANX", call.action, status == Status::Ok);  // graph_display.h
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
  bool isOfFunction = false;  // what a logarithmic axis can't show of it is left out
  std::vector<double> x = {}, y = {};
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

// Draws it on the current device and keeps it as the last picture (graph_display.h). When it fails,
// the picture before it is still the last one.
Status showGraph(ShownGraph graph);

}  // namespace korvelt
