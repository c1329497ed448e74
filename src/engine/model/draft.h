// A model while it is set up (set_up.h). Its steps stand in steps.h, in their order.
//
// Variables keep the index with which they were met, while steps add to them; in what order they
// count is told by a list. numberVariables sorts them and renumbers all who refer to them, and the
// steps after it work on the sorted model.
#pragma once

#include <unordered_map>
#include <vector>

#include "engine/model/set_up.h"
#include "engine/model/stored_variables.h"

namespace korvelt {

// The subproblems of a draft. Those of generated distributions follow each other.
namespace draftProblem {
inline constexpr int outer = 0;  // empty unless the analysis is nested
inline constexpr int system = 1;
inline constexpr int firstGenerated = 2;
}  // namespace draftProblem

struct Draft {
  explicit Draft(const SetUpRequest& analysis);

  const SetUpRequest& request;
  const int object;  // that is analysed: an event or a variable
  const AnalysisOptions& options;
  AnalysisModel model;

  StoredVariables stored;
  std::vector<int> order;  // in which variables count
  std::size_t ahead = 0;   // so many of them are in groups, or belong to generated distributions

  // Called by numberVariables: sorts the variables, and gives the new number of each.
  std::vector<int> sort();

  // The variable with this record that a subproblem uses. The outer loop and the system share
  // theirs, and generated distributions use them too where they have none of their own. -1: there
  // is none.
  int find(int record, int subproblem) const;
  int add(int record, int subproblem);  // it has its name and its dimension, and nothing else yet

  bool continuous() const {  // a process
    return options.type == AnalysisType::CrossingRate ||
           options.type == AnalysisType::ProcessProbability;
  }
  bool discrete() const { return options.type == AnalysisType::ProcessDistribution; }
  bool deterministic() const {
    return options.type == AnalysisType::Deterministic ||
           options.type == AnalysisType::DeterministicRun;
  }
  bool findsProbability() const {
    return continuous() || options.type == AnalysisType::Probability;
  }
  bool searchesDesignPoints() const;

  ModelVariable& variable(int index) { return model.variables[static_cast<std::size_t>(index)]; }
  Subproblem& problem(int index) { return model.subproblems[static_cast<std::size_t>(index)]; }

 private:
  std::unordered_map<long long, int> found_;
};

}  // namespace korvelt
