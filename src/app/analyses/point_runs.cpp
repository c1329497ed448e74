#include "app/analyses/point_runs.h"

#include "base/messages.h"
#include "base/text.h"
#include "engine/results/queries.h"
#include "engine/results/result_parts.h"

namespace korvelt {

void chooseMethod(TemporarySettings& settings, std::string_view analyses) {
  for (const std::string_view key :
       {"CAL INTM RES", "CAL GLBINTM RS", "CAL SYSINTM RS", "CAL GDSINTM RS"}) {
    settings.set(key, 1);
  }
  const std::string chosen(analyses);
  constexpr int noSensitivities = 1, selectedSensitivities = 2;
  settings.set("CAL IMP FACT", DAGEIC(chosen + " IMP FACT"));
  settings.set("CAL PAR SENS",
               DAGEIC(chosen + " PAR SENS") == 1 ? selectedSensitivities : noSensitivities);
  const std::string method = CsUpper(DAGETC(chosen + " ANAL MET"));
  if (method == "FORM") settings.set("CAL MET PROB", PIANCD("AMFORM"));
  if (method == "SORM") {
    settings.set("CAL MET PROB", PIANCD("AMSORM"));
    settings.set("CAL MET PRSO", 1);
  }
}

int analyseAtMeans(const std::string& variable) {
  const std::string key = "DETV" + variable;
  if (DAINTC(key, "Mean Value") != 0) return 1;
  DACHTC(key, "Mean Value");
  return 0;
}

int saveResult(const std::string& name, const std::string& description) {
  {
    const HiddenMessages quiet(0);
    if (PISARE(name, description) != 0) return 1;
  }
  say(0, {""});
  line("The analysis result is stored under the name", name);
  MSGUSE(0);
  return 0;
}

int runAndSave(RunType run, ModelObject kind, const std::string& name,
               const std::string& description) {
  return PIRUN({.run = run, .object = {kind, name}, .condition = {}}) == 0
             ? saveResult(name, description)
             : 1;
}

}  // namespace korvelt
