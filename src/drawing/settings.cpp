// The drawing settings of the model.
#include <algorithm>

#include "base/messages.h"
#include "database/settings.h"
#include "drawing/output.h"
#include "drawing/session.h"
#include "drawing/state.h"

namespace korvelt {
namespace {

CurveFill fillOf(std::string_view key) {
  const int value = DAGEIC(key);
  return value < 0 ? CurveFill::Hollow : value == 0 ? CurveFill::Solid : CurveFill::Hatched;
}

GraphAxis axisSettings(std::string_view letter, GraphAxis axis) {
  const std::string start = "GRA " + std::string(letter);
  const int labels = DAGEIC(start + " DEC-FO");
  axis.labels = labels < 0 || labels > 3 ? LabelForm::Exponent : static_cast<LabelForm>(labels);
  axis.isFixed = DAGEIC(start + " FIX/FR") == 1;
  if (axis.isFixed) {
    const double low = DAGERC(start + " MIN"), high = DAGERC(start + " MAX");
    axis.limits = {low, high, 0.1 * (high - low)};
  }
  axis.spacing = DAGEIC(start + " LOGLIN") == 2 ? Spacing::Logarithmic : Spacing::Linear;
  axis.titleIsFixed = DAGEIC(start + " TITLE") != 1;
  if (axis.titleIsFixed) axis.title = DAGETC(start + " TITLE");
  return axis;
}

PieOptions pieSettings(PieOptions pie) {
  pie.explode = DAGEIC("GRA PIE EXPL") == 2 ? DAGETC("GRA PIE SEGM") : "";
  pie.labels = DAGEIC("GRA PIE LAB VIS") == 2;
  pie.rotated = DAGEIC("GRA PIE LAB ORI") == 2;
  pie.numbers = DAGEIC("GRA PIE LAB VAL") == 2;
  pie.position = static_cast<PieLabelPlace>(std::clamp(DAGEIC("GRA PIE LAB POS") - 1, 0, 2));
  return pie;
}

void takeGraphSettings(Graph& graph) {
  const int grid = DAGEIC("DRAW GRID");
  graph.gridLine = grid == 1 ? 3 : std::max(grid, 0);
  graph.lineStyles = DAGEIA("GRA LIN L-TY");
  graph.markerStyles = DAGEIA("GRA LIN M-TY");
  graph.hasMarkers = DAGEIC("GRA LIN MARK") == 1;
  graph.markerSize = DAGERC("GRA LIN M-SI");
  constexpr std::string_view letters[] = {"X", "Y", "Z"};
  for (int i = 0; i < 3; ++i) graph.axes[i] = axisSettings(letters[i], graph.axes[i]);
  graph.pie = pieSettings(graph.pie);
}

int warn(std::string_view setting) {
  say(1, {"WARNING: " + std::string(setting) + " setting is in error"});
  return 1;
}

}  // namespace

int PVGSET() {
  if (lacks(Need::Started, "PVGSET")) return 1;
  Drawing& d = drawing();
  int status = 0;
  const bool toScreen = DAGEIC("DISP DESTINA") == 1;
  if (PVSDEV(DAGEIC(toScreen ? "DISP DEVICE" : "PLOT DEVICE")) != 0)
    status = warn("Display device");
  if (setPVOWWS({DAGEIC("DISP WI LEFT"), DAGEIC("DISP WI RIGH"), DAGEIC("DISP WI BOTT"),
                 DAGEIC("DISP WI TOP")}) != 0)
    status = warn("Workstation-Window");

  const SpacePoint eye{DAGERC("DRAW EYE X"), DAGERC("DRAW EYE Y"), DAGERC("DRAW EYE Z")};
  if (dot(eye, eye) > 1E-5) d.eye = eye;

  d.fontSize = static_cast<Drawing::FontSize>(DAGEIC("DRAW FONT SZ"));
  d.fontFactor = DAGERC("DRAW FONT FA");
  d.fontMillimetres = DAGERC("DRAW FONT MM");
  d.displayColour = DAGEIC("DISP COLOUR") == 1;
  d.plotColour = DAGEIC("PLOT COLOUR") == 1;
  const int pageSize = DAGEIC("PLOT PAGE-SI");
  plotSettings() = {DAGETC("FIL PLO PRFX"), DAGETC("FIL PLO NAME"), d.plotColour,
                    pageSize < 1 || pageSize > 5 ? 4 : pageSize};
  d.company = DAGETC("COMPANY NAME");
  d.histogramFill = fillOf("GRA HIS FILL");
  d.barFill = fillOf("GRA BAR FILL");
  d.pieFill = fillOf("GRA PIE FILL");
  for (int line = 1; line <= 4; ++line)
    d.titles[line - 1] = DAGETC("TITLE USER " + std::to_string(line));
  for (int line = 5; line <= 8; ++line) d.titles[line - 1].clear();

  for (NamedDisplay& display : d.displays) {
    display.font = DAGEIC("DRAW FONT");
    if (display.type == DisplayType::Graph) takeGraphSettings(display.graph);
  }
  return status;
}

}  // namespace korvelt
