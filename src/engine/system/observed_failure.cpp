// The common variables move along parallel lines, which cross every limit state once. The lines lie
// side by side in the direction in which the limit states bend and differ most, and in some rows
// beside each other in the next one. What is left, perpendicular to all, doesn't matter.
#include "engine/system/observed_failure.h"

#include <algorithm>
#include <cmath>

#include "distributions/standard_normal.h"
#include "engine/system/limit_state_curvature.h"
#include "engine/system/observed_surface.h"
#include "numerics/vectors.h"

namespace korvelt {
namespace {

constexpr double least = -150;  // of what the lines see, as ln P

// The mean of a density between two points, given its logarithms there, between which it changes
// evenly.
double meanBetween(double a, double b) {
  constexpr double alike = 1e-4;
  if (std::abs(b - a) < alike) return std::exp((a + b) / 2);
  return (std::exp(b) - std::exp(a)) / (b - a);
}

class Integral final : public ObservedFailure {
 public:
  Integral(const CutSets::Member& failure,
           std::vector<std::shared_ptr<ObservedSurface>> observations)
      : failure_(failure, -1), observations_(std::move(observations)) {}

  // Failed: the events are not of that kind.
  Status prepare(Analysis& analysis, const Integral* before);

  double logObserved() const override { return logObserved_; }
  Status find(Analysis& analysis, double& log) const override;

 private:
  struct Line {
    std::vector<double> places, logs;  // of the density there
    std::vector<double> behind;        // the integral over all behind a place
  };

  // Takes over the lines and what is known of observations. False: the new ones need other lines.
  bool goOnFrom(const Integral& before, Evaluator& system);
  // The same lines in the coordinates of this analysis. False: some are missing.
  bool takeLines(const Integral& before, ParallelLines& lines) const;
  Status chooseLines(Evaluator& system);
  Line integrate(std::size_t line) const;

