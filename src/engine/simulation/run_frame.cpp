#include "engine/simulation/run_frame.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "base/clock.h"
#include "base/messages.h"
#include "base/number_fields.h"
#include "base/refusal.h"
#include "engine/system/limit_state_curvature.h"

namespace korvelt {
namespace {

// Reading the clock costs as much as many cheap samples, so it is read after 1, 2, 4 ... further
// ones, and after each again as soon as it has moved.
class TimeLimit {
 public:
  explicit TimeLimit(double seconds) : hundredths_(100 * seconds), start_(UTCPUT()) {}

  bool isOver() { return hundredths_ > 0 && --untilReading_ == 0 && readClock(); }

 private:
  bool readClock() {
    const int now = UTCPUT(start_);
    interval_ = now == last_ ? 2 * interval_ : 1;
    untilReading_ = interval_;
    last_ = now;
    return now >= hundredths_;
  }

  double hundredths_;
  int start_, last_ = 0;
  long long interval_ = 1, untilReading_ = 1;
};

void SIMHDR(const SimulationPlan& plan) {
  line(" ");
  if (plan.done < 1)
    line("Starting", plan.method);
  else
    line("Continuing", plan.method, "from", plan.done, "simulations");
  line(" ");
  line("Stopping after", plan.stop.maxSamples, "simulations");
  if (plan.stop.maxSeconds > 0) {
    MSGTXT(1, "or");
    MSGDBL(1, plan.stop.maxSeconds);
    MSGTXT(1, "CPUsec");
  }
  if (plan.stop.variation > 0) {
    MSGTXT(1, "or if CoV <");
    MSGDBL(1, plan.stop.variation);
  }
  if (plan.importance && plan.sensitivities > 0)
    line("Simulating importance factors and", plan.sensitivities, "sensitivity values");
  else if (plan.importance)
    line("Simulating importance factors");
  else if (plan.sensitivities > 0)
    line("Simulating", plan.sensitivities, "sensitivity values");
  MSGUSE(Level::Information);
}

}  // namespace

void Simulation::tellObservation(RunHistory&, int) const {}

void Simulation::tellProgress(int made, int) {
  fill("$$$$$$$$ simulations completed.", made);
  MSGUSE(Level::Information);
}

PrintLevel historyLevel(const Analysis& analysis) {
  return analysis.history.on() ? systemSearch(analysis).printLevel : PrintLevel::None;
}

void tellNumbers(RunHistory& history, std::string line, Numbers values) {
  constexpr std::size_t perLine = 3;
  const std::string indent(line.size(), ' ');
  for (std::size_t i = 0; i < values.size(); ++i) {
    line += exponentField(values[i], 16, 9);
    if (i % perLine != perLine - 1 && i + 1 != values.size()) continue;
    history.WRHIST(line);
    line = indent;
  }
}

void tellStart(Analysis& analysis, std::string_view routine) {
  if (historyLevel(analysis) == PrintLevel::None) return;
  analysis.history.WRHIST("START OF *" + std::string(routine) + '*');
}

void tellExit(Analysis& analysis, std::string_view routine, Status status) {
  if (historyLevel(analysis) == PrintLevel::None) return;
  analysis.history.WRHIST("EXIT FROM *" + std::string(routine) + "* WITH INFO" +
                          integerField(static_cast<int>(status), 7));
}

Status runSimulation(Analysis& analysis, Simulation& simulation, const SimulationPlan& plan,
                     int& done) {
  const bool tells = historyLevel(analysis) != PrintLevel::None;
  SIMHDR(plan);
  done = plan.done;
  const int wanted = std::min(plan.stop.maxSamples, std::numeric_limits<int>::max() - plan.done);
  const int quarter = std::max(wanted / 4, 1);
  int untilProgress = quarter;
  TimeLimit time(plan.stop.maxSeconds);
  for (int made = 1; made <= wanted; ++made) {
    if (const Status status = simulation.simulate(); status != Status::Ok) return status;
    ++done;
    if (tells) simulation.tellObservation(analysis.history, done);
    if (--untilProgress == 0) {
      untilProgress = quarter;
      simulation.tellProgress(made, wanted);
    }
    if (plan.stop.variation > 0) {
      // Values that are all alike don't tell yet how they vary.
      const double variation = simulation.variation().value_or(0);
      if (variation > 0 && variation <= plan.stop.variation) {
        line("Desired coefficient of variation has been reached");
        break;
      }
    }
    if (time.isOver()) {
      line("CPU time limit exceeded");
      break;
    }
  }
  return Status::Ok;
}

void reportRun(int before, int done, FunctionRef<void()> tell) {
  line(" ");
  if (done == 0) {
    line("No simulations were done.");
  } else {
    if (done == before) line("No new simulations were done.");
    tell();
  }
  say(Level::Information, " ");
}

Status refuseStoredRun() {
  return refuseNow("Cannot access selected results:", currentResult().name());
}

bool readNumbers(const StoredPart& part, const ResultItem<double>& item, std::size_t count,
                 std::vector<double>& values) {
  std::vector<double> stored = part.values(item);
  const bool areNumbers =
      std::ranges::all_of(stored, [](double value) { return std::isfinite(value); });
  if (stored.size() != count || !areNumbers) return false;
  values = std::move(stored);
  return true;
}

Status openStoredRun(Analysis& analysis, const PartKey& key, StoredPart& part, int& done) {
  part = currentResult(analysis.result.step()).part(key);
  const std::vector<int> seeds = part.values(item::randomSeeds);
  const int stored = part.value(item::simulations).value_or(0);
  RandomStream::State state;
  if (stored < 1 || seeds.size() != state.seeds.size()) return refuseStoredRun();
  std::ranges::transform(seeds, state.seeds.begin(),
                         [](int seed) { return static_cast<std::uint32_t>(seed); });
  state.held = part.value(item::randomHeld);
  if (state.held && !std::isfinite(*state.held)) return refuseStoredRun();
  analysis.random = RandomStream(state);
  done = stored;
  return Status::Ok;
}

void putRun(ResultPart& part, const RandomStream& random, int done) {
  const RandomStream::State state = random.state();
  std::array<int, std::tuple_size_v<RandomSeeds>> seeds;
  std::ranges::transform(state.seeds, seeds.begin(),
                         [](std::uint32_t seed) { return static_cast<int>(seed); });
  part.put(item::simulations, done);
  part.put(item::randomSeeds, seeds);
  part.put(item::randomHeld, state.held);
}

}  // namespace korvelt
