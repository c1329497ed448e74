#include "engine/simulation/line_search.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "base/number_fields.h"
#include "engine/simulation/run_frame.h"
#include "numerics/minimum_search.h"
#include "numerics/root_search.h"

namespace korvelt {
namespace {

bool isOpen(std::span<const EventOnLine> events, std::span<const OnStretch> singles) {
  return std::ranges::any_of(events, [&](const EventOnLine& event) {
    return event.occurrence(singles) == OnStretch::Open;
  });
}

bool isGoingOn(const EventOnLine& event) {
  return !event.intervals.empty() && event.intervals.back().to == infinity;
}

}  // namespace

EventSearch::EventSearch(Analysis& analysis, std::vector<int> singles,
                         const Thoroughness& thoroughness)
    : system_(analysis.system()),
      history_(analysis.history),
      historyLevel_(historyLevel(analysis)),
      singles_(std::move(singles)),
      thoroughness_(thoroughness),
      point_(static_cast<std::size_t>(system_.problem().vSize)),
      occurrences_(singles_.size()) {}

Status EventSearch::search(Numbers base, Numbers direction, double reach,
                           std::span<EventOnLine> events) {
  base_ = base;
  direction_ = direction;
  Status status = walk(reach);
  if (status == Status::Ok) status = findTurns(events);
  if (status != Status::Ok) return status;

  for (EventOnLine& event : events) event.intervals.clear();
  for (std::size_t i = 0; i < singles_.size(); ++i) occurrences_[i] = occurrence(nodes_[0], i);
  follow(-infinity, -1, events);
  for (std::size_t stretch = 0; stretch + 1 < nodes_.size(); ++stretch) {
    classify(stretch);
    if (!isOpen(events, occurrences_)) continue;
    if (status = findRoots(stretch); status != Status::Ok) return status;
    for (const Root& root : roots_)
      occurrences_[root.single] = occurrence(nodes_[stretch], root.single);
    for (const Root& root : roots_) {
      occurrences_[root.single] = occurrence(nodes_[stretch + 1], root.single);
      follow(root.place, singles_[root.single], events);
    }
  }
  return Status::Ok;
}

// Notes which events begin or end where a single one does.
void EventSearch::follow(double place, int single, std::span<EventOnLine> events) const {
  for (EventOnLine& event : events) {
    const bool happens = event.occurrence(occurrences_) == OnStretch::Yes;
    if (happens == isGoingOn(event)) continue;
    if (happens) {
      event.intervals.push_back({place, infinity, single, -1});
    } else {
      event.intervals.back().to = place;
      event.intervals.back().ends = single;
    }
  }
}

Status EventSearch::evaluate(double place, Report report) {
  for (std::size_t i = 0; i < point_.size(); ++i) point_[i] = base_[i] + place * direction_[i];
  const Status status = system_.evaluate(point_, report);
  if (historyLevel_ == PrintLevel::Excessive && status == Status::Ok)
    for (const int single : singles_) tellValue(place, single);
  return status;
}

void EventSearch::tellValue(double place, int single) {
  history_.WRHIST("Function value: " + exponentField(system_.limitState(single), 12, 5) +
                  " at point: " + fixedField(place, 8, 5) + " and component " +
                  integerField(single + 1, 8));
}

Status EventSearch::addNode(double place, Report report) {
  const Status status = evaluate(place, report);
  if (status != Status::Ok) return status;
  nodes_.push_back({place, nodes_.size()});
  for (const int single : singles_) values_.push_back(system_.limitState(single));
  return status;
}

Status EventSearch::walk(double reach) {
  nodes_.clear();
  values_.clear();
  Status status = addNode(0);
  if (status == Status::Ok) status = walkTowards(-reach);
  if (status == Status::Ok) status = walkTowards(reach);
  std::ranges::sort(nodes_, {}, &Node::place);
  return status;
}

Status EventSearch::walkTowards(double end) {
  constexpr double mustHaveValues = 4;  // a model without values nearer than that is in doubt
  constexpr double shortest = 1e-4;     // so near the last values are looked for
  const double reach = std::abs(end);
  double step = std::min(thoroughness_.step, reach);
  for (double last = 0; last < reach && step >= shortest;) {
    const double next = std::min(last + step, reach);
    const bool mayEnd = next > mustHaveValues;
    const Status status = addNode(std::copysign(next, end), mayEnd ? Report::Off : Report::On);
    if (status == Status::Ok)
      last = next;
    else if (status == Status::Failed && mayEnd)
      step /= 2;
    else
      return status;
  }
  return Status::Ok;
}

// How the single events are on the stretch behind a node.
void EventSearch::classify(std::size_t stretch) {
  const Node &a = nodes_[stretch], &b = nodes_[stretch + 1];
  for (std::size_t i = 0; i < singles_.size(); ++i) {
    const bool isSame = occurrence(a, i) == occurrence(b, i) && !mayTurn(a, i) && !mayTurn(b, i);
    occurrences_[i] = isSame ? occurrence(a, i) : OnStretch::Open;
  }
}

// A limit state that comes nearer to 0 at a node and turns back may have crossed it beside the
// node. That is searched where an event depends on it.
Status EventSearch::findTurns(std::span<const EventOnLine> events) {
  mayTurn_.assign(values_.size(), false);
  for (std::size_t node = 1; node + 1 < nodes_.size(); ++node) {
    for (std::size_t i = 0; i < singles_.size(); ++i) {
      const Node &a = nodes_[node - 1], &b = nodes_[node], &c = nodes_[node + 1];
      const double nearest = std::abs(value(b, i));
      mayTurn_[slot(b, i)] = occurrence(a, i) == occurrence(b, i) &&
                             occurrence(b, i) == occurrence(c, i) &&
                             std::abs(value(a, i)) > nearest && nearest <= std::abs(value(c, i));
    }
  }
  const std::size_t walked = nodes_.size();
  bool wasOpen = false;
  for (std::size_t node = 0; node + 1 < walked; ++node) {
    classify(node);
    const bool isOpenBehind = isOpen(events, occurrences_);
    for (std::size_t i = 0; (wasOpen || isOpenBehind) && i < singles_.size(); ++i) {
      if (!mayTurn(nodes_[node], i)) continue;
      if (const Status status = findTurn(node, i); status != Status::Ok) return status;
    }
    wasOpen = isOpenBehind;
  }
  mayTurn_.assign(values_.size(), false);
  std::ranges::sort(nodes_, {}, &Node::place);
  return Status::Ok;
}

// Adds a node on the other side, if there is one.
Status EventSearch::findTurn(std::size_t node, std::size_t single) {
  const OnStretch before = occurrence(nodes_[node], single);
  MinimumSearch search(nodes_[node - 1].place, nodes_[node + 1].place);
  double distance;
  do {
    if (const Status status = addNode(search.point()); status != Status::Ok) return status;
    if (occurrence(nodes_.back(), single) != before) return Status::Ok;
    distance = std::abs(value(nodes_.back(), single));
    nodes_.pop_back();
    values_.resize(values_.size() - singles_.size());
  } while (search.take(distance, 0.01));
  return Status::Ok;
}

// Of the single events that are open, in their order on the line.
Status EventSearch::findRoots(std::size_t stretch) {
  roots_.clear();
  for (std::size_t i = 0; i < singles_.size(); ++i) {
    if (occurrences_[i] != OnStretch::Open) continue;
    double place;
    const Status status = findRoot(nodes_[stretch], nodes_[stretch + 1], i, place);
    if (status != Status::Ok) return status;
    roots_.push_back({place, i});
  }
  std::ranges::stable_sort(roots_, {}, &Root::place);
  return Status::Ok;
}

Status EventSearch::findRoot(const Node& a, const Node& b, std::size_t single, double& place) {
  // At 0 an event does not happen: where a limit state stays there, the event begins at the end.
  const auto besideZero = [](double value) {
    return value == 0 ? std::numeric_limits<double>::min() : value;
  };
  Status status = Status::Ok;
  const auto valueAt = [&](double at) {
    if (status == Status::Ok) status = evaluate(at);
    return status == Status::Ok ? besideZero(system_.limitState(singles_[single])) : 0;
  };
  place = YZEROR(a.place, besideZero(value(a, single)), b.place, besideZero(value(b, single)),
                 valueAt, thoroughness_.tolerance);
  if (historyLevel_ != PrintLevel::None && status == Status::Ok) {
    history_.WRHIST("Solution point: " + fixedField(place, 8, 5) + "   with function value: " +
                    exponentField(system_.limitState(singles_[single]), 12, 5));
  }
  return status;
}

}  // namespace korvelt
