#include <cmath>

#include "base/numbers.h"
#include "base/refusal.h"
#include "base/text.h"
#include "drawing/graph.h"
#include "drawing/graph_display.h"
#include "envfatigue/data/sn_curves.h"
#include "envfatigue/reports/graphs.h"

namespace korvelt {
namespace {

struct CurvePoints {
  std::vector<double> cycles, ranges;
  void add(double logCycles, double range) {
    cycles.push_back(std::pow(10, logCycles));
    ranges.push_back(range);
  }
};

// The corners of the curve. The first and the last line go on for a decade of stress, a horizontal
// one for two of cycles.
CurvePoints pointsOf(const SnCurveData& curve) {
  CurvePoints points;
  points.add(curve.logA0 - curve.m0 * std::log10(10 * curve.s0), 10 * curve.s0);
  points.add(curve.logN0, curve.s0);
  const auto addTail = [&](double logN, double range, double slope, double intercept) {
    if (slope > 0)
      points.add(intercept - slope * std::log10(0.1 * range), 0.1 * range);
    else
      points.add(std::trunc(logN + 2), range);
  };
  if (curve.s1 > 0) {
    points.add(curve.logN1, curve.s1);
    addTail(curve.logN1, curve.s1, curve.m2, curve.logA2);
  } else {
    addTail(curve.logN0, curve.s0, curve.m1, curve.logA1);
  }
  return points;
}

std::vector<std::string> parameterBox(const SnCurveData& curve) {
  const std::pair<std::string_view, double> parameters[] = {
      {"M0", curve.m0},
      {"S0", curve.s0},
      {"logN0", curve.logN0},
      {"logA0", curve.logA0},
      {"M1", curve.m1},
      {"S1", curve.s1},
      {"logN1", curve.logN1},
      {"logA1", curve.logA1},
      {"M2", curve.m2},
      {"logA2", curve.logA2},
      {"logK0", curve.deviation > 0 ? curve.logA0 + 2 * curve.deviation : 0},
      {"S(lK0)", curve.deviation}};
  std::vector<std::string> box{"Parameter values"};
  for (const auto& [label, value] : parameters) {
    constexpr int labelWidth = 7, valueWidth = 13, digits = 5;
    if (!(value > 0)) continue;
    box.push_back(padded(label, labelWidth) +
                  CSEDIT(CSDBLT(value, digits, valueWidth), Edit::Right, valueWidth));
  }
  return box;
}

void addCurve(const CurvePoints& points, const std::string& name) {
  int curve;
  if (PVCUR2(points.cycles, points.ranges, name, CurveType::Points, curve)) return;
  say(Level::Note, "Too many curves. Display of", name, "ignored.");
}

struct NamedCurve {
  std::string name;
  SnCurveData data = {};
};

std::vector<NamedCurve> readCurves(const std::vector<std::string>& names) {
  std::vector<NamedCurve> curves;
  for (const std::string& name : names) {
    NamedCurve curve{name};
    if (readSnCurve(name, curve.data) != Status::Ok) continue;
    if (curve.data.s0 > 0 && curve.data.m0 > 0) {
      curves.push_back(std::move(curve));
      continue;
    }
    say(Level::Note, "SN curve", name,
        "has no stress range where its first line ends, and is not shown");
  }
  return curves;
}

void addSnCurve(const NamedCurve& curve, bool showMean) {
  CurvePoints points = pointsOf(curve.data);
  if (!showMean) {
    addCurve(points, curve.name);
    return;
  }
  addCurve(points, curve.name + ", Deterministic");
  for (double& range : points.ranges)
    range *= std::pow(10, 2 * curve.data.deviation / curve.data.m0);
  addCurve(points, curve.name + ", Stochastic mean");
}

Status drawSnCurves(const std::vector<NamedCurve>& curves, bool isOnlyOne) {
  for (const Axis axis : {Axis::X, Axis::Y}) setPVOASP(axis, Spacing::Logarithmic);
  for (const NamedCurve& curve : curves) addSnCurve(curve, isOnlyOne && curve.data.deviation > 0);
  if (curves.size() == 1) setPVOPTX(parameterBox(curves.front().data));
  setPVOATI(Axis::X, "Number of cycles");
  setPVOATI(Axis::Y, "Stress");
  setPVOTIT(5, "SN curve");
  return PVDGRA();
}

}  // namespace

Status EFDSNC(const std::vector<std::string>& names) {
  const std::vector<NamedCurve> curves = readCurves(names);
  const bool isOnlyOne = names.size() == 1;
  if (!curves.empty() && showPicture([=] { return drawSnCurves(curves, isOnlyOne); }) == Status::Ok)
    return Status::Ok;
  return refuseNow("No SN curve is displayed");
}

}  // namespace korvelt
