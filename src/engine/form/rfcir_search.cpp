// The iteration of Hasofer, Lind, Rackwitz and Fiessler: from a point to the foot of the plane that
// touches the limit state's level there. Where its steps don't become shorter, a circle step takes
// its place: to the lowest value on the circle through the point and its foot, and from there along
// the ray to the limit state.

#include <algorithm>
#include <cmath>

#include "base/messages.h"
#include "base/number_fields.h"
#include "engine/form/search_problem.h"
#include "numerics/minimum_search.h"
#include "numerics/root_search.h"
#include "numerics/vectors.h"

namespace korvelt {
namespace {

constexpr double goldenPart = 0.3819660112501051;
constexpr double longestFirstStep = 10;
constexpr std::string_view noValue = " RFCIR: A limit state has no value or no gradient.";
constexpr int mostTrials = 50;  // in each of the two searches that look for a bracket

class CircleSearch {
 public:
  explicit CircleSearch(SearchProblem& problem)
      : problem_(problem),
        options_(problem.options.rfcir),
        v_(problem.bounded().start),
        slope_(problem.coordinates(), 1),
        circlePoint_(v_.size()),
        trial_(v_.size()),
        across_(v_.size()) {}

  Status run(DesignPoint& point);

 private:
  Status chooseSide();
  Status findSlope();
  std::vector<double> foot(double longest) const;
  double valueAt(Numbers v);
  Status stepAlongCircle(double rejected, bool& isDone);
  double valueOnCircle(double angle);
  double lowestAngle();
  double valueOnRay(double t);
  // The point whose slope was found last, and the step that leads on (or led there, at the end).
  void report(double step, char kind);
  Status giveUp(std::string_view reason) const;
  Status finish(DesignPoint& point);

