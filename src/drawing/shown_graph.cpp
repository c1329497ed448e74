#include "drawing/shown_graph.h"

#include "base/messages.h"
#include "base/text.h"
#include "drawing/graph_display.h"

namespace korvelt {
namespace {

int addHistogram(const ShownCurve& shown, int& curve) {
  int x = newVector, y = newVector, widths = newVector;
  int status = PVSDAT(x, shown.x);
  if (status == 0) status = PVSDAT(y, shown.y);
  if (status == 0) status = PVSDAT(widths, std::span(&shown.width, 1));
  if (status == 0) status = PVNCUR({.x = x, .y = y, .widths = widths}, shown.name, curve);
  return status == 0 ? PVOCUR(curve, shown.type) : status;
}

int addCurve(const ShownCurve& shown) {
  int curve = 0;
  const int status = shown.type == CurveType::Histogram ? addHistogram(shown, curve)
                     : shown.z.empty()
                         ? PVCUR2(shown.x, shown.y, shown.name, shown.type, curve)
                         : PVCUR3(shown.x, shown.y, shown.z, shown.name, shown.type, curve);
  if (status != 0) return status;
  setPVOTYP(curve, shown.line);
  setPVOTYP(curve, shown.marker);
  if (!shown.colour.empty()) setPVOCOL(curve, shown.colour);
  return 0;
}

int addPies(const std::vector<ShownPie>& pies) {
  if (pies.empty()) return 0;
  PieOptions options = PVOPIE();
  options.percent = true;
  options.prefix = {PVOESC(), 'N'};
  setPVOPIE(options);
  int curve = 0;
  for (const ShownPie& pie : pies)
    if (const int status = PVDPIE(pie.shares, pie.labels, pie.name, curve)) return status;
  return 0;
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

int drawContents(const ShownGraph& graph) {
  setTitles(graph);
  if (hasHistogram(graph) && PVOASP(Axis::X) == Spacing::Logarithmic) {
    line("Cannot display a histogram with a logarithmic axis. Using linear axes instead.");
    MSGUSE(1);
    setPVOASP(Axis::X, Spacing::Linear);
  }
  int status = addPies(graph.pies);
  for (const ShownCurve& curve : graph.curves)
    if (status == 0) status = addCurve(curve);
  if (status != 0) {
    line("There are more values than a display can hold.");
    MSGUSE(102);
    return status;
  }
  if (graph.levels) setPVOCON(*graph.levels);
  return PVDGRA();
}

}  // namespace

int showGraph(ShownGraph graph) {
  return showPicture([graph = std::move(graph)] { return drawContents(graph); });
}

}  // namespace korvelt
