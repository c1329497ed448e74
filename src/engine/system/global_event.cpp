#include "engine/system/global_event.h"

#include <cmath>

#include "base/messages.h"
#include "distributions/standard_normal.h"
#include "engine/basis/log_probability.h"
#include "engine/form/evaluator_states.h"
#include "engine/form/importance_factors.h"
#include "engine/form/search_box.h"
#include "engine/form/stored_point.h"
#include "engine/model/sources.h"
#include "engine/system/component_search.h"
#include "engine/system/system_report.h"
#include "numerics/vectors.h"

namespace korvelt {
namespace {

Status findStart(Analysis& analysis, const SystemResult* before, SearchStart& start) {
  using Start = AnalysisOptions::Start;
  Evaluator& top = analysis.top();
  start.v.assign(top.problem().vSize, 0);
  const Start rule = analysis.options.start;
  const bool fromLast = rule == Start::LastOrStandard || rule == Start::LastOrAssigned;
  const std::vector<GivenValue>& given = top.problem().events[0].start;
  if (fromLast && before != nullptr && !before->cutSets.empty()) {
    start.v = before->cutSets[0].linearisation.points[0].v;
  } else if (!given.empty()) {
    if (const Status status = top.place(given); status != Status::Ok) return status;
    start.v = top.point().v;
  }
  return findSearchBox(top, top.problem().order, analysis.options.global.bound, start);
}

// The probability of an inner event is flat but for a narrow band. From medians far outside a
// search by slopes finds nothing, or a point behind the band. Then it begins anew where the limit
// state changes its sign.
class GlobalSearch {
 public:
  explicit GlobalSearch(Analysis& analysis) : analysis_(analysis), top_(analysis.top()) {}

  Status run(const SearchStart& start, DesignPoint& point) {
    const std::vector<double> medians(start.v.size());
    Status status = top_.evaluate(medians, Report::Off);
    if (status == Status::Ok) atMedians_ = top_.limitState(0);
    if (status != Status::Interrupted) status = search(start, Report::Off, point);
    if (status == Status::Failed) {
      Occurrence occurrence;
      SearchStart change = start;
      status = findOccurrence(top_, 0, analysis_.options.global.bound, occurrence, change.v);
      if (status == Status::Ok && occurrence != Occurrence::Somewhere)
        return refuseDesignPoint(occurrence);
      if (status == Status::Ok)
        status = change.v == start.v ? Status::Failed : search(change, Report::Off, point);
    }
    const bool isDone = status == Status::Ok || status == Status::Interrupted;
    return isDone ? status : search(start, Report::On, point);
  }

 private:
  Status search(const SearchStart& start, Report report, DesignPoint& point) {
    EvaluatorStates states(top_, 0, report);
    const bool isQuiet = report == Report::Off;
    const Status status = findDesignPoint(states, start, analysis_.options.global,
                                          {.quiet = isQuiet}, analysis_.history, point);
    constexpr double noticeable = 0.001;
    const bool isBehind = status == Status::Ok && std::abs(planeDistance(point, 0)) > noticeable &&
                          planeDistance(point, 0) * atMedians_ < 0;
    return !isBehind ? status : isQuiet ? Status::Failed : refuseFarPoint();
  }

