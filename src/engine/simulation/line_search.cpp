#include "engine/simulation/line_search.h"

#include <algorithm>

#include "numerics/root_search.h"

namespace korvelt {
namespace {

struct Node {
  double place, value;
  bool isSafe() const { return value >= 0; }
};

class LineSearch {
 public:
  LineSearch(LimitStateOnLine limitState, const AnalysisOptions::AxisOrthogonal& options)
      : limitState_(limitState), options_(options) {}

  // The parts of an interval in which the event happens.
  Status search(const LineInterval& interval, double middle, std::vector<LineInterval>& found) {
    constexpr int fast = 1, thorough = 4;
    nodes_.clear();
    add(interval.from);
    add(interval.to);
    if (options_.search == thorough) {
      march(interval);
    } else if (options_.search != fast && status_ == Status::Ok &&
               nodes_[0].isSafe() == nodes_[1].isSafe()) {
      if (nodes_[0].isSafe()) {
        subdivide(interval);
      } else if (middle > interval.from && middle < interval.to) {
        add(middle);
      }
    }
    if (status_ == Status::Ok) collect(found);
    return status_;
  }

 private:
  void add(double place) {
    if (status_ != Status::Ok) return;
    double value = 0;
    status_ = limitState_(place, value);
    nodes_.push_back({place, value});
  }

  void march(const LineInterval& interval) {
    const double step = options_.firstIncrement;
    for (double place = interval.from + step; place < interval.to; place += step) add(place);
  }

  // Halves the distances until one place lies on the other side, or they are small.
  void subdivide(const LineInterval& interval) {
    const bool isSafe = nodes_[0].isSafe();
    double distance = (interval.to - interval.from) / 2;
    for (int level = 1; level <= options_.bounds && distance >= options_.smallestIncrement;
         ++level, distance /= 2) {
      for (double place = interval.to - distance; place > interval.from; place -= 2 * distance) {
        add(place);
        if (status_ != Status::Ok || nodes_.back().isSafe() != isSafe) return;
      }
    }
  }

  void collect(std::vector<LineInterval>& found) {
    std::ranges::sort(nodes_, {}, &Node::place);
    double from = nodes_[0].place;
    for (std::size_t i = 1; i < nodes_.size(); ++i) {
      const Node &a = nodes_[i - 1], &b = nodes_[i];
      if (a.isSafe() == b.isSafe()) continue;
      const double root = findRoot(a, b);
      if (b.isSafe()) {
        found.push_back({from, root});
      } else {
        from = root;
      }
    }
    if (!nodes_.back().isSafe()) found.push_back({from, nodes_.back().place});
  }

  double findRoot(const Node& a, const Node& b) {
    const auto value = [this](double place) {
      double result = 0;
      if (status_ == Status::Ok) status_ = limitState_(place, result);
      return status_ == Status::Ok ? result : 0;
    };
    return YZEROR(a.place, a.value, b.place, b.value, value, options_.toleranceX);
  }

  LimitStateOnLine limitState_;
  const AnalysisOptions::AxisOrthogonal& options_;
  Status status_ = Status::Ok;
  std::vector<Node> nodes_;
};

}  // namespace

Status YINTR1(LimitStateOnLine limitState, const AnalysisOptions::AxisOrthogonal& options,
              double middle, std::vector<LineInterval>& intervals) {
  LineSearch search(limitState, options);
  std::vector<LineInterval> found;
  for (const LineInterval& each : intervals) {
    if (const Status status = search.search(each, middle, found); status != Status::Ok) {
      return status;
    }
  }
  intervals = std::move(found);
  return Status::Ok;
}

}  // namespace korvelt
