// The drawing settings of the model.
#include <algorithm>

#include "base/refusal.h"
#include "database/standard_settings.h"
#include "drawing/output.h"
#include "drawing/session.h"
#include "drawing/state.h"

namespace korvelt {
namespace {

CurveFill fillOf(const Setting<GraphSettings::Filling>& setting) {
  switch (get(setting)) {
    case GraphSettings::Filling::Hollow:
      return CurveFill::Hollow;
    case GraphSettings::Filling::Solid:
      return CurveFill::Solid;
    default:
      return CurveFill::Hatched;
  }
}

GraphAxis withSettings(GraphAxis axis, const AxisSettings& settings) {
  const int labels = static_cast<int>(get(settings.numbers));
  axis.labels = labels < 0 || labels > 3 ? LabelForm::Exponent : static_cast<LabelForm>(labels);
  axis.isFixed = get(settings.isFixed);
  if (axis.isFixed) {
    const auto [low, high] = std::minmax({get(settings.low), get(settings.high)});
    axis.limits = {low, high, 0.1 * (high - low)};
  }
  const bool isLogarithmic = get(settings.scale) == AxisSettings::Scale::Logarithmic;
  axis.spacing = isLogarithmic ? Spacing::Logarithmic : Spacing::Linear;
  axis.titleIsFixed = get(settings.titleKind) != AxisSettings::Title::Default;
  if (axis.titleIsFixed) axis.title = get(settings.title);
  return axis;
}

PieOptions withSettings(PieOptions pie) {
  using Switch = GraphSettings::Switch;
  pie.explode = get(graphSettings.pieExplodes) == Switch::On ? get(graphSettings.pieSegment) : "";
  pie.labels = get(graphSettings.pieLabels) == Switch::On;
  pie.rotated = get(graphSettings.pieLabelDirection) == GraphSettings::Direction::Rotated;
  pie.numbers = get(graphSettings.pieLabelValues) == Switch::On;
  pie.position = static_cast<PieLabelPlace>(
      std::clamp(static_cast<int>(get(graphSettings.pieLabelPlace)) - 1, 0, 2));
  return pie;
}

void takeGraphSettings(Graph& graph) {
  const int grid = get(drawingSettings.grid);
  graph.gridLine = grid == 1 ? 3 : std::max(grid, 0);
  graph.lineStyles = get(graphSettings.lineTypes);
  graph.markerStyles = get(graphSettings.markerTypes);
  graph.hasMarkers = get(graphSettings.markers);
  graph.markerSize = get(graphSettings.markerSize);
  const AxisSettings* const axes[] = {&xAxisSettings, &yAxisSettings, &zAxisSettings};
  for (int i = 0; i < 3; ++i) graph.axes[i] = withSettings(graph.axes[i], *axes[i]);
  graph.pie = withSettings(graph.pie);
}

}  // namespace

Status PVGSET() {
  if (lacks(Need::Started, "PVGSET")) return Status::Failed;
  Drawing& d = drawing();
  Status status = Status::Ok;
  const bool toScreen = get(displaySettings.destination) == DisplaySettings::To::Screen;
  if (PVSDEV(get(toScreen ? displaySettings.device : plotterSettings.device)) != Status::Ok)
    status = refuseAt(Level::Note, "WARNING: Display device setting is in error");
  if (!setPVOWWS({get(displaySettings.left), get(displaySettings.right),
                  get(displaySettings.bottom), get(displaySettings.top)}))
    status = refuseAt(Level::Note, "WARNING: Workstation-Window setting is in error");

  const SpacePoint eye{get(drawingSettings.eyeX), get(drawingSettings.eyeY),
                       get(drawingSettings.eyeZ)};
  if (dot(eye, eye) > 1E-5) d.eye = eye;

  d.fontSize = static_cast<Drawing::FontSize>(get(drawingSettings.fontSize));
  d.fontFactor = get(drawingSettings.fontFactor);
  d.fontMillimetres = get(drawingSettings.fontMillimetres);
  d.displayColour = get(displaySettings.colour);
  d.plotColour = get(plotterSettings.colour);
  const int pageSize = get(plotterSettings.pageSize);
  plotSettings() = {get(fileSettings.plotPrefix), get(fileSettings.plotName), d.plotColour,
                    pageSize < 1 || pageSize > 5 ? 4 : pageSize};
  d.company = get(displaySettings.company);
  d.histogramFill = fillOf(graphSettings.histogramFilling);
  d.barFill = fillOf(graphSettings.barFilling);
  d.pieFill = fillOf(graphSettings.pieFilling);
  for (int line = 1; line <= 4; ++line) d.titles[line - 1] = get(titleSettings.ofUser[line - 1]);
  for (int line = 5; line <= 8; ++line) d.titles[line - 1].clear();

  for (NamedDisplay& display : d.displays) {
    display.font = static_cast<int>(get(drawingSettings.font));
    if (display.type == DisplayType::Graph) takeGraphSettings(display.graph);
  }
  return status;
}

}  // namespace korvelt
