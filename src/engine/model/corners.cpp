// Methods that follow derivatives may fail, or give wrong results, where the model has none. The
// engineer is told, and the analysis goes on.
#include "base/messages.h"
#include "base/text.h"
#include "distributions/tables.h"
#include "engine/model/steps.h"

namespace korvelt {
namespace {

bool needsDerivatives(AnalysisMethod method) {
  return method <= AnalysisMethod::DesignPointSimulation || method == AnalysisMethod::MeanValueForm;
}

// What is wrong with a variable; empty when nothing is.
struct CornerText {
  const Draft& draft;
  bool twice;  // second derivatives count as well

  template <class Kind>
  std::string operator()(const Kind&) const {
    return {};
  }
  std::string operator()(const ModelVariable::Distributed& distributed) const {
    const std::string name(DISNAM(distributed.family));
    if (DISPRP(distributed.family, FamilyProperty::Discrete))
      return name + " distribution function for variable $ is not differentiable.";
    if (!twice || distributed.family != family::triangle) return {};
    return name + " density for variable $ is not differentiable everywhere.";
  }
  std::string operator()(const ModelVariable::Computed& computed) const {
    const FunctionDefinitions& functions = draft.model.functions;
    std::string_view fault;
    switch (shapeOf(functions, computed.function).smoothness) {
      case Smoothness::Smooth:
        break;
      case Smoothness::Continuous:
        fault = "is not differentiable.";
        break;
      case Smoothness::Discontinuous:
        fault = "is not continuous.";
        break;
      case Smoothness::OnceDifferentiable:
        if (twice) fault = "is not twice differentiable.";
        break;
      case Smoothness::Index:
        fault = "is of Index type.";
        break;
      case Smoothness::Indicator:
        fault = "is of Indicator type.";
        break;
    }
    if (fault.empty()) return {};
    const std::string& name = functions[static_cast<std::size_t>(computed.function)].name;
    return name + " function for variable $ " + std::string(fault);
  }
};

}  // namespace

Status warnOfCorners(Draft& draft) {
  if (draft.deterministic() || !needsDerivatives(draft.options.method)) return Status::Ok;
  const CornerText text{draft, draft.options.method == AnalysisMethod::Sorm};
  bool told = false;
  for (const ModelVariable& variable : draft.model.variables) {
    std::string corner = std::visit(text, variable.kind);
    if (corner.empty()) continue;
    corner.replace(corner.find(" $ ") + 1, 1, variable.name);
    if (!told) say(Level::Information, "");
    say(Level::Note, "The", corner);
    told = true;
  }
  if (!told) return Status::Ok;
  say(Level::Note, {"WARNING",
                    "The model does not fulfil the differentiability requirements of the selected "
                    "analysis. As a consequence the analysis may not work, or the results "
                    "(particularly sensitivities) may be wrong. Choose MONTE-CARLO-SIMULATION "
                    "then: it needs no derivatives."});
  return Status::Ok;
}

}  // namespace korvelt
