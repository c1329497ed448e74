// The run that all simulations share: it announces itself, simulates until one of the stop rules
// holds, and tells how far it is. A method gives one simulation and its estimate.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "base/function_ref.h"
#include "engine/evaluation/analysis.h"

namespace korvelt {

class Simulation {
 public:
  virtual ~Simulation() = default;

  // One simulation with the next random numbers. Failed: it does not count, and ends the run.
  virtual Status simulate() = 0;

  // The coefficient of variation of the estimate, once there are enough simulations to trust it.
  virtual std::optional<double> variation() const { return std::nullopt; }

  // Writes what the last simulation has found, the one with this number, into the run history.
  virtual void tellObservation(RunHistory& history, int number) const;

  // After every quarter of the run, with the number of simulations that it has made and will make.
  virtual void tellProgress(int made, int wanted);
};

struct SimulationPlan {
  std::string_view method;  // as messages name it
  int done = 0;             // by earlier runs
  StopRule stop{};          // of this run
  bool importance = false;
  int sensitivities = 0;
};

// Runs a simulation and adds to `done` what counts. The reason of an early end is left in the
// message buffer, for the report that follows. Failed: a simulation failed; those before it count.
Status runSimulation(Analysis& analysis, Simulation& simulation, const SimulationPlan& plan,
                     int& done);

// How much goes into the run history; None where there is none.
PrintLevel historyLevel(const Analysis& analysis);

// The first and the last line of a routine in the run history.
void tellStart(Analysis& analysis, std::string_view routine);
void tellExit(Analysis& analysis, std::string_view routine, Status status);

// A line of the run history with some numbers, and as many more as they need.
void tellNumbers(RunHistory& history, std::string line, Numbers values);

// The report at the end of a run: `tell` puts the lines about its estimate, if there is one.
void reportRun(int before, int done, FunctionRef<void()> tell);

// ---- Runs that go on where a stored one ended

enum class RunStart { Fresh, Continued };

// The part of the current result that a run continues, in the present step of a parameter study,
// with its random numbers. Failed, after a message: there is none, or it is damaged.
Status openStoredRun(Analysis& analysis, const PartKey& key, StoredPart& part, int& done);
Status refuseStoredRun();  // after the same message

// Takes over numbers that such a run goes on with. False: there are not so many, or some of them
// are none; `values` stays as it was.
bool readNumbers(const StoredPart& part, const ResultItem<double>& item, std::size_t count,
                 std::vector<double>& values);

// Whether a result can come from so many runs, and one more can be counted.
constexpr bool isRunCount(int runs) { return 0 < runs && runs < 1'000'000'000; }

// Stores where the random numbers stand and how many simulations there are.
void putRun(ResultPart& part, const RandomStream& random, int done);

}  // namespace korvelt
