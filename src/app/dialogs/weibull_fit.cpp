// The points to which Weibull distributions of stress ranges are fitted.
#include <algorithm>
#include <array>
#include <limits>

#include "app/dialogs/owner.h"
#include "app/dialogs/sn_fatigue.h"
#include "app/tables/stress_ranges.h"
#include "base/messages.h"
#include "base/refusal.h"
#include "distributions/standard_normal.h"
#include "ui/dialogs/dialog_callback.h"
#include "ui/session.h"

namespace korvelt {
namespace {

constexpr std::string_view deterministic = "Deterministic", probabilistic = "Probabilistic";

// Of ascending probabilities. False after a recorded error.
bool areUsable(std::span<const double> probabilities) {
  if (!std::ranges::all_of(probabilities, hasFractile)) {
    line("The probability values must lie between 0 and 1");
    return (void)failed("STRDFX"), false;
  }
  constexpr double same = 10 * std::numeric_limits<double>::epsilon();
  const auto equal = std::ranges::adjacent_find(
      probabilities, [](double first, double second) { return second - first < same; });
  if (equal == probabilities.end()) return true;
  line("The probability values must be different");
  return (void)failed("STRDFX"), false;
}

void tellOfOrder() {
  say(Level::Information, {"The values have been sorted in increasing order", "of probability"});
}

Status store(std::string_view method, const WeibullFitPoints& points) {
  if (points == weibullFitPoints(method)) return Status::Ok;
  if (setWeibullFitPoints(method, points) != Status::Ok) return Status::Failed;
  std::vector<std::string> fitted;
  for (const int each : recordsOf(stressRanges.description().table)) {
    const Record<stressRanges> stressRange(each);
    if (stressRange.is(StressRangeType::WeibullFit) && fitMethod(stressRange) == method)
      fitted.push_back(stressRange.name());
  }
  tellOfFits(fitted);
  return Status::Ok;
}

// ---- Deterministic: any number of probabilities

Status chooseDeterministic(DialogCall& call) {
  std::vector<double> values;
  if (XSGNVL("Prob") < 2) return failed("STRDFX", "At least two values must be specified.");
  if (!call.get("Prob", "Probabilities", values)) return Status::Failed;
  const bool isSorted = std::ranges::is_sorted(values);
  std::ranges::sort(values);
  if (!areUsable(values) || store(deterministic, {values}) != Status::Ok) return Status::Failed;
  if (!isSorted) tellOfOrder();
  return Status::Ok;
}

// ---- Probabilistic: three probabilities, each with two factors on the stress range

struct FitPoint {
  double probability = 0;
  std::array<double, 2> factors{};
};
struct FitPointItems {
  std::string_view probability;
  std::array<std::string_view, 2> factors;
};
constexpr std::array<FitPointItems, 3> fitPointItems{
    {{"Prob1", {"Fac11", "Fac12"}}, {"Prob2", {"Fac21", "Fac22"}}, {"Prob3", {"Fac31", "Fac32"}}}};

Status showProbabilistic() {
  const auto [probabilities, factors] = weibullFitPoints(probabilistic);
  if (probabilities.size() != fitPointItems.size() || factors.size() != 2 * fitPointItems.size())
    return failed("STRDFX", "Cannot find default probability/factor values");
  for (std::size_t i = 0; i < fitPointItems.size(); ++i) {
    XSPDBL(fitPointItems[i].probability, probabilities[i]);
    for (std::size_t k = 0; k < 2; ++k) XSPDBL(fitPointItems[i].factors[k], factors[2 * i + k]);
  }
  return Status::Ok;
}

Status chooseProbabilistic(DialogCall& call) {
  std::array<FitPoint, fitPointItems.size()> points;
  for (std::size_t i = 0; i < points.size(); ++i) {
    const FitPointItems& items = fitPointItems[i];
    if (!call.get(items.probability, "Probability", points[i].probability) ||
        !call.get(items.factors[0], "Factor 1", points[i].factors[0]) ||
        !call.get(items.factors[1], "Factor 2", points[i].factors[1]))
      return Status::Failed;
    if (points[i].factors[0] == points[i].factors[1])
      return failed("STRDFX", "The two factors of a probability must be different");
  }
  const bool isSorted = std::ranges::is_sorted(points, {}, &FitPoint::probability);
  std::ranges::sort(points, {}, &FitPoint::probability);
  WeibullFitPoints fit;
  for (const FitPoint& point : points) {
    fit.probabilities.push_back(point.probability);
    fit.factors.insert(fit.factors.end(), point.factors.begin(), point.factors.end());
  }
  if (!areUsable(fit.probabilities) || store(probabilistic, fit) != Status::Ok)
    return Status::Failed;
  if (!isSorted) tellOfOrder();
  return Status::Ok;
}

Answer STRDFX(std::string_view action) {
  return dialogCallback("STRDFX", action, [](DialogCall& call) {
    if (!call.has("Def+STR")) return call.unknownAction();
    const bool isProbabilistic = call.has("+Pro"), isUpdate = call.has("+Upd");
    if (isProbabilistic) return isUpdate ? showProbabilistic() : chooseProbabilistic(call);
    if (!isUpdate) return chooseDeterministic(call);
    showNumbers("Prob", weibullFitPoints(deterministic).probabilities);
    return Status::Ok;
  });
}

}  // namespace

void fileWeibullFitDialogs() { AIRGCB("STRDFX", STRDFX); }

}  // namespace korvelt
