// The derivative in time of the variable of an event. The time enters through the variable that is
// the time, and through random processes, whose own derivatives in time are variables of the model:
//
//   dx/dt = sum of dx/dy * dy/dt  over these y.
//
// It depends on the point as the derivatives dx/dy do, so the chain rule needs second derivatives.
#include <algorithm>

#include "engine/evaluation/variable_kinds.h"

namespace korvelt {
namespace {

class TimeDerivativeVariable final : public EvaluatedVariable {
 public:
  TimeDerivativeVariable(EvaluationSpace& space, int index)
      : EvaluatedVariable(space, index),
        rule_(std::get<ModelVariable::TimeDerivative>(model().kind)),
        differentiated_(variableAt(rule_.sequence.back())),
        rates_(space.point.z.size()),
        weights_(rates_.size()),
        moves_(rates_.size()) {
    using Of = ModelVariable::TimeDerivative::Of;
    if (rule_.of != Of::LimitState) findProcesses();
    if (rule_.of != Of::Value && space.model.process.time >= 0) {
      time_ = variableAt(space.model.process.time).z;
      moves_[position(time_)] = 1;
    }
    // What moves with the time whatever the point is.
    for (const int each : differentiated_.sources) {
      const bool moves =
          follows(each) && std::ranges::any_of(at(each).links(), [&](const Link& link) {
            return moves_[position(link.z)] != 0;
          });
      const ModelVariable& variable = variableAt(each);
      if (at(each).varies()) makeVary();
      if (moves) std::fill_n(moves_.begin() + variable.z, variable.dimension, 1);
    }
  }

  Status evaluate() override {
    takeInputs();
    std::ranges::fill(rates_, 0);
    for (const Process& each : processes_)
      rates_[position(each.z)] += inputs()[static_cast<std::size_t>(each.input)];
    if (time_ >= 0) rates_[position(time_)] += 1;
    for (const int each : differentiated_.sources) {
      if (!follows(each)) continue;
      if (const Status status = at(each).passOn(rates_, {}); status != Status::Ok) return status;
    }
    std::copy_n(rates_.begin() + differentiated_.z, dimension(), z().begin());
    return Status::Ok;
  }

  Status passBack(std::span<double> byZ, std::span<double> byV) override {
    return passBack(byZ, byV, {});
  }

  Status passOn(std::span<double> dz, const DerivativeOrigin& by) override {
    for (std::size_t c = 0; c < dimension(); ++c) {
      std::vector<double> byZ(space_.point.z.size()), byV(space_.point.v.size());
      byZ[position(model().z) + c] = 1;
      if (const Status status = passBack(byZ, byV, dz); status != Status::Ok) return status;
      double sum = by.v < 0 ? 0 : byV[position(by.v)];
      for (std::size_t i = 0; i < position(model().z); ++i) sum += byZ[i] * dz[i];
      for (const NumberedInput& input : by.inputs) {
        if (!follows(input.variable) || !hasWeight(input.variable)) continue;
        const Status status = forEachRate(at(input.variable), [&](int moving, double rate) {
          return curvatureBy(at(input.variable), moving, input.number, rate, sum);
        });
        if (status != Status::Ok) return status;
      }
      dz[position(model().z) + c] += sum;
    }
    return Status::Ok;
  }

 protected:
  // What an outer loop gives it tells only on what it depends: the variables that the time passes
  // through have the same inputs, and the derivatives.
  Status computeByInputs(std::span<const int>, Matrix&) override { return Status::Ok; }

 private:
  // `moved` holds derivatives of other values that matter though these are not random.
  Status passBack(std::span<double> byZ, std::span<double> byV, Numbers moved) {
    const Numbers own = byZ.subspan(position(model().z), dimension());
    if (std::ranges::all_of(own, [](double value) { return value == 0; })) return Status::Ok;
    if (const Status status = evaluate(); status != Status::Ok) return status;  // the rates
    std::ranges::fill(weights_, 0);
    std::ranges::copy(own, weights_.begin() + differentiated_.z);
    const std::vector<int>& sources = differentiated_.sources;
    for (std::size_t i = sources.size(); i-- > 0;) {
      if (!follows(sources[i]) || !hasWeight(sources[i])) continue;
      if (const Status status = passThrough(at(sources[i]), byZ, byV, moved); status != Status::Ok)
        return status;
    }
    for (const Process& each : processes_) byZ[position(each.rate)] += weights_[position(each.z)];
    return Status::Ok;
  }

  static std::size_t position(int index) { return static_cast<std::size_t>(index); }
  const ModelVariable& variableAt(int index) const {
    return space_.model.variables[position(index)];
  }
  EvaluatedVariable& at(int index) const { return *space_.variables[position(index)]; }

