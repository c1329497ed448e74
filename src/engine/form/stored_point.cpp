#include "engine/form/stored_point.h"

namespace korvelt {

void STLNPT(const AnalysisModel& model, std::span<const int> variables, const ModelPoint& point,
            ResultPart& part) {
  if (!part.on()) return;
  std::vector<int> numbers;
  std::vector<double> values;
  for (const int index : variables) {
    const ModelVariable& variable = model.variables[index];
    if (const auto* group = std::get_if<ModelVariable::Group>(&variable.kind))
      for (const int member : group->members) numbers.push_back(member + 1);
    else
      numbers.push_back(index + 1);
    const auto first = point.z.begin() + variable.z;
    values.insert(values.end(), first, first + variable.dimension);
  }
  part.put(item::numberOfVariables, static_cast<int>(numbers.size()));
  part.put(item::variableNumbers, numbers);
  part.put(item::pointX, values);
  part.put(item::pointV, point.v);
}

}  // namespace korvelt
