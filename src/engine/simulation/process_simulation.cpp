#include "engine/simulation/process_simulation.h"

#include <algorithm>
#include <cmath>

#include "base/messages.h"
#include "base/number_fields.h"
#include "base/numbers.h"
#include "engine/basis/work_space.h"
#include "engine/simulation/time_series.h"

namespace korvelt {
namespace {

using Moments = std::array<std::optional<double>, 4>;  // mean, deviation, skewness, kurtosis

// Sums over all courses at one time point of one coordinate, of y = x - shift: their powers, and of
// derivatives of x times powers.
struct PowerSums {
  std::array<double, 4> powers{};
  std::array<double, 4> slopes{};
};

// Moments with the divisor n; the kurtosis is 3 for normal values.
Moments momentsOf(const std::array<double, 4>& powers, int n, double shift) {
  const double a = powers[0] / n, b = powers[1] / n, c = powers[2] / n, d = powers[3] / n;
  Moments moments;
  moments[0] = shift + a;
  const double variance = std::max(0.0, b - a * a);
  const double deviation = std::sqrt(variance);
  moments[1] = deviation;
  if (deviation == 0) return moments;
  moments[2] = (c - a * (3 * b - 2 * a * a)) / (variance * deviation);
  moments[3] = (d - a * (4 * c - a * (6 * b - 3 * a * a))) / (variance * variance);
  return moments;
}

// How these moments move when each x moves by its derivative.
Moments slopesOf(const PowerSums& sums, int n, const Moments& moments) {
  const auto& [s0, s1, s2, s3] = sums.slopes;
  const double a = sums.powers[0] / n;
  Moments slopes;
  const double mean = s0 / n;
  slopes[0] = mean;
  const double deviation = *moments[1];
  if (deviation == 0) return slopes;
  const double skewness = *moments[2], kurtosis = *moments[3];
  const double ofDeviation = (s1 - a * s0) / (n * deviation);
  slopes[1] = ofDeviation;
  const double second = (s2 - a * (2 * s1 - a * s0)) / n;
  const double third = (s3 - a * (3 * s2 - a * (3 * s1 - a * s0))) / n;
  slopes[2] =
      3 * (second / std::pow(deviation, 3) - mean / deviation - skewness * ofDeviation / deviation);
  slopes[3] = 4 * (third / std::pow(deviation, 4) - skewness * mean / deviation -
                   kurtosis * ofDeviation / deviation);
  return slopes;
}

class ProcessSimulation final : public Simulation {
 public:
  explicit ProcessSimulation(Analysis& analysis)
      : analysis_(analysis),
        system_(analysis.system()),
        parameters_(analysis.model.sensitivities),
        series_(analysis) {}

  Status run(RunStart start) {
    Status status = series_.initialise();
    if (status != Status::Ok) return status;
    const auto positions = static_cast<std::int64_t>(series_.points() * series_.coordinates());
    const auto blocks = static_cast<std::int64_t>(parameters_.size());
    constexpr std::string_view label = "values of the process";
    status = makeRoom(times_, static_cast<std::int64_t>(series_.points()), label);
    for (std::vector<double>* each : {&values_, &shift_})
      if (status == Status::Ok) status = makeRoom(*each, positions, label);
    if (status == Status::Ok) status = makeRoom(changes_, positions * blocks, label);
    for (std::size_t i = 0; i < 4; ++i) {
      if (status == Status::Ok) status = makeRoom(powers_[i], positions, label);
      if (status == Status::Ok) status = makeRoom(slopes_[i], positions * blocks, label);
    }
    if (status != Status::Ok) return status;

    int before = 0;
    if (start == RunStart::Continued) {
      if (status = resume(before); status != Status::Ok) return status;
    }
    count_ = before;
    findIncrements();
    int done = before;
    status = runSimulation(analysis_, *this,
                           {.method = "Discrete Process simulation",
                            .done = before,
                            .stop = {std::max(analysis_.options.monteCarloSamples, 0), 0, 0},
                            .sensitivities = static_cast<int>(parameters_.size())},
                           done);
    if (status != Status::Ok && status != Status::Failed) return status;
    if (done == 0) {
      say(Level::Information, {" ", "No simulations were done."});
      return status;
    }
    const Status finished = DPCRES();
    return status != Status::Ok ? status : finished;
  }

