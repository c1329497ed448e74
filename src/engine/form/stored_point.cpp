#include "engine/form/stored_point.h"

#include "engine/model/inputs.h"

namespace korvelt {

void STLNPT(const AnalysisModel& model, std::span<const int> variables, const ModelPoint& point,
            ResultPart& part) {
  if (!part.on()) return;
  const std::vector<int> numbers = numbersInResults(model, variables);
  std::vector<double> values;
  for (const int index : variables) {
    const ModelVariable& variable = model.variables[index];
    const auto first = point.z.begin() + variable.z;
    values.insert(values.end(), first, first + variable.dimension);
  }
  part.put(item::numberOfVariables, static_cast<int>(numbers.size()));
  part.put(item::variableNumbers, numbers);
  part.put(item::pointX, values);
  part.put(item::pointV, point.v);
}

}  // namespace korvelt
