#include "engine/model/stored_variables.h"

#include "engine/basis/finding.h"

namespace korvelt {
namespace {

StoredVariable::Type typeOf(std::string_view text) {
  using Type = StoredVariable::Type;
  if (text == variableType::constant) return Type::Constant;
  if (text == variableType::generated) return Type::Generated;
  if (text == variableType::function) return Type::Function;
  if (text == variableType::probability) return Type::Probability;
  if (text == variableType::time) return Type::Time;
  return Type::Distributed;
}

}  // namespace

const StoredVariable& StoredVariables::operator[](int record) {
  const auto [found, isNew] = read_.try_emplace(record);
  StoredVariable& variable = found->second;
  if (!isNew) return variable;

  std::string type;
  get(record, variableRecord.name, variable.name, variableRecord.type, type,
      variableRecord.reference, variable.reference, variableRecord.dimension, variable.dimension,
      variableRecord.inputSequence, variable.sequence, variableRecord.extreme, variable.extreme);
  variable.type = typeOf(type);
  for (const int value : get(record, variableRecord.values)) {
    StoredVariable::Value& read = variable.values.emplace_back();
    if (value == noRecord) continue;
    read = {value, PDGEVA(value), get(value, valueRecord.sensitive) == 1};
  }
  return variable;
}

const std::vector<StoredCorrelation>& StoredVariables::correlations(int record) {
  const auto [found, isNew] = correlations_.try_emplace(record);
  if (!isNew || !(*this)[record].canBeCorrelated()) return found->second;
  for (const VariableCorrelation& each : correlationsOf(record)) {
    const int partner = each.first == record ? each.second : each.first;
    if (!(*this)[partner].canBeCorrelated()) continue;
    found->second.push_back(
        {partner, each.entered == CorrelationOf::Fractiles, asStored(each.coefficient)});
  }
  return found->second;
}

std::string GTVRNM(int record) {
  constexpr std::string_view placeholder = "DDUMMYNAME";
  const std::string name = PDGENA(record);
  return name.starts_with(placeholder) && DSRECX(record, eventRecord)
             ? get(record, eventRecord.description)
             : name;
}

}  // namespace korvelt
