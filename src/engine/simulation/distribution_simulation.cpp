#include "engine/simulation/distribution_simulation.h"

#include <algorithm>
#include <cmath>

#include "base/messages.h"
#include "base/number_fields.h"
#include "engine/basis/work_space.h"
#include "engine/model/inputs.h"
#include "engine/simulation/latin_hypercube.h"
#include "engine/simulation/moment_sensitivities.h"

namespace korvelt {
namespace {

constexpr std::size_t valuesForScale = 10;

class DistributionSimulation : public Simulation {
 public:
  DistributionSimulation(Analysis& analysis, PartType type, std::string_view method, int samples)
      : analysis_(analysis),
        system_(analysis.system()),
        type_(type),
        method_(method),
        samples_(samples),
        analysed_(analysis.model),
        sensitivities_(analysis),
        v_(system_.problem().vSize),
        values_(analysed_.SIMNCO()) {}

  Status run(RunStart start) {
    int before = 0;
    std::vector<double> stored;
    if (start == RunStart::Continued) {
      if (const Status status = resume(stored, before); status != Status::Ok) return status;
    }
    const auto room = static_cast<std::int64_t>(stored.size() + values_.size() * wanted());
    if (const Status status = makeRoom(kept_, room, method_); status != Status::Ok) return status;
    std::ranges::copy(stored, kept_.begin());
    count_ = stored.size() / values_.size();
    hasScale_ = count_ >= valuesForScale;
    sensitivities_.findIncrements();

    int done = before;
    const SimulationPlan plan{
        .method = method_,
        .done = before,
        .stop = {std::max(samples_, 0), 0, 0},
        .sensitivities = static_cast<int>(analysis_.model.sensitivities.size())};
    const Status status = runSimulation(analysis_, *this, plan, done);
    if (status != Status::Ok && status != Status::Failed) return status;
    if (done == 0) {
      say(Level::Information, {" ", "No simulations were done."});
      return status;
    }
    const Status finished = MCDSTA(done);
    return status != Status::Ok ? status : finished;
  }

  void tellObservation(RunHistory& history, int number) const override {
    tellNumbers(history, " OBSERVATION" + integerField(number, 10) + "    X = ", values_);
    if (analysis_.model.conditioned()) tellNumbers(history, "  XC = ", std::array{condition_});
  }

  Status simulate() override {
    if (const Status status = draw(v_); status != Status::Ok) return status;
    if (const Status status = system_.evaluate(v_); status != Status::Ok) return status;
    analysed_.CSVECV(system_, values_, condition_);
    if (count_ == 0 && condition_ < 0) {
      for (std::size_t i = 0; i < values_.size(); ++i)
        if (values_[i] != undefinedNumber) sensitivities_.MCDSHS(i, values_[i], 1);
    }
    if (const Status status = sensitivities_.MCDSNS(values_, condition_); status != Status::Ok)
      return status;
    if (condition_ >= 0) return Status::Ok;
    std::ranges::copy(values_,
                      kept_.begin() + static_cast<std::ptrdiff_t>(count_ * values_.size()));
    if (++count_ >= valuesForScale && !hasScale_) findScale();
    return Status::Ok;
  }

 protected:
  virtual Status draw(std::span<double> v) = 0;
  RandomStream& random() { return analysis_.random; }
  int wantedSamples() const { return samples_; }

 private:
  std::size_t wanted() const { return static_cast<std::size_t>(std::max(samples_, 0)); }

  std::vector<double> valuesOf(std::size_t coordinate) const {
    std::vector<double> values;
    values.reserve(count_);
    for (std::size_t i = 0; i < count_; ++i)
      values.push_back(kept_[i * values_.size() + coordinate]);
    return values;
  }

  // The first values tell where the others will lie.
  void findScale() {
    hasScale_ = true;
    for (std::size_t i = 0; i < values_.size(); ++i) {
      const MomentEstimates moments = SMPMOM(valuesOf(i));
      if (!moments[1] || !(*moments[1] > 0)) continue;
      sensitivities_.MCDSHS(i, *moments[0], *moments[1]);
      if (historyLevel(analysis_) == PrintLevel::None) continue;
      analysis_.history.WRHIST("SHIFT = " + exponentField(*moments[0], 16, 9) +
                               "    SCALE = " + exponentField(*moments[1], 16, 9));
    }
  }

  Status resume(std::vector<double>& values, int& done) {
    StoredPart part;
    const Status status = openStoredRun(analysis_, {.type = type_}, part, done);
    if (status != Status::Ok) return status;
    values = part.values(item::simulationValues);
    const int count = part.value(item::conditionedSimulations).value_or(-1);
    const bool isWhole = count >= 0 && count <= done &&
                         values.size() == static_cast<std::size_t>(count) * values_.size() &&
                         std::ranges::none_of(values, [](double x) { return std::isnan(x); }) &&
                         sensitivities_.read(part);
    return isWhole ? Status::Ok : refuseStoredRun();
  }

  // The moments, told and stored.
  Status MCDSTA(int done) {
    std::vector<MomentEstimates> moments;
    for (std::size_t i = 0; i < values_.size(); ++i) moments.push_back(SMPMOM(valuesOf(i)));
    if (count_ > 0)
      report(done, moments);
    else
      say(Level::Note,
          {"The condition was met in none of " + std::to_string(done) + " simulations.",
           "Nothing is known of the distribution."});
    return analysis_.result.on() ? MCDSTO(done, moments) : Status::Ok;
  }

