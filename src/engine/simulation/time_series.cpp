#include "engine/simulation/time_series.h"

#include <algorithm>

#include "base/messages.h"
#include "engine/model/process_times.h"
#include "engine/model/sources.h"

namespace korvelt {
TimeSeries::TimeSeries(Analysis& analysis)
    : system_(analysis.system()),
      model_(analysis.model),
      process_(analysis.model.process),
      dimension_(model_.variables[model_.analysedVariable].dimension),
      v_(system_.problem().vSize) {
  for (const int variable : process_.resampled) {
    const ModelVariable& random = model_.variables[variable];
    for (int i = 0; i < random.dimension; ++i) drawn_.push_back(random.v + i);
  }
  std::ranges::sort(drawn_);
  findSteps();
}

void TimeSeries::findSteps() {
  std::vector<char> matters(model_.variables.size(), 0), changes(matters), isUpdated(matters);
  const auto mark = [](std::vector<char>& marks, const std::vector<int>& variables) {
    for (const int each : variables) marks[each] = 1;
  };
  const auto variable = [this](int index) -> const ModelVariable& {
    return model_.variables[index];
  };
  mark(matters, variable(model_.analysedVariable).sources);
  mark(matters, variable(process_.step).sources);
  for (std::size_t i = 0; i < process_.recursions.size(); ++i) {  // each may need another one
    for (const auto& [to, from] : process_.recursions)
      if (matters[to.variable] != 0) mark(matters, variable(from.variable).sources);
  }
  if (process_.time >= 0) mark(changes, variable(process_.time).dependants);
  for (const int each : process_.resampled) mark(changes, variable(each).dependants);
  for (const auto& [to, from] : process_.recursions) {
    isUpdated[to.variable] = 1;
    mark(changes, variable(to.variable).dependants);
  }
  for (const int each : system_.problem().order) {
    const bool keeps = isUpdated[each] != 0 || (isRandom(variable(each)) &&
                                                std::ranges::count(process_.resampled, each) == 0);
    if (matters[each] != 0 && changes[each] != 0 && !keeps) eachStep_.push_back(each);
  }

  mark(matters, variable(process_.duration).sources);
  for (const int each : variable(process_.start).sources) matters[each] = 0;
  for (const int each : system_.problem().order)
    if (matters[each] != 0) atStart_.push_back(each);
}

Status TimeSeries::initialise() {
  int points = process_.steps;
  if (points > 1) {  // numbers give the times, not random variables
    for (const int time : {process_.duration, process_.step}) {
      const Status status = system_.evaluate(v_, model_.variables[time].sources);
      if (status != Status::Ok) return status;
    }
    const Status status = countPoints(valueOf(process_.duration), valueOf(process_.step), points);
    if (status != Status::Ok) return status;
  }
  points_ = points;
  return Status::Ok;
}

double TimeSeries::valueOf(int variable) const {
  return system_.point().z[model_.variables[variable].z];
}

Status TimeSeries::setTime(double time) {
  return process_.time < 0 ? Status::Ok : system_.setInput({process_.time, 0}, time);
}

Status TimeSeries::DPTSIM(RandomStream& random, std::span<double> times, std::span<double> values) {
  for (double& each : v_) each = random.RNDNOR();
  Status status = system_.evaluate(v_, model_.variables[process_.start].sources);
  if (status != Status::Ok) return status;
  const double start = valueOf(process_.start);
  double time = start;
  status = setTime(time);
  if (status == Status::Ok) status = system_.evaluate(v_, atStart_);
  if (status != Status::Ok) return status;
  const double duration = valueOf(process_.duration);

  const auto record = [&](std::size_t point) {
    if (point >= points_) return;
    const auto first = system_.point().z.begin() + model_.variables[model_.analysedVariable].z;
    std::copy_n(first, dimension_,
                values.begin() + static_cast<std::ptrdiff_t>(point * dimension_));
    times[point] = time + valueOf(process_.step);
  };
  if (points_ > 1) record(0);
  first_ = system_.point();

  constexpr int mostSteps = 1000;
  constexpr double rounding = 1e-6;
  // A derivative can move the end; all points are recorded even so.
  const auto isOver = [&](std::size_t steps) {
    return time - start >= duration - rounding && (points_ == 1 || steps >= points_);
  };
  for (int step = 1; !isOver(step); ++step) {
    if (step >= mostSteps) {
      fill("A course of the process does not end within $$$$$ steps", mostSteps - 1);
      MSGUSE(Level::Warning);
      return Status::Failed;
    }
    time += valueOf(process_.step);
    next_ = first_;
    for (const auto& [to, from] : process_.recursions) {
      next_.z[model_.variables[to.variable].z + to.index] =
          system_.point().z[model_.variables[from.variable].z + from.index];
    }
    system_.restore(next_);
    for (const int place : drawn_) v_[place] = random.RNDNOR();
    status = setTime(time);
    if (status == Status::Ok) status = system_.evaluate(v_, eachStep_);
    if (status != Status::Ok) return status;
    if (points_ > 1) record(step);
  }
  if (points_ == 1) record(0);
  return Status::Ok;
}

}  // namespace korvelt
