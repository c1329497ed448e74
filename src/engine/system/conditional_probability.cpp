#include <algorithm>
#include <cmath>
#include <limits>

#include "base/messages.h"
#include "engine/form/importance_factors.h"
#include "engine/system/system_report.h"
#include "numerics/vectors.h"

namespace korvelt {
namespace {

std::vector<double> difference(const std::vector<double>& a, const std::vector<double>& b) {
  if (a.size() != b.size()) return {};
  std::vector<double> result = a;
  DAXPY(-1, b, result);
  return result;
}

// ln of the largest probability below 1 that a number can hold. Its index is -8.2.
constexpr double almostCertain = -std::numeric_limits<double>::epsilon() / 2;

// Whether the event has an equality that the condition doesn't have.
bool isDensity(const AnalysisModel& model) {
  const auto equalities = [](const CutSets& event) {
    std::ptrdiff_t most = 0;
    for (const CutSets::CutSet& set : event.sets)
      most = std::max(
          most, std::ranges::count(set.members, CutSets::Role::Equality, &CutSets::Member::role));
    return most;
  };
  return equalities(model.analysed) > equalities(model.conditioning);
}

// P(A and B) is never above P(B), but both are approximations. A density can be.
std::optional<double> ratio(const std::optional<double>& intersection,
                            const std::optional<double>& condition, bool density) {
  if (!intersection || !condition) return {};
  const double log = *intersection - *condition;
  return density ? log : std::min(log, almostCertain);
}

void print(const Analysis& analysis, const SystemResult& condition, const SystemResult& result) {
  const bool isSecondOrder = analysis.options.sorm != SormMethod::None;
  if (condition.logForm) putIndex("FORM  Reliability index: ", reliabilityIndex(result.logForm));
  if (isSecondOrder) putIndex("SORM  Reliability index: ", reliabilityIndex(result.logSorm));
  if (condition.logForm) putProbability("FORM  Probability:       ", probabilityOf(result.logForm));
  if (isSecondOrder) putProbability("SORM  Probability:       ", probabilityOf(result.logSorm));
  MSGUSE(Level::Information);
}

}  // namespace

Status FSCON(Analysis& analysis, const SystemResult& intersection, const SystemResult& condition,
             SystemResult& result) {
  const auto refuse = [](std::string_view event, std::string_view reason) {
    line("Cannot calculate conditional probability");
    line("Probability of", event, "event", reason);
    MSGUSE(Level::Usual);
    return Status::Failed;
  };
  if (!condition.log()) return refuse("conditioning", "has not been calculated");
  if (!std::isfinite(*condition.log())) return refuse("conditioning", "is zero");
  if (!intersection.log()) return refuse("intersection", "has not been calculated");

  // ln P(A|B) = ln P(A and B) - ln P(B), and so are its derivatives.
  result = {};
  const bool density = isDensity(analysis.model);
  result.logForm = ratio(intersection.logForm, condition.logForm, density);
  result.logSorm = ratio(intersection.logSorm, condition.logSorm, density);
  result.byParameters = difference(intersection.byParameters, condition.byParameters);
  result.byCoordinates = difference(intersection.byCoordinates, condition.byCoordinates);
  // Of one that is as good as 1 only rounding errors would be left.
  if (!density && result.log() >= almostCertain) std::ranges::fill(result.byParameters, 0);

  say(Level::Information, "");
  say(Level::Information, "Final results:", analysis.model.compounds[0].name);
  say(Level::Information, "");
  if (density)
    printDensity(result.logForm, result.logSorm);
  else
    print(analysis, condition, result);

  if (!analysis.result.on()) return Status::Ok;
  ResultPart part = analysis.result.part({.type = PartType::CutSet});
  part.put(item::type, 0);
  if (density)
    storeDensity(part, result.logForm, result.logSorm, result.byParameters);
  else
    storeProbability(part, result.logForm, result.logSorm, result.byParameters, false);
  part.put(item::importance, DBTOIM(result.byCoordinates, analysis.model.importanceGroups).percent);
  return part.finish();
}

}  // namespace korvelt
