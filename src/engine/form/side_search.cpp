#include "engine/form/side_search.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <random>

#include "distributions/standard_normal.h"
#include "engine/form/search_problem.h"
#include "numerics/constants.h"
#include "numerics/vectors.h"

namespace korvelt {
namespace {

// A side of the limit states: which one is held at each edge.
using Side = std::vector<int>;

constexpr double noticeable = 0.001;

// The constraints of some sides, all of which must be met; without sides those of the limit states
// as they are. They have no edges for the search.
class SideStates : public LimitStates {
 public:
  SideStates(LimitStates& states, std::vector<Side> sides)
      : states_(states),
        sides_(std::move(sides)),
        times_(std::max<int>(1, static_cast<int>(sides_.size()))),
        g_(states.constraints()),
        dg_(states.coordinates(), states.constraints()) {
    if (sides_.size() == 1) states_.hold(sides_[0]);
  }
  ~SideStates() override {
    if (!sides_.empty()) states_.release();
  }

  int coordinates() const override { return states_.coordinates(); }
  int constraints() const override { return times_ * states_.constraints(); }
  int equalities() const override { return times_ * states_.equalities(); }

  // The limit state behind a constraint. Equalities stand first, so those of all sides do.
  int stateOf(int constraint) const { return constraint / times_; }
  int firstOf(int state) const { return state * times_; }

  Status evaluate(Numbers v, Request request, std::span<const int> wanted, std::span<double> g,
                  Matrix& dg) override {
    for (int k = 0; k < times_; ++k) {
      wanted_.clear();
      for (const int constraint : wanted)
        if (constraint % times_ == k) wanted_.push_back(stateOf(constraint));
      if (wanted_.empty() && times_ > 1) continue;
      if (times_ > 1) states_.hold(sides_[k]);
      const Status status = states_.evaluate(v, request, wanted_, g_, dg_);
      if (status != Status::Ok) return status;
      for (const int state : wanted_) {
        const int constraint = firstOf(state) + k;
        if (request != Request::Gradients) g[constraint] = g_[state];
        if (request != Request::Values)
          std::ranges::copy(dg_.column(state), dg.column(constraint).begin());
      }
    }
    return Status::Ok;
  }

 private:
  LimitStates& states_;
  const std::vector<Side> sides_;
  const int times_;
  std::vector<int> wanted_;
  std::vector<double> g_;
  Matrix dg_;
};

class SideSearch {
 public:
  SideSearch(LimitStates& states, const SearchStart& start, const SearchOptions& options,
             const SearchRules& rules, RunHistory& history)
      : states_(states),
        start_(start),
        options_(options),
        rules_(rules),
        history_(history),
        all_(states.constraints()),
        g_(states.constraints()),
        dg_(states.coordinates(), states.constraints()) {
    std::iota(all_.begin(), all_.end(), 0);
  }

  Status run(DesignPoint& point);

 private:
  Status search(const std::vector<Side>& sides, bool quiet, DesignPoint& point);
  Status findSides();
  Status addSide(const Side& side);
  Status searchFrom(const Side& side);
  enum class Place { Short, On, Beyond };
  Place placeOf(const DesignPoint& point) const;
  DesignPoint joined(const DesignPoint& found, const SideStates& sides) const;
  const DesignPoint& nearest() const;
  Status judge(DesignPoint& point);
  Status findShare(const DesignPoint& point, double& share);
  double probabilityElsewhere(const DesignPoint& nearest) const;

  // 1 where the event occurs above 0, -1 below it.
  double towards(int state) const {
    return state < states_.equalities() ? -std::copysign(1, atMedians_[state]) : 1;
  }

  Status standAt(Numbers v) { return states_.evaluate(v, Request::Both, all_, g_, dg_); }
  Side takenSide() const {
    Side side;
    for (const FunctionSides* each : states_.edges()) side.push_back(each->taken);
    return side;
  }

  LimitStates& states_;
  const SearchStart& start_;
  const SearchOptions& options_;
  const SearchRules& rules_;
  RunHistory& history_;
  std::vector<int> all_;
  std::vector<double> g_;  // of the limit states where they were evaluated last
  Matrix dg_;

