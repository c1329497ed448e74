// Derivatives through the model. Each variable knows those of its own values by its coordinates in
// V and by its inputs; here they are put together, for a limit state from its variable back to V,
// and for all values from one place on.
#include <algorithm>

#include "engine/evaluation/evaluator_state.h"

namespace korvelt {

namespace {

template <class Number>
std::span<Number> placeOf(const EvaluatedVariable& variable, std::span<Number> z) {
  return z.subspan(static_cast<std::size_t>(variable.model().z),
                   static_cast<std::size_t>(variable.model().dimension));
}

bool isZero(Numbers values) {
  return std::ranges::all_of(values, [](double value) { return value == 0; });
}

double product(Numbers a, Numbers b) {
  double sum = 0;
  for (std::size_t i = 0; i < a.size(); ++i) sum += a[i] * b[i];
  return sum;
}

void add(double factor, Numbers slopes, std::span<double> sum) {
  for (std::size_t i = 0; i < slopes.size(); ++i) sum[i] += factor * slopes[i];
}

}  // namespace

// What does not depend on random variables is left out: a function need not be differentiated by
// it.
Status EvaluatedVariable::passBack(std::span<double> byZ, std::span<double> byV) {
  const Numbers own = placeOf(*this, byZ);
  if (!varies_ || isZero(own)) return Status::Ok;
  if (model_.v >= 0) {
    if (const Status status = deriveByV(); status != Status::Ok) return status;
    for (int k = 0; k < model_.dimension; ++k)
      byV[static_cast<std::size_t>(model_.v + k)] += product(own, this->byV(k));
  }
  wanted_.clear();
  for (const Link& link : links_)
    if (link.varies) wanted_.push_back(link.input);
  if (wanted_.empty()) return Status::Ok;
  if (const Status status = deriveByInputs(wanted_); status != Status::Ok) return status;
  for (const Link& link : links_)
    if (link.varies) byZ[static_cast<std::size_t>(link.z)] += product(own, byInput(link.input));
  return Status::Ok;
}

Status EvaluatedVariable::passOn(std::span<double> dz, const DerivativeOrigin&) {
  wanted_.clear();
  for (const Link& link : links_)
    if (dz[static_cast<std::size_t>(link.z)] != 0) wanted_.push_back(link.input);
  if (wanted_.empty()) return Status::Ok;
  if (const Status status = deriveByInputs(wanted_); status != Status::Ok) return status;
  for (const Link& link : links_) {
    const double factor = dz[static_cast<std::size_t>(link.z)];
    if (factor != 0) add(factor, byInput(link.input), placeOf(*this, dz));
  }
  return Status::Ok;
}

Status Evaluator::gradient(ModelCoordinate of, std::span<double> byV) {
  State& state = *state_;
  const ModelVariable& variable = state.variable(of.variable).model();
  std::ranges::fill(byV, 0);
  std::ranges::fill(state.adjoint, 0);
  state.adjoint[static_cast<std::size_t>(variable.z + of.index)] = 1;
  for (std::size_t i = variable.sources.size(); i-- > 0;) {
    const Status status = state.variable(variable.sources[i]).passBack(state.adjoint, byV);
    if (status != Status::Ok) return status;
  }
  return Status::Ok;
}

Status Evaluator::gradient(int event, std::span<double> byV) {
  State& state = *state_;
  const auto place = static_cast<std::size_t>(event);
  const Status status = gradient(problem().events[place].left, byV);
  if (status != Status::Ok) return status;
  const double sign = state.limitStates[place].sign;
  for (double& each : byV) each *= sign;
  if (state.options.printsGradients && state.history != nullptr)
    DBGGRA(state.space, event, limitState(event), byV, *state.history);
  return Status::Ok;
}

Status Evaluator::derivatives(const DerivativeBy& by, std::span<double> z) {
  State& state = *state_;
  std::ranges::fill(z, 0);
  Status status = Status::Ok;
  DerivativeOrigin& origin = state.origin;
  origin.v = -1;
  origin.inputs.clear();
  if (const auto* coordinate = std::get_if<VCoordinate>(&by)) {
    const int v = origin.v = coordinate->index;
    EvaluatedVariable& owner = state.variable(state.owners[static_cast<std::size_t>(v)]);
    status = owner.deriveByV();
    if (status == Status::Ok) add(1, owner.byV(v - owner.model().v), placeOf(owner, z));
  } else if (const auto* value = std::get_if<ZCoordinate>(&by)) {
    z[static_cast<std::size_t>(value->index)] = 1;
  } else {
    state.forEachUse(std::get<InputPlace>(by), [&](NumberedInput input) {
      EvaluatedVariable& each = state.variable(input.variable);
      if (status == Status::Ok) status = each.deriveByInputs({&input.number, 1});
      if (status == Status::Ok) add(1, each.byInput(input.number), placeOf(each, z));
      origin.inputs.push_back(input);
    });
  }
  for (const int index : problem().order) {
    if (status != Status::Ok) return status;
    status = state.variable(index).passOn(z, origin);
  }
  return status;
}

Status Evaluator::derivative(int event, InputPlace by, double& slope) {
  State& state = *state_;
  const State::LimitState& limit = state.limitStates[static_cast<std::size_t>(event)];
  const auto& wanted = model().sensitivities;
  const auto given = std::ranges::find(wanted, by, &SensitivityParameter::place);
  if (given == wanted.end() || !given->increment) {
    std::vector<double>& dz = state.byInput;
    dz.resize(state.space.point.z.size());
    const Status status = derivatives(by, dz);
    slope = limit.sign * dz[static_cast<std::size_t>(limit.z)];
    return status;
  }
  const int left = problem().events[static_cast<std::size_t>(event)].left.variable;
  const std::vector<int>& variables = state.variable(left).model().sources;
  const std::vector<double> v = state.space.point.v;
  const double before = limitState(event);
  {
    const ShiftedInput shifted(*this, by, input(by) + *given->increment);
    Status status = shifted.status();
    if (status == Status::Ok) status = evaluate(v, variables);
    if (status != Status::Ok) return status;
    slope = (limitState(event) - before) / *given->increment;
  }
  return evaluate(v, variables);
}

}  // namespace korvelt
