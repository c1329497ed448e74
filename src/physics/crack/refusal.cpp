#include "physics/crack/refusal.h"

namespace korvelt {

Status refuse(std::string_view reason, std::initializer_list<LabelledValue> inputs,
              std::string_view consequence) {
  MSGPUT(reason);
  for (const LabelledValue& input : inputs) {
    MSGPUT(input.label);
    MSGDBL(1, input.value);
  }
  if (!consequence.empty()) MSGPUT(consequence);
  return Status::Failed;
}

}  // namespace korvelt
