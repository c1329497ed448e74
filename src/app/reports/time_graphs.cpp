#include "app/reports/time_graphs.h"

#include "app/tables/inspections.h"
#include "base/number_fields.h"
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

void setTimeTitles(std::string_view title, int owner, std::string_view ordinate) {
  constexpr int titleLine = 5, ownerLine = 6, descriptionLine = 7;
  setPVOTIT(titleLine, title);
  setPVOTIT(ownerLine, (inspections.has(owner) ? "Starting from inspection " : "Fatigue point: ") +
                           ownerName(owner));
  const std::string description = ownerDescription(owner);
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

std::vector<std::string> historyTexts(std::string_view title, const ServiceLife& life,
                                      const std::vector<int>& all) {
  constexpr std::size_t mostLines = 10;
  std::vector<std::string> lines{std::string(title), "Life Beg: " + fixedField(life.start, 8, 2)};
  for (const int each : all) {
    if (lines.size() == mostLines) return lines;
    lines.push_back(padded(ownerName(each), 8) + ": " + fixedField(ISPTIM(each), 8, 2));
  }
  if (lines.size() < mostLines) lines.push_back("Life End: " + fixedField(life.end, 8, 2));
  return lines;
}

}  // namespace korvelt
