// Random variables that act through a common one have a common importance factor: their
// coordinates in V cannot be told apart.
#include <algorithm>

#include "engine/model/sources.h"
#include "engine/model/steps.h"

namespace korvelt {
namespace {

constexpr int none = 0;

class ImportanceGroups {
 public:
  explicit ImportanceGroups(const AnalysisModel& model)
      : model_(model), groups_(model.variables.size(), none) {}

  std::vector<int> find(const Subproblem& problem) {
    std::vector<int> random = problem.order;
    std::erase_if(random, [this](int each) { return !isRandom(at(each)); });
    std::ranges::sort(random);
    for (const int each : random)
      if (groupOf(each) == none) joinSources(each);
    for (const int each : random)
      if (groupOf(each) == none && at(each).dimension != 1) groupOf(each) = ++count_;
    numberFromOne(random);

    std::vector<int> byCoordinate(static_cast<std::size_t>(problem.vSize), none);
    for (const int each : random)
      std::fill_n(byCoordinate.begin() + at(each).v, at(each).dimension, groupOf(each));
    return byCoordinate;
  }

 private:
  const ModelVariable& at(int variable) const {
    return model_.variables[static_cast<std::size_t>(variable)];
  }
  int& groupOf(int variable) { return groups_[static_cast<std::size_t>(variable)]; }

  // All random variables on which this one depends get one group, together with the groups that
  // they had.
  void joinSources(int variable) {
    std::vector<int> sources = at(variable).sources;
    std::erase_if(sources, [&](int each) { return each == variable || !isRandom(at(each)); });
    if (sources.size() < 2) return;
    std::vector<int> joined;
    for (const int each : sources)
      if (groupOf(each) != none) joined.push_back(groupOf(each));
    const int group = joined.empty() ? ++count_ : std::ranges::min(joined);
    for (const int each : sources) groupOf(each) = group;
    for (int& each : groups_)
      if (std::ranges::count(joined, each) > 0) each = group;
  }

  void numberFromOne(const std::vector<int>& random) {
    std::vector<int> numbers(static_cast<std::size_t>(count_) + 1, none);
    for (const int each : random) numbers[static_cast<std::size_t>(groupOf(each))] = 1;
    numbers[none] = none;
    int next = none;
    for (int& number : numbers)
      if (number != none) number = ++next;
    for (const int each : random) groupOf(each) = numbers[static_cast<std::size_t>(groupOf(each))];
  }

  const AnalysisModel& model_;
  std::vector<int> groups_;  // by variable
  int count_ = 0;
};

}  // namespace

Status groupImportance(Draft& draft) {
  if (!draft.findsProbability()) return Status::Ok;
  draft.model.importanceGroups =
      ImportanceGroups(draft.model).find(draft.problem(draft.model.top()));
  return Status::Ok;
}

}  // namespace korvelt