  // A course counts only with all that is made of it.
  Status simulate() override {
    const RandomStream before = analysis_.random;
    Status status = series_.DPTSIM(analysis_.random, times_, values_);
    if (status != Status::Ok) return status;
    if (count_ == 0) shift_ = values_;
    for (std::size_t i = 0; i < parameters_.size(); ++i) {
      if (increments_[i] == 0) continue;
      status = findChange(i, before);
      if (status != Status::Ok) return status;
    }
    addCourse();
    ++count_;
    return Status::Ok;
  }

  // At the first point of time.
  void tellObservation(RunHistory& history, int number) const override {
    tellNumbers(history, " OBSERVATION" + integerField(number, 10) + "    X = ",
                std::span(values_).first(series_.coordinates()));
  }

  void tellProgress(int made, int) override {
    fill("$$$$$$$$ time series simulations completed.", made);
    MSGUSE(Level::Information);
  }

 private:
  // One that cannot be moved has no derivatives.
  void findIncrements() {
    for (const SensitivityParameter& each : parameters_) {
      double step = 0;
      if (system_.increment(each.place, step) != Status::Ok) step = 0;
      increments_.push_back(step);
    }
  }

  // The same course with a parameter moved: how much its values change for each unit.
  Status findChange(std::size_t parameter, RandomStream random) {
    const InputPlace place = parameters_[parameter].place;
    const double step = increments_[parameter];
    const ShiftedInput shifted(system_, place, system_.input(place) + step);
    if (shifted.status() != Status::Ok) return shifted.status();
    const std::span<double> moved =
        std::span(changes_).subspan(parameter * values_.size(), values_.size());
    movedTimes_.resize(times_.size());
    const Status status = series_.DPTSIM(random, movedTimes_, moved);
    for (std::size_t i = 0; i < moved.size(); ++i) moved[i] = (moved[i] - values_[i]) / step;
    return status;
  }

  void addCourse() {
    const std::size_t positions = values_.size();
    for (std::size_t i = 0; i < positions; ++i) {
      const double y = values_[i] - shift_[i];
      double power = 1;
      for (std::size_t k = 0; k < 4; ++k) {
        for (std::size_t place = i; place < changes_.size(); place += positions)
          slopes_[k][place] += power * changes_[place];
        power *= y;
        powers_[k][i] += power;
      }
    }
  }

  Status resume(int& done) {
    StoredPart part;
    const Status status =
        openStoredRun(analysis_, {.type = PartType::ProcessDistribution}, part, done);
    if (status != Status::Ok) return status;
    const auto read = [&part](const ResultItem<double>& item, std::vector<double>& values) {
      return readNumbers(part, item, values.size(), values);
    };
    bool isWhole = read(item::processTimes, times_) && read(item::processShift, shift_);
    for (std::size_t i = 0; i < 4; ++i) {
      isWhole = isWhole && read(item::processPowers[i], powers_[i]) &&
                read(item::processSums[i], slopes_[i]);
    }
    return isWhole ? Status::Ok : refuseStoredRun();
  }

