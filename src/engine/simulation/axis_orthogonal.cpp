#include "engine/simulation/axis_orthogonal.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "base/interrupt.h"
#include "base/messages.h"
#include "base/refusal.h"
#include "engine/form/orthonormal_basis.h"
#include "engine/simulation/conditional_estimate.h"
#include "engine/simulation/line_search.h"
#include "engine/system/plane_probability.h"
#include "numerics/constants.h"
#include "numerics/vectors.h"

namespace korvelt {
namespace {

constexpr EstimateLabels correctionLabels{"Estimated Correction :        ",
                                          "Standard dev. of Correction:  ",
                                          "Coeff of Var. of Correction:  ",
                                          {}};
constexpr EstimateLabels labels{"Estimated Probability:        ", "Standard dev. of Probability: ",
                                "Coeff of Var. of Probability: ", "Estimated Reliability index:  "};

// The probability between two places on an axis of standard normal space.
double between(const LineInterval& interval) {
  if (interval.to <= interval.from) return 0;
  const double from = std::exp(DISLNP(-interval.from)), to = std::exp(DISLNP(-interval.to));
  return std::max(from - to, 0.0);
}

EventSearch::Thoroughness thoroughness(const AnalysisOptions::AxisOrthogonal& options) {
  constexpr int fast = 1, safe = 4;
  const double step = options.search == fast   ? infinity
                      : options.search == safe ? options.firstIncrement / 5
                                               : options.firstIncrement;
  return {step, options.toleranceX};
}

std::vector<int> singleEvents(const CutSets::CutSet& intersection) {
  std::vector<int> events;
  for (const CutSets::Member& member : intersection.members) events.push_back(member.event);
  return events;
}

EventOnLine onLine(const CutSets::CutSet& intersection) {
  return {[&members = intersection.members](std::span<const OnStretch> singles) {
            OnStretch all = OnStretch::Yes;
            for (std::size_t i = 0; i < members.size(); ++i) {
              const bool isComplement = members[i].role == CutSets::Role::Complement;
              all = std::max(all, isComplement ? opposite(singles[i]) : singles[i]);
            }
            return all;
          },
          {}};
}

// Of one event.
class AxisOrthogonalSimulation : public Simulation {
 public:
  AxisOrthogonalSimulation(Analysis& analysis, SampledEvent event, PartLevel level)
      : analysis_(analysis),
        system_(analysis.system()),
        options_(analysis.options.axisOrthogonalSearch),
        isConditioned_(options_.density == 2),
        event_(event == SampledEvent::Condition ? analysis.model.conditioning
                                                : analysis.model.analysed),
        key_{.type = PartType::AxisOrthogonalSimulation, .level = level},
        search_(analysis, singleEvents(event_.sets[0]), thoroughness(options_)),
        onLine_(onLine(event_.sets[0])),
        base_(system_.problem().vSize) {}

  Status AOSGO(RunStart start, ProbabilityEstimate& estimate) {
    if (const Status status = linearise(); status != Status::Ok) return status;
    int before = 0;
    if (start == RunStart::Continued) {
      if (const Status status = resume(before); status != Status::Ok) return status;
    }
    int done = before;
    SimulationPlan plan{"Axis orthogonal simulation", before, analysis_.options.axisOrthogonal};
    if (base_.size() == 1) plan.stop.maxSamples = std::min(plan.stop.maxSamples, 1);  // one line
    const Status status = runSimulation(analysis_, *this, plan, done);
    if (status != Status::Ok && status != Status::Failed) return status;
    const ProbabilityEstimate correction = meanOf(done, sum_, squares_);
    estimate = correct(correction);
    reportRun(before, done, [&] {
      countLine("Number of simulations:        ", done);
      estimateLines(correctionLabels, correction);
      estimateLines(labels, estimate);
    });
    if (done == 0) return status;
    const Status stored = store(done, correction, estimate);
    return status != Status::Ok ? status : stored;
  }

