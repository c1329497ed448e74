#include "app/reports/time_graphs.h"

#include <algorithm>

#include "base/number_fields.h"
#include "base/text.h"
#include "numerics/constants.h"

namespace korvelt {

void addTime(ShownCurve& curve, double time, std::optional<double> value) {
  if (!value) return;
  curve.x.push_back(time);
  curve.y.push_back(*value);
}

ShownCurve failureCurve(std::string_view name, const std::vector<FailureStep>& steps,
                        bool isProbability) {
  ShownCurve curve{.name = std::string(name)};
  for (const FailureStep& step : steps)
    if (!isProbability || step.probability > 0)  // none stands on a logarithmic axis
      addTime(curve, step.time, isProbability ? step.probability : step.beta);
  const auto told = std::ranges::find_if(
      steps, [](const FailureStep& step) { return step.outcome != FailureOutcome::None; });
  if (!curve.x.empty() || told == steps.end()) return curve;
  const std::string words(inWords(told->outcome));
  return {.name = name.empty() ? words : std::string(name) + ": " + words,
          .x = {told->time},
          .y = {1},
          .line = CurveLine::Blank,
          .marker = CurveMarker::None};
}

ShownCurve wholeLife(const ServiceLife& life, const std::vector<ShownCurve>& beside) {
  double lowest = infinity, highest = -infinity;
  for (const ShownCurve& curve : beside) {
    const auto [least, most] = std::ranges::minmax(curve.y);
    lowest = std::min(lowest, least);
    highest = std::max(highest, most);
  }
  constexpr double least = 1e-3;  // 0 has no place on a logarithmic axis
  return {.x = {life.start, life.end},
          .y = {lowest == 1 ? least : lowest, highest},
          .line = CurveLine::Blank,
          .marker = CurveMarker::None};
}

std::vector<std::string> timeTitles(std::string_view title, const Weld& weld,
                                    std::string_view warning) {
  const std::string description = descriptionOf(weld);
  return {std::string(title),
          (weld.isFromInspection() ? "Starting from inspection " : "Fatigue point: ") + weld.name,
          CsEqualNc(description, "None") ? "" : description, std::string(warning)};
}

std::vector<std::string> historyTexts(std::string_view title, const ServiceLife& life,
                                      const std::vector<InspectionDate>& all) {
  constexpr std::size_t mostLines = 10;
  std::vector<std::string> lines{std::string(title), "Life Beg: " + fixedField(life.start, 8, 2)};
  for (const auto& [name, time] : all) {
    if (lines.size() == mostLines) return lines;
    lines.push_back(padded(name, 8) + ": " + fixedField(time, 8, 2));
  }
  if (lines.size() < mostLines) lines.push_back("Life End: " + fixedField(life.end, 8, 2));
  return lines;
}

}  // namespace korvelt
