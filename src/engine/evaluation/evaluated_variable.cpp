#include "engine/evaluation/evaluated_variable.h"

#include <algorithm>
#include <cassert>
#include <cmath>

#include "base/messages.h"

namespace korvelt {

// Variables are made in the order of calculation: those that give inputs are there already. An
// input that comes from another subproblem is a number here, and is set from outside.
EvaluatedVariable::EvaluatedVariable(EvaluationSpace& space, int index)
    : space_(space),
      model_(space.model.variables[static_cast<std::size_t>(index)]),
      dimension_(static_cast<std::size_t>(model_.dimension)) {
  varies_ = model_.v >= 0;
  for (const ModelInput& input : model_.inputs) {
    const int number = inputCount_++;
    inputs_.push_back(input.value);
    if (!input.source) continue;
    waits_ = true;
    const auto [variable, coordinate] = *input.source;
    const auto& source = space.variables[static_cast<std::size_t>(variable)];
    if (!source) continue;
    links_.push_back({number, source->model().z + coordinate, source->varies()});
    varies_ = varies_ || source->varies();
  }
  ownLinks_ = links_.size();
}

Status EvaluatedVariable::prepare() { return waits_ ? Status::Ok : refresh(); }

Status EvaluatedVariable::makeAnew() {
  ++version_;
  const Status status = make();
  made_ = status == Status::Ok;  // otherwise it is tried again, and cannot be used before
  return status;
}

void EvaluatedVariable::setInput(int number, double value) {
  double& input = inputs_[static_cast<std::size_t>(number)];
  if (input == value) return;
  input = value;
  made_ = false;
}

void EvaluatedVariable::holdInputs(bool held) { holders_ += held ? 1 : -1; }

int EvaluatedVariable::addInputs(const EvaluatedVariable& member) {
  const int first = inputCount_;
  inputCount_ += member.inputCount_;
  waits_ = waits_ || member.waits_;
  for (Link link : member.links_) {
    link.input += first;
    links_.push_back(link);
  }
  return first;
}

// ---- Derivatives

void EvaluatedVariable::startKnowing() {
  if (knows_) return;
  knows_ = true;
  knowsV_ = false;
  knowsInput_.assign(static_cast<std::size_t>(inputCount_), 0);
}

Status EvaluatedVariable::deriveByV() {
  startKnowing();
  if (knowsV_) return Status::Ok;
  if (const Status status = refresh(); status != Status::Ok) return status;
  byV_.reset(model_.dimension, model_.dimension);
  const Status status = computeByV(byV_);
  knowsV_ = status == Status::Ok;
  return status;
}

Status EvaluatedVariable::deriveByInputs(std::span<const int> numbers) {
  startKnowing();
  missing_.clear();
  for (const int number : numbers)
    if (knowsInput_[static_cast<std::size_t>(number)] == 0) missing_.push_back(number);
  if (missing_.empty()) return Status::Ok;
  if (const Status status = refresh(); status != Status::Ok) return status;

  if (byInputs_.columns() != inputCount_) byInputs_.reset(model_.dimension, inputCount_);
  columns_.reset(model_.dimension, static_cast<int>(missing_.size()));
  if (const Status status = computeByInputs(missing_, columns_); status != Status::Ok)
    return status;
  for (std::size_t k = 0; k < missing_.size(); ++k) {
    std::ranges::copy(columns_.column(static_cast<int>(k)), byInputs_.column(missing_[k]).begin());
    knowsInput_[static_cast<std::size_t>(missing_[k])] = 1;
  }
  return Status::Ok;
}

Status EvaluatedVariable::computeByV(Matrix&) {
  assert(!"A variable that has no coordinate in V");
  return Status::Failed;
}

Status EvaluatedVariable::computeByInputs(std::span<const int>, Matrix&) {
  assert(!"A variable with a chain rule of its own");
  return Status::Failed;
}

// ---- Second derivatives: central differences of the first ones, or one-sided ones where the
// variable has no value on one side

template <class Move>
Status EvaluatedVariable::differentiateSlope(int input, double step, Move&& move,
                                             std::span<double> d2z) {
  const std::vector<double> values(z().begin(), z().end());
  const HiddenMessages quiet(Hidden::All);
  holdInputs(true);
  Matrix slopes[2];
  int sides = 0;
  Status status = Status::Ok;
  for (const int side : {1, -1}) {
    Matrix& slope = slopes[side < 0];
    slope.reset(model_.dimension, 1);
    move(side * step);
    status = evaluate();
    if (status == Status::Ok) status = computeByInputs({&input, 1}, slope);
    if (status == Status::Interrupted) break;
    if (status == Status::Ok)
      ++sides;
    else
      std::ranges::copy(byInput(input), slope.elements().begin());
  }
  move(0);
  holdInputs(false);
  std::ranges::copy(values, z().begin());
  if (status == Status::Interrupted) return status;
  if (sides == 0) return Status::Failed;
  for (std::size_t c = 0; c < dimension_; ++c)
    d2z[c] = (slopes[0].elements()[c] - slopes[1].elements()[c]) / (sides * step);
  return refresh();
}

Status EvaluatedVariable::curvature(int first, int second, std::span<double> d2z) {
  const double value = input(second);
  return differentiateSlope(
      first, smallStep(second), [&](double step) { setInput(second, value + step); }, d2z);
}

Status EvaluatedVariable::curvatureByV(int input, int coordinate, std::span<double> d2z) {
  double& place = v()[static_cast<std::size_t>(coordinate)];
  const double value = place;
  return differentiateSlope(
      input, 1e-4, [&](double step) { place = value + step; }, d2z);
}

double EvaluatedVariable::smallStep(int number) const {
  const double value = std::abs(input(number));
  return 1e-5 * (value > 0 ? value : 1);
}

// ---- Steps of first differences

double EvaluatedVariable::increment(int coordinate) {
  return parameterIncrement(z()[static_cast<std::size_t>(coordinate)], space_.search.differences);
}

double parameterIncrement(double value, const SearchOptions::Differences& options) {
  return std::abs(value) < options.relativeLimit ? options.absolute : value * options.relative;
}

}  // namespace korvelt
