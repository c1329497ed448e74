#include "app/reports/stress_range_display.h"

#include <cmath>

#include "app/parameters/values.h"
#include "app/tables/stress_ranges.h"
#include "base/messages.h"
#include "base/numbers.h"
#include "base/trace.h"
#include "distributions/standard_normal.h"
#include "drawing/graph.h"
#include "drawing/graph_display.h"

namespace korvelt {
namespace {

struct ExceedanceCurve {
  std::string name = {};
  CurveMarker marker = CurveMarker::None;
  CurveLine line = CurveLine::Solid;
  std::vector<double> ranges = {}, probabilities = {};
};

struct StressRangeGraph {
  std::vector<std::string> titles = {};  // below the title
  std::vector<std::string> texts = {};
  std::vector<ExceedanceCurve> curves = {};

  void tell(std::string_view label, double number) {
    texts.push_back(std::string(label) + ": " + CSDBLT(number, 6));
  }
};

ExceedanceCurve weibullCurve(double scale, double shape) {
  ExceedanceCurve curve;
  constexpr int count = 199;
  for (int i = 0; i < count; ++i) {
    const double logExceedance = DISLNP(4 - i * 8.0 / (count - 1));
    const double range = scale * std::pow(-logExceedance, 1 / shape);
    if (!std::isfinite(range)) continue;
    curve.ranges.push_back(range);
    curve.probabilities.push_back(std::exp(logExceedance));
  }
  return curve;
}

// Points of the model, which tell how likely a range is not exceeded.
ExceedanceCurve curveThrough(const FractilePoints& points) {
  ExceedanceCurve curve;
  const auto& [fractiles, probabilities] = points;
  for (std::size_t i = 0; i < std::min(fractiles.size(), probabilities.size()); ++i) {
    curve.ranges.push_back(GRR2DP(fractiles[i]));
    curve.probabilities.push_back(1 - GRR2DP(probabilities[i]));
  }
  return curve;
}

int addWeibull(int stressRange, bool isFit, StressRangeGraph& graph) {
  const int lnA = stressRanges.value(stressRange, "lnA"),
            inverseB = stressRanges.value(stressRange, "1dB");
  if (lnA == noRecord || inverseB == noRecord) {
    line("Cannot access input parameters");
    return 1;
  }
  const double scale = std::exp(SDVVAL(lnA).value), shape = 1 / SDVVAL(inverseB).value;
  graph.tell("ln(A)  ", SDVVAL(lnA).value);
  graph.tell("1/B    ", SDVVAL(inverseB).value);
  graph.tell("Wbl A  ", scale);
  graph.tell("Wbl B  ", shape);
  ExceedanceCurve curve = weibullCurve(scale, shape);
  if (isFit) curve.name = "Fitted distribution";
  if (curve.ranges.empty()) {
    line("Cannot calculate fitted Weibull curve");
    if (!isFit) return 1;
    MSGUSE(2);
  } else {
    graph.curves.push_back(std::move(curve));
  }
  return 0;
}

void addStored(const FractilePoints& points, ExceedanceCurve look, std::string_view failure,
               StressRangeGraph& graph) {
  ExceedanceCurve curve = curveThrough(points);
  if (curve.ranges.empty()) return say(2, {failure});
  curve.name = look.name;
  curve.marker = look.marker;
  curve.line = look.line;
  graph.curves.push_back(std::move(curve));
}

int describe(int stressRange, const std::string& owner, StressRangeGraph& graph) {
  using enum StressRangeType;
  if (!stressRanges.has(stressRange) || stressRanges.is(stressRange, None)) {
    line("No stress range is assigned to", owner);
    return 1;
  }
  if (stressRanges.is(stressRange, Constant)) {
    line("The stress range for", owner, "is constant");
    return 1;
  }
  const bool isFit = stressRanges.is(stressRange, WeibullFit);
  graph.titles = {stressRanges.typeDescription(stressRange)};
  if (isFit) {
    const std::string method = fitMethod(stressRange);
    graph.titles.push_back("Fit method: " + method);
    if (method.starts_with("P")) {
      graph.titles.push_back("The curves are calculated using mean values");
    }
  }
  if (isWeibull(stressRange) && addWeibull(stressRange, isFit, graph) != 0) return 1;
  const int cycles = stressRanges.value(stressRange, "nu0");
  if (cycles != noRecord && SDVVAL(cycles).value > 0) graph.tell("NU0    ", SDVVAL(cycles).value);
  if (stressRanges.is(stressRange, WeibullAB)) return 0;
  addStored(STRFLT(stressRange),
            {.name = "Sum-Rayleigh", .line = isFit ? CurveLine::Dashed : CurveLine::Solid},
            "Cannot display calculated Sum-Rayleigh curve", graph);
  if (isFit) {
    addStored(STRFPS(stressRange),
              {.name = "Fit points", .marker = CurveMarker::Diamond, .line = CurveLine::Blank},
              "Cannot display fit points", graph);
  }
  return graph.curves.empty() ? 1 : 0;
}

int draw(const StressRangeGraph& graph, const std::string& owner) {
  return drawGraph([&] {
    int title = 5;
    setPVOTIT(title, "Stress range distribution for " + owner);
    for (const std::string& text : graph.titles) setPVOTIT(++title, text);
    setPVOATI(Axis::X, "Stress range");
    setPVOATI(Axis::Y, "Probability of exceedance");
    setPVOPTX(graph.texts);
    for (const ExceedanceCurve& each : graph.curves) {
      int curve;
      if (PVCUR2(each.ranges, each.probabilities, each.name, CurveType::Points, curve) != 0) {
        return 1;
      }
      setPVOTYP(curve, each.marker);
      setPVOTYP(curve, each.line);
    }
    return PVDGRA();
  });
}

}  // namespace

int STRDIS(int owner) {
  const Traced trace("STRDIS", owner);
  const std::string name = ownerName(owner);
  StressRangeGraph graph;
  if (describe(stressRanges.of(owner), name, graph) == 0 && draw(graph, name) == 0) return 0;
  line("Cannot display Stress range for", name);
  return failed("STRDIS");
}

}  // namespace korvelt
