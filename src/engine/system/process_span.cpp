#include "engine/system/process_span.h"

#include <algorithm>

namespace korvelt {

Status ProcessSpan::find(Evaluator& owner, FunctionRef<Status()> update) {
  count_ = parameters_.size();
  start_.by.assign(count_, 0);
  duration_.by.assign(count_, 0);
  const auto readNow = [&](double& start, double& duration) {
    const Status status = update();
    return status == Status::Ok ? read(start, duration) : status;
  };
  const CutSets::CutSet times{{}, variablesBehind()};
  for (std::size_t i = 0; i < count_; ++i) {
    const InputPlace place = parameters_[i].place;
    if (!dependsOn(analysis_.model, times, place)) continue;
    double step = 0, start[2], duration[2];
    Status status = owner.increment(place, step);
    for (const int side : {0, 1}) {
      if (status != Status::Ok) return status;
      const ShiftedInput shifted(owner, place, owner.input(place) + (side == 0 ? -step : step));
      status = shifted.status();
      if (status == Status::Ok) status = readNow(start[side], duration[side]);
    }
    if (status != Status::Ok) return status;
    start_.by[i] = (start[1] - start[0]) / (2 * step);
    duration_.by[i] = (duration[1] - duration[0]) / (2 * step);
  }
  const auto isMoved = [](const Instant& instant) {
    return std::ranges::any_of(instant.by, [](double slope) { return slope != 0; });
  };
  if (!analysis_.model.process.stationary && (isMoved(start_) || isMoved(duration_)))
    parameters_.push_back({timeOf(analysis_.model), {}});
  return readNow(start_.value, duration_.value);
}

// All on which the times depend, in the system and outside of it.
std::vector<int> ProcessSpan::variablesBehind() const {
  const std::vector<ModelVariable>& variables = analysis_.model.variables;
  std::vector<int> behind;
  const auto add = [&](int variable) {
    const std::vector<int>& sources = variables[variable].sources;
    behind.insert(behind.end(), sources.begin(), sources.end());
  };
  for (const int time : {analysis_.model.process.start, analysis_.model.process.duration})
    if (time >= 0) add(time);
  const std::vector<int> inside = behind;
  const auto isInside = [&](const InputPlace& user) {
    return std::ranges::count(inside, user.variable) > 0;
  };
  for (const ModelVariable& each : variables) {
    const auto* rule = std::get_if<ModelVariable::EventProbability>(&each.kind);
    for (std::size_t i = 0; rule != nullptr && i < each.inputs.size(); ++i) {
      const auto& source = each.inputs[i].source;
      if (source && std::ranges::any_of(rule->users[i], isInside)) add(source->variable);
    }
  }
  return behind;
}

// They depend on no random variable of the system.
Status ProcessSpan::read(double& start, double& duration) {
  const ProcessInTime& process = analysis_.model.process;
  Evaluator& system = analysis_.system();
  const std::vector<double> origin(system.problem().vSize, 0);
  const auto readOne = [&](int index, double& value) {
    value = 0;
    if (index < 0) return Status::Ok;
    const ModelVariable& variable = analysis_.model.variables[index];
    const Status status = system.evaluate(origin, variable.sources);
    value = system.point().z[variable.z];
    return status;
  };
  Status status = readOne(process.start, start);
  if (status == Status::Ok) status = readOne(process.duration, duration);
  duration = std::max(0.0, duration);  // a search can come to a random one that is negative
  return status;
}

void ProcessSpan::followStart(std::vector<double>& byParameters) const {
  if (!moves() || byParameters.empty()) return;
  const double byTime = byParameters.back();
  byParameters.pop_back();
  for (std::size_t i = 0; i < count_; ++i) byParameters[i] += byTime * start_.by[i];
}

Status ProcessSpan::mean(FunctionRef<Status(double time, CrossingRates& rates)> ratesAt,
                         CrossingRates& rates) const {
  const AnalysisOptions& options = analysis_.options;
  if (analysis_.model.process.stationary || duration_.value <= 0) {
    const Status status = ratesAt(start_.value, rates);
    for (CrossingRate& each : rates) followStart(each.byParameters);
    return status;
  }
  double from = start_.value, to = from + duration_.value;
  const bool isLater = options.limitedTime && options.timeFrom > from;
  const bool isSooner = options.limitedTime && options.timeTo < to;
  if (isLater) from = options.timeFrom;
  if (isSooner) to = options.timeTo;

  // How both ends move with a parameter.
  std::vector<double> fromBy(count_, 0), toBy(count_, 0);
  for (std::size_t i = 0; i < count_; ++i) {
    if (!isLater) fromBy[i] = start_.by[i];
    if (!isSooner) toBy[i] = start_.by[i] + duration_.by[i];
  }

  const double length = std::max(0.0, to - from);
  const int points = length > 0 ? std::max(1, options.timePoints) : 1;
  const int steps = std::max(1, points - 1);
  CrossingRates sum;
  for (int point = 0; point < points; ++point) {
    const double part = static_cast<double>(point) / steps;  // of the way from one end to the other
    const bool isEnd = points > 1 && (point == 0 || point == points - 1);
    const double weight = length / steps * (isEnd ? 0.5 : 1);
    CrossingRates now;
    if (const Status status = ratesAt(from + part * length, now); status != Status::Ok)
      return status;
    sum.resize(now.size());
    for (std::size_t k = 0; k < now.size(); ++k) {
      std::vector<double>& by = now[k].byParameters;
      if (moves() && !by.empty()) {
        const double byTime = by.back();
        by.pop_back();
        for (std::size_t i = 0; i < count_ && length > 0; ++i) {
          by[i] += byTime * ((1 - part) * fromBy[i] + part * toBy[i]) +
                   now[k].rate * (toBy[i] - fromBy[i]) / length;
        }
      }
      sum[k].add(weight, now[k]);
    }
  }
  for (CrossingRate& each : sum) {
    each.scale(1 / duration_.value);
    for (std::size_t i = 0; i < each.byParameters.size(); ++i)
      each.byParameters[i] -= each.rate * duration_.by[i] / duration_.value;
  }
  rates = std::move(sum);
  return Status::Ok;
}

}  // namespace korvelt
