// Simulations as RUN starts them, and what they store.
#pragma once

#include "engine/driver/run.h"
#include "engine/objects/objects_fixture.h"
#include "engine/results/queries.h"

namespace korvelt {

class SimulationTest : public ObjectTest {
 protected:
  static void choose(AnalysisMethod method, std::string_view samplesOf, int samples) {
    DACHIC("CAL MET PROB", static_cast<int>(method));
    DACHIC(samplesOf, samples);
    DACHIC("CAL SEEDS OP", 3);  // the default ones
    for (const char* limit : {"PROB SIM MCT", "PROB SIM DIT", "PROB SIM AOT", "PROB SIM DPST"})
      DACHDC(limit, 0);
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
