// Shows the engineer at which point the model was evaluated: after a failure in a message, and when
// the options ask for it in the run history.
#include <algorithm>
#include <functional>

#include "base/messages.h"
#include "base/number_fields.h"
#include "engine/evaluation/evaluator_state.h"

namespace korvelt {
namespace {

using WriteLine = std::function<void(std::string_view)>;

// Fields that begin in given columns, counted from 1.
class Columns {
 public:
  Columns& at(std::size_t column, std::string_view text) {
    line_.resize(std::max(line_.size(), column - 1), ' ');
    line_.resize(column - 1);
    line_ += text;
    return *this;
  }
  Columns& at(std::size_t column, double value) {
    return at(column, exponentField(value, 12, 4, {.letter = 'D'}));
  }
  const std::string& text() const { return line_; }

 private:
  std::string line_;
};

std::string_view shortName(const ModelVariable& variable) {
  return std::string_view(variable.name).substr(0, 12);
}

// Coordinates of a correlated group have the names of its members, of others only the first has
// one.
std::string_view nameOf(const AnalysisModel& model, const ModelVariable& variable, int coordinate) {
  if (const auto* group = std::get_if<ModelVariable::Group>(&variable.kind)) {
    const int member = group->members[static_cast<std::size_t>(coordinate)];
    return shortName(model.variables[static_cast<std::size_t>(member)]);
  }
  return coordinate == 0 ? shortName(variable) : "";
}

// The variable whose distribution a subproblem gives.
std::string_view nameOfGenerated(const AnalysisModel& model, const Subproblem& problem) {
  for (const ModelVariable& variable : model.variables) {
    const auto* generated = std::get_if<ModelVariable::Generated>(&variable.kind);
    if (generated &&
        &model.subproblems[static_cast<std::size_t>(generated->subproblem)] == &problem)
      return shortName(variable);
  }
  return "";
}

void writePoint(const EvaluationSpace& space, std::span<const int> variables, int failing,
                const WriteLine& write) {
  write("------------ Begin Point Value ------------");
  write(" ");
  if (space.problem.kind == ProblemKind::GlobalEvent)
    write("Variables at top level in nested analysis");
  else if (space.problem.kind == ProblemKind::Generated)
    write("Generated distribution " + std::string(nameOfGenerated(space.model, space.problem)));
  for (const int index : variables) {
    const ModelVariable& variable = space.model.variables[static_cast<std::size_t>(index)];
    const bool hasValue = index != failing;
    if (!hasValue && variable.v < 0) break;
    for (int i = 0; i < variable.dimension; ++i) {
      Columns line;
      line.at(1, nameOf(space.model, variable, i));
      if (hasValue)
        line.at(14, "Z=").at(16, space.point.z[static_cast<std::size_t>(variable.z + i)]);
      if (variable.v >= 0)
        line.at(31, "U=").at(33, space.point.v[static_cast<std::size_t>(variable.v + i)]);
      write(line.text());
    }
    if (!hasValue) break;
  }
  if (failing >= 0) {
    write("Variable causing error: " +
          space.model.variables[static_cast<std::size_t>(failing)].name);
  }
  write(" ");
  write("------------  End Point Value  ------------");
}

}  // namespace

void RPPNTV(const EvaluationSpace& space, std::span<const int> variables, int failing) {
  constexpr int linesOfMessage = 24;
  int lines = 0;
  writePoint(space, variables, failing, [&](std::string_view text) {
    line(text);
    if (++lines % linesOfMessage == 0) MSGUSE(Level::Information);
  });
  if (lines % linesOfMessage != 0) MSGUSE(Level::Information);
}

void RPPNTV(const EvaluationSpace& space, std::span<const int> variables, RunHistory& history) {
  if (!history.on()) return;
  writePoint(space, variables, -1, [&](std::string_view text) { history.WRHIST(text); });
}

void DBGGRA(const EvaluationSpace& space, int event, double value, Numbers byV,
            RunHistory& history) {
  if (!history.on()) return;
  const SingleEvent& single = space.problem.events[static_cast<std::size_t>(event)];
  history.WRHIST("------------- Begin Gradient Value -------------");
  history.WRHIST(" ");
  if (space.problem.kind == ProblemKind::Generated) {
    history.WRHIST("Generated distribution " +
                   std::string(nameOfGenerated(space.model, space.problem)));
  } else {
    const std::string name = single.name.substr(0, 12);
    const std::string title = space.problem.kind != ProblemKind::GlobalEvent
                                  ? "Single event " + name
                              : name.empty() ? "Global auxiliary variable"
                                             : "Global event " + name;
    history.WRHIST(Columns().at(1, title).at(27, "=").at(28, value).text());
  }
  const ModelVariable& left = space.model.variables[static_cast<std::size_t>(single.left.variable)];
  for (const int index : left.sources) {
    const ModelVariable& variable = space.model.variables[static_cast<std::size_t>(index)];
    for (int i = 0; variable.v >= 0 && i < variable.dimension; ++i) {
      const auto v = static_cast<std::size_t>(variable.v + i);
      history.WRHIST(Columns()
                         .at(1, nameOf(space.model, variable, i))
                         .at(14, "U=")
                         .at(16, space.point.v[v])
                         .at(31, "DG/DU=")
                         .at(37, byV[v])
                         .text());
    }
  }
  history.WRHIST(" ");
  history.WRHIST("-------------  End Gradient Value  -------------");
}

}  // namespace korvelt
