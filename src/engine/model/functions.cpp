// The functions of the variables, with all functions that these call.
#include "engine/model/steps.h"

namespace korvelt {

Status readFunctions(Draft& draft) {
  for (ModelVariable& variable : draft.model.variables) {
    auto* computed = std::get_if<ModelVariable::Computed>(&variable.kind);
    if (computed == nullptr) continue;
    const Status status =
        readFunctionOfVariable(variable.record, draft.model.functions, computed->function);
    if (status != Status::Ok) return status;
  }
  return Status::Ok;
}

}  // namespace korvelt