  Analysis& analysis_;
  Evaluator& top_;
  double atMedians_ = 0;  // the limit state; 0 where it has no value
};

// Of the inner analyses at the design point, which were quiet during the search.
std::string_view innerDoubt(Evaluator& top) {
  for (const int variable : top.problem().order) {
    if (innerRule(top.model().variables[variable]) == nullptr) continue;
    if (const std::string_view doubt = top.inner(variable)->doubt(); !doubt.empty()) return doubt;
  }
  return {};
}

Status linearise(Analysis& analysis, const SystemResult* before,
                 CutSetLinearisation& linearisation) {
  Evaluator& top = analysis.top();
  SearchStart start;
  Status status = findStart(analysis, before, start);
  if (status != Status::Ok) return status;
  DesignPoint point;
  status = GlobalSearch(analysis).run(start, point);
  if (status != Status::Ok) return status;

  ConstraintPlane plane;
  status = findPlane(point, 0, plane);
  if (status != Status::Ok) return status;
  plane.multiplier = point.multipliers[0];

  linearisation.doubt = point.doubt.empty() ? innerDoubt(top) : point.doubt;
  const bool hasBefore = before != nullptr && !before->cutSets.empty();
  tellDoubt(linearisation, hasBefore ? &before->cutSets[0].linearisation : nullptr);
  linearisation.originInside = plane.beta < 0;
  linearisation.beta = plane.beta;
  linearisation.active = 1;
  linearisation.planes = {std::move(plane)};
  linearisation.activeAt = {{0}};
  status = top.settle();
  linearisation.points = {top.point()};
  return status;
}

// d ln P / d parameter at the design point, at which the evaluator stands.
Status findSensitivities(Analysis& analysis, double byBeta, const ConstraintPlane& plane,
                         std::vector<double>& byParameters) {
  for (const SensitivityParameter& parameter : analysis.model.sensitivities) {
    double slope = 0;
    const Status status = analysis.top().derivative(0, parameter.place, slope);
    if (status != Status::Ok) return status;
    byParameters.push_back(byBeta * slope / plane.gradient);
  }
  return Status::Ok;
}

void print(const Analysis& analysis, const SystemResult& result) {
  const std::optional<double> index = reliabilityIndex(result.logForm);
  const bool isSecondOrder = analysis.options.sorm != SormMethod::None;
  putIndex("FORM  Reliability index: ", index);
  if (isSecondOrder) putIndex("SORM  Reliability index: ", {});
  putProbability("FORM  Probability:       ", std::exp(*result.logForm));
  if (isSecondOrder) putProbability("SORM  Probability:       ", {});
  MSGUSE(Level::Information);
}

Status store(Analysis& analysis, const SystemRequest& request, const SystemResult& result) {
  Evaluator& top = analysis.top();
  const PartKey key{.type = PartType::GlobalEvent};
  ResultPart part = analysis.result.part(key);
  part.put(item::numberOfEvents, 1);
  part.put(item::linearisations, 1);
  part.put(item::eventNumbers, 1);
  storeProbability(part, result.logForm, {}, result.byParameters, request.atStart);
  part.put(item::importance, DBTOIM(result.byCoordinates, analysis.model.importanceGroups).percent);
  STLNPT(analysis.model, top.problem().order, result.cutSets[0].linearisation.points[0], part);
  if (const Status status = part.finish(); status != Status::Ok) return status;
  for (const int variable : top.problem().order) {
    if (innerRule(analysis.model.variables[variable]) == nullptr) continue;
    const Status status = top.inner(variable)->store(analysis.result, key);
    if (status != Status::Ok) return status;
  }
  return Status::Ok;
}

}  // namespace

Status DRGBFM(Analysis& analysis, const SystemRequest& request, const SystemResult* before,
              SystemResult& result) {
  SystemResult found;
  CutSetResult& event = found.cutSets.emplace_back();
  Status status = linearise(analysis, before, event.linearisation);
  if (status != Status::Ok) return status;

  const ConstraintPlane& plane = event.linearisation.planes[0];
  found.logForm = event.logForm = YLNPHI(-plane.beta);
  const double byBeta = -DISMRT(-plane.beta);
  if (request.importance) {
    found.byCoordinates = plane.normal;
    DSCAL(byBeta, found.byCoordinates);
  }
  if (request.sensitivities) {
    status = findSensitivities(analysis, byBeta, plane, found.byParameters);
    if (status != Status::Ok) return status;
  }
  if (request.prints) print(analysis, found);
  if (request.stores && analysis.result.on()) status = store(analysis, request, found);
  if (status == Status::Ok) result = std::move(found);
  return status;
}

}  // namespace korvelt
