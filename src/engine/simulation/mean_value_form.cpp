#include "engine/simulation/mean_value_form.h"

#include <algorithm>
#include <cmath>

#include "base/messages.h"
#include "base/number_fields.h"
#include "engine/simulation/run_frame.h"
#include "numerics/vectors.h"

namespace korvelt {
namespace {

constexpr double atOrigin = 1.053671212772351e-08;  // nearer fractiles count as 0
constexpr double noGradient = 1.1102230246251565e-16;

class MeanValueForm {
 public:
  explicit MeanValueForm(Analysis& analysis)
      : analysis_(analysis),
        options_(analysis.options.meanValue),
        system_(analysis.system()),
        tells_(historyLevel(analysis) != PrintLevel::None),
        u_(system_.problem().vSize) {}

  Status FDMGO() {
    if (options_.points < 1) {
      line("Illegal number of points:", options_.points);
      return Status::Failed;
    }
    line(" ");
    line("Starting Mean Value based FORM calculation");
    line(" ");
    line("Using", options_.points, "points from probability", options_.from, "to", options_.to);
    MSGUSE(Level::Information);
    if (const Status status = findDirections(); status != Status::Ok) return status;
    if (const Status status = findPoints(); status != Status::Ok) return status;
    if (std::ranges::adjacent_find(fractiles_, std::greater_equal()) != fractiles_.end()) {
      say(Level::Information, " ");
      say(Level::Warning,
          "Warning: The estimated distribution function is not increasing everywhere!");
    }
    return store();
  }

 private:
  struct Direction {
    double fractile = 0;  // where it was found
    std::vector<double> unit;
  };

  static Status fractileOf(double probability, double& fractile) {
    if (DISNIP(probability, fractile) == Status::Ok) return Status::Ok;
    fill("Illegal input probability: $$$$$G$$$$", probability);
    return Status::Failed;
  }

  Status valueAt(double& value) {
    const Status status = system_.evaluate(u_);
    if (status == Status::Ok) value = system_.analysedEvent();
    return status;
  }

  // The direction in which the value rises fastest, by one-way differences.
  Status FDMGRD(double fractile, double& value) {
    Direction& found = directions_.emplace_back(Direction{fractile, u_});
    if (const Status status = valueAt(value); status != Status::Ok) return status;
    const double step = analysis_.options.plain.differences.normal;
    for (std::size_t i = 0; i < u_.size(); ++i) {
      const double before = std::exchange(u_[i], u_[i] + step);
      double moved = 0;
      const Status status = valueAt(moved);
      u_[i] = before;
      if (status != Status::Ok) return status;
      found.unit[i] = (moved - value) / step;
    }
    const double length = DNRM2(found.unit);
    if (!(length > noGradient)) {
      line("Norm of gradient is zero");
      return Status::Failed;
    }
    DSCAL(1 / length, found.unit);
    if (tells_) {
      constexpr auto layout = RunHistory::Layout::Short;
      RunHistory& history = analysis_.history;
      history.WRHIST(" Limit state function " + exponentField(value, 12, 6));
      history.WRVECT(layout, "Evaluated at point in U-space:", u_);
      history.WRHIST(" Norm of gradient " + exponentField(length, 12, 6));
      history.WRVECT(layout, "Normalized gradient:", found.unit);
    }
    return Status::Ok;
  }

  Status findDirections() {
    Status status = FDMGRD(0, valueAtOrigin_);
    if (status != Status::Ok) return status;
    const auto [low, high] = std::minmax(options_.from, options_.to);
    status = fractileOf(low, first_);
    if (status == Status::Ok) status = fractileOf(high, last_);
    if (status != Status::Ok || options_.gradients == 1) return status;
    const std::vector<double> rising = directions_[0].unit;
    for (const double fractile : {first_, last_}) {
      if (std::abs(fractile - directions_.back().fractile) < atOrigin ||
          std::abs(fractile) < atOrigin)
        continue;
      std::ranges::transform(rising, u_.begin(), [=](double x) { return fractile * x; });
      double value;
      if (status = FDMGRD(fractile, value); status != Status::Ok) return status;
    }
    std::ranges::sort(directions_, {}, &Direction::fractile);
    return Status::Ok;
  }

  // The point at the distance |fractile|, in the direction between those that were found.
  void FDMINT(double fractile) {
    const auto above = std::ranges::lower_bound(directions_, fractile, {}, &Direction::fractile);
    if (above == directions_.begin() || above == directions_.end()) {
      u_ = above == directions_.end() ? directions_.back().unit : above->unit;
    } else {
      const Direction& below = *std::prev(above);
      const double part = (fractile - below.fractile) / (above->fractile - below.fractile);
      for (std::size_t i = 0; i < u_.size(); ++i)
        u_[i] = (1 - part) * below.unit[i] + part * above->unit[i];
    }
    const double length = DNRM2(u_);  // 0 only between opposite directions
    DSCAL(length > 0 ? fractile / length : 0, u_);
    if (tells_)
      analysis_.history.WRVECT(RunHistory::Layout::Short, "Interpolated point in U-space:", u_);
  }

  // A point without a value is left out.
  Status findPoints() {
    const int intervals = std::max(options_.points - 1, 1);
    for (int i = 0; i < options_.points; ++i) {
      const double fractile = first_ + i * (last_ - first_) / intervals;
      double value = valueAtOrigin_;
      if (std::abs(fractile) >= atOrigin) {
        FDMINT(fractile);
        const Status status = valueAt(value);
        if (status == Status::Interrupted) return status;
        if (status != Status::Ok) continue;
      }
      fractiles_.push_back(value);
      probabilities_.push_back(normalProbability(fractile));
    }
    return fractiles_.empty() ? Status::Failed : Status::Ok;
  }

  Status store() {
    ResultPart part = analysis_.result.part({.type = PartType::MeanValueForm});
    part.put(item::points, static_cast<int>(fractiles_.size()));
    part.put(item::fractiles, fractiles_);
    part.put(item::probabilities, probabilities_);
    return part.finish();
  }

  Analysis& analysis_;
  const AnalysisOptions::MeanValue& options_;
  Evaluator& system_;
  const bool tells_;  // into the run history
  std::vector<double> u_;
  double valueAtOrigin_ = 0, first_ = 0, last_ = 0;
  std::vector<Direction> directions_;  // by their fractiles
  std::vector<double> fractiles_, probabilities_;
};

}  // namespace

Status FDMDRV(Analysis& analysis) {
  tellStart(analysis, "FDMGO");
  const Status status = MeanValueForm(analysis).FDMGO();
  tellExit(analysis, "FDMGO", status);
  if (status == Status::Ok) {
    say(Level::Information, "Mean Value based FORM calculation completed");
  } else if (status != Status::Interrupted) {
    say(Level::Usual, "Mean Value based FORM calculation aborted");
  }
  return status;
}

}  // namespace korvelt