  // The moments, told and stored.
  Status DPCRES() {
    const std::size_t positions = values_.size();
    std::array<std::vector<double>, 4> moments, slopes;
    for (std::size_t k = 0; k < 4; ++k) {
      moments[k].assign(positions, undefinedNumber);
      slopes[k].assign(positions * parameters_.size(), undefinedNumber);
    }
    for (std::size_t i = 0; i < positions; ++i) {
      PowerSums sums;
      for (std::size_t k = 0; k < 4; ++k) sums.powers[k] = powers_[k][i];
      const Moments found = momentsOf(sums.powers, count_, shift_[i]);
      for (std::size_t k = 0; k < 4; ++k) moments[k][i] = found[k].value_or(undefinedNumber);
      for (std::size_t j = 0; j < parameters_.size(); ++j) {
        if (increments_[j] == 0) continue;
        const std::size_t place = j * positions + i;
        for (std::size_t k = 0; k < 4; ++k) sums.slopes[k] = slopes_[k][place];
        const Moments by = slopesOf(sums, count_, found);
        for (std::size_t k = 0; k < 4; ++k) slopes[k][place] = by[k].value_or(undefinedNumber);
      }
    }
    report(moments);
    return analysis_.result.on() ? DPCSTO(moments, slopes) : Status::Ok;
  }

  void report(const std::array<std::vector<double>, 4>& moments) const {
    constexpr int width = 12;
    constexpr std::string_view names[] = {"Means", "Standard Deviations", "Skewnesses", "Kurtoses"};
    line(" ");
    line("Number of simulations:         " + integerField(count_, width));
    for (std::size_t k = 0; k < 4; ++k) {
      for (std::size_t point = 0; point < times_.size(); ++point) {
        line("Estimated " + std::string(names[k]) + " at time " + asText(times_[point]) + ":");
        std::string row;
        for (std::size_t i = 0; i < series_.coordinates(); ++i) {
          const double value = moments[k][point * series_.coordinates() + i];
          if (i % 3 == 0) row.assign(32, ' ');
          row += value == undefinedNumber ? "Undefined   "
                 : k < 2                  ? exponentField(value, width, 5)
                                          : fixedField(value, width, 3);
          row += "  ";
          if (i % 3 == 2 || i + 1 == series_.coordinates()) line(row);
        }
        MSGUSE(Level::Information);
      }
    }
  }

  Status DPCSTO(const std::array<std::vector<double>, 4>& moments,
                const std::array<std::vector<double>, 4>& slopes) {
    const ResultItem<double>* const items[] = {&item::mean, &item::deviation, &item::skewness,
                                               &item::kurtosis};
    const ResultItem<double>* const slopeItems[] = {
        &item::sensitivityMean, &item::sensitivityDeviation, &item::sensitivitySkewness,
        &item::sensitivityKurtosis};
    ResultPart part = analysis_.result.part({.type = PartType::ProcessDistribution});
    part.put(item::topVariable, analysis_.model.analysedVariable + 1);
    for (std::size_t k = 0; k < 4; ++k) part.put(*items[k], moments[k]);
    putRun(part, analysis_.random, count_);
    if (!parameters_.empty()) part.put(item::hasSensitivities, 1);
    part.put(item::processTimes, times_);
    part.put(item::processShift, shift_);
    for (std::size_t k = 0; k < 4; ++k) {
      part.put(*slopeItems[k], slopes[k]);
      part.put(item::processPowers[k], powers_[k]);
      part.put(item::processSums[k], slopes_[k]);
    }
    return part.finish();
  }

  Analysis& analysis_;
  Evaluator& system_;
  const std::vector<SensitivityParameter>& parameters_;
  TimeSeries series_;
  std::vector<double> increments_;      // 0: it has no derivatives
  std::vector<double> times_, values_;  // of the last course
  // How these values move with each parameter, one after the other.
  std::vector<double> changes_, movedTimes_;
  // Values are taken from those of the first course, so that sums keep their digits.
  std::vector<double> shift_;
  std::array<std::vector<double>, 4> powers_, slopes_;
  int count_ = 0;
};

}  // namespace

Status DPCDRV(Analysis& analysis, RunStart start) {
  tellStart(analysis, "DPCGO");
  const Status status = ProcessSimulation(analysis).run(start);
  tellExit(analysis, "DPCGO", status);
  return status;
}

}  // namespace korvelt
