// Graphs of what analyses and calibrations of crack growth have found.
#include <algorithm>
#include <cmath>

#include "app/parameters/service_life.h"
#include "app/reports/crack_displays.h"
#include "app/reports/crack_results.h"
#include "app/reports/sn_results.h"
#include "app/reports/time_graphs.h"
#include "app/tables/calibrations.h"
#include "app/tables/fatigue_points.h"
#include "base/messages.h"
#include "base/number_fields.h"
#include "base/text.h"
#include "base/trace.h"
#include "database/settings.h"
#include "distributions/standard_normal.h"
#include "drawing/graph.h"
#include "drawing/graph_display.h"

namespace korvelt {
namespace {

// ---- Failure analyses

// The target at the level that suits the graph. Without points when it is of another kind.
TimeCurve targetCurve(int point, const ServiceLife& life, bool isAnnual, bool isProbability) {
  const auto [type, value] = FAPTAR(point);
  const std::string kind = isAnnual ? "Annual" : "Lifetime";
  if (!type.starts_with(kind)) return {};
  const bool isGivenAsProbability = type.ends_with("Probability");
  const double level = isGivenAsProbability == isProbability ? value
                       : isProbability                       ? std::exp(DISLNP(-value))
                                                             : -DISLNI(std::log(value));
  return {.name = "Target: " + kind + (isProbability ? " Probability" : " Reliability"),
          .line = CurveLine::Dashed,
          .times = {life.start, life.end},
          .values = {level, level}};
}

int drawFailures(int point, std::string_view quantity) {
  ServiceLife life;
  if (CMNLIF(life) != 0) return 1;
  const bool isProbability = quantity.starts_with("P");
  const CrackFailures failures = CGMREF(point);
  std::vector<TimeCurve> curves{failureCurve("Before inspection", failures.steps, isProbability)};
  if (DAGEIC("CGM DISP SNF") == 1) {
    curves.push_back(failureCurve("SN failure analysis", SNMREF(point), isProbability));
  }
  std::erase_if(curves, [](const TimeCurve& curve) { return curve.times.empty(); });
  if (curves.empty()) {
    line("No failure probability results found");
    return 1;
  }
  TimeCurve target = targetCurve(point, life, failures.areAnnual, isProbability);
  return drawGraph([&] {
    setTimeTitles("Crack growth failure analysis", point, quantity);
    setPVOPTX(std::vector<std::string>{"Inspection History",
                                       "Life Beg: " + fixedField(life.start, 8, 2),
                                       "Life End: " + fixedField(life.end, 8, 2)});
    if (addTimeCurves(curves) != 0) return 1;
    if (!target.times.empty()) {
      int curve;
      if (PVCUR2(target.times, target.values, target.name, CurveType::Points, curve) != 0) return 1;
      setPVOCOL(curve, "RED");
      setPVOTYP(curve, CurveMarker::None);
      setPVOTYP(curve, target.line);
    }
    return PVDGRA();
  });
}

// ---- Calibrations

int drawCalibration(int point, std::string_view chosen) {
  const int record = calibrations.of(point);
  if (record == noRecord) {
    line("No calibration performed for", fatiguePoints.name(point));
    return 1;
  }
  const Calibration calibration = calibrationOf(record);
  std::vector<TimeCurve> curves{{.name = "SN Reliability index",
                                 .line = CurveLine::Dashed,
                                 .times = calibration.times,
                                 .values = calibration.snBetas}};
  const std::vector<CalibrationStep> steps = calibrationSteps(record);
  for (std::size_t i = 0; i < steps.size(); ++i) {
    const bool isFirst = i == 0, isLast = i + 1 == steps.size();
    if (!isLast && (chosen.starts_with("F") || (chosen.starts_with("S") && !isFirst))) continue;
    TimeCurve curve{.name = "Crack growth, " + (isFirst  ? std::string("Initial")
                                                : isLast ? "Final result"
                                                         : "Iteration " + std::to_string(i))};
    for (std::size_t k = 0; k < std::min(steps[i].betas.size(), calibration.times.size()); ++k) {
      curve.add(calibration.times[k], steps[i].betas[k]);
    }
    if (!curve.times.empty()) curves.push_back(std::move(curve));
  }
  std::vector<std::string> texts{"Parameters used:"};
  texts.insert(texts.end(), calibration.parameters.begin(), calibration.parameters.end());
  return drawGraph([&] {
    setTimeTitles("Crack growth calibration", point, "Reliability index");
    setPVOPTX(texts);
    return addTimeCurves(curves) == 0 ? PVDGRA() : 1;
  });
}

}  // namespace

int CGMDIT(int point, std::string_view form) {
  const Traced trace("CGMDIT", point, form);
  if (showLife(analysisName(fatiguePoints.name(point), PointAnalysis::CgLife), form) == 0)
    return 0;
  line("Cannot display Crack growth analysis result for", fatiguePoints.name(point));
  return failed("CGMDIT");
}

int CGMDIF(int point, std::string_view quantity) {
  const Traced trace("CGMDIF", point, quantity);
  if (drawFailures(point, quantity) == 0) return 0;
  line("Cannot display Crack growth analysis for", fatiguePoints.name(point));
  return failed("CGMDIF");
}

int CGCDIS(int point, std::string_view steps) {
  const Traced trace("CGCDIS", point, steps);
  if (drawCalibration(point, steps) == 0) return 0;
  line("Cannot display Crack growth calibration result for", fatiguePoints.name(point));
  return failed("CGCDIS");
}

}  // namespace korvelt
