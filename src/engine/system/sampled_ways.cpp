#include "engine/system/sampled_ways.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/system/limit_state_curvature.h"
#include "numerics/vectors.h"

namespace korvelt {
namespace {

// Of the numbers on which a limit state depends. It falls along them, and most along the first one.
struct Ways {
  std::vector<double> slope = {};
  std::vector<std::vector<double>> all = {};
};

Status findWays(Evaluator& system, const LimitSurface& surface, Ways& ways) {
  auto& [slope, all] = ways;
  Status status = surface.findNormal(system, LimitSurface::SlopeAt::Surface, 0, slope);
  if (status == Status::Failed) slope.assign(system.problem().vSize, 0);
  if (status != Status::Ok && status != Status::Failed) return status;
  for (const int index : variablesOf(system, surface.member().event)) {
    const ModelVariable& variable = system.model().variables[index];
    if (variable.v < 0 || variable.group >= 0) continue;  // a group has all its members' numbers
    for (int i = 0; i < variable.dimension; ++i) {
      const AnchoredCoordinate only{{index, i}, Anchor::Fractile, 1};
      status = system.place({&only, 1}, Anchor::Fractile, variable.sources);
      if (status != Status::Ok) return status;
      std::vector<double>& way = all.emplace_back(system.point().v);
      DSCAL((DDOT(way, slope) > 0 ? -1 : 1) / DNRM2(way), way);
    }
  }
  std::ranges::sort(all, {}, [&](const auto& way) { return DDOT(way, slope); });
  return Status::Ok;
}

// Of the first one along which lines cross the limit state once. Failed: there is none.
Status findCrossed(Evaluator& system, const LimitSurface& surface,
                   const std::vector<std::vector<double>>& ways, CrossedWay& found) {
  const std::vector<double> none(system.problem().vSize);
  Status status = Status::Failed;
  for (std::size_t i = 0; i < ways.size() && status == Status::Failed; ++i) {
    found.direction = ways[i];
    status = surface.findSteepness(system, {ways[i], none, none}, found.steepness);
  }
  return status;
}

// Some go before others on which the failure depends little more: first those that change no size
// which was measured of a former crack, then those along which the limit state is straight, so that
// places are found at once.
Status preferSome(Evaluator& system, const LimitSurface& failure,
                  const std::vector<ObservedEvent>& observations, FormerCracks formerCracks,
                  Ways& ways) {
  constexpr double off = 3, enough = 0.5, little = 0.1;
  const auto& slope = ways.slope;
  const auto first = ways.all.begin();
  auto last = std::ranges::find_if(
      ways.all, [&](const auto& way) { return DDOT(way, slope) > enough * DDOT(*first, slope); });
  const auto others = std::stable_partition(first, last, [&](const std::vector<double>& way) {
    return std::ranges::none_of(observations, [&](const ObservedEvent& each) {
      return formerCracks == FormerCracks::HaveOwnWays && isOfFormerCrack(system, failure, each) &&
             dependsOn(system, each, way);
    });
  });
  if (others != first) last = others;
  for (auto way = first; way != last; ++way) {
    double g[3] = {};
    for (const int i : {0, 1, 2}) {
      std::vector<double> v = *way;
      DSCAL((i - 1) * off, v);
      const Status status = failure.findValue(system, v, 0, g[i]);
      if (status != Status::Ok) return status == Status::Failed ? Status::Ok : status;
    }
    if (std::abs(g[0] - 2 * g[1] + g[2]) > little * std::abs(g[2] - g[0])) continue;
    std::rotate(first, way, way + 1);
    break;
  }
  return Status::Ok;
}

}  // namespace

bool dependsOn(const Evaluator& system, const ObservedEvent& observation, Numbers way) {
  return std::ranges::any_of(coordinatesOf(system, observation.member().event),
                             [&](int i) { return way[i] != 0; });
}

bool isOfFormerCrack(const Evaluator& system, const LimitSurface& failure,
                     const ObservedEvent& observation) {
  const std::vector<int> known = coordinatesOf(system, failure.member().event);
  return observation.isMeasured() &&
         std::ranges::any_of(coordinatesOf(system, observation.member().event), [&](int i) {
           return i != observation.own() && std::ranges::count(known, i) == 0;
         });
}

Status chooseWay(Evaluator& system, const LimitSurface& failure,
                 const std::vector<ObservedEvent>& observations, FormerCracks formerCracks,
                 CrossedWay& way) {
  Ways ways;
  Status status = findWays(system, failure, ways);
  if (status == Status::Ok && !observations.empty())
    status = preferSome(system, failure, observations, formerCracks, ways);
  if (status != Status::Ok) return status;
  status = findCrossed(system, failure, ways.all, way);
  if (status == Status::Failed) {
    way = {.direction = std::vector<double>(system.problem().vSize)};
    return Status::Ok;
  }
  if (way.steepness > 0) {
    DSCAL(-1, way.direction);
    way.steepness *= -1;
  }
  return status;
}

Status chooseWays(Evaluator& system, const LimitSurface& failure,
                  const std::vector<ObservedEvent>& observations, FormerCracks formerCracks,
                  const std::vector<double>& ofLines, ObservedWays& ways) {
  ways = {{ofLines}, std::vector<std::size_t>(observations.size())};
  if (formerCracks == FormerCracks::AlongLines) return Status::Ok;
  std::vector<bool> isTaken(ofLines.size());
  const auto take = [&](const CutSets::Member& member) {
    for (const int i : coordinatesOf(system, member.event)) isTaken[i] = true;
  };
  take(failure.member());
  for (const ObservedEvent& each : observations)
    if (dependsOn(system, each, ofLines)) take(each.member());
  for (const ObservedEvent& each : observations) {
    if (!each.isMeasured() || isTaken[each.own()]) continue;
    const LimitSurface surface(each.member(), each.own());
    Ways its;
    CrossedWay found;
    Status status = findWays(system, surface, its);
    std::erase_if(its.all, [&](const std::vector<double>& way) {
      bool isShared = false;
      for (std::size_t i = 0; i < way.size(); ++i) isShared |= way[i] != 0 && isTaken[i];
      return isShared || DDOT(way, its.slope) == 0;
    });
    if (status == Status::Ok) status = findCrossed(system, surface, its.all, found);
    if (status == Status::Failed) continue;
    if (status != Status::Ok) return status;
    for (std::size_t i = 0; i < observations.size(); ++i) {
      if (!dependsOn(system, observations[i], found.direction)) continue;
      ways.of[i] = ways.all.size();
      take(observations[i].member());
    }
    ways.all.push_back(std::move(found.direction));
  }
  return Status::Ok;
}

}  // namespace korvelt