  Status simulate() override {
    const double weight = isConditioned_ ? AOHPSP() : AOSMPT();
    const double expected = between(YLINIS());
    // Beyond this limit lies next to nothing of the probability, nor of what is left to 1, and
    // nothing is searched.
    const double linear = isConditioned_ ? expected : probabilityForm_;
    const double least = std::min(linear, 1 - linear);
    const double limit =
        -DISLNI(std::log(std::max(options_.factor * least, std::numeric_limits<double>::min())));
    const Status status = search_.search(base_, axis_, limit, {&onLine_, 1});
    if (status != Status::Ok) return status;
    double found = 0;
    for (const LineInterval& each : onLine_.intervals) found += between(each);
    const double value = !isConditioned_ ? weight * (found - expected)
                         : expected > 0  ? weight * found / expected
                                         : 0;
    values_.push_back(value);
    sum_ += value;
    squares_ += value * value;
    return Status::Ok;
  }

  std::optional<double> variation() const override {
    constexpr std::size_t fewest = 10;
    if (values_.size() < fewest) return std::nullopt;
    return meanOf(static_cast<double>(values_.size()), sum_, squares_).variation();
  }

 private:
  Status refuseUseWith(std::string_view what) const {
    return refuseAt(Level::Usual, "Axis Orthogonal simulation cannot be used with", what);
  }

  Status linearise() {
    SystemResult form;
    const Status status =
        FSGO(analysis_, event_, {.importance = analysis_.options.importanceFactors}, nullptr, form);
    if (status != Status::Ok) return status;
    if (event_.sets.size() > 1) return refuseUseWith("bounds of a union.");
    cutSet_ = form.cutSets[0].linearisation;
    if (cutSet_.originInside && cutSet_.planes.size() > 1)
      return refuseUseWith("a large intersection.");
    if (cutSet_.equalities > 0) return refuseUseWith("an equality event.");
    const auto active = static_cast<std::size_t>(std::max(cutSet_.active, 1));
    if (isConditioned_) cutSet_.planes.resize(std::min(active, cutSet_.planes.size()));
    const std::optional<double> log = YMNORE(cutSet_, PlaneBetas::Form);
    if (XSSTOP()) return Status::Interrupted;
    if (!log) return refuseUseWith("an impossible event.");
    probabilityForm_ = std::exp(*log);
    return findAxis(std::min(active, cutSet_.planes.size()));
  }

  // The axis leads from the origin through the planes that meet at the design point.
  Status findAxis(std::size_t active) {
    axis_.assign(base_.size(), 0);
    const int n = static_cast<int>(base_.size());
    Matrix given(n, isConditioned_ ? static_cast<int>(active) : 1);
    for (std::size_t i = 0; i < active; ++i) {
      DAXPY(-1, cutSet_.planes[i].normal, axis_);
      for (int j = 0; isConditioned_ && j < n; ++j)
        given(j, static_cast<int>(i)) = -cutSet_.planes[i].normal[j];
    }
    if (cutSet_.planes.empty()) axis_[0] = 1;  // the event is certain, whichever way
    const double length = DNRM2(axis_);
    if (!(length > 0)) return refuseUseWith("planes that face each other.");
    DSCAL(1 / length, axis_);
    for (int j = 0; !isConditioned_ && j < n; ++j) given(j, 0) = axis_[j];
    const std::optional<Matrix> basis = YORTHN(given);
    if (!basis) return refuseUseWith("planes that depend on one another.");
    for (int i = 0; i < n; ++i) {
      std::vector<double>& direction = basis_.emplace_back();
      for (int j = 0; j < n; ++j) direction.push_back((*basis)(j, i));
      // Into the failure domain, as the planes are taken.
      const bool isOfPlane = isConditioned_ && static_cast<std::size_t>(i) < active;
      if (isOfPlane && DDOT(direction, cutSet_.planes[i].normal) > 0) DSCAL(-1, direction);
    }
    return Status::Ok;
  }

  double uniform() {
    constexpr double insteadOfZero = 1.1641532182693481e-10;  // 2^-33
    return std::max(analysis_.random.RNDUNI(), insteadOfZero);
  }
  double deviate() { return DISLNI(std::log(uniform())); }

  // A line parallel to the axis, around the design point. Returns the ratio of the densities.
  double AOSMPT() {
    std::ranges::fill(base_, 0);
    const std::vector<double>& designPoint = cutSet_.points[0].v;
    double logWeight = 0;
    for (std::size_t i = 1; i < basis_.size(); ++i) {
      const double centre = DDOT(basis_[i], designPoint), y = deviate() + centre;
      logWeight -= centre * (2 * y - centre) / 2;
      DAXPY(y, basis_[i], base_);
    }
    return std::exp(logWeight);
  }

