#include "app/analyses/point_runs.h"

#include "app/analyses/failure_steps.h"
#include "app/parameters/engine_objects.h"
#include "base/messages.h"
#include "base/text.h"
#include "base/warnings_once.h"
#include "engine/results/queries.h"
#include "engine/results/result_parts.h"
#include "enginedesk/reports/settings_report.h"

namespace korvelt {
namespace {

constexpr int noSensitivities = 1, selectedSensitivities = 2;

void showFewIntermediateResults(TemporarySettings& settings) {
  for (const std::string_view key :
       {"CAL INTM RES", "CAL GLBINTM RS", "CAL SYSINTM RS", "CAL GDSINTM RS"})
    settings.set(key, 1);
}

// Has deterministic analyses of a variable take the others at their means. 1: no room.
int analyseAtMeans(const std::string& variable) {
  const std::string key = "DETV" + variable;
  if (DAINTC(key, "Mean Value") != Status::Ok) return 1;
  DACHTC(key, "Mean Value");
  return 0;
}

}  // namespace

void chooseMethod(TemporarySettings& settings, const ChosenAnalysis& chosen) {
  showFewIntermediateResults(settings);
  settings.set("CAL IMP FACT", chosen.importance ? 1 : 0);
  settings.set("CAL PAR SENS", chosen.sensitivities ? selectedSensitivities : noSensitivities);
  const std::string method = CsUpper(chosen.method);
  if (method == "FORM") settings.set("CAL MET PROB", PIANCD("AMFORM"));
  if (method == "SORM") {
    settings.set("CAL MET PROB", PIANCD("AMSORM"));
    settings.set("CAL MET PRSO", 1);
  }
}

void chooseOnlyForm(TemporarySettings& settings) {
  showFewIntermediateResults(settings);
  settings.set("CAL PAR SENS", noSensitivities);
  settings.set("CAL IMP FACT", 0);
  settings.set("CAL MET PROB", PIANCD("AMFORM"));
}

std::string analysedFrom(const Weld& weld, std::string_view ofPoint) {
  return (weld.isFromInspection() ? "from inspection " : std::string(ofPoint) + " fatigue point ") +
         weld.name;
}

int saveResult(const std::string& name, const std::string& description) {
  {
    const HiddenMessages quiet(0);
    if (RPCALS(currentResult()) != 0 || PISARE(name, description) != 0) return 1;
  }
  say(0, {""});
  line("The analysis result is stored under the name", name);
  MSGUSE(0);
  return 0;
}

UsualLimitStateForm::UsualLimitStateForm() { CMNLFS(LimitStateForm::LogDifference, Tell::No); }
UsualLimitStateForm::~UsualLimitStateForm() { CMNLFS(LimitStateForm::LogDifference, Tell::No); }

int runWithEitherForm(const AnalysisRequest& request) {
  const WarningsOnce once;
  const int status = PIRUN(request);
  if (status == 0 || status == static_cast<int>(Status::Interrupted)) return status;
  CMNLFT();
  return PIRUN(request);
}

void tellCertainty(const std::string& failure, const Weld& weld) {
  const Occurrence failed = occurrenceOf(failure);
  if (failed == Occurrence::Nowhere) {
    line(weld.name, "holds everywhere within the U-space bounds:");
    line("it practically never fails.");
  } else if (failed == Occurrence::Everywhere) {
    line(weld.name, "has failed everywhere within the U-space bounds.");
    line(askForUnits);
  }
}

int runAndSave(RunType run, ModelObject kind, const std::string& name,
               const std::string& description) {
  const int status = PIRUN({.run = run, .object = {kind, name}, .condition = {}});
  return status == 0 ? saveResult(name, description) : status;
}

int runLife(RunMode mode, const std::string& variable, const std::string& description) {
  const bool isDeterministic = mode == RunMode::Deterministic;
  if (isDeterministic && analyseAtMeans(variable) != 0) return 1;
  const RunType run = isDeterministic ? RunType::Deterministic : RunType::Distribution;
  const int status = runAndSave(run, ModelObject::Variable, variable, description);
  if (status != 0 || !isDeterministic || !isLifeUnlimited(currentResult())) return status;
  line(lifeIsUnlimited);
  line(askForUnits);
  constexpr int warning = 2;
  MSGUSE(warning);
  return 0;
}

}  // namespace korvelt
