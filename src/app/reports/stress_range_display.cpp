#include "app/reports/stress_range_display.h"

#include <cmath>

#include "app/analyses/former_numbers.h"
#include "app/analyses/stress_fit.h"
#include "app/parameters/values.h"
#include "app/tables/stress_ranges.h"
#include "base/messages.h"
#include "base/numbers.h"
#include "base/refusal.h"
#include "base/trace.h"
#include "distributions/standard_normal.h"
#include "drawing/shown_graph.h"

namespace korvelt {
namespace {

void tell(ShownGraph& graph, std::string_view label, double number) {
  graph.texts.push_back(std::string(label) + ": " + CSDBLT(number, 6));
}

ShownCurve weibullCurve(double scale, double shape) {
  ShownCurve curve{.line = CurveLine::Solid, .marker = CurveMarker::None};
  constexpr int count = 199;
  for (int i = 0; i < count; ++i) {
    const double logExceedance = DISLNP(4 - i * 8.0 / (count - 1));
    const double range = scale * std::pow(-logExceedance, 1 / shape);
    if (!std::isfinite(range)) continue;
    curve.x.push_back(range);
    curve.y.push_back(std::exp(logExceedance));
  }
  return curve;
}

// Points of the model, which tell how likely a range is not exceeded.
void addPoints(const FractilePoints& points, ShownCurve& curve) {
  const auto& [fractiles, probabilities] = points;
  for (std::size_t i = 0; i < std::min(fractiles.size(), probabilities.size()); ++i) {
    curve.x.push_back(GRR2DP(fractiles[i]));
    curve.y.push_back(1 - GRR2DP(probabilities[i]));
  }
}

Status addWeibull(Record<stressRanges> stressRange, bool isFit, ShownGraph& graph) {
  const int lnA = stressRange.value("lnA"), inverseB = stressRange.value("1dB");
  if (lnA == noRecord || inverseB == noRecord) return refuse("Cannot access input parameters");
  const double scale = std::exp(SDVVAL(lnA).value), shape = 1 / SDVVAL(inverseB).value;
  tell(graph, "ln(A)  ", SDVVAL(lnA).value);
  tell(graph, "1/B    ", SDVVAL(inverseB).value);
  tell(graph, "Wbl A  ", scale);
  tell(graph, "Wbl B  ", shape);
  ShownCurve curve = weibullCurve(scale, shape);
  if (isFit) curve.name = "Fitted distribution";
  if (curve.x.empty()) {
    line("Cannot calculate fitted Weibull curve");
    if (!isFit) return Status::Failed;
    MSGUSE(Level::Warning);
  } else {
    graph.curves.push_back(std::move(curve));
  }
  return Status::Ok;
}

void addStored(const FractilePoints& points, ShownCurve curve, std::string_view failure,
               ShownGraph& graph) {
  addPoints(points, curve);
  if (curve.x.empty()) return say(Level::Warning, failure);
  graph.curves.push_back(std::move(curve));
}

// Those of now. A fit can still be shown beside the ones to which it was made.
Status addSea(const Weld& weld, Record<stressRanges> stressRange, ShownGraph& graph) {
  const bool isFit = stressRange.is(StressRangeType::WeibullFit);
  SeaStressRanges sea;
  if (isFit) {
    const HiddenMessages quiet(Hidden::All);
    if (seaStressRanges(weld, sea) != Status::Ok) sea.curve = STRFLT(stressRange);
    MSGCLR();
    MSGRST();
  } else if (seaStressRanges(weld, sea) != Status::Ok) {
    return Status::Failed;
  } else {
    tell(graph, "NU0    ", sea.cyclesPerSecond);
  }
  addStored(sea.curve,
            {.name = "Sum-Rayleigh",
             .line = isFit ? CurveLine::Dashed : CurveLine::Solid,
             .marker = CurveMarker::None},
            "Cannot display calculated Sum-Rayleigh curve", graph);
  return Status::Ok;
}

Status describe(const Weld& weld, ShownGraph& graph) {
  using enum StressRangeType;
  const auto stressRange = ISPLNK<stressRanges>(weld);
  const std::string& name = weld.name;
  if (!stressRange.exists() || stressRange.is(None))
    return refuse("No stress range is assigned to", name);
  if (stressRange.is(Constant)) return refuse("The stress range for", name, "is constant");
  tellOfFormerLoads(weld);
  const bool isFit = stressRange.is(WeibullFit);
  graph = {.titles = {"Stress range distribution for " + name, stressRange.typeDescription()},
           .xTitle = "Stress range",
           .yTitle = "Probability of exceedance"};
  if (isFit) {
    const std::string method = fitMethod(stressRange);
    graph.titles.push_back("Fit method: " + method);
    if (method.starts_with("P"))
      graph.titles.push_back("The curves are calculated using mean values");
  }
  if (isWeibull(stressRange) && addWeibull(stressRange, isFit, graph) != Status::Ok)
    return Status::Failed;
  const int cycles = isWeibull(stressRange) ? stressRange.value("nu0") : noRecord;
  if (cycles != noRecord && SDVVAL(cycles).value > 0) tell(graph, "NU0    ", SDVVAL(cycles).value);
  if (stressRange.is(WeibullAB)) return Status::Ok;
  if (addSea(weld, stressRange, graph) != Status::Ok) return Status::Failed;
  if (isFit) {
    addStored(STRFPS(stressRange),
              {.name = "Fit points", .line = CurveLine::Blank, .marker = CurveMarker::Diamond},
              "Cannot display fit points", graph);
  }
  return graph.curves.empty() ? Status::Failed : Status::Ok;
}

}  // namespace

Status STRDIS(const Weld& weld) {
  const Traced trace("STRDIS", weld.record());
  ShownGraph graph;
  if (describe(weld, graph) == Status::Ok && showGraph(std::move(graph)) == Status::Ok)
    return Status::Ok;
  return failed("STRDIS", "Cannot display Stress range for", weld.name);
}

}  // namespace korvelt
