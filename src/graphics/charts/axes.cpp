#include "graphics/charts/axes.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "graphics/kernel/output.h"
#include "graphics/kernel/workstations.h"

namespace korvelt {
namespace {

// Distances from the axis in cell heights. Letters are half a cell high.
constexpr double tickLength = 0.3, minorTickLength = 0.15;
constexpr double xLabels = 1.3, xTitle = 2.6, yLabels = 0.5, yTitle = 2;

struct Chart {
  std::array<Range, 3> extents;
  std::array<AxisScale, 3> scales;
  Axis axis = Axis::X;
};
Chart chart;

const Range& extent() { return chart.extents[static_cast<int>(chart.axis)]; }
const AxisScale& scale() { return scaleOf(chart.axis); }

// The pen goes to a place along the current axis, some cell heights outside the plot area.
void penBeside(double along, double outside, int pen) {
  const Rectangle area = plotArea();
  const double distance = outside * GXQCHS().height;
  if (chart.axis == Axis::X)
    GXPEN2(along, area.y.low - distance, pen);
  else
    GXPEN2(area.x.low - distance, along, pen);
}

void writeBeside(double along, double outside, double share, std::string_view text) {
  penBeside(along, outside, penUp);
  GXSTAL(share, 0);
  setTextAngle(chart.axis == Axis::X ? 0 : 90);
  GXTEXT(text);
  setTextAngle(0);
  GXSTAL(0, 0);
}

struct Label {
  double along;  // its centre
  double half;   // of its length
  std::string text;
};

// The labels that can be written without touching each other: all, or every second, fifth, tenth.
std::vector<Label> roomyLabels(LabelForm form) {
  const std::vector<double> all = labelledTicks(scale(), form);
  const auto [width, height] = GXQCHS();
  // Along the Y axis none reaches down to where those of the X axis are.
  const double lowest = chart.axis == Axis::Y ? extent().low - height / 2 : -HUGE_VAL;
  // Beside the X axis there is room for a few letters before the page ends.
  const double highest = chart.axis == Axis::X ? extent().high + 4 * width : HUGE_VAL;
  std::vector<Label> labels;
  for (const int every : {1, 2, 5, 10, 20, 50, 100}) {
    const std::vector<double> at = everyTick(scale(), all, every);
    const std::vector<std::string> texts = tickLabels(scale(), at, form);
    labels.clear();
    bool touches = false;
    for (std::size_t i = 0; i < at.size(); ++i) {
      const double half = width * static_cast<double>(texts[i].size()) / 2;
      const double along =
          std::min(std::max(chartPosition(at[i], chart.axis), lowest + half), highest - half);
      touches =
          touches || (i > 0 && along - half - width < labels.back().along + labels.back().half);
      labels.push_back({along, half, texts[i]});
    }
    if (!touches) break;
  }
  return labels;
}

}  // namespace

void GCAREA(Range extent, Axis axis) { chart.extents[static_cast<int>(axis)] = extent; }

Rectangle plotArea() { return {chart.extents[0], chart.extents[1]}; }

void GCSCAL(const AxisScale& scale, Axis axis) { chart.scales[static_cast<int>(axis)] = scale; }

const AxisScale& scaleOf(Axis axis) { return chart.scales[static_cast<int>(axis)]; }

double chartPosition(double value, Axis axis) {
  const Range &area = chart.extents[static_cast<int>(axis)], &limits = scaleOf(axis).limits;
  return area.low + (value - limits.low) / limits.width() * area.width();
}

void GCAXIS(Axis axis) { chart.axis = axis; }

void GCLINL(LabelForm form) {
  penBeside(extent().low, 0, penUp);
  penBeside(extent().high, 0, penDown);
  const auto drawTicks = [](const std::vector<double>& values, double length) {
    for (const double value : values) {
      const double along = chartPosition(value, chart.axis);
      penBeside(along, 0, penUp);
      penBeside(along, length, penDown);
    }
  };
  drawTicks(ticks(scale()), tickLength);
  drawTicks(minorTicks(scale()), minorTickLength);
  for (const Label& label : roomyLabels(form))
    writeBeside(label.along, chart.axis == Axis::X ? xLabels : yLabels, 0.5, label.text);
}

void GCLING(int lineType) {
  const Rectangle area = plotArea();
  for (const auto& values : {ticks(scale()), minorTicks(scale())})
    for (const double value : values) {
      const double along = chartPosition(value, chart.axis);
      if (along - extent().low < 1E-6 * extent().width()) continue;  // the other axis is there
      if (chart.axis == Axis::X) {
        GXPEN2(along, area.y.low, penUp);
        GXPEN2(along, area.y.high, lineType);
      } else {
        GXPEN2(area.x.low, along, penUp);
        GXPEN2(area.x.high, along, lineType);
      }
    }
}

void GCATIT(std::string_view title) {
  writeBeside(extent().centre(), chart.axis == Axis::X ? xTitle : yTitle, 0.5, title);
}

void GCFRAM(const Rectangle& frame) {
  GXPEN2(frame.x.low, frame.y.low, penUp);
  GXPEN2(frame.x.high, frame.y.low, penDown);
  GXPEN2(frame.x.high, frame.y.high, penDown);
  GXPEN2(frame.x.low, frame.y.high, penDown);
  GXPEN2(frame.x.low, frame.y.low, penDown);
}

double GCQSCL() { return 0.001 / GXQWSC().metres; }

}  // namespace korvelt
