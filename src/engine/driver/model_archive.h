// What an analysis model consists of, for a StateWriter or a StateReader. Each description names
// all members of its struct: one that gets a new member does not compile before it is named here.
// Then raise the version.
#pragma once

#include <optional>
#include <utility>
#include <variant>
#include <vector>

#include "engine/driver/state_archive.h"
#include "engine/model/analysis_model.h"

namespace korvelt {

inline constexpr int modelStateVersion = 2;

template <class Stream>
class ModelArchive {
 public:
  explicit ModelArchive(Stream& stream) : stream_(stream) {}

  void exchange(AnalysisModel& model) {
    auto& [variables, functions, subproblems, system, globalEvent, analysedVariable, compounds,
           compoundOrder, analysed, conditioning, sensitivities, importanceGroups, studies, process,
           point] = model;
    all(variables, functions, subproblems);
    index(ModelList::Subproblems, system, globalEvent);
    index(ModelList::Variables, analysedVariable);
    all(compounds);
    indices(ModelList::Compounds, compoundOrder);
    all(analysed, conditioning, sensitivities, importanceGroups, studies, process, point);
  }

 private:
  template <class... T>
  void all(T&... values) {
    (exchange(values), ...);
  }

  // ---- Values

  void exchange(int& value) { stream_.integer(value); }
  void exchange(double& value) { stream_.number(value); }
  void exchange(std::string& value) { stream_.text(value); }
  void exchange(bool& value) {
    int number = value;
    stream_.choice(number, 0, 1);
    value = number != 0;
  }
  void exchange(char& value) {
    int number = value;
    stream_.choice(number, 0, 1);
    value = static_cast<char>(number);
  }

  template <class Enum>
  void choice(Enum& value, Enum first, Enum last) {
    int number = static_cast<int>(value);
    stream_.choice(number, static_cast<int>(first), static_cast<int>(last));
    value = static_cast<Enum>(number);
  }

  template <class... Int>
  void index(ModelList list, Int&... values) {
    (stream_.index(list, values), ...);
  }
  void indices(ModelList list, std::vector<int>& values) {
    exchangeEach(values, [&](int& value) { stream_.index(list, value); });
  }

  template <class T, class Each>
  void exchangeEach(std::vector<T>& values, Each&& each) {
    std::size_t count = values.size();
    stream_.count(count);
    values.resize(count);
    for (T& value : values) each(value);
  }
  template <class T>
  void exchange(std::vector<T>& values) {
    exchangeEach(values, [&](T& value) { exchange(value); });
  }

  template <class T>
  void exchange(std::optional<T>& value) {
    bool isThere = value.has_value();
    exchange(isThere);
    if constexpr (Stream::reads) {
      value.reset();
      if (isThere) value.emplace();
    }
    if (isThere) exchange(*value);
  }

  template <class... Kinds>
  void exchange(std::variant<Kinds...>& value) {
    int kind = static_cast<int>(value.index());
    stream_.choice(kind, 0, static_cast<int>(sizeof...(Kinds)) - 1);
    if constexpr (Stream::reads) {
      int at = 0;
      ((at++ == kind ? void(value.template emplace<Kinds>()) : void()), ...);
    }
    std::visit([&](auto& held) { exchange(held); }, value);
  }

  // ---- Variables

  void exchange(ModelCoordinate& x) {
    auto& [variable, coordinate] = x;
    index(ModelList::Variables, variable);
    all(coordinate);
  }
  void exchange(InputPlace& x) {
    auto& [variable, input] = x;
    index(ModelList::Variables, variable);
    all(input);
  }
  void exchange(ModelInput& x) {
    auto& [value, source, sensitive] = x;
    all(value, source, sensitive);
  }
  void exchange(GivenValue& x) {
    auto& [at, z] = x;
    all(at, z);
  }
  void exchange(SearchInterval& x) {
    auto& [normal, lower, upper] = x;
    all(normal, lower, upper);
  }
  void exchange(Strata& x) {
    auto& [fractiles, bounds, weights] = x;
    all(fractiles, bounds, weights);
  }
  void exchange(SamplingDensity& x) {
    auto& [family, sequence, extreme, input] = x;
    all(family, sequence, extreme, input);
  }
  void exchange(ModelVariable& x) {
    auto& [name, record, dimension, subproblem, v, z, inputs, sources, dependants, group, position,
           derivative, derivativeOf, start, ends, limits, strata, sampled, kind] = x;
    all(name, record, dimension);
    index(ModelList::Subproblems, subproblem);
    all(v, z, inputs);
    indices(ModelList::Variables, sources);
    indices(ModelList::Variables, dependants);
    index(ModelList::Variables, group, derivative, derivativeOf);
    all(position, start, ends, limits, strata, sampled, kind);
  }