  std::vector<double> atMedians_;
  std::vector<Side> sides_;
  std::vector<std::vector<double>> samples_;  // values of each, by which they are told apart
  std::vector<DesignPoint> found_;
  double nearestBeyond_ = infinity;  // the distance of a place beyond the limit state
};

// The search over all sides counts as well: it is the one that a smooth limit state would have.
Status SideSearch::run(DesignPoint& point) {
  DesignPoint whole;
  Status status = search({}, true, whole);
  if (status == Status::Ok) found_.push_back(std::move(whole));
  if (status == Status::Ok || status == Status::Failed) status = findSides();
  for (std::size_t i = 0; i < sides_.size() && status == Status::Ok; ++i)
    status = searchFrom(sides_[i]);
  if (status != Status::Ok) return status;
  if (found_.empty()) return search({}, rules_.quiet, point);  // it tells why

  DesignPoint chosen = nearest();
  if (nearestBeyond_ < chosen.beta - noticeable) chosen.doubt = nearerPointDoubt;
  if (chosen.doubt.empty()) status = judge(chosen);
  if (status == Status::Ok) status = standAt(chosen.v);
  if (status != Status::Ok) return status;
  chosen.g = g_;
  point = std::move(chosen);
  return Status::Ok;
}

Status SideSearch::search(const std::vector<Side>& sides, bool quiet, DesignPoint& point) {
  SideStates states(states_, sides);
  SearchRules rules = rules_;
  rules.quiet = quiet;
  rules.scales.clear();
  for (int i = 0; i < states.constraints() && !rules_.scales.empty(); ++i)
    rules.scales.push_back(rules_.scales[states.stateOf(i)]);
  SearchOptions options = options_;
  const bool isSurface = options.method == SearchMethod::ResponseSurface;
  if (isSurface && states.constraints() > 1) options.method = SearchMethod::Sqpal;
  DesignPoint found;
  const Status status = findDesignPoint(states, start_, options, rules, history_, found);
  if (status == Status::Ok) point = joined(found, states);
  return status;
}

// What the search for several sides has found, in terms of the limit states. Where several hold the
// point their slopes are put together as they hold it, so that the plane stands upright on the way
// to the edge.
DesignPoint SideSearch::joined(const DesignPoint& found, const SideStates& sides) const {
  DesignPoint point;
  point.v = found.v;
  point.beta = found.beta;
  point.doubt = found.doubt;
  point.g.resize(all_.size());
  point.multipliers.resize(all_.size());
  point.dg.reset(states_.coordinates(), states_.constraints());
  for (const int state : all_) {
    std::vector<int> holding;
    std::ranges::copy_if(found.active, std::back_inserter(holding),
                         [&](int i) { return sides.stateOf(i) == state; });
    if (!holding.empty()) point.active.push_back(state);
    if (holding.empty()) holding.push_back(sides.firstOf(state));
    const std::span<double> slope = point.dg.column(state);
    double sum = 0, size = 0;
    for (const int i : holding) {
      const double part = holding.size() > 1 ? found.multipliers[i] : 1;
      DAXPY(part, found.dg.column(i), slope);
      size += std::abs(part);
      sum += found.multipliers[i];
    }
    if (holding.size() == 1) {
      point.multipliers[state] = sum;
      continue;
    }
    point.multipliers[state] = std::copysign(size, sum);
    DSCAL(1 / point.multipliers[state], slope);
    point.doubt = edgeDoubt;
  }
  return point;
}

// That of the search over all sides, when no other one is nearer.
const DesignPoint& SideSearch::nearest() const {
  const DesignPoint* nearest = &found_[0];
  for (const DesignPoint& each : found_) {
    const double least = nearest->doubt.empty() ? -noticeable : noticeable;
    if (each.beta < nearest->beta + least) nearest = &each;
  }
  return *nearest;
}

// Whether the event is much more or much less likely than the planes tell: because another side
// cuts what lies behind them, or has a point that is nearly as near.
Status SideSearch::judge(DesignPoint& point) {
  constexpr double much = 0.2;  // in the index
  double share = 1;
  const Status status = findShare(point, share);
  if (status != Status::Ok) return status;
  const double byPlane = normalProbability(-point.beta);
  const double probability = share * byPlane + probabilityElsewhere(point);
  if (probability > normalProbability(much - point.beta) ||
      probability < normalProbability(-much - point.beta))
    point.doubt = edgeDoubt;
  return Status::Ok;
}

double SideSearch::probabilityElsewhere(const DesignPoint& nearest) const {
  constexpr double alike = 0.9;  // such points belong to the surroundings of one another
  std::vector<const DesignPoint*> counted{&nearest};
  double probability = 0;
  for (const DesignPoint& each : found_) {
    const bool isKnown = std::ranges::any_of(counted, [&](const DesignPoint* other) {
      return DDOT(each.v, other->v) > alike * each.beta * other->beta;
    });
    if (isKnown) continue;
    counted.push_back(&each);
    probability += normalProbability(-each.beta);
  }
  return probability;
}

// The probability near the point, in parts of that by the planes: a small simulation in layers that
// stand upright on the way to it.
Status SideSearch::findShare(const DesignPoint& point, double& share) {
  constexpr int layers = 16, pairs = 6;
  constexpr double first = -0.5, last = 3.5;
  std::vector<double> way = point.v;
  if (point.beta < noticeable) std::ranges::copy(point.dg.column(point.active[0]), way.begin());
  DSCAL(1 / DNRM2(way), way);

  std::minstd_rand random(1);
  std::normal_distribution<double> normal;
  std::vector<double> aside(way.size()), v, g(all_.size());
  Matrix none;
  double byPlanes = 0, found = 0;
  for (int layer = 0; layer < layers; ++layer) {
    const double behind =
        (first + (layer + 0.5) * (last - first) / layers) / std::max(1.0, point.beta);
    const double weight = std::exp(-behind * (point.beta + behind / 2));
    for (int k = 0; k < 2 * pairs; ++k) {
      if (k % 2 == 0) {
        for (double& each : aside) each = normal(random);
        DAXPY(-DDOT(aside, way), way, aside);
      } else {
        DSCAL(-1, aside);
      }
      v = point.v;
      DAXPY(behind, way, v);
      DAXPY(1, aside, v);
      const Status status = states_.evaluate(v, Request::Values, all_, g, none);
      if (status == Status::Failed) continue;
      if (status != Status::Ok) return status;
      bool isBehindPlanes = true, isFound = true;
      for (const int state : all_) {
        const bool isHeld = std::ranges::count(point.active, state) > 0;
        const std::span<const double> slope = point.dg.column(state);
        const double plane = isHeld ? DDOT(slope, v) - DDOT(slope, point.v) : g[state];
        isBehindPlanes = isBehindPlanes && towards(state) * plane >= 0;
        isFound = isFound && towards(state) * g[state] >= 0;
      }
      if (isBehindPlanes) byPlanes += weight;
      if (isFound) found += weight;
    }
  }
  if (byPlanes > 0) share = found / byPlanes;
  return Status::Ok;
}

// ---- Which sides there are. An edge may count on one side of another one only, as those of inner
// formulas do: so they are found one from another.

Status SideSearch::findSides() {
  constexpr std::size_t most = 20;
  Status status = standAt(std::vector<double>(start_.v.size()));
  atMedians_ = g_;
  if (status == Status::Ok) status = addSide(takenSide());
  for (std::size_t i = 0; i < sides_.size(); ++i) {
    for (std::size_t edge = 0; edge < states_.edges().size(); ++edge) {
      Side other = sides_[i];
      for (int k = 0; k < states_.edges()[edge]->count; ++k) {
        other[edge] = k;
        if (status != Status::Ok || sides_.size() >= most) break;
        if (k != sides_[i][edge]) status = addSide(other);
      }
    }
  }
  return status == Status::Failed ? Status::Ok : status;
}

// Unless it has the values of another one.
Status SideSearch::addSide(const Side& side) {
  std::vector<double> values;
  states_.hold(side);
  for (const double size : {0.0, 1.0, -1.0}) {
    std::vector<double> v(start_.v.size());
    for (std::size_t i = 0; i < v.size(); ++i) v[i] = size * std::cos(static_cast<double>(i));
    Matrix none;
    const Status status = states_.evaluate(v, Request::Values, all_, g_, none);
    if (status == Status::Failed) std::ranges::fill(g_, infinity);
    if (status == Status::Ok || status == Status::Failed)
      values.insert(values.end(), g_.begin(), g_.end());
    else {
      states_.release();
      return status;
    }
  }
  states_.release();
  if (std::ranges::count(samples_, values) > 0) return Status::Ok;
  sides_.push_back(side);
  samples_.push_back(std::move(values));
  return Status::Ok;
}

// ---- One side alone. Where its nearest point lies short of the limit state, another side stands
// there in front of it. Then both must be met: their edge is nearest.

Status SideSearch::searchFrom(const Side& first) {
  std::vector<Side> together{first};
  while (true) {
    DesignPoint point;
    Status status = search(together, true, point);
    if (status == Status::Ok) status = standAt(point.v);
    if (status != Status::Ok) return status == Status::Failed ? Status::Ok : status;
    switch (placeOf(point)) {
      case Place::On:
        found_.push_back(std::move(point));
        return Status::Ok;
      case Place::Beyond:
        nearestBeyond_ = std::min(nearestBeyond_, point.beta);
        return Status::Ok;
      case Place::Short:
        const Side inFront = takenSide();
        if (std::ranges::count(together, inFront) > 0) return Status::Ok;
        together.push_back(inFront);
    }
  }
}

// Of a point at which the limit states were evaluated last.
SideSearch::Place SideSearch::placeOf(const DesignPoint& point) const {
  constexpr double close = 0.02;  // standard deviations
  Place place = Place::On;
  for (const int state : all_) {
    const double beyond = towards(state) * g_[state] / DNRM2(dg_.column(state));
    if (beyond < -close) return Place::Short;
    if (beyond > close && std::ranges::count(point.active, state) > 0) place = Place::Beyond;
  }
  return place;
}

}  // namespace

Status searchSides(LimitStates& states, const SearchStart& start, const SearchOptions& options,
                   const SearchRules& rules, RunHistory& history, DesignPoint& point) {
  return SideSearch(states, start, options, rules, history).run(point);
}

}  // namespace korvelt
