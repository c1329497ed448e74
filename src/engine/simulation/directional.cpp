#include "engine/simulation/directional.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "base/messages.h"
#include "base/number_fields.h"
#include "engine/simulation/direction_search.h"
#include "engine/simulation/directional_results.h"
#include "engine/simulation/directions.h"

namespace korvelt {
namespace {

constexpr EstimateLabels labels{"Estimated Probability:        ", "Standard dev. of Probability: ",
                                "Coeff of Var. of Probability: ", "Estimated Reliability index:  "};

// The compound events that are simulated: of a conditional probability the intersection and the
// condition.
std::vector<int> simulatedEvents(const AnalysisModel& model) {
  return model.conditioned() ? std::vector{0, 2} : std::vector{0};
}

class DirectionalSimulation : public Simulation {
 public:
  explicit DirectionalSimulation(Analysis& analysis)
      : analysis_(analysis),
        isConditioned_(analysis.model.conditioned()),
        directions_(analysis.options.directionalSearch.directions,
                    analysis.system().problem().vSize),
        search_(analysis, simulatedEvents(analysis.model)),
        sums_(search_.limits.size()),
        found_(search_.limits.size()) {
    const std::size_t parameters = analysis.model.sensitivities.size();
    const std::size_t means =
        analysis.options.importanceFactors ? analysis.system().problem().vSize : 0;
    for (RaySums& each : sums_)
      each = {0, std::vector<double>(parameters), std::vector<double>(means)};
    for (DirectionalEstimate& each : found_) {
      each.byParameters = RunningSlopes(parameters);
      each.byMeans = RunningSlopes(means);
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
    status = runSimulation(analysis_, *this, plan, done);
    if (status != Status::Ok && status != Status::Failed) return status;
    result.estimate = current();
    if (historyLevel(analysis_) >= PrintLevel::Medium) tellSummary(result.estimate);
    reportRun(before, done, [&] {
      countLine("Number of simulations:        ", done);
      estimateLines(labels, result.estimate);
    });
    if (done == 0) return status;
    const Status stored = store(result);
    return status != Status::Ok ? status : stored;
  }

  Status simulate() override {
    for (RaySums& each : sums_) {
      each.probability = 0;
      std::ranges::fill(each.byParameters, 0);
      std::ranges::fill(each.byMeans, 0);
    }
    directions_.draw(analysis_.random);
    int rays = 0;
    const Status status = directions_.forEach([&](Numbers direction) {
      rays += 2;
      return search_.DSDIRP(direction, sums_);
    });
    if (status != Status::Ok) return status;
    if (!search_.hasDerivatives()) dropSlopes();
    for (std::size_t i = 0; i < found_.size(); ++i) found_[i].add(sums_[i], rays);
    counted_ += found_.back().values.back() > 0 || !isConditioned_;
    if (isConditioned_) together_.add(found_[0], found_[1]);
    return Status::Ok;
  }

  void tellObservation(RunHistory& history, int number) const override {
    const auto value = [this](std::size_t i) {
      return exponentField(found_[i].values.back(), 12, 6);
    };
    const std::string title = "Observation " + integerField(number, 6) + ": ";
    history.WRHIST(isConditioned_ ? title + "Inters: " + value(0) + "  Cond: " + value(1)
                                  : title + value(0));
  }

  std::optional<double> variation() const override {
    constexpr int fewest = 20;
    return counted_ < fewest ? std::nullopt : current().variation();
  }

 private:
  void dropSlopes() {
    if (found_[0].byParameters.mean.empty() && found_[0].byMeans.mean.empty()) return;
    for (DirectionalEstimate& each : found_) each.byParameters = each.byMeans = RunningSlopes();
    say(Level::Note, {"There are no sensitivities and no importance factors: a limit state",
                      "goes through the medians, or has no derivatives where it is 0."});
  }

  ProbabilityEstimate current() const {
    return isConditioned_ ? together_.ratio(found_[0], found_[1]) : found_[0].estimate();
  }

  // What has been found in the end; variances are those of one simulation.
  void tellSummary(const ProbabilityEstimate& estimate) {
    RunHistory& history = analysis_.history;
    const int count = static_cast<int>(found_[0].values.size());
    const auto tell = [&](std::string_view what, const ProbabilityEstimate& of) {
      const double deviation = of.deviation.value_or(0);
      history.WRHIST(integerField(count, 10) + std::string(what) +
                     exponentField(of.probability.value_or(undefinedNumber), 12, 5) +
                     "  VAR = " + exponentField(deviation * deviation * count, 12, 6));
    };
    tell(" Intersection:  AVR = ", found_[0].estimate());
    if (isConditioned_) tell(" Condition:     AVR = ", found_[1].estimate());
    tell(" Result:        AVR = ", estimate);
    for (std::size_t i = 0; i < found_.size(); ++i) {
      const std::string event = !isConditioned_ ? "" : i == 0 ? "Intersection: " : "Condition: ";
      found_[i].byParameters.tell(history, event + "Simulated sensitivity:", count);
      found_[i].byMeans.tell(history, event + "Simulated d( Prob )/d( Mu ):", count);
    }
  }

  Status prepare(RunStart start, int& before) {
    Status status = search_.initialise();
    if (status != Status::Ok || start == RunStart::Fresh) return status;
    for (std::size_t i = 0; i < found_.size() && status == Status::Ok; ++i)
      status = resume(i, before);
    if (status == Status::Ok) countStored();
    return status;
  }

  PartLevel levelOf(std::size_t event) const {
    return !isConditioned_ ? PartLevel::None
           : event == 0    ? PartLevel::Intersection
                           : PartLevel::Condition;
  }

  Status resume(std::size_t event, int& done) {
    const PartKey key{.type = PartType::DirectionalSimulation, .level = levelOf(event)};
    StoredPart part;
    if (const Status status = openStoredRun(analysis_, key, part, done); status != Status::Ok)
      return status;
    const std::vector<double> stored = part.values(item::searchLimits);
    const bool isGood = stored.size() == 2 && stored[0] > 0 && 0 <= stored[1] && stored[1] <= 1 &&
                        found_[event].read(part, done);
    if (!isGood) return refuseStoredRun();
    DirectionSearch::Limits& limits = search_.limits[event];
    limits = {std::min(stored[0], limits.radius), stored[1]};
    return Status::Ok;
  }

  // Both events have the same simulations, or the state would not have been read.
  void countStored() {
    const std::vector<double>& values = found_[0].values;
    counted_ = static_cast<int>(values.size());
    if (!isConditioned_) return;
    const std::vector<double>& conditions = found_[1].values;
    counted_ = static_cast<int>(
        std::ranges::count_if(conditions, [](double probability) { return probability > 0; }));
    together_ = CommonVariation(values, conditions);
  }

  Status store(DirectionalResult& result) {
    const DirectionalStore store(analysis_);
    for (std::size_t i = 0; i < found_.size(); ++i) {
      const Status status = store.put(levelOf(i), found_[i], search_.limits[i], result);
      if (status != Status::Ok) return status;
    }
    return isConditioned_ ? store.putConditional(found_[0], found_[1], together_, result)
                          : Status::Ok;
  }

  Analysis& analysis_;
  const bool isConditioned_;
  Directions directions_;
  DirectionSearch search_;
  // Of each simulated event: the present simulation, and all of them.
  std::vector<RaySums> sums_;
  std::vector<DirectionalEstimate> found_;
  CommonVariation together_;
  int counted_ = 0;  // simulations in which the condition can happen at all
};

}  // namespace

Status DSPDRV(Analysis& analysis, RunStart start, DirectionalResult& result) {
  const Status status = DirectionalSimulation(analysis).DSGO(start, result);
  if (status != Status::Ok && status != Status::Interrupted)
    say(Level::Warning, "Directional simulation aborted.");
  return status;
}

}  // namespace korvelt