  SearchProblem& problem_;
  const SearchOptions::Rfcir& options_;
  std::vector<double> v_;
  double side_ = 1;  // so that the value at the origin is not negative
  double g_ = 0, steepness_ = 0;
  Matrix slope_, none_;
  std::vector<double> normal_;
  Status failure_ = Status::Ok;  // of a value that was asked for within a search along a line
  std::vector<double> circlePoint_, trial_, across_;
  double firstAngle_ = -1;  // of the next circle; below 0: unknown
  int iteration_ = 0, trials_ = 0;
};

double distance(Numbers a, Numbers b) {
  double sum = 0;
  for (std::size_t i = 0; i < a.size(); ++i) sum = std::hypot(sum, a[i] - b[i]);
  return sum;
}

Status CircleSearch::run(DesignPoint& point) {
  if (const Status status = chooseSide(); status != Status::Ok) return status;
  double lastStep = 0;
  for (iteration_ = 1; iteration_ <= options_.maxIterations; ++iteration_) {
    if (const Status status = findSlope(); status != Status::Ok) return status;
    if (!(steepness_ > 0)) return giveUp(" RFCIR: The limit state has no gradient.");
    const bool isFirst = iteration_ == 1;
    const std::vector<double> next = foot(isFirst ? longestFirstStep : infinity);
    const double step = distance(next, v_);
    if (!isFirst && step <= options_.accuracy) {
      report(step, 'R');
      return finish(point);
    }
    const double cosine =
        std::clamp(-DDOT(normal_, v_) / std::max(DNRM2(v_), guard::tiny), -1., 1.);
    if (isFirst || options_.method == 1 || step < lastStep / options_.reduction) {
      report(step, 'R');
      v_ = next;
      firstAngle_ = std::acos(cosine);
    } else {
      const double angle = std::acos(cosine);
      firstAngle_ = firstAngle_ < 0 ? angle : std::min(firstAngle_, angle);
      bool isDone = false;
      if (const Status status = stepAlongCircle(step, isDone); status != Status::Ok) return status;
      if (isDone) return finish(point);
    }
    lastStep = step;
  }
  return giveUp(" RFCIR: Max number of iterations expired.");
}

Status CircleSearch::chooseSide() {
  const double atOrigin = valueAt(std::vector<double>(v_.size()));
  if (failure_ == Status::Ok && atOrigin < 0) side_ = -1;
  if (failure_ == Status::Failed) failure_ = Status::Ok;  // the search need not go there
  return failure_;
}

Status CircleSearch::findSlope() {
  const Status status = problem_.evaluate(v_, Request::Both, std::span(&g_, 1), slope_);
  if (status != Status::Ok) return status;
  g_ *= side_;
  DSCAL(side_, slope_.column(0));
  steepness_ = DNRM2(slope_.column(0));
  if (!std::isfinite(g_) || !std::isfinite(steepness_)) return giveUp(noValue);
  const std::span<const double> slope = slope_.elements();
  normal_.assign(slope.begin(), slope.end());
  for (double& each : normal_) each /= steepness_;
  return Status::Ok;
}

std::vector<double> CircleSearch::foot(double longest) const {
  const double along = std::clamp(DDOT(normal_, v_) - g_ / steepness_, -longest, longest);
  std::vector<double> foot = normal_;
  for (double& each : foot) each *= along;
  return foot;
}

double CircleSearch::valueAt(Numbers v) {
  if (failure_ != Status::Ok) return 0;
  double g = 0;
  failure_ = problem_.evaluate(v, Request::Values, std::span(&g, 1), none_);
  if (failure_ == Status::Ok && !std::isfinite(g)) failure_ = giveUp(noValue);
  return side_ * g;
}

// ---- The circle step

Status CircleSearch::stepAlongCircle(double rejected, bool& isDone) {
  const double radius = DNRM2(v_);
  const double along = radius > 0 ? DDOT(normal_, v_) / (radius * radius) : 0;
  for (std::size_t i = 0; i < v_.size(); ++i) across_[i] = along * v_[i] - normal_[i];
  const double length = DNRM2(across_);
  if (!(radius > 0)) {
    v_ = foot(infinity);
    return Status::Ok;
  }
  double low = g_;
  circlePoint_ = v_;
  if (length > 1e-12) {  // otherwise the foot lies on the ray through the point
    for (double& each : across_) each *= radius / length;
    low = valueOnCircle(lowestAngle());
    circlePoint_ = trial_;
  }

  // Out or in along the ray, until the value changes its sign or moves away from zero.
  double t0 = 0, g0 = low;
  double t1 = std::copysign(std::min(std::abs(low) / steepness_, 1.0), low);
  double g1 = valueOnRay(t1);
  for (int i = 0; g0 * g1 > 0 && std::abs(g1) <= std::abs(g0) && failure_ == Status::Ok; ++i) {
    if (i == mostTrials) return giveUp(" RFCIR: The limit state cannot be reached.");
    t0 = t1;
    g0 = g1;
    // Each time twice as far, for the steepness is that of another place.
    const double estimate = std::ldexp(std::abs(g1) / (steepness_ * goldenPart), i);
    t1 += std::copysign(std::min(estimate, std::max(rejected / 10, 1.0)), g1);
    g1 = valueOnRay(t1);
  }
  const bool isBracketed = g0 * g1 <= 0;
  if (isBracketed && g1 != 0) {
    const auto value = [this](double t) { return valueOnRay(t); };
    YZEROR(t0, g0, t1, g1, value, options_.accuracy / 10);
  }
  if (failure_ != Status::Ok) return failure_;
  const double step = distance(trial_, v_);
  isDone = isBracketed && step <= options_.accuracy;
  if (!isDone) report(step, 'C');
  v_ = trial_;
  if (!isDone) return Status::Ok;
  const Status status = findSlope();
  if (status == Status::Ok) report(step, 'C');
  return status;
}

double CircleSearch::valueOnCircle(double angle) {
  ++trials_;
  firstAngle_ = angle;
  const double c = std::cos(angle), s = std::sin(angle);
  for (std::size_t i = 0; i < v_.size(); ++i) trial_[i] = c * v_[i] + s * across_[i];
  return valueAt(trial_);
}

double CircleSearch::lowestAngle() {
  const double tolerance = options_.accuracy / (10 * std::max(1.0, DNRM2(v_)));
  double from = 0, middle = std::max(firstAngle_, tolerance), atFrom = g_;
  double atMiddle = valueOnCircle(middle), to = middle, atTo = atMiddle;
  for (int i = 0; atTo < atFrom && i < mostTrials && failure_ == Status::Ok; ++i) {
    to = middle / goldenPart;
    atTo = valueOnCircle(to);
    if (atTo >= atMiddle) break;
    from = middle;
    atFrom = atMiddle;
    middle = to;
    atMiddle = atTo;
  }
  return YFMINR(
      from, to, [this](double angle) { return valueOnCircle(angle); }, tolerance);
}

double CircleSearch::valueOnRay(double t) {
  ++trials_;
  const double factor = 1 + t / DNRM2(circlePoint_);
  for (std::size_t i = 0; i < v_.size(); ++i) trial_[i] = factor * circlePoint_[i];
  return valueAt(trial_);
}

// ---- The end

Status CircleSearch::finish(DesignPoint& point) {
  point.v = v_;
  point.beta = DNRM2(v_);
  point.g = {side_ * g_};
  point.dg = slope_;
  DSCAL(side_, point.dg.column(0));
  // 2 v / max(1, |v|) is this times the gradient.
  point.multipliers = {2 * DDOT(v_, point.dg.column(0)) /
                       (std::max(1.0, DNRM2(v_)) * steepness_ * steepness_)};
  point.active = {0};
  return Status::Ok;
}

Status CircleSearch::giveUp(std::string_view reason) const {
  problem_.tell(reason);
  return Status::Failed;
}

void CircleSearch::report(double step, char kind) {
  if (problem_.options.printLevel == PrintLevel::None || !problem_.history.on()) return;
  if (iteration_ == 1)
    problem_.history.WRHIST(" ITER     BETA        DELU       FUNV     NFUN NGRAD STP");
  problem_.history.WRHIST(' ' + integerField(iteration_, 3) + "  " + fixedField(DNRM2(v_), 10, 4) +
                          ' ' + exponentField(step, 11, 2) + ' ' + exponentField(g_, 11, 2) + ' ' +
                          integerField(iteration_ + trials_, 4) + "  " +
                          integerField(iteration_, 4) + "   " + kind);
}

}  // namespace

Status searchByRfcir(SearchProblem& problem, DesignPoint& point) {
  if (problem.constraints() > 1) {
    say(Level::Warning, "Sorry: The RFCIR method is not available for",
        "intersections, unions or conditional events");
    return Status::Error;
  }
  return CircleSearch(problem).run(point);
}

}  // namespace korvelt
