#include "app/analyses/sn_analyses.h"

#include "app/analyses/point_model.h"
#include "app/common/temporary_settings.h"
#include "app/parameters/engine_objects.h"
#include "base/messages.h"
#include "base/text.h"
#include "base/trace.h"
#include "engine/driver/run.h"
#include "engine/results/queries.h"

namespace korvelt {
namespace {

void chooseMethod(TemporarySettings& settings) {
  for (const std::string_view key :
       {"CAL INTM RES", "CAL GLBINTM RS", "CAL SYSINTM RS", "CAL GDSINTM RS"}) {
    settings.set(key, 1);
  }
  constexpr int noSensitivities = 1, selectedSensitivities = 2;
  settings.set("CAL IMP FACT", DAGEIC("SNM IMP FACT"));
  settings.set("CAL PAR SENS",
               DAGEIC("SNM PAR SENS") == 1 ? selectedSensitivities : noSensitivities);
  const std::string method = CsUpper(DAGETC("SNM ANAL MET"));
  if (method == "FORM") settings.set("CAL MET PROB", PIANCD("AMFORM"));
  if (method == "SORM") {
    settings.set("CAL MET PROB", PIANCD("AMSORM"));
    settings.set("CAL MET PRSO", 1);
  }
}

int runAndSave(RunType run, ModelObject kind, const std::string& name,
               const std::string& description) {
  if (PIRUN({.run = run, .object = {kind, name}, .condition = {}}) != 0) return 1;
  {
    const HiddenMessages quiet(0);
    if (PISARE(name, description) != 0) return 1;
  }
  say(0, {""});
  line("The analysis result is stored under the name", name);
  MSGUSE(0);
  return 0;
}

constexpr int inform = 9;

}  // namespace

int SNMANF(RunMode mode, int point) {
  const Traced trace("SNMANF", mode, point);
  const std::string owner = fatiguePoints.name(point);
  const std::string name = analysisName(owner, PointAnalysis::SnFailure);
  if (FAPPRB(PointAnalysis::SnFailure, point) != 0) return 1;
  MSGUST(inform);
  if (mode == RunMode::OnlyUpdate) return 0;
  if (checkAtMedians(PointAnalysis::SnFailure, point) != 0) return 1;

  const CMNPSS study;
  TemporarySettings settings;
  chooseMethod(settings);
  if (FAPPST(DAGEIC("SNM NUM STEP")) != 0) return 1;
  const RunType run =
      mode == RunMode::Probabilistic ? RunType::Probability : RunType::Deterministic;
  return runAndSave(run, ModelObject::Event, name, "SN analysis of fatigue point " + owner) == 0
             ? 0
             : failed("SNMANF");
}

int SNMANT(RunMode mode, int point) {
  const Traced trace("SNMANT", mode, point);
  const std::string owner = fatiguePoints.name(point);
  const std::string name = analysisName(owner, PointAnalysis::SnLife);
  const bool isDeterministic = mode == RunMode::Deterministic;
  if (FAPPRB(PointAnalysis::SnLife, point, isDeterministic ? CurveUse::Design : CurveUse::Mean) !=
      0) {
    return 1;
  }
  MSGUST(inform);
  if (mode == RunMode::OnlyUpdate) return 0;
  if (checkAtMedians(PointAnalysis::SnLife, point) != 0) return 1;

  // At which point a deterministic analysis of this variable takes the others.
  const std::string key = "DETV" + name;
  if (isDeterministic && DAINTC(key, "Mean Value") != 0) return failed("SNMANT");
  if (isDeterministic) DACHTC(key, "Mean Value");
  const RunType run = isDeterministic ? RunType::Deterministic : RunType::Distribution;
  return runAndSave(run, ModelObject::Variable, name,
                    "Time to SN failure for fatigue point " + owner) == 0
             ? 0
             : failed("SNMANT");
}

}  // namespace korvelt
