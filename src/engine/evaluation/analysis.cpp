#include "engine/evaluation/analysis.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <utility>

namespace korvelt {

Analysis::Analysis(AnalysisModel theModel, const AnalysisOptions& theOptions)
    : model(std::move(theModel)),
      options(theOptions),
      random(theOptions.seeds),
      history({.stored = theOptions.stored, .onScreen = theOptions.onScreen}) {
  evaluators.reserve(model.subproblems.size());
  for (std::size_t i = 0; i < model.subproblems.size(); ++i)
    evaluators.emplace_back(model, static_cast<int>(i), options).tell(history);
}

// ---- Parameter studies

namespace {

// A variable of the engineer can stand in several subproblems.
Status setEverywhere(Analysis& analysis, InputPlace parameter, double value) {
  const std::vector<ModelVariable>& variables = analysis.model.variables;
  const int record = variables[static_cast<std::size_t>(parameter.variable)].record;
  for (std::size_t i = 0; i < variables.size(); ++i) {
    const bool isSame =
        static_cast<int>(i) == parameter.variable || (record >= 0 && variables[i].record == record);
    if (!isSame) continue;
    for (Evaluator& evaluator : analysis.evaluators) {
      const Status status = evaluator.setInput({static_cast<int>(i), parameter.input}, value);
      if (status != Status::Ok) return status;
    }
  }
  return Status::Ok;
}

}  // namespace

Status DRCHPS(Analysis& analysis, int step) {
  auto place = static_cast<std::size_t>(step - 1);
  for (const ParameterStudy& study : analysis.model.studies) {
    const double value = study.values[place % study.values.size()];
    place /= study.values.size();
    const Status status = setEverywhere(analysis, study.place, value);
    if (status != Status::Ok) return status;
  }
  return Status::Ok;
}

// ---- Single points

Status SYFCTU(Evaluator& system, Numbers v, SampledEvent wanted, bool withNearest,
              SampledEvents& events) {
  if (const Status status = system.evaluate(v); status != Status::Ok) return status;
  const AnalysisModel& model = system.model();
  const bool isCondition = wanted == SampledEvent::Condition;
  if (withNearest) {
    const std::vector<SingleEvent>& singles = system.problem().events;
    double smallest = INFINITY;
    events.nearest = -1;
    for (std::size_t i = 0; i < singles.size(); ++i) {
      if (isCondition && !singles[i].membership.condition) continue;
      const double distance = std::abs(system.limitState(static_cast<int>(i)));
      if (distance >= smallest) continue;
      smallest = distance;
      events.nearest = static_cast<int>(i);
    }
  }
  // A conditioned event is followed by its two parts.
  events.analysed = isCondition ? system.compoundEvent(2) : system.analysedEvent();
  if (model.conditioned() && !isCondition) {
    events.intersection = system.compoundEvent(1);
    events.condition = system.compoundEvent(2);
  }
  return Status::Ok;
}

Status DRXFTU(Analysis& analysis, TargetSpace target, std::span<ConvertedCoordinate> points) {
  const AnalysisModel& model = analysis.model;
  const auto levelOf = [&](int variable) { return model.variables[variable].subproblem; };
  std::vector<AnchoredCoordinate> given;
  bool isFaulty = false;
  for (ConvertedCoordinate& point : points) {
    const auto found = std::ranges::find_if(model.variables, [&](const ModelVariable& each) {
      return each.record == point.record &&
             (each.subproblem == model.system || each.subproblem == model.top());
    });
    point.fault = ConvertedCoordinate::Fault::NoVariable;
    if (found != model.variables.end()) {
      point.dimension = found->dimension;
      point.fault = point.coordinate < 1 || point.coordinate > found->dimension
                        ? ConvertedCoordinate::Fault::NoCoordinate
                        : ConvertedCoordinate::Fault::None;
    }
    isFaulty = isFaulty || point.fault != ConvertedCoordinate::Fault::None;
    if (isFaulty) continue;
    const ModelCoordinate at{static_cast<int>(found - model.variables.begin()),
                             point.coordinate - 1};
    given.push_back(target == TargetSpace::U ? AnchoredCoordinate{at, Anchor::Value, point.x}
                                             : AnchoredCoordinate{at, Anchor::Fractile, point.u});
  }
  if (isFaulty) return Status::Failed;

  // The outer loop of a nested analysis comes first: it gives the system what that depends on.
  std::vector<int> levels{model.top()};
  if (model.nested()) levels.push_back(model.system);
  for (const int level : levels) {
    std::vector<AnchoredCoordinate> here;
    std::ranges::copy_if(given, std::back_inserter(here), [&](const AnchoredCoordinate& each) {
      return levelOf(each.at.variable) == level;
    });
    const Status status = analysis.evaluators[level].place(here, Anchor::Fractile);
    if (status != Status::Ok) return status;
  }
  for (std::size_t i = 0; i < points.size(); ++i) {
    const ModelCoordinate at = given[i].at;
    const Evaluator& level = analysis.evaluators[levelOf(at.variable)];
    if (target == TargetSpace::U)
      points[i].u = level.fractile(at);
    else
      points[i].x = level.point().z[model.variables[at.variable].z + at.index];
  }
  return Status::Ok;
}

}  // namespace korvelt
