#include "engine/objects/part_names.h"

#include <algorithm>
#include <optional>

#include "base/messages.h"
#include "base/refusal.h"
#include "base/text.h"
#include "distributions/tables.h"
#include "engine/basis/number_texts.h"
#include "engine/functions/function_queries.h"
#include "engine/objects/value_records.h"
#include "engine/objects/variables.h"

namespace korvelt {
namespace {

// Of each input, as far as inputs have names: those of constants and generated distributions go by
// the name of the variable.
std::vector<std::string> inputNames(int variable) {
  if (PIISFV(variable)) return argumentNamesOf(variable);
  std::vector<std::string> names;
  if (!hasFamily(variable)) return names;
  int dimension = 1, sequence = 0;
  get(variable, variableRecord.dimension, dimension, variableRecord.inputSequence, sequence);
  const int count = DEDYNE(variable, variableRecord.values);
  for (int i = 1; i <= count; ++i) names.push_back(DISPNM(sequence, dimension, i));
  return names;
}

std::string nameOr(const std::vector<std::string>& names, int number) {
  const std::size_t place = static_cast<std::size_t>(number - 1);
  return place < names.size() && !names[place].empty() ? names[place] : std::to_string(number);
}

// Calls `visit` for each part that has a name.
template <class Visit>
void forEachPart(int variable, Visit&& visit) {
  const int dimension = PIGEDM(variable);
  if (dimension == 1) visit(NamedPart::Coordinate, PartOfVariable{variable, InputValue::whole});
  for (int i = 1; dimension > 1 && i <= dimension; ++i)
    visit(NamedPart::Coordinate, PartOfVariable{variable, i});
  if (ISVTIM(variable) || ISVPRB(variable)) return;
  const int inputs = DEDYNE(variable, variableRecord.values);
  for (int i = 1; i <= inputs; ++i) visit(NamedPart::Parameter, PartOfVariable{variable, i});
}

std::vector<PartName> namesByDefinition(int variable) {
  const std::string name = get(variable, variableRecord.name);
  const bool constant = PIISCV(variable);
  const bool hasLabels = PIISFV(variable) && !PIIS1D(variable);
  const std::vector<std::string> coordinates = coordinateNames(
      name, PIGEDM(variable), hasLabels ? coordinateNamesOf(variable) : std::vector<std::string>{});
  const std::vector<std::string> inputs = inputNames(variable);
  const std::vector<int> values = get(variable, variableRecord.values);

  std::vector<PartName> names;
  forEachPart(variable, [&](NamedPart part, PartOfVariable of) {
    PartName& added = names.emplace_back(PartName{part, of, NameMark::None, name});
    if (part == NamedPart::Coordinate) {
      added.text = coordinates[static_cast<std::size_t>(std::max(of.number, 1) - 1)];
      if (!constant) added.mark = NameMark::OneDimensional;
    } else {
      if (!inputs.empty()) added.text += "-" + nameOr(inputs, of.number);
      if (PIISNU(values[static_cast<std::size_t>(of.number - 1)])) added.mark = NameMark::Numerical;
    }
  });
  return names;
}

}  // namespace

std::vector<std::string> coordinateNames(std::string_view variable, int dimension,
                                         const std::vector<std::string>& labels) {
  if (dimension <= 1) return {std::string(variable)};
  std::vector<std::string> names;
  for (int i = 1; i <= dimension; ++i)
    names.push_back(std::string(variable) + "-" + nameOr(labels, i));
  return names;
}

std::vector<std::string> coordinateNames(std::string_view newName, int variable) {
  const std::size_t before = PDGENA(variable).size();
  std::vector<std::string> names;
  for (const PartName& each : storedNamesOf(variable))
    if (each.part == NamedPart::Coordinate)
      names.push_back(std::string(newName) + each.text.substr(std::min(before, each.text.size())));
  return names;
}

Status checkCoordinateNames(const std::vector<std::string>& names, int variable) {
  for (const std::string& name : names) {
    PartOfVariable other;
    if (!PDGECN(NameFor::Coordinate, name, other) || other.variable == variable) continue;
    if (other.number == InputValue::whole) return refuseNow("There is another variable", name);
    return refuseNow(name, "is already a coordinate of", PDGENA(other.variable));
  }
  return Status::Ok;
}

std::vector<PartName> storedNamesOf(int variable) {
  std::vector<PartName> names;
  forEachPart(variable, [&names](NamedPart part, PartOfVariable of) {
    PartName name{part, of, NameMark::None, {}};
    if (readPartName(part, of, name.text, name.mark)) names.push_back(name);
  });
  return names;
}

void nameParts(int variable, const std::vector<PartName>& before) {
  const std::vector<PartName> after = namesByDefinition(variable);
  for (const PartName& each : before)
    if (std::ranges::count(after, each) == 0) PDDECN(each.part, each.of);
  for (const PartName& each : after) {
    if (std::ranges::count(before, each) > 0) continue;
    (void)PDCRCN(each.part, each.mark, each.text, each.of);  // without it, numbers can be used
  }
}

void unnameParts(int variable) {
  forEachPart(variable, [](NamedPart part, PartOfVariable of) { PDDECN(part, of); });
}

void renameParts(int variable, std::string_view oldName, std::string_view newName) {
  forEachPart(variable,
              [&](NamedPart part, PartOfVariable of) { renamePart(part, of, oldName, newName); });
}

std::string PIGEPN(int variable, int input) {
  const std::vector<std::string> names = inputNames(variable);
  const std::size_t place = static_cast<std::size_t>(input - 1);
  return place < names.size() ? names[place] : std::string();
}

std::string PIGEPN(std::string_view variable, int input) {
  const int record = PDFIRE(ModelObject::Variable, variable);
  return record == noRecord ? std::string() : PIGEPN(record, input);
}

// ---- Values as people see and type them

std::string PIGEVC(const InputValue& value) {
  if (value.isNumber()) return RPFMRL(value.number);
  if (value.coordinate < 1) return value.variable;
  const int variable = PDFIRE(ModelObject::Variable, value.variable);
  const bool named = PIISFV(variable) && !PIIS1D(variable);
  return value.variable + "-" +
         nameOr(named ? coordinateNamesOf(variable) : std::vector<std::string>{}, value.coordinate);
}

Status PIFLVL(std::string_view name, std::vector<std::string>& labels) {
  const int variable = PDFIRE(ModelObject::Variable, name);
  if (variable == noRecord) return refuseNow("There is no variable named:", name);
  labels.clear();
  for (const std::optional<InputValue>& each : inputsOf(variable))
    labels.push_back(!each              ? std::string()
                     : each->isNumber() ? exactLabel(each->number)
                                        : PIGEVC(*each));
  return Status::Ok;
}

bool PIDCVP(NameFor purpose, std::string_view text, InputValue& value) {
  text = CsTrim(text);
  double number = 0;
  if (purpose != NameFor::Parameter && CVTXRL(text, number)) {
    value = number;
    return true;
  }
  PartOfVariable part;
  if (text.empty() || !PDGECN(purpose, text, part)) return false;
  value = InputValue(PDGENA(part.variable), part.number);
  return true;
}

}  // namespace korvelt
