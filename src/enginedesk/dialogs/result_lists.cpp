#include "enginedesk/dialogs/result_lists.h"

#include <algorithm>

#include "engine/results/queries.h"
#include "ui/dialogs/dialog_values.h"

namespace korvelt {
namespace {

enum class Shows { Summary, Importance, Sensitivities, Samples };

struct ResultFlag {
  std::string_view flag;
  Shows part;
};
constexpr ResultFlag resultFlags[] = {{"ResPriAll", Shows::Summary},
                                      {"ResSum", Shows::Summary},
                                      {"ResImp", Shows::Importance},
                                      {"ResSen", Shows::Sensitivities},
                                      {"ResSam", Shows::Samples}};

// What a method of analysis gives at all.
bool gives(const StoredResult& result, Shows part) {
  const TypeAndMethod what = PIGEAT(result);
  const auto type = static_cast<AnalysisType>(what.type);
  const auto method = static_cast<AnalysisMethod>(what.method);
  const bool isSample = part == Shows::Samples;
  switch (type) {
    case AnalysisType::Deterministic:
      return part == Shows::Summary;
    case AnalysisType::Distribution:
      return method != AnalysisMethod::MeanValueForm && part != Shows::Importance;
    case AnalysisType::Probability:
      if (method == AnalysisMethod::MonteCarlo) return part == Shows::Summary;
      if (method == AnalysisMethod::AxisOrthogonalSimulation ||
          method == AnalysisMethod::DesignPointSimulation)
        return part == Shows::Importance || (part != Shows::Sensitivities && !hasCondition(result));
      if (method == AnalysisMethod::DirectionalSimulation)
        return !isSample || !hasCondition(result);
      [[fallthrough]];
    default:
      return !isSample || (method != AnalysisMethod::Form && method != AnalysisMethod::Sorm);
  }
}

// Whether this result has it.
bool hasStored(const StoredResult& result, bool isStudy, Shows part) {
  const StoredPart common = result.common();
  switch (part) {
    case Shows::Summary:
      return true;
    case Shows::Importance:
      return common.has(item::importanceLabels);
    case Shows::Sensitivities:
      return common.has(item::sensitivityVariable);
    case Shows::Samples:
      return isStudy || result.ofMethod().has(item::simulationValues);
  }
  return false;
}

void tellMenus(const StoredResult& result, bool isStudy) {
  for (const auto& [flag, part] : resultFlags)
    if (result.exists() && gives(result, part) && hasStored(result, isStudy, part))
      XSSETF(flag);
    else
      XSCLRF(flag);
}

}  // namespace

std::vector<std::string> shownDistributions() {
  const StoredResult result = currentResult();
  const auto method = static_cast<AnalysisMethod>(PIGEAT(result).method);
  const bool isStudy = RPNPSS(result) > 0;
  constexpr int fewest = 3;  // points of a curve
  if (method >= AnalysisMethod::DirectionalSimulation && method <= AnalysisMethod::LatinHypercube &&
      (isStudy || result.ofMethod().count(item::sortedSimulations) >= fewest))
    return {"Empirical"};
  if (method == AnalysisMethod::MeanValueForm &&
      (isStudy || result.ofMethod().count(item::fractiles) >= fewest))
    return {"Mean-V-FORM"};
  return {};
}

void offerStudyValues(std::string_view ident) {
  const bool isFirst = ident == "ResParStu";
  const StoredResult result = currentResult();
  const std::vector<double> values =
      result.common().values(isFirst ? item::studyValues : item::secondStudyValues);
  const std::string state(ident), opposite = "ResNot" + state.substr(3);
  if (values.empty())
    XSUNDF(ident);
  else
    XSPDVC(ident, values);
  XSCLRS(values.empty() ? state : opposite);
  XSSETS(values.empty() ? opposite : state);
  if (isFirst) tellMenus(result, !values.empty());
}

}  // namespace korvelt