  void report(int done, const std::vector<MomentEstimates>& moments) const {
    constexpr int width = 12;
    line(" ");
    line("Number of simulations:        " + integerField(done, width));
    if (analysis_.model.conditioned())
      line("Number in conditioning event: " + integerField(static_cast<int>(count_), width));
    for (std::size_t i = 0; i < moments.size(); ++i) {
      if (moments.size() > 1) {
        const auto [variable, coordinate] = analysed_.coordinate(static_cast<int>(i));
        line(" ");
        line(analysis_.model.variables[variable].name + "-" +
             GTVKTX(analysis_.model, variable, coordinate + 1));
        line(" ");
      }
      constexpr std::string_view labels[] = {
          "Estimated Mean:               ", "Estimated Standard Deviation: ",
          "Estimated Skewness:           ", "Estimated Kurtosis:           "};
      for (std::size_t j = 0; j < moments[i].size(); ++j) {
        const std::optional<double>& value = moments[i][j];
        line(std::string(labels[j]) + (!value  ? "   Undefined"
                                       : j < 2 ? exponentField(*value, width, 5)
                                               : fixedField(*value, width, 3)));
      }
      MSGUSE(Level::Information);
    }
    say(Level::Information, " ");
  }

  Status MCDSTO(int done, const std::vector<MomentEstimates>& moments) {
    ResultPart part = analysis_.result.part({.type = type_});
    part.put(item::coordinates, static_cast<int>(values_.size()));
    const ResultItem<double>* const items[] = {&item::mean, &item::deviation, &item::skewness,
                                               &item::kurtosis};
    const ResultItem<double>* const slopes[] = {&item::sensitivityMean, &item::sensitivityDeviation,
                                                &item::sensitivitySkewness,
                                                &item::sensitivityKurtosis};
    for (std::size_t i = 0; i < std::size(items); ++i) {
      std::vector<double> values;
      for (const MomentEstimates& each : moments)
        values.push_back(each[i].value_or(undefinedNumber));
      part.put(*items[i], values);
    }
    putRun(part, random(), done);
    const std::size_t length = count_ * values_.size();
    part.put(item::simulationValues, Numbers(kept_.data(), length));
    part.put(item::conditionedSimulations, static_cast<int>(count_));
    std::vector<double> sorted(length);
    for (std::size_t i = 0; i < values_.size(); ++i) {
      std::vector<double> values = valuesOf(i);
      std::ranges::sort(values);
      for (std::size_t j = 0; j < count_; ++j) sorted[j * values_.size() + i] = values[j];
    }
    part.put(item::sortedSimulations, sorted);
    if (!analysis_.model.sensitivities.empty() && count_ > 0) {
      part.put(item::hasSensitivities, 1);
      for (std::size_t i = 0; i < std::size(slopes); ++i) {
        part.put(*slopes[i],
                 sensitivities_.MCDMOM(static_cast<int>(i), static_cast<int>(count_), moments));
      }
    }
    sensitivities_.put(part);
    return part.finish();
  }

  Analysis& analysis_;
  Evaluator& system_;
  const PartType type_;
  const std::string_view method_;
  const int samples_;
  AnalysedValues analysed_;
  MomentSensitivities sensitivities_;
  std::vector<double> v_, values_;
  double condition_ = 0;      // its limit state at the present sample
  std::vector<double> kept_;  // all values of a sample, then those of the next
  std::size_t count_ = 0;     // of the samples in there
  bool hasScale_ = false;
};

class MonteCarloDistribution : public DistributionSimulation {
 public:
  explicit MonteCarloDistribution(Analysis& analysis)
      : DistributionSimulation(analysis, PartType::MonteCarloDistribution, "Monte Carlo simulation",
                               analysis.options.monteCarloSamples) {}

 private:
  Status draw(std::span<double> v) override {
    for (double& each : v) each = random().RNDNOR();
    return Status::Ok;
  }
};

class LatinHypercubeDistribution : public DistributionSimulation {
 public:
  explicit LatinHypercubeDistribution(Analysis& analysis)
      : DistributionSimulation(analysis, PartType::LatinHypercube, "Latin Hypercube simulation",
                               analysis.options.latinHypercubeSamples),
        design_(wantedSamples(), analysis.system().problem().vSize) {}

  void tellProgress(int, int) override {}

 private:
  Status draw(std::span<double> v) override {
    if (next_ == 0) {
      if (const Status status = design_.LHSAMP(random()); status != Status::Ok) return status;
    }
    design_.sample(next_++, v);
    return Status::Ok;
  }

  LatinHypercube design_;
  int next_ = 0;
};

}  // namespace

Status MCDDRV(Analysis& analysis, RunStart start) {
  tellStart(analysis, "MCDGO");
  const Status status = MonteCarloDistribution(analysis).run(start);
  tellExit(analysis, "MCDGO", status);
  return status;
}

Status LHSDRV(Analysis& analysis, RunStart start) {
  tellStart(analysis, "LHSGO");
  const Status status = LatinHypercubeDistribution(analysis).run(start);
  tellExit(analysis, "LHSGO", status);
  return status;
}

}  // namespace korvelt
