// Simulations as RUN starts them, and what they store.
#pragma once

#include "engine/basis/analysis_settings.h"
#include "engine/basis/option_settings.h"
#include "engine/driver/run.h"
#include "engine/objects/objects_fixture.h"
#include "engine/results/queries.h"

namespace korvelt {

class SimulationTest : public ObjectTest {
 protected:
  static void choose(AnalysisMethod method, const Setting<int>& samplesOf, int samples) {
    set(analysisSettings.probability, method);
    set(samplesOf, samples);
    set(optionSettings.seedOption, OptionSettings::Seeds::Standard);
    for (const StopSettings* rule : {&optionSettings.monteCarlo, &optionSettings.directional,
                                     &optionSettings.axisOrthogonal, &optionSettings.designPoint})
      set(rule->maxSeconds, 0);
  }

  static Status run(std::string_view event) {
    return PIRUN({.object = {ModelObject::Event, std::string(event)}});
  }

  static double probability() { return valueOf(item::probability); }
  static double deviation() { return valueOf(item::probabilityDeviation); }
  static double valueOf(const ResultItem<double>& item, int position = 1) {
    return currentResult().ofMethod().value(item, position).value_or(std::nan(""));
  }
};

}  // namespace korvelt
