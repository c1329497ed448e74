// The variables on which the analysed object depends, directly or through others. They stand in the
// order in which they are met: the inputs of the first one, then those of the next.
#include <algorithm>

#include "base/refusal.h"
#include "distributions/tables.h"
#include "engine/model/definitions.h"
#include "engine/model/process_times.h"
#include "engine/model/steps.h"
#include "engine/objects/assignments.h"
#include "engine/objects/splines.h"
#include "engine/objects/variables.h"

namespace korvelt {
namespace {

// How many coordinates a variable must have. Functions are checked with their definitions.
int dimensionOf(const StoredVariable& variable) {
  using Type = StoredVariable::Type;
  if (variable.type == Type::Function) return std::max(variable.dimension, 1);
  int family = 0, dimension = 1;
  if (variable.type == Type::Distributed &&
      DISNUM(NumberOf::Family, variable.reference, family) == Status::Ok &&
      DISDIM(family, dimension) == Status::Ok && dimension == 0)
    dimension = matrixDimension(variable.values.size());
  return dimension;
}

// Methods take room for all coordinates, and a constant has its number: a damaged record must not
// reach them.
bool isSound(const StoredVariable& variable) {
  return variable.dimension == dimensionOf(variable) &&
         (variable.type != StoredVariable::Type::Constant || variable.values.size() == 1);
}

class VariableReader {
 public:
  explicit VariableReader(Draft& draft) : draft_(draft) {}

  // A variable with all that it depends on.
  int read(int record, int subproblem) {
    subproblem_ = subproblem;
    const int index = findOrAdd(record);
    for (; next_ < draft_.model.variables.size(); ++next_) fill(static_cast<int>(next_));
    return index;
  }

  // Failed: some have faults, which messages have told.
  Status status() const { return status_; }

 private:
  using Type = StoredVariable::Type;

  int findOrAdd(int record) {
    const int found = draft_.find(record, subproblem_);
    return found >= 0 ? found : draft_.add(record, subproblem_);
  }

  void fill(int index) {
    const int record = draft_.variable(index).record;
    if (record == noRecord) return;  // the sum of a generated distribution
    const StoredVariable& stored = draft_.stored[record];
    if (!isSound(stored)) {
      status_ = refuseNow("The definition of variable", GTVRNM(record), "is damaged");
      return;
    }
    switch (stored.type) {
      case Type::Constant:
        set(index, ModelVariable::Constant{}, inputsOf(index));
        break;
      case Type::Distributed:
        addDistribution(index);
        break;
      case Type::Function:
        set(index, ModelVariable::Computed{}, inputsOf(index));
        break;
      case Type::Generated:
        addGenerated(index);
        break;
      case Type::Probability:
        addProbability(index);
        break;
      case Type::Time:
        addTime(index);
        break;
    }
    for (const StoredCorrelation& each : draft_.stored.correlations(record)) {
      const int coefficient = each.coefficient.object;
      if (coefficient != noRecord && findFor(index, each.partner) >= 0)
        findOrAddFor(index, coefficient);
    }
    if (draft_.continuous()) addDerivative(index);
    if (draft_.discrete()) addUpdates(index);
  }

  template <class Kind>
  void set(int index, Kind kind, std::vector<ModelInput> inputs) {
    ModelVariable& variable = draft_.variable(index);
    variable.kind = std::move(kind);
    variable.inputs = std::move(inputs);
  }

  void fail() { status_ = Status::Failed; }

  // ---- What a variable refers to. A generated distribution has all that it needs already.

  int findFor(int user, int record) {
    return draft_.find(record, draft_.variable(user).subproblem);
  }
  int findOrAddFor(int user, int record) {
    const int found = findFor(user, record);
    return found >= 0 ? found : findOrAdd(record);
  }

  std::vector<ModelInput> inputsOf(int index) {
    const std::size_t count = draft_.stored[draft_.variable(index).record].values.size();
    std::vector<ModelInput> inputs;
    for (std::size_t i = 0; i < count; ++i) inputs.push_back(inputOf(index, static_cast<int>(i)));
    return inputs;
  }

