#include "drawing/shown_graph.h"

#include <algorithm>

#include "base/refusal.h"
#include "base/text.h"
#include "drawing/graph_display.h"

namespace korvelt {
namespace {

bool addHistogram(const ShownCurve& shown, int& curve) {
  int x = newVector, y = newVector, widths = newVector;
  return PVSDAT(x, shown.x) && PVSDAT(y, shown.y) && PVSDAT(widths, std::span(&shown.width, 1)) &&
         PVNCUR({.x = x, .y = y, .widths = widths}, shown.name, curve) && PVOCUR(curve, shown.type);
}

bool addCurve(const ShownCurve& shown) {
  int curve = 0;
  const bool isAdded = shown.type == CurveType::Histogram ? addHistogram(shown, curve)
                       : shown.z.empty()
                           ? PVCUR2(shown.x, shown.y, shown.name, shown.type, curve)
                           : PVCUR3(shown.x, shown.y, shown.z, shown.name, shown.type, curve);
  if (!isAdded) return false;
  setPVOTYP(curve, shown.line);
  setPVOTYP(curve, shown.marker);
  if (!shown.colour.empty()) setPVOCOL(curve, shown.colour);
  return true;
}

// On a logarithmic axis 0 has no place, and the farthest tail would leave all the rest flat.
ShownCurve visiblePart(const ShownCurve& function) {
  constexpr double least = 1e-10;  // of the highest value
  const bool isLogX = PVOASP(Axis::X) == Spacing::Logarithmic;
  const bool isLogY = PVOASP(Axis::Y) == Spacing::Logarithmic;
  const double lowest = PVOALM(Axis::Y) ? 0 : least * std::ranges::max(function.y);
  ShownCurve part = function;
  part.x.clear();
  part.y.clear();
  for (std::size_t i = 0; i < function.x.size(); ++i) {
    const double x = function.x[i], y = function.y[i];
    if ((isLogX && x <= 0) || (isLogY && (y <= 0 || y < lowest))) continue;
    part.x.push_back(x);
    part.y.push_back(y);
  }
  return part.x.empty() ? function : part;  // the refusal tells why
}

bool addPies(const std::vector<ShownPie>& pies) {
  if (pies.empty()) return true;
  PieOptions options = PVOPIE();
  options.percent = true;
  options.prefix = {PVOESC(), 'N'};
  setPVOPIE(options);
  int curve = 0;
  return std::ranges::all_of(
      pies, [&](const ShownPie& pie) { return PVDPIE(pie.shares, pie.labels, pie.name, curve); });
}

void setTitles(const ShownGraph& graph) {
  constexpr int firstOwnLine = 5, lastLine = 8;
  int number = firstOwnLine;
  for (const std::string& title : graph.titles)
    if (!CsIsBlank(title) && number <= lastLine) setPVOTIT(number++, title);
  setPVOATI(Axis::X, graph.xTitle);
  setPVOATI(Axis::Y, graph.yTitle);
  setPVOATI(Axis::Z, graph.zTitle);
  setPVOLTI(graph.legendTitle);
  setPVOPTX(graph.texts);
}

bool hasHistogram(const ShownGraph& graph) {
  for (const ShownCurve& curve : graph.curves)
    if (curve.type == CurveType::Histogram) return true;
  return false;
}

Status drawContents(const ShownGraph& graph) {
  setTitles(graph);
  if (hasHistogram(graph) && PVOASP(Axis::X) == Spacing::Logarithmic) {
    say(Level::Note,
        "Cannot display a histogram with a logarithmic axis. Using linear axes instead.");
    setPVOASP(Axis::X, Spacing::Linear);
  }
  const auto add = [](const ShownCurve& curve) {
    return addCurve(curve.isOfFunction ? visiblePart(curve) : curve);
  };
  if (!addPies(graph.pies) || !std::ranges::all_of(graph.curves, add))
    return refuseAt(Level::WarningInBox, "There are more values than a display can hold.");
  if (graph.levels) setPVOCON(*graph.levels);
  return PVDGRA();
}

}  // namespace

Status showGraph(ShownGraph graph) {
  return showPicture([graph = std::move(graph)] { return drawContents(graph); });
}

}  // namespace korvelt
