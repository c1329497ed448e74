#include "engine/simulation/directional.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "base/messages.h"
#include "engine/simulation/direction_search.h"
#include "engine/simulation/directional_results.h"
#include "engine/simulation/directions.h"

namespace korvelt {
namespace {

constexpr EstimateLabels labels{"Estimated Probability:        ", "Standard dev. of Probability: ",
                                "Coeff of Var. of Probability: ", "Estimated Reliability index:  "};

// One of the two events of a conditional probability, or the only one.
struct SimulatedEvent {
  SimulatedEvent(Analysis& analysis, SampledEvent event) : search(analysis, event) {}

  void begin() {
    sums.probability = 0;
    std::ranges::fill(sums.byParameters, 0);
    std::ranges::fill(sums.byMeans, 0);
  }

  DirectionSearch search;
  RaySums sums;  // of the present simulation
  DirectionalEstimate found;
};

class DirectionalSimulation : public Simulation {
 public:
  explicit DirectionalSimulation(Analysis& analysis)
      : analysis_(analysis),
        isConditioned_(analysis.model.conditioned()),
        coordinates_(analysis.system().problem().vSize),
        directions_(analysis.options.directionalSearch.directions, coordinates_),
        event_(analysis, SampledEvent::Analysed),
        condition_(analysis, SampledEvent::Condition) {
    for (SimulatedEvent* each : {&event_, &condition_}) {
      const std::size_t parameters = analysis.model.sensitivities.size();
      const std::size_t means = analysis.options.importanceFactors ? coordinates_ : 0;
      each->sums = {0, std::vector<double>(parameters), std::vector<double>(means)};
      each->found.byParameters = RunningSlopes(parameters);
      each->found.byMeans = RunningSlopes(means);
    }
  }

  Status DSGO(RunStart start, DirectionalResult& result) {
    int before = 0;
    Status status = prepare(start, before);
    if (status != Status::Ok) return status;
    int done = before;
    const SimulationPlan plan{"Directional simulation", before, analysis_.options.directional,
                              analysis_.options.importanceFactors,
                              static_cast<int>(analysis_.model.sensitivities.size())};
    status = runSimulation(*this, plan, done);
    if (status != Status::Ok && status != Status::Failed) return status;
    result.estimate = current();
    reportRun(before, done, [&] {
      countLine("Number of simulations:        ", done);
      estimateLines(labels, result.estimate);
    });
    if (done == 0) return status;
    const Status stored = store(result);
    return status != Status::Ok ? status : stored;
  }

  Status simulate() override {
    event_.begin();
    condition_.begin();
    directions_.draw(analysis_.random);
    int count = 0;
    const Status status = directions_.forEach([&](Numbers direction) {
      ++count;
      return DSONED(direction);
    });
    if (status != Status::Ok) return status;
    event_.found.add(event_.sums, count);
    if (isConditioned_) {
      condition_.found.add(condition_.sums, count);
      counted_ += condition_.found.values.back() > 0;
      together_.add(event_.found, condition_.found);
    } else {
      ++counted_;
    }
    return Status::Ok;
  }

  std::optional<double> variation() const override {
    const int fewest = directions_.areRandom() ? 10 : 2;
    const ProbabilityEstimate estimate = current();
    const bool varies = estimate.deviation && *estimate.deviation > 0;
    return counted_ < fewest || !varies ? std::nullopt : estimate.variation();
  }

 private:
  ProbabilityEstimate current() const {
    return isConditioned_ ? together_.ratio(event_.found, condition_.found)
                          : event_.found.estimate();
  }

  Status DSONED(Numbers direction) {
    if (!isConditioned_) return event_.search.DSDIRP(direction, event_.sums);
    const double before = condition_.sums.probability;
    const Status status = condition_.search.DSDIRP(direction, condition_.sums);
    if (status != Status::Ok || condition_.sums.probability <= before) return status;
    return event_.search.DSDIRP(direction, event_.sums);
  }

  Status prepare(RunStart start, int& before) {
    Status status = event_.search.initialise();
    if (status == Status::Ok && isConditioned_) status = condition_.search.initialise();
    if (status == Status::Ok && start == RunStart::Continued) {
      status = resume(isConditioned_ ? PartLevel::Intersection : PartLevel::None, event_, before);
      if (status == Status::Ok && isConditioned_) {
        status = resume(PartLevel::Condition, condition_, before);
      }
      if (status == Status::Ok) countStored();
    }
    return status;
  }

  Status resume(PartLevel level, SimulatedEvent& event, int& done) {
    const PartKey key{.type = PartType::DirectionalSimulation, .level = level};
    StoredPart part;
    if (const Status status = openStoredRun(analysis_, key, part, done); status != Status::Ok) {
      return status;
    }
    const std::vector<double> limits = part.values(item::searchLimits);
    const bool isGood = limits.size() == 2 && limits[0] > 0 && 0 <= limits[1] && limits[1] <= 1 &&
                        event.found.read(part, done);
    if (!isGood) return refuseStoredRun();
    event.search.limits = {std::min(limits[0], event.search.limits.radius), limits[1]};
    return Status::Ok;
  }

  // Both events have the same simulations, or the state would not have been read.
  void countStored() {
    const std::vector<double>& values = event_.found.values;
    counted_ = static_cast<int>(values.size());
    if (!isConditioned_) return;
    const std::vector<double>& conditions = condition_.found.values;
    counted_ = static_cast<int>(
        std::ranges::count_if(conditions, [](double probability) { return probability > 0; }));
    together_ = CommonVariation(values, conditions);
  }

  Status store(DirectionalResult& result) {
    const DirectionalStore store(analysis_);
    if (!isConditioned_) {
      return store.put(PartLevel::None, event_.found, event_.search.limits, result);
    }
    DirectionalResult part;
    Status status = store.put(PartLevel::Intersection, event_.found, event_.search.limits, part);
    if (status == Status::Ok) {
      status = store.put(PartLevel::Condition, condition_.found, condition_.search.limits, part);
    }
    if (status != Status::Ok) return status;
    return store.putConditional(event_.found, condition_.found, together_, result);
  }

  Analysis& analysis_;
  const bool isConditioned_;
  const std::size_t coordinates_;
  Directions directions_;
  SimulatedEvent event_, condition_;
  CommonVariation together_;
  int counted_ = 0;  // simulations in which the condition can happen at all
};

}  // namespace

Status DSPDRV(Analysis& analysis, RunStart start, DirectionalResult& result) {
  const Status status = DirectionalSimulation(analysis).DSGO(start, result);
  if (status != Status::Ok && status != Status::Interrupted) {
    say(2, {"Directional simulation aborted."});
  }
  return status;
}

}  // namespace korvelt
