// Which curves can be drawn, and the ranges of the axes that show them.
#include <algorithm>
#include <cmath>

#include "base/messages.h"
#include "drawing/graph_parts.h"

namespace korvelt {
namespace {

constexpr std::string_view letters[] = {"X", "Y", "Z"};

bool isBar(CurveType type) {
  return type == CurveType::Histogram || type == CurveType::Bar2D || type == CurveType::Bar3D;
}

std::span<const double> valuesAlong(const CurveData& data, Axis axis) {
  return axis == Axis::X ? data.x : axis == Axis::Y ? data.y : data.z;
}

bool isLogarithmic(const Graph& graph, Axis axis) {
  return graph.axes[static_cast<int>(axis)].spacing == Spacing::Logarithmic;
}

// What a curve takes of an axis: its values, the width of its outer bars, the foot of its bars.
std::optional<Range> curveRange(const Graph& graph, const CurveEntry& entry, Axis axis) {
  const CurveData data = curveData(entry.curve);
  std::optional<Range> range = rangeOf(valuesAlong(data, axis));
  if (!range || !isBar(entry.type)) return range;
  if (axis == Axis::X && entry.type == CurveType::Histogram) {
    const std::vector<Bar> bars = histogramBars(data);
    range = {bars.front().x - bars.front().width / 2, bars.back().x + bars.back().width / 2};
  }
  if (axis == Axis::Y && !isLogarithmic(graph, axis))
    range = {std::min(range->low, 0.0), std::max(range->high, 0.0)};
  return range;
}

void tellOfEqualValues(std::string_view letter, const Range& used) {
  line("The", letter, "values are all identical.");
  line("Using axis limits:", used.low, used.high);
  MSGUSE(1);
}

Range spreadEqualValues(double value, std::string_view letter) {
  const Range used = value > 0   ? Range{0.5 * value, 1.5 * value}
                     : value < 0 ? Range{1.5 * value, 0.75 * value}
                                 : Range{-1, 1};
  tellOfEqualValues(letter, used);
  return used;
}

// A level line, such as a target, could not be seen where it lies on the border of the graph. At 0
// it says no more than the axis.
Range besideLevels(Range values, const std::vector<double>& levels, const AxisScale& scale) {
  const double little = scale.step / 10;
  for (const double level : levels) {
    if (level == 0) continue;
    if (level - scale.limits.low < little) values.low = level - little;
    if (scale.limits.high - level < little) values.high = level + little;
  }
  return values;
}

std::optional<AxisScale> fixedGraphScale(const GraphAxis& axis, std::string_view letter) {
  Range limits{axis.limits.minimum, axis.limits.maximum};
  const bool isLogarithmic = axis.spacing == Spacing::Logarithmic;
  const std::string theAxis = std::string(letter) + " axis";
  if (isLogarithmic && !(limits.low > 0 && limits.high > 0)) {
    say(2, {"The fixed limits on the " + theAxis + " are not both positive.",
            "Please change the limits or select a linear axis."});
    return std::nullopt;
  }
  if (isLogarithmic) limits = {std::log10(limits.low), std::log10(limits.high)};
  if (limits.low == limits.high) {
    limits = spreadEqualValues(limits.low, letter);
  } else if (!isLogarithmic && !(axis.limits.step > 0)) {
    say(2, {"The step between ticks on the " + theAxis + " is not positive.",
            "A default value has been used."});
  }
  return fixedScale(limits, axis.limits.step, isLogarithmic);
}

}  // namespace

std::optional<Range> rangeOf(std::span<const double> values) {
  std::optional<Range> range;
  for (const double value : values) {
    if (isMissing(value)) continue;
    if (!range) range = {value, value};
    range = {std::min(range->low, value), std::max(range->high, value)};
  }
  return range;
}

void leaveOut(Graph& graph, std::size_t position, std::string_view why) {
  CurveEntry& entry = graph.curves[position];
  const std::string_view name = curveData(entry.curve).name;
  line(why);
  line(entry.type == CurveType::Pie2D ? "Pie number" : "Graph number", position + 1,
       name.empty() ? "" : "with legend:", name, "will not be drawn.");
  MSGUSE(2);
  entry.isDrawable = false;
}

void checkCurves(Graph& graph) {
  const auto faultOf = [&graph](const CurveEntry& entry) -> std::string {
    const CurveData data = curveData(entry.curve);
    const bool isPie = entry.type == CurveType::Pie2D;
    const bool isField = entry.type == CurveType::Surface || entry.type == CurveType::Contour;
    if (data.x.empty()) return "The length of the X vector is 0";
    if (isPie) return "";
    if (isField && data.z.size() != data.x.size() * data.y.size() &&
        (data.z.size() != data.x.size() || data.z.size() != data.y.size()))
      return "The number of points specified on the X Y and Z axis do not match each other.";
    if (!isField && data.x.size() != data.y.size())
      return "The length of the X and Y vector is not the same";
    for (const Axis axis : {Axis::X, Axis::Y, Axis::Z}) {
      const std::optional<Range> range = rangeOf(valuesAlong(data, axis));
      const std::string letter(letters[static_cast<int>(axis)]);
      if (!range && axis != Axis::Z)
        return "There is no value to be drawn on the " + letter + " axis";
      if (range && range->low <= 0 && isLogarithmic(graph, axis))
        return "One or more values on the " + letter + " axis is 0 or negative.";
    }
    return "";
  };
  for (std::size_t i = 0; i < graph.curves.size(); ++i) {
    if (!graph.curves[i].isDrawable) continue;
    if (const std::string fault = faultOf(graph.curves[i]); !fault.empty())
      leaveOut(graph, i, fault);
  }
}

std::optional<AxisScale> graphScale(const Graph& graph, Axis which) {
  const GraphAxis& axis = graph.axes[static_cast<int>(which)];
  const std::string_view letter = letters[static_cast<int>(which)];
  if (axis.isFixed) return fixedGraphScale(axis, letter);

  std::optional<Range> all;
  std::vector<double> levels;
  for (const CurveEntry& entry : graph.curves) {
    if (!entry.isDrawable) continue;
    const std::optional<Range> range = curveRange(graph, entry, which);
    if (!range) continue;
    if (which == Axis::Y && entry.type == CurveType::Points && range->width() == 0)
      levels.push_back(range->low);
    if (!all) all = range;
    all = {std::min(all->low, range->low), std::max(all->high, range->high)};
  }
  if (!all) return linearScale({0, 1});
  const bool isLogarithmic = axis.spacing == Spacing::Logarithmic;
  if (isLogarithmic) {
    if (!(all->low > 0)) all->low = all->high / 10;  // half a bar may reach below the first value
    all = {std::log10(all->low), std::log10(all->high)};
    for (double& level : levels) level = std::log10(level);
  }
  if (all->low == all->high) all = spreadEqualValues(all->low, letter);
  const auto scale = isLogarithmic ? logScale : linearScale;
  return scale(besideLevels(*all, levels, scale(*all)));
}

}  // namespace korvelt