  // The last inputs are derivatives in time; the variables of which they are know them.
  void findProcesses() {
    const auto count = static_cast<int>(model().inputs.size());
    for (int input = count - rule_.terms; input < count; ++input) {
      const auto [rate, coordinate] = *model().inputs[position(input)].source;
      const auto* group = std::get_if<ModelVariable::Group>(&variableAt(rate).kind);
      const ModelVariable& known =
          group ? variableAt(group->members[position(coordinate)]) : variableAt(rate);
      const int z = variableAt(known.derivativeOf).z + (group ? 0 : coordinate);
      processes_.push_back({input, variableAt(rate).z + coordinate, z});
      moves_[position(z)] = 1;
    }
  }

  // A function whose derivative in time is given as a variable is a process itself.
  bool follows(int index) const {
    const ModelVariable& variable = variableAt(index);
    return !std::holds_alternative<ModelVariable::Computed>(variable.kind) ||
           variable.derivative < 0 ||
           std::holds_alternative<ModelVariable::TimeDerivative>(
               variableAt(variable.derivative).kind) ||
           std::holds_alternative<ModelVariable::Sum>(variableAt(variable.derivative).kind);
  }

  Numbers weightsOf(const EvaluatedVariable& variable) const {
    return Numbers(weights_).subspan(position(variable.model().z),
                                     position(variable.model().dimension));
  }
  bool hasWeight(int index) const {
    return std::ranges::any_of(weightsOf(at(index)), [](double value) { return value != 0; });
  }

  template <class Use>
  Status forEachRate(EvaluatedVariable& through, Use&& use) {
    for (const Link& link : through.links()) {
      const double rate = rates_[position(link.z)];
      if (rate == 0) continue;
      if (const Status status = use(link.input, rate); status != Status::Ok) return status;
    }
    return Status::Ok;
  }

  Status curvatureBy(EvaluatedVariable& through, int moving, int input, double rate, double& sum) {
    curvature_.assign(position(through.model().dimension), 0);
    const Status status = through.curvature(moving, input, curvature_);
    if (status == Status::Ok) sum += rate * weighted(through);
    return status;
  }
  double weighted(const EvaluatedVariable& through) const {
    const Numbers weights = weightsOf(through);
    double sum = 0;
    for (std::size_t c = 0; c < weights.size(); ++c) sum += weights[c] * curvature_[c];
    return sum;
  }

  // One variable on the way back: the weight of its rate goes on to the rates from which it
  // follows, and the factors between them depend on its inputs and on its coordinates in V.
  Status passThrough(EvaluatedVariable& through, std::span<double> byZ, std::span<double> byV,
                     Numbers moved) {
    const auto matters = [&](const Link& link) {
      return link.varies || (!moved.empty() && moved[position(link.z)] != 0);
    };
    wanted_.clear();
    for (const Link& link : through.links())
      if (matters(link) || moves_[position(link.z)] != 0) wanted_.push_back(link.input);
    if (wanted_.empty()) return Status::Ok;
    if (const Status status = through.deriveByInputs(wanted_); status != Status::Ok) return status;
    const Status status = forEachRate(through, [&](int moving, double rate) {
      for (const Link& link : through.links()) {
        if (!matters(link)) continue;
        const Status each = curvatureBy(through, moving, link.input, rate, byZ[position(link.z)]);
        if (each != Status::Ok) return each;
      }
      for (int k = 0; through.model().v >= 0 && k < through.model().dimension; ++k) {
        curvature_.assign(position(through.model().dimension), 0);
        const Status each = through.curvatureByV(moving, k, curvature_);
        if (each != Status::Ok) return each;
        byV[position(through.model().v + k)] += rate * weighted(through);
      }
      return Status::Ok;
    });
    const Numbers weights = weightsOf(through);
    for (const Link& link : through.links()) {
      if (moves_[position(link.z)] == 0) continue;
      const Numbers slopes = through.byInput(link.input);
      for (std::size_t c = 0; c < slopes.size(); ++c)
        weights_[position(link.z)] += weights[c] * slopes[c];
    }
    return status;
  }

  struct Process {
    int input;  // of this variable: the derivative in time
    int rate;   // where that stands in Z
    int z;      // and the process
  };

  const ModelVariable::TimeDerivative& rule_;
  const ModelVariable& differentiated_;
  std::vector<Process> processes_;
  int time_ = -1;                        // where it stands in Z
  std::vector<double> rates_, weights_;  // of all values: their derivatives in time, and those of
                                         // this variable by these
  std::vector<char> moves_;
  std::vector<int> wanted_;
  std::vector<double> curvature_;
};

}  // namespace

std::unique_ptr<EvaluatedVariable> makeTimeDerivative(EvaluationSpace& space, int index) {
  return std::make_unique<TimeDerivativeVariable>(space, index);
}

}  // namespace korvelt
