#include "app/reports/time_graphs.h"

#include "app/tables/fatigue_points.h"
#include "base/text.h"

namespace korvelt {

TimeCurve failureCurve(std::string_view name, const std::vector<FailureStep>& steps,
                       bool isProbability) {
  TimeCurve curve{.name = std::string(name)};
  for (const FailureStep& step : steps) {
    curve.add(step.time, isProbability ? step.probability : step.beta);
  }
  return curve;
}

void setTimeTitles(std::string_view title, int point, std::string_view ordinate) {
  constexpr int titleLine = 5, pointLine = 6, descriptionLine = 7;
  setPVOTIT(titleLine, title);
  setPVOTIT(pointLine, "Fatigue point: " + fatiguePoints.name(point));
  const std::string description = pointDescription(point);
  setPVOTIT(descriptionLine, CsEqualNc(description, "None") ? "" : description);
  setPVOATI(Axis::X, "Time");
  setPVOATI(Axis::Y, ordinate);
}

int addTimeCurves(const std::vector<TimeCurve>& curves) {
  for (const TimeCurve& each : curves) {
    int curve;
    if (PVCUR2(each.times, each.values, each.name, CurveType::Points, curve) != 0) return 1;
    setPVOTYP(curve, each.line);
  }
  return 0;
}

}  // namespace korvelt