  ModelInput inputOf(int index, int input) {
    const int record = draft_.variable(index).record;
    const StoredVariable& stored = draft_.stored[record];
    const StoredVariable::Value& given = stored.values[static_cast<std::size_t>(input)];
    const auto [object, coordinate, number] = given.value;
    if (given.record == noRecord || (object != noRecord && !DSRECX(object, variableRecord))) {
      status_ = refuseNow("The", describe(record, input), "is undefined");
      return {};
    }
    if (object == noRecord) {
      const bool sensitive = draft_.options.sensitiveTo == AnalysisOptions::Inputs::All ||
                             isSelected(record, input, given);
      return {.value = number, .source = {}, .sensitive = sensitive};
    }
    if (coordinate > draft_.stored[object].dimension) {
      status_ = refuseNow("The", describe(record, input), "is undefined. Variable", GTVRNM(object),
                          "is not of dimension", coordinate);
      return {};
    }
    if (isSelected(record, input, given)) {
      line("Cannot perform requested sensitivity analysis for", describe(record, input));
      if (stored.type != Type::Constant) MSGTXT(1, "because it is a random variable");
      MSGUSE(Level::Note);
    }
    const ModelCoordinate source{findOrAddFor(index, object), std::max(coordinate, 1) - 1};
    return {.value = 0, .source = source, .sensitive = false};
  }

  // Whether somebody asks for sensitivities by this very input.
  bool isSelected(int record, int input, const StoredVariable::Value& given) const {
    if (draft_.options.sensitiveTo != AnalysisOptions::Inputs::Selected) return false;
    const std::vector<PartOfVariable>& wanted = draft_.request.sensitiveTo;
    return wanted.empty() ? given.sensitive
                          : std::ranges::count(wanted, PartOfVariable{record, input + 1}) > 0;
  }

  // Mean of X, variable: C
  static std::string describe(int record, int input) {
    const std::string name = GTVRNM(record);
    if (PIISCV(record)) return "variable: " + name;
    return PIGEPN(record, input + 1) + (PIISFV(record) ? " in " : " of ") + name;
  }

  // ---- Kinds of variables

  void addDistribution(int index) {
    const int record = draft_.variable(index).record;
    const StoredVariable& stored = draft_.stored[record];
    ModelVariable::Distributed distributed;
    distributed.sequence = stored.sequence;
    distributed.extreme = stored.extreme;
    if (DISNUM(NumberOf::Family, stored.reference, distributed.family) != Status::Ok) {
      status_ =
          refuseNow("Variable", GTVRNM(record), "has an unknown distribution:", stored.reference);
    }
    std::vector<ModelInput> inputs = inputsOf(index);
    if (PIISSP(record))
      for (const double number : splineSpecification(record)) inputs.emplace_back().value = number;
    set(index, std::move(distributed), std::move(inputs));
  }

  void addGenerated(int index) {
    const int record = draft_.variable(index).record;
    GeneratedDefinition definition;
    if (readDefinition(draft_.stored, record, definition) != Status::Ok) return fail();

    const int subproblem = static_cast<int>(draft_.model.subproblems.size());
    const int sum = draft_.add(noRecord, subproblem);
    for (const int each : definition.inside) draft_.add(each, subproblem);
    // What it uses from outside. connectInnerAnalyses makes these its real inputs.
    std::vector<ModelInput> outside;
    for (const int each : definition.outside)
      outside.emplace_back().source = ModelCoordinate{findOrAdd(each), 0};
    const int source = draft_.stored[record].values[0].value.object;
    draft_.variable(sum).name = "PrbGenDis";
    set(sum, ModelVariable::Sum{},
        {{.value = 0, .source = ModelCoordinate{findFor(sum, source), 0}, .sensitive = false}});

    Subproblem& problem = draft_.model.subproblems.emplace_back();
    problem.kind = ProblemKind::Generated;
    problem.events.emplace_back().left = {sum, 0};
    ModelVariable::Generated generated;
    generated.subproblem = subproblem;
    generated.extreme = draft_.stored[record].extreme;
    set(index, std::move(generated), std::move(outside));
  }