  // A line through a point behind all planes, which are taken one after the other. Returns how
  // likely such a point is, relative to the probability behind the planes.
  double AOHPSP() {
    std::ranges::fill(base_, 0);
    double logWeight = -std::log(probabilityForm_);
    for (std::size_t i = 0; i < basis_.size(); ++i) {
      double y;
      if (i < cutSet_.planes.size()) {
        const ConstraintPlane& plane = cutSet_.planes[i];
        const double nearest =
            (plane.betaForm + DDOT(plane.normal, base_)) / -DDOT(plane.normal, basis_[i]);
        const double logBehind = DISLNP(-nearest);
        y = -DISLNI(std::log(uniform()) + logBehind);
        logWeight += logBehind;
      } else {
        y = deviate();
      }
      DAXPY(y, basis_[i], base_);
    }
    DAXPY(-DDOT(base_, axis_), axis_, base_);
    return std::exp(logWeight);
  }

  // Where the line lies behind all planes.
  LineInterval YLINIS() const {
    constexpr double beyond = 40;
    LineInterval interval{-beyond, beyond};
    for (const ConstraintPlane& plane : cutSet_.planes) {
      const double slope = DDOT(plane.normal, axis_);
      const double value = plane.betaForm + DDOT(plane.normal, base_);
      if (slope < 0)
        interval.from = std::max(interval.from, -value / slope);
      else if (slope > 0)
        interval.to = std::min(interval.to, -value / slope);
      else if (value >= 0)
        return {};
    }
    return interval;
  }

  ProbabilityEstimate correct(const ProbabilityEstimate& correction) const {
    ProbabilityEstimate result = correction;
    const FormCorrection ofForm{probabilityForm_, !isConditioned_, event_.complement};
    if (result.probability) result.probability = ofForm.correctedProbability(*result.probability);
    if (result.deviation && isConditioned_) *result.deviation *= probabilityForm_;
    return result;
  }

  Status resume(int& done) {
    StoredPart part;
    const Status status = openStoredRun(analysis_, key_, part, done);
    if (status != Status::Ok) return status;
    if (!readNumbers(part, item::simulationValues, static_cast<std::size_t>(done), values_))
      return refuseStoredRun();
    for (const double value : values_) {
      sum_ += value;
      squares_ += value * value;
    }
    return Status::Ok;
  }

  Status store(int done, const ProbabilityEstimate& correction,
               const ProbabilityEstimate& estimate) {
    ResultPart part = analysis_.result.part(key_);
    part.put(item::correction, correction.probability);
    part.put(item::correctionDeviation, correction.deviation);
    part.put(item::probabilityForm, event_.complement ? 1 - probabilityForm_ : probabilityForm_);
    part.put(item::probability, estimate.probability);
    part.put(item::betaAxisOrthogonal, estimate.index().value_or(undefinedNumber));
    part.put(item::probabilityDeviation, estimate.deviation);
    putRun(part, analysis_.random, done);
    std::vector<double> sorted = values_;
    std::ranges::sort(sorted);
    part.put(item::simulationValues, values_);
    part.put(item::sortedSimulations, sorted);
    return part.finish();
  }

  Analysis& analysis_;
  Evaluator& system_;
  const AnalysisOptions::AxisOrthogonal& options_;
  const bool isConditioned_;  // lines are drawn where the planes hold
  const CutSets& event_;
  const PartKey key_;
  CutSetLinearisation cutSet_;
  double probabilityForm_ = 0;
  std::vector<double> axis_;
  std::vector<std::vector<double>> basis_;  // the first directions are the axis, or of the planes
  EventSearch search_;
  EventOnLine onLine_;
  std::vector<double> base_;  // of the present line
  std::vector<double> values_;
  double sum_ = 0, squares_ = 0;
};

}  // namespace

Status AOPDRV(Analysis& analysis, RunStart start, ProbabilityEstimate& estimate) {
  return estimateEvent(
      analysis, {PartType::AxisOrthogonalSimulation, item::betaAxisOrthogonal},
      [&](SampledEvent event, PartLevel level, ProbabilityEstimate& found) {
        return AxisOrthogonalSimulation(analysis, event, level).AOSGO(start, found);
      },
      estimate);
}

}  // namespace korvelt