  void exchange(ModelVariable::Constant&) {}
  void exchange(ModelVariable::Time&) {}
  void exchange(ModelVariable::Sum&) {}
  void exchange(ModelVariable::Distributed& x) {
    auto& [family, sequence, extreme] = x;
    all(family, sequence, extreme);
  }
  void exchange(ModelVariable::Group& x) {
    auto& [members, ofFractiles] = x;
    indices(ModelList::Variables, members);
    all(ofFractiles);
  }
  void exchange(ModelVariable::Computed& x) {
    auto& [function] = x;
    index(ModelList::Functions, function);
  }
  void exchange(ModelVariable::Inner& x) {
    auto& [subproblem, users] = x;
    index(ModelList::Subproblems, subproblem);
    all(users);
  }
  void exchange(ModelVariable::Generated& x) {
    exchange(static_cast<ModelVariable::Inner&>(x));
    all(x.extreme);
  }
  void exchange(ModelVariable::EventProbability& x) {
    using Measure = ModelVariable::EventProbability::Measure;
    exchange(static_cast<ModelVariable::Inner&>(x));
    choice(x.measure, Measure::Probability, Measure::ReliabilityIndex);
    all(x.overTime);
  }
  void exchange(ModelVariable::TimeDerivative& x) {
    using Of = ModelVariable::TimeDerivative::Of;
    auto& [of, sequence, terms] = x;
    choice(of, Of::Value, Of::Both);
    indices(ModelList::Variables, sequence);
    all(terms);
  }

  // ---- Events

  void exchange(Membership& x) {
    auto& [event, condition] = x;
    all(event, condition);
  }
  void exchange(SingleEvent& x) {
    auto& [name, record, left, relation, threshold, membership, start, measured] = x;
    all(name, record, left);
    choice(relation, EventRelation::Less, EventRelation::Greater);
    all(threshold, membership, start, measured);
  }
  void exchange(CompoundEvent::Member& x) {
    auto& [compound, member] = x;
    all(compound);
    index(compound ? ModelList::Compounds : ModelList::Events, member);
  }
  void exchange(CompoundEvent& x) {
    using Type = CompoundEvent::Type;
    auto& [name, record, type, members, membership] = x;
    all(name, record);
    choice(type, Type::Single, Type::Vector);
    all(members, membership);
  }
  void exchange(CutSets::Member& x) {
    auto& [event, role] = x;
    index(ModelList::Events, event);
    choice(role, CutSets::Role::Inequality, CutSets::Role::Complement);
  }
  void exchange(CutSets::CutSet& x) {
    auto& [members, variables] = x;
    all(members);
    indices(ModelList::Variables, variables);
  }
  void exchange(CutSets& x) {
    auto& [sets, complement] = x;
    all(sets, complement);
  }
  void exchange(Subproblem& x) {
    auto& [kind, order, vSize, zSize, events] = x;
    choice(kind, ProblemKind::GlobalEvent, ProblemKind::Generated);
    indices(ModelList::Variables, order);
    all(vSize, zSize, events);
  }

  // ---- Around the model

  void exchange(SensitivityParameter& x) {
    auto& [place, increment] = x;
    all(place, increment);
  }
  void exchange(ParameterStudy& x) {
    auto& [place, description, values] = x;
    all(place, description, values);
  }
  void exchange(ProcessInTime::Recursion& x) {
    auto& [to, from] = x;
    all(to, from);
  }
  void exchange(ProcessInTime& x) {
    auto& [continuous, discrete, stationary, time, start, duration, step, steps, recursions,
           resampled] = x;
    all(continuous, discrete, stationary);
    index(ModelList::Variables, time, start, duration, step);
    all(steps, recursions);
    indices(ModelList::Variables, resampled);
  }
  void exchange(DeterministicPoint::Entry& x) {
    auto& [variable, fractile, value] = x;
    index(ModelList::Variables, variable);
    all(fractile, value);
  }
  void exchange(DeterministicPoint& x) {
    using Kind = DeterministicPoint::Kind;
    auto& [kind, entries, reported] = x;
    choice(kind, Kind::MeanBased, Kind::MedianBased);
    all(entries, reported);
  }

  // ---- Functions; their own indices are checked by checkFunctions

  void exchange(FunctionOption& x) {
    using Kind = FunctionOption::Kind;
    auto& [kind, integer, real, text] = x;
    choice(kind, Kind::File, Kind::Menu);
    all(integer, real, text);
  }
  void exchange(LibraryCall& x) {
    auto& [subLibrary, number, options] = x;
    all(subLibrary, number, options);
  }
  void exchange(FormulaCode::Operation& x) {
    using Operator = FormulaCode::Operator;
    auto& [what, callee, firstOperand, operandCount] = x;
    choice(what, Operator::Call, Operator::Power);
    all(callee, firstOperand, operandCount);
  }
  void exchange(FormulaCode& x) {
    auto& [numbers, operations, operands] = x;
    all(numbers, operations, operands);
  }
  void exchange(IntegralRule::Source& x) {
    using Given = IntegralRule::Given;
    auto& [as, argument, number] = x;
    choice(as, Given::Number, Given::Integrator);
    all(argument, number);
  }
  void exchange(IntegralRule& x) {
    using Method = IntegralRule::Method;
    auto& [method, integrand, tolerance, lower, upper, arguments] = x;
    choice(method, Method::Romberg, Method::Trapezoidal);
    all(integrand, tolerance, lower, upper, arguments);
  }
  void exchange(SurfaceTerms::Term& x) {
    auto& [first, second, coefficient] = x;
    all(first, second, coefficient);
  }
  void exchange(SurfaceTerms& x) {
    auto& [terms] = x;
    all(terms);
  }
  void exchange(FunctionDefinition& x) {
    auto& [name, record, arguments, coordinates, rule] = x;
    all(name, record, arguments, coordinates, rule);
  }

  Stream& stream_;
};

}  // namespace korvelt
