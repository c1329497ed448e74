#include "engine/simulation/design_point_simulation.h"

#include <algorithm>
#include <cmath>

#include "base/messages.h"
#include "base/refusal.h"
#include "engine/simulation/adjusted_samples.h"
#include "engine/simulation/conditional_estimate.h"
#include "engine/system/cut_set.h"

namespace korvelt {
namespace {

constexpr EstimateLabels labels{
    "Estimated probability           :", "Standard dev. of Probability    :",
    "Coeff of Var. of Probability    :", "Estimated Reliability index     :"};

// Of one event.
class DesignPointSimulation : public Simulation {
 public:
  DesignPointSimulation(Analysis& analysis, SampledEvent event, PartLevel level)
      : analysis_(analysis),
        system_(analysis.system()),
        event_(event),
        key_{.type = PartType::DesignPointSimulation, .level = level},
        deviates_(system_.problem().vSize),
        sample_(deviates_) {}

  Status DPSGO(RunStart start, ProbabilityEstimate& estimate) {
    if (const Status status = findDesignPoint(); status != Status::Ok) return status;
    int before = 0;
    if (start == RunStart::Continued) {
      if (const Status status = resume(before); status != Status::Ok) return status;
    }
    ++runs_;
    isContinued_ = before > 0;
    int done = before;
    const int validBefore = valid_;
    const SimulationPlan plan{"Design point simulation", before, analysis_.options.designPoint};
    const Status status = runSimulation(analysis_, *this, plan, done);
    if (status != Status::Ok) return status;
    estimate = current();
    reportRun(before, done, [&] {
      countLine("Number of simulations           :", done);
      countLine("Number of function error returns:", done - valid_);
      countLine("Number of hits                  :", hits_);
      estimateLines(labels, estimate);
    });
    samples_.warn();
    if (done == 0) return Status::Ok;
    const Status stored = store(done, estimate);
    const bool allFailed = done > before && valid_ == validBefore;
    return allFailed ? Status::Failed : stored;
  }

  // A sample without a value is left out.
  Status simulate() override {
    for (double& each : deviates_) each = analysis_.random.RNDNOR();
    double logWeight;
    Status status = samples_.displace(designPoint_, deviates_, sample_, logWeight);
    if (status == Status::Ok) status = system_.evaluate(sample_, Report::Off);
    if (status == Status::Failed) return Status::Ok;
    if (status != Status::Ok) return status;
    ++valid_;
    if (happens() == happensAtOrigin_) return Status::Ok;
    const double weight = std::exp(logWeight);
    ++hits_;
    sum_ += weight;
    squares_ += weight * weight;
    return Status::Ok;
  }

  std::optional<double> variation() const override {
    constexpr int fewest = 10;
    const bool varies = hits_ < valid_;  // how rare the others are isn't known yet
    return hits_ < fewest || !varies ? std::nullopt : current().variation();
  }

  void tellProgress(int made, int) override {
    fill(isContinued_ ? "$$$$$$$$ new simulations completed." : "$$$$$$$$ simulations completed.",
         made);
    MSGUSE(Level::Information);
  }

 private:
  bool happens() const {
    return (event_ == SampledEvent::Condition ? system_.compoundEvent(2)
                                              : system_.analysedEvent()) <= 0;
  }

  // The samples count on the other side of the limit state than the origin: there they are rare.
  ProbabilityEstimate current() const {
    ProbabilityEstimate estimate = meanOf(valid_, sum_, squares_);
    if (happensAtOrigin_ && estimate.probability) *estimate.probability = 1 - *estimate.probability;
    return estimate;
  }

  Status findDesignPoint() {
    const CutSets& event =
        event_ == SampledEvent::Condition ? analysis_.model.conditioning : analysis_.model.analysed;
    SystemResult form;
    const Status status =
        FSGO(analysis_, event, {.importance = analysis_.options.importanceFactors}, nullptr, form);
    if (status != Status::Ok) return status;
    const auto& likeliest = std::ranges::max_element(
        form.cutSets, {}, [](const CutSetResult& cutSet) { return *cutSet.log(); });
    const CutSetLinearisation& first = likeliest->linearisation;
    if (first.originInside && first.planes.size() > 1)
      return refuseAt(Level::Usual,
                      "Design point simulation cannot be used with a large intersection.");
    designPoint_ = first.points[0].v;
    if (const auto log = form.log()) probabilityForm_ = std::exp(*log);
    if (analysis_.options.adjustedDesignPoint) {
      const Status prepared = samples_.initialise(system_);
      if (prepared != Status::Ok) return prepared;
    }
    const Status atOrigin = system_.evaluate(std::vector<double>(deviates_.size()));
    if (atOrigin == Status::Ok) happensAtOrigin_ = happens();
    return atOrigin;
  }

  Status resume(int& done) {
    StoredPart part;
    const Status status = openStoredRun(analysis_, key_, part, done);
    if (status != Status::Ok) return status;
    const std::vector<int> counts = part.values(item::simulationCounts);
    std::vector<double> sums;
    const bool isGood = counts.size() == 3 && readNumbers(part, item::simulationSums, 2, sums) &&
                        0 <= counts[0] && counts[0] <= counts[1] && counts[1] <= done &&
                        isRunCount(counts[2]) && sums[0] >= 0 && sums[1] >= 0;
    if (!isGood) return refuseStoredRun();
    hits_ = counts[0];
    valid_ = counts[1];
    runs_ = counts[2];
    sum_ = sums[0];
    squares_ = sums[1];
    return Status::Ok;
  }

  Status store(int done, const ProbabilityEstimate& estimate) {
    ResultPart part = analysis_.result.part(key_);
    part.put(item::probabilityForm, probabilityForm_);
    part.put(item::probability, estimate.storedProbability());
    part.put(item::betaDesignPoint, estimate.index().value_or(undefinedNumber));
    part.put(item::probabilityDeviation, estimate.storedDeviation());
    part.put(item::simulationSums, std::array{sum_, squares_});
    putRun(part, analysis_.random, done);
    part.put(item::simulationCounts, std::array{hits_, valid_, runs_});
    return part.finish();
  }

  Analysis& analysis_;
  Evaluator& system_;
  const SampledEvent event_;
  const PartKey key_;
  AdjustedSamples samples_;
  std::vector<double> designPoint_, deviates_, sample_;
  std::optional<double> probabilityForm_;
  bool happensAtOrigin_ = false, isContinued_ = false;
  int hits_ = 0, valid_ = 0, runs_ = 0;
  double sum_ = 0, squares_ = 0;  // of the weights of the hits
};

}  // namespace

Status DPPDRV(Analysis& analysis, RunStart start, ProbabilityEstimate& estimate) {
  return estimateEvent(
      analysis, {PartType::DesignPointSimulation, item::betaDesignPoint},
      [&](SampledEvent event, PartLevel level, ProbabilityEstimate& found) {
        return DesignPointSimulation(analysis, event, level).DPSGO(start, found);
      },
      estimate);
}

}  // namespace korvelt
