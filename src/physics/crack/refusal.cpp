#include "physics/crack/refusal.h"

namespace korvelt {

Status refuse(std::string_view reason, std::initializer_list<LabelledValue> inputs,
              std::string_view consequence) {
  line(reason);
  for (const LabelledValue& input : inputs) {
    line(input.label, input.value);
  }
  if (!consequence.empty()) line(consequence);
  return Status::Failed;
}

}  // namespace korvelt
