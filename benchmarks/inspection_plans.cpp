// Plans of welds, most with six inspections. The start of the program counts little among so many.
#include <string>

#include "command_file.h"

namespace {

void sixInspections(benchmark::State& state, const std::string& target,
                    const std::string& threshold = "NO-THRESHOLD",
                    const std::string& weldEffect = {}) {
  std::string commands =
      "DEFINE SERVICE-LIFE 2020 2050\n"
      "CREATE FATIGUE-POINT W1 'Butt weld' PLATE 1000 25\n"
      "ASSIGN STRESS-RANGE W1 WEIBULL-AB 1.9 1.25 0.16\n"
      "ASSIGN UNCERTAINTY VALUE W1-lnA STDV 0.2\n"
      "ASSIGN CRACK-GROWTH-MODEL W1 0 PARIS-1DIM 3 -29.3 " +
      threshold +
      "\n"
      "ASSIGN UNCERTAINTY VALUE W1-lnC STDV 0.5\n" +
      weldEffect +
      "ASSIGN GEOMETRY-FUNCTION W1 PLATE-SURFACE-1D DEPTH 0.15 20 0.2 0.6\n"
      "ASSIGN INSPECTION-QUALITY W1 LENGTH PODL-MPI-UW\n"
      "ASSIGN TARGET-RELIABILITY W1 " +
      target + "\n";
  for (int i = 0; i < state.range(0); ++i)
    commands += "RUN PLAN-INSPECTION W1 2020 P" + std::to_string(i) + " ' '\n";
  playCommands(state, "plans", commands);
}

void annual(benchmark::State& state) { sixInspections(state, "ANNUAL-PROBABILITY 5E-5"); }
BENCHMARK(annual)->Arg(50)->Unit(benchmark::kMillisecond);

void lifetime(benchmark::State& state) { sixInspections(state, "LIFETIME-RELIABILITY 3.8"); }
BENCHMARK(lifetime)->Arg(50)->Unit(benchmark::kMillisecond);

void threshold(benchmark::State& state) { sixInspections(state, "LIFETIME-RELIABILITY 3.9", "60"); }
BENCHMARK(threshold)->Arg(50)->Unit(benchmark::kMillisecond);

void weldToe(benchmark::State& state) {
  sixInspections(state, "LIFETIME-RELIABILITY 3.2", "NO-THRESHOLD",
                 "ASSIGN WELD-EFFECT W1 PD6493 20 1\nDEFINE CUTOFF-PD6493 0.15\n");
}
BENCHMARK(weldToe)->Arg(50)->Unit(benchmark::kMillisecond);

// Two cracks were measured, the first one before it was ground out: samples tell the index.
void twoCracks(benchmark::State& state) {
  playCommands(state, "plans",
               "DEFINE SERVICE-LIFE 2020 2050\n"
               "CREATE FATIGUE-POINT W1 'Butt weld' PLATE 1000 25\n"
               "ASSIGN STRESS-RANGE W1 WEIBULL-AB 1.9 1.25 0.16\n"
               "ASSIGN UNCERTAINTY VALUE W1-lnA STDV 0.2\n"
               "ASSIGN CRACK-GROWTH-MODEL W1 0 PARIS-1DIM 3 -29.3 NO-THRESHOLD\n"
               "ASSIGN UNCERTAINTY VALUE W1-lnC STDV 0.5\n"
               "ASSIGN GEOMETRY-FUNCTION W1 PLATE-SURFACE-1D DEPTH 0.15 20 0.2 0.6\n"
               "CREATE INSPECTION I1 ' ' W1 2030 CRACK-FOUND EQUAL-TO 2 NOT-OBSERVED\n"
               "ASSIGN REPAIR I1 GRIND 4\n"
               "CREATE INSPECTION I2 ' ' W1 2036 CRACK-FOUND EQUAL-TO 2.4 NOT-OBSERVED\n"
               "ASSIGN INSPECTION-QUALITY W1 LENGTH PODL-MPI-UW\n"
               "ASSIGN TARGET-RELIABILITY W1 LIFETIME-RELIABILITY 1.5\n"
               "RUN PLAN-INSPECTION W1 2036 P ' '\n");
}
BENCHMARK(twoCracks)->Arg(1)->Unit(benchmark::kMillisecond);

}  // namespace