  LimitSurface failure_;
  std::vector<std::shared_ptr<ObservedSurface>> observations_;
  std::vector<std::string> coordinates_;  // their names
  std::optional<SearchedLines> all_;
  std::vector<Line> lines_;
  double logObserved_ = 0;
};

// In which direction vectors are longest; 0 where all are short.
std::vector<double> mainDirection(const std::vector<std::vector<double>>& vectors) {
  constexpr double shortest = 1e-3;
  std::vector<double> main =
      *std::ranges::max_element(vectors, {}, [](const auto& each) { return DNRM2(each); });
  if (DNRM2(main) < shortest) return std::vector<double>(main.size());
  for (int i = 0; i < 20; ++i) {
    std::vector<double> next(main.size());
    for (const std::vector<double>& each : vectors) DAXPY(DDOT(each, main), each, next);
    DSCAL(1 / DNRM2(next), next);
    main = std::move(next);
  }
  return main;
}

void takeOut(const std::vector<double>& direction, std::vector<std::vector<double>>& vectors) {
  for (std::vector<double>& each : vectors) DAXPY(-DDOT(each, direction), direction, each);
}

Status Integral::chooseLines(Evaluator& system) {
  // Of all surfaces, pointing to where the failure occurs.
  std::vector<std::vector<double>> normals;
  const auto addNormal = [&](const LimitSurface& surface, double own) {
    std::vector<double>& normal = normals.emplace_back();
    const Status status = surface.findNormal(system, own, normal);
    if (status != Status::Ok) return status;
    const bool rises = normals.size() > 1 && DDOT(normal, normals[0]) > 0;
    DSCAL((rises ? 1 : -1) / DNRM2(normal), normal);
    return status;
  };
  Status status = addNormal(failure_, 0);
  for (const auto& each : observations_)
    for (const double own : {-1.0, 1.0})
      if (status == Status::Ok) status = addNormal(each->surface, own);
  if (status != Status::Ok) return status;

  ParallelLines lines;
  auto& [along, across, aside] = lines;
  along.assign(normals[0].size(), 0);
  for (const std::vector<double>& each : normals) DAXPY(1, each, along);
  DSCAL(1 / DNRM2(along), along);
  constexpr double flattest = 0.25;  // lines must cross the surfaces
  std::vector<double> rises;
  for (const std::vector<double>& each : normals) rises.push_back(DDOT(each, along));
  if (std::ranges::min(rises) < flattest) return Status::Failed;
  takeOut(along, normals);
  across = mainDirection(normals);
  takeOut(across, normals);
  aside = mainDirection(normals);
  all_.emplace(std::move(lines), std::ranges::any_of(observations_, &ObservedSurface::isMeasured));
  return Status::Ok;
}

// The names of the coordinates, which stand in another order in each analysis.
std::vector<std::string> coordinateNames(const Evaluator& system) {
  const std::vector<ModelVariable>& variables = system.model().variables;
  std::vector<std::string> names(system.problem().vSize);
  for (const int i : system.problem().order) {
    const auto* group = std::get_if<ModelVariable::Group>(&variables[i].kind);
    const std::string& name = variables[group ? group->members[0] : i].name;
    for (int k = 0; variables[i].v >= 0 && k < variables[i].dimension; ++k)
      names[variables[i].v + k] = name + ' ' + std::to_string(k);
  }
  return names;
}

bool Integral::takeLines(const Integral& before, ParallelLines& lines) const {
  const auto take = [&](const std::vector<double>& from, std::vector<double>& to) {
    to.assign(coordinates_.size(), 0);
    for (std::size_t i = 0; i < from.size(); ++i) {
      if (from[i] == 0) continue;
      const auto name = std::ranges::find(coordinates_, before.coordinates_[i]);
      if (name == coordinates_.end()) return false;
      to[name - coordinates_.begin()] = from[i];
    }
    return true;
  };
  const ParallelLines& from = before.all_->directions;
  return take(from.along, lines.along) && take(from.across, lines.across) &&
         take(from.aside, lines.aside);
}

// Whether the lines have all directions in which a surface can be crossed.
bool fits(const LimitSurface& surface, const ParallelLines& lines, Evaluator& system) {
  constexpr double little = 0.05;
  for (const double own : {-1.0, 1.0}) {
    std::vector<double> normal;
    if (surface.findNormal(system, own, normal) != Status::Ok) return false;
    const double length = DNRM2(normal);
    for (const std::vector<double>* each : {&lines.along, &lines.across, &lines.aside})
      DAXPY(-DDOT(normal, *each), *each, normal);
    if (DNRM2(normal) > little * length) return false;
  }
  return true;
}

bool Integral::goOnFrom(const Integral& before, Evaluator& system) {
  ParallelLines lines;
  if (!takeLines(before, lines)) return false;
  std::vector<std::shared_ptr<ObservedSurface>> observations = observations_;
  for (std::shared_ptr<ObservedSurface>& each : observations) {
    const auto known = std::ranges::find(before.observations_, each->name, &ObservedSurface::name);
    if (known != before.observations_.end())
      each = *known;
    else if (!fits(each->surface, lines, system))
      return false;
  }
  observations_ = std::move(observations);
  all_ = before.all_;
  all_->directions = std::move(lines);
  return true;
}

Status Integral::prepare(Analysis& analysis, const Integral* before) {
  coordinates_ = coordinateNames(analysis.system());
  if (!before || !goOnFrom(*before, analysis.system())) {
    const Status status = chooseLines(analysis.system());
    if (status != Status::Ok) return status;
  }
  for (const std::shared_ptr<ObservedSurface>& each : observations_) {
    const Status status = each->isFound() ? Status::Ok : each->find(analysis, *all_);
    if (status != Status::Ok) return status;
  }

  double sum = 0;
  lines_.reserve(all_->lines.size());
  for (std::size_t i = 0; i < all_->lines.size(); ++i) {
    lines_.push_back(integrate(i));
    sum += all_->lines[i].weight * lines_[i].behind[0];
  }
  logObserved_ = std::log(sum);
  return logObserved_ > least ? Status::Ok : Status::Failed;
}

Integral::Line Integral::integrate(std::size_t number) const {
  Line line;
  std::vector<double>& places = line.places;
  places = evenSteps(-LimitSurface::farthest, LimitSurface::farthest, 0.25);
  for (const auto& each : observations_) {
    const std::vector<double>& seen = each->onLine(number).places;
    places.insert(places.end(), seen.begin(), seen.end());
  }
  std::ranges::sort(places);

  std::vector<double>& density = line.logs;
  density.reserve(places.size());
  for (const double place : places) density.push_back(logNormalDensity(place));
  for (const auto& observation : observations_) {
    const LogLikelihood& each = observation->onLine(number);
    std::size_t next = 0;
    for (std::size_t i = 0; i < density.size(); ++i) {
      const double place = places[i];
      while (next < each.places.size() && each.places[next] < place) ++next;
      if (next == 0 || next == each.places.size()) {
        density[i] += next == 0 ? each.before : each.behind;
        continue;
      }
      const double from = each.places[next - 1], part = (place - from) / (each.places[next] - from);
      density[i] += std::lerp(each.logs[next - 1], each.logs[next], part);
    }
  }
  line.behind.assign(density.size(), 0);
  for (std::size_t i = density.size() - 1; i > 0; --i)
    line.behind[i - 1] =
        line.behind[i] + (places[i] - places[i - 1]) * meanBetween(density[i - 1], density[i]);
  return line;
}

Status Integral::find(Analysis& analysis, double& log) const {
  Evaluator& system = analysis.system();
  double steepness = 0;
  Status status = failure_.findSteepness(system, all_->directions, steepness);
  if (status == Status::Ok && steepness > 0) return Status::Failed;
  CrossedPlaces limit(*all_, steepness);
  if (status == Status::Ok) status = limit.find(system, failure_, *all_, 0);
  if (status != Status::Ok) return status;
  double sum = 0;
  for (std::size_t i = 0; i < lines_.size(); ++i) {
    const Line& line = lines_[i];
    const auto& [y, side, weight] = all_->lines[i];
    const double from = limit.at(y, side);
    const auto next = std::ranges::upper_bound(line.places, from) - line.places.begin();
    if (next == std::ssize(line.places)) continue;
    double behind = line.behind[next];
    if (next > 0) {
      const double last = line.places[next - 1], width = line.places[next] - last;
      const double there = std::lerp(line.logs[next - 1], line.logs[next], (from - last) / width);
      behind += (line.places[next] - from) * meanBetween(there, line.logs[next]);
    }
    sum += weight * behind;
  }
  log = std::max(std::log(sum), logObserved_ + least);
  return Status::Ok;
}

}  // namespace

Status observeFailure(Analysis& analysis, const ObservedFailure* before,
                      std::shared_ptr<const ObservedFailure>& observed) {
  observed.reset();
  const AnalysisModel& model = analysis.model;
  const CutSets& all = model.analysed;
  const CutSets& condition = model.conditioning;
  if (all.complement || condition.complement || all.sets.size() != 1 || condition.sets.size() != 1)
    return Status::Ok;

  const Evaluator& system = analysis.system();
  const std::vector<CutSets::Member>& seen = condition.sets[0].members;
  std::vector<int> users(system.problem().vSize);
  std::vector<CutSets::Member> failures;
  for (const CutSets::Member& member : all.sets[0].members) {
    for (const int i : coordinatesOf(system, member.event)) ++users[i];
    if (std::ranges::count(seen, member.event, &CutSets::Member::event) == 0)
      failures.push_back(member);
  }
  if (failures.size() != 1 || failures[0].role == CutSets::Role::Equality) return Status::Ok;
  std::vector<std::shared_ptr<ObservedSurface>> observations;
  for (const CutSets::Member& member : seen) {
    std::vector<int> own;
    for (const int i : coordinatesOf(system, member.event))
      if (users[i] == 1) own.push_back(i);
    const SingleEvent& event = system.problem().events[member.event];
    const auto& measured = event.measured;
    const bool isMeasured =
        measured && own == std::vector{model.variables[measured->variable].v + measured->index};
    if (own.size() != 1 || (member.role == CutSets::Role::Equality && !isMeasured))
      return Status::Ok;
    observations.push_back(std::make_shared<ObservedSurface>(event.name, member, own[0]));
  }
  auto integral = std::make_shared<Integral>(failures[0], std::move(observations));
  const Status status = integral->prepare(analysis, static_cast<const Integral*>(before));
  if (status == Status::Ok) observed = std::move(integral);
  return status == Status::Failed ? Status::Ok : status;
}

}  // namespace korvelt
