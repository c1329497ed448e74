// Where events happen along a line through standard normal space. The line is walked in steps;
// where a limit state changes its sign its root is found, and where it comes nearer to 0 and turns
// back its extreme, so that narrow events are not stepped over. Roots are those of single events:
// what is combined of them begins and ends with one of them.
//
// A line ends early where variables have no value any more: a factor on stresses that is normally
// distributed cannot be negative, though its distribution goes on.
#pragma once

#include <functional>
#include <span>
#include <vector>

#include "engine/evaluation/analysis.h"

namespace korvelt {

// Whether an event happens on a stretch of the line. Open: it begins or ends there. They stand in
// the order of limit states, so that an intersection has the greatest of its members, a union the
// least.
enum class OnStretch : char { Yes, Open, No };
constexpr OnStretch opposite(OnStretch occurrence) {
  return occurrence == OnStretch::Yes  ? OnStretch::No
         : occurrence == OnStretch::No ? OnStretch::Yes
                                       : OnStretch::Open;
}

// Places on the line; 0 is its base. What happens where the search ends is taken to go on for ever.
struct LineInterval {
  double from = 0, to = 0;
  int begins = -1, ends = -1;  // the single event whose limit state is 0 there
};

// An event that is wanted: how it follows from the single events, and where it happens, rising.
struct EventOnLine {
  std::function<OnStretch(std::span<const OnStretch> singles)> occurrence;
  std::vector<LineInterval> intervals;
};

class EventSearch {
 public:
  struct Thoroughness {
    double step;       // infinite: only the base and the two ends are looked at
    double tolerance;  // of the place of a root
  };

  // `singles` are the events of the system that the wanted ones are made of, in their order.
  EventSearch(Analysis& analysis, std::vector<int> singles, const Thoroughness& thoroughness);

  // Searches from the base as far as `reach` in the direction, of length 1, and in its opposite.
  Status search(Numbers base, Numbers direction, double reach, std::span<EventOnLine> events);

 private:
  struct Node {
    double place;
    std::size_t row;  // of its values
  };
  struct Root {
    double place;
    std::size_t single;
  };

  Status evaluate(double place, Report report = Report::On);
  void tellValue(double place, int single);
  Status addNode(double place, Report report = Report::On);
  Status walk(double reach);
  Status walkTowards(double end);
  Status findTurns(std::span<const EventOnLine> events);
  Status findTurn(std::size_t node, std::size_t single);
  void follow(double place, int single, std::span<EventOnLine> events) const;
  Status findRoots(std::size_t stretch);
  Status findRoot(const Node& a, const Node& b, std::size_t single, double& place);

  std::size_t slot(const Node& node, std::size_t single) const {
    return node.row * singles_.size() + single;
  }
  double value(const Node& node, std::size_t single) const { return values_[slot(node, single)]; }
  bool mayTurn(const Node& node, std::size_t single) const { return mayTurn_[slot(node, single)]; }
  OnStretch occurrence(const Node& node, std::size_t single) const {
    return value(node, single) < 0 ? OnStretch::Yes : OnStretch::No;
  }
  void classify(std::size_t stretch);

  Evaluator& system_;
  RunHistory& history_;
  const PrintLevel historyLevel_;
  const std::vector<int> singles_;
  const Thoroughness thoroughness_;
  Numbers base_, direction_;
  std::vector<double> point_;
  std::vector<Node> nodes_;  // with the values of all single events
  std::vector<double> values_;
  std::vector<bool> mayTurn_;           // whether there could be a crossing beside the node
  std::vector<OnStretch> occurrences_;  // of the single events on a stretch between two nodes
  std::vector<Root> roots_;             // on it
};

}  // namespace korvelt
