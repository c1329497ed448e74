#include "app/analyses/point_model.h"

#include <sstream>

#include "app/limitstates/library.h"
#include "app/parameters/engine_objects.h"
#include "app/parameters/service_life.h"
#include "app/tables/crack_growth_models.h"
#include "app/tables/force_data.h"
#include "app/tables/geometry_functions.h"
#include "app/tables/sn_models.h"
#include "app/tables/stress_ranges.h"
#include "app/tables/weld_effects.h"
#include "base/messages.h"
#include "base/trace.h"
#include "engine/functions/function_options.h"
#include "engine/functions/function_queries.h"
#include "engine/objects/events.h"
#include "engine/objects/values.h"

namespace korvelt {
namespace {

struct AnalysisTexts {
  std::string_view function, variable, event;  // the event is blank where there is none
};
const AnalysisTexts& textsOf(PointAnalysis analysis) {
  static constexpr AnalysisTexts texts[] = {
      {libraryName::snLife, "Time to SN failure for fatigue point ", ""},
      {libraryName::snFailure, "SN failure limit state for fatigue point ",
       "SN failure for fatigue point "},
      {libraryName::crackLife, "Time to crack growth failure for ", ""},
      {libraryName::crackFailure, "Crack growth failure for fatigue point ",
       "Crack growth failure for fatigue point "}};
  return texts[static_cast<int>(analysis)];
}

std::string described(std::string_view text, const std::string& point) {
  return std::string(text) + point;
}

int describeCrackGrowth(FunctionModel& model, int point) {
  if (stressRanges.is(stressRanges.of(point), StressRangeType::SumRayleigh)) {
    line("Crack growth analysis cannot be performed");
    line("with Sum-Rayleigh long term stress");
    line("distribution.");
    return failed("FAPPRB");
  }
  const int law = crackGrowthModels.of(point), geometry = geometryFunctions.of(point);
  return CGMLSI(model, law) == 0 && CGFLSI(model, geometry, law) == 0 &&
                 CGWLSI(model, weldEffects.of(point), geometry) == 0
             ? 0
             : 1;
}

int updateVariable(PointAnalysis analysis, int point, CurveUse use, const std::string& variable,
                   const std::string& name) {
  const AnalysisTexts& texts = textsOf(analysis);
  const bool isSn = analysis == PointAnalysis::SnLife || analysis == PointAnalysis::SnFailure;
  FunctionModel model(texts.function);
  if (!texts.event.empty() && CMNLSI(model) != 0) return 1;
  if (FAPLSI(model, point) != 0 ||
      (isSn ? SNMLSI(model, snModels.of(point), use) : describeCrackGrowth(model, point)) != 0 ||
      STRLSI(model, stressRanges.of(point), forceData.of(point)) != 0) {
    return 1;
  }
  return model.update(variable, described(texts.variable, name));
}

// A text of any length, which goes on in new lines between its words.
void leaveText(const std::string& text) {
  std::istringstream words(text);
  std::string word;
  if (words >> word) MSGPUT(word);
  while (words >> word) MSGTXT(1, word);
}

}  // namespace

int FAPPRB(PointAnalysis analysis, int point, CurveUse use) {
  const Traced trace("FAPPRB", analysis, point, use);
  const AnalysisTexts& texts = textsOf(analysis);
  const std::string name = fatiguePoints.name(point), variable = analysisName(name, analysis);
  int status = updateVariable(analysis, point, use, variable, name);
  // An event never changes: the variable is negative.
  if (status == 0 && !texts.event.empty() && !PIEXOB(ModelObject::Event, variable)) {
    status = CMNUSE(variable, described(texts.event, name), variable);
  }
  if (status == 0) return 0;
  line("Cannot update the analysis variable", variable, "for fatigue point", name);
  return failed("FAPPRB");
}

int checkAtMedians(PointAnalysis analysis, int point) {
  const std::string name = fatiguePoints.name(point);
  const int variable = PDFIRE(ModelObject::Variable, analysisName(name, analysis));
  std::vector<double> arguments;
  for (const auto& input : korvelt::inputsOf(variable)) {
    double& median = arguments.emplace_back(input ? input->number : 0);
    if (!input || input->isNumber()) continue;
    if (PIGEFR(input->variable, FractileOf::Normal, 0, median) != 0)
      return 0;  // the engine will see
  }
  FunctionOptions options;
  if (PIGEFO(variable, options) != 0) return 1;
  const int function = PDFIRE(ModelObject::Function, get(variable, variableRecord::reference));
  const std::unique_ptr<Function> limitState = libraryFunction(function)->bind(options);
  double value = 0;
  if (limitState->value(arguments, CallReason::FirstCall, {&value, 1}) == Status::Ok) return 0;
  leaveText(limitState->failure().text);
  line("Check what is assigned to", name, "and the service life.");
  return failed("FAPPRB");
}

int FAPPST(int count, Probability probability) {
  const Traced trace("FAPPST", count, probability);
  ServiceLife life;
  if (CMNLIF(life) != 0) return 1;
  const std::string end = inputOf(serviceLifeValue(lifeEnd)).variable;
  return CMNPST(end, life.start, life.end, count, probability);
}

}  // namespace korvelt