  void addProbability(int index) {
    const int record = draft_.variable(index).record;
    if (const std::string objection = objectionToProbability(index); !objection.empty()) {
      say(Level::WarningInBox, "Variable", GTVRNM(record), "is of type PROBABILITY.", objection);
      return fail();
    }
    const std::string& expressed = draft_.stored[record].reference;
    using Measure = ModelVariable::EventProbability::Measure;
    ModelVariable::EventProbability probability;
    probability.subproblem = draftProblem::system;
    probability.measure = expressed == "LOGPRB"   ? Measure::LogProbability
                          : expressed == "RELIND" ? Measure::ReliabilityIndex
                                                  : Measure::Probability;
    set(index, std::move(probability), {});
  }

  std::string objectionToProbability(int index) {
    if (draft_.deterministic())
      return "PROBABILITY variables are currently not permitted within a deterministic analysis.";
    if (draft_.continuous() || draft_.discrete()) {
      return "Variables of type PROBABILITY are not permitted with models involving time dependent "
             "processes.";
    }
    if (!draft_.model.nested() || draft_.variable(index).subproblem != draftProblem::outer) {
      return "They are only permitted in the analysis of a single event, and not within the event "
             "whose probability they are.";
    }
    const int event = draft_.model.compounds.at(0).record;
    const auto& values = draft_.stored[draft_.variable(index).record].values;
    if (!values.empty() && values[0].value.object == event) return {};
    return "The model already depends on the probability of event " + GTVRNM(event) +
           ". Only one event is permitted.";
  }

  // ---- Time

  void addTime(int index) {
    int& time = draft_.model.process.time;
    if (time >= 0 && time != index) {
      line(GTVRNM(draft_.variable(index).record), "and", GTVRNM(draft_.variable(time).record),
           "are both TIME variables.");
      line("At most one variable of type TIME can be active in a model.");
      MSGUSE(Level::WarningInBox);
      return fail();
    }
    time = index;
    ModelInput start;
    if (!draft_.continuous() && !draft_.discrete()) {
      const std::optional<StoredValue> given = startWithoutProcess(draft_.variable(index).record);
      if (given && given->object != noRecord) findOrAdd(given->object);
      if (given) start = timeInput(draft_, *given);
    }
    set(index, ModelVariable::Time{}, {start});
  }

  void addDerivative(int index) {
    const int record = draft_.variable(index).record;
    const int derivative = get(record, variableRecord.timeDerivative);
    if (derivative == noRecord) return;
    if (draft_.stored[record].type == Type::Time) {
      status_ =
          refuseNow(GTVRNM(record), "is a TIME variable and cannot be assigned a time derivative.");
      return;
    }
    const int found = findOrAddFor(index, derivative);
    draft_.variable(index).derivative = found;
    draft_.variable(found).derivativeOf = index;
  }

  // The variables whose values this one takes over from step to step.
  void addUpdates(int index) {
    const auto [record, dimension] =
        std::pair(draft_.variable(index).record, draft_.variable(index).dimension);
    for (int coordinate = 1; coordinate <= dimension; ++coordinate) {
      const std::optional<InputValue> from = PIGESU(record, coordinate);
      if (from) findOrAddFor(index, PDFIRE(ModelObject::Variable, from->variable));
    }
  }

  Draft& draft_;
  int subproblem_ = draftProblem::system;
  std::size_t next_ = 0;  // to be filled
  Status status_ = Status::Ok;
};

}  // namespace

Status readVariables(Draft& draft) {
  VariableReader reader(draft);
  if (DSRECX(draft.object, variableRecord))
    draft.model.analysedVariable = reader.read(draft.object, draftProblem::system);
  for (const int problem : {draftProblem::outer, draftProblem::system}) {
    for (std::size_t i = 0; i < draft.problem(problem).events.size(); ++i) {
      const int record = draft.problem(problem).events[i].left.variable;
      const int index = reader.read(record, problem);
      draft.problem(problem).events[i].left.variable = index;
    }
  }
  const ProcessTimes times = processTimes(draft);
  for (const auto* time : {&times.start, &times.duration, &times.step})
    if (*time && (*time)->object != noRecord) reader.read((*time)->object, draftProblem::system);
  return reader.status();
}

}  // namespace korvelt
