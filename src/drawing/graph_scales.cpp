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

std::optional<Range> rangeOfCurves(const Graph& graph, Axis axis) {
  std::optional<Range> all;
  for (const CurveEntry& entry : graph.curves) {
    const std::optional<Range> range =
        entry.isDrawable ? curveRange(graph, entry, axis) : std::nullopt;
    if (range)
      all = {std::min(all.value_or(*range).low, range->low),
             std::max(all.value_or(*range).high, range->high)};
  }
  return all;
}

bool isSeen(const CurveEntry& entry) { return entry.isDrawable && entry.line != CurveLine::Blank; }

// The values of the lines that are level.
std::vector<double> levelLines(const Graph& graph) {
  std::vector<double> levels;
  for (const CurveEntry& entry : graph.curves) {
    if (entry.type != CurveType::Points || !isSeen(entry)) continue;
    const std::optional<Range> range = curveRange(graph, entry, Axis::Y);
    if (range && range->width() == 0) levels.push_back(range->low);
  }
  return levels;
}

Range spreadEqualValues(double value) {
  if (value == 0) return {-1, 1};
  return value > 0 ? Range{0.5 * value, 1.5 * value} : Range{1.5 * value, 0.75 * value};
}

Range logarithmsOf(const Range& range) { return {std::log10(range.low), std::log10(range.high)}; }

// The limits of an axis, as its labels tell them.
Range shownLimits(const AxisScale& scale) {
  const auto [low, high] = scale.limits;
  return scale.logarithmic ? Range{std::pow(10, low), std::pow(10, high)} : Range{low, high};
}

void tellOfEqualValues(std::string_view letter, const AxisScale& scale) {
  const Range used = shownLimits(scale);
  line("The", letter, "values are all identical.");
  line("Using axis limits:", used.low, used.high);
  MSGUSE(Level::Note);
}

// A level line, such as a target, could not be seen where it lies on the border of the graph. An
// axis that ends at 0, or at 1 where it is logarithmic, stays so: probabilities go no further.
Range besideLevels(Range values, const std::vector<double>& levels, const AxisScale& scale) {
  const double little = scale.step / 10;
  const auto [low, high] = scale.limits;
  for (const double level : levels) {
    if (low != 0 && level - low < little) values.low = level - little;
    if (high != 0 && high - level < little) values.high = level + little;
  }
  return values;
}

std::optional<AxisScale> fixedGraphScale(const GraphAxis& axis, std::string_view letter) {
  Range limits{axis.limits.minimum, axis.limits.maximum};
  const bool isLogarithmic = axis.spacing == Spacing::Logarithmic;
  const std::string theAxis = std::string(letter) + " axis";
  if (isLogarithmic && !(limits.low > 0 && limits.high > 0)) {
    say(Level::Warning, {"The fixed limits on the " + theAxis + " are not both positive.",
                         "Please change the limits or select a linear axis."});
    return std::nullopt;
  }
  const bool areEqual = limits.low == limits.high;
  if (areEqual) {
    limits = spreadEqualValues(limits.low);
  } else if (!isLogarithmic && !(axis.limits.step > 0)) {
    say(Level::Warning, {"The step between ticks on the " + theAxis + " is not positive.",
                         "A default value has been used."});
  }
  const AxisScale scale =
      fixedScale(isLogarithmic ? logarithmsOf(limits) : limits, axis.limits.step, isLogarithmic);
  if (areEqual) tellOfEqualValues(letter, scale);
  return scale;
}

bool overlap(const Range& a, const Range& b) { return a.low <= b.high && b.low <= a.high; }

// Whether a curve has a part between these limits.
bool passes(const Graph& graph, const CurveEntry& entry, const Range& x, const Range& y) {
  const CurveData data = curveData(entry.curve);
  if (entry.type != CurveType::Points) {
    const auto inX = curveRange(graph, entry, Axis::X), inY = curveRange(graph, entry, Axis::Y);
    return inX && inY && overlap(*inX, x) && overlap(*inY, y);
  }
  for (std::size_t i = 0; i < data.x.size(); ++i) {
    const std::size_t first = i == 0 ? 0 : i - 1, count = i - first + 1;
    const auto alongX = rangeOf(data.x.subspan(first, count));
    const auto alongY = rangeOf(data.y.subspan(first, count));
    if (alongX && alongY && overlap(*alongX, x) && overlap(*alongY, y)) return true;
  }
  return false;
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
  MSGUSE(Level::Warning);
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

  std::optional<Range> all = rangeOfCurves(graph, which);
  if (!all) return linearScale({0, 1});
  const bool areEqual = all->low == all->high;
  if (areEqual) all = spreadEqualValues(all->low);
  std::vector<double> levels = which == Axis::Y ? levelLines(graph) : std::vector<double>();
  const bool isLogarithmic = axis.spacing == Spacing::Logarithmic;
  if (isLogarithmic) {
    if (!(all->low > 0)) all->low = all->high / 10;  // half a bar may reach below the first value
    all = logarithmsOf(*all);
    for (double& level : levels) level = std::log10(level);
  }
  const auto scaleFor = isLogarithmic ? logScale : linearScale;
  const AxisScale scale = scaleFor(besideLevels(*all, levels, scaleFor(*all)));
  if (areEqual) tellOfEqualValues(letter, scale);
  return scale;
}

bool hasCurvesInside(const Graph& graph) {
  if (!graph.axes[0].isFixed && !graph.axes[1].isFixed) return true;
  const Range x = shownLimits(scaleOf(Axis::X)), y = shownLimits(scaleOf(Axis::Y));
  const auto isVisible = [](const CurveEntry& entry) {
    return isSeen(entry) || (entry.isDrawable && entry.marker != CurveMarker::None);
  };
  const auto isInside = [&](const CurveEntry& entry) {
    return isVisible(entry) && passes(graph, entry, x, y);
  };
  // Without a visible curve the legend says in words what there is to see.
  if (std::ranges::none_of(graph.curves, isVisible) || std::ranges::any_of(graph.curves, isInside))
    return true;
  line("The fixed limits of the axes leave nothing to see.");
  for (const Axis axis : {Axis::X, Axis::Y}) {
    if (!graph.axes[static_cast<int>(axis)].isFixed) continue;
    if (const std::optional<Range> all = rangeOfCurves(graph, axis))
      line("The", letters[static_cast<int>(axis)], "values lie between", all->low, "and",
           all->high);
  }
  MSGUSE(Level::Warning);
  return false;
}

}  // namespace korvelt
