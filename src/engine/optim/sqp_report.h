// What an Sqp search tells in the run history.
#pragma once

#include <string>
#include <string_view>

#include "engine/basis/run_history.h"
#include "engine/optim/optimiser.h"

namespace korvelt {

struct SqpOptions;

enum class SqpReportLevel {
  None,
  End,      // why the search ended, and where
  Table,    // also a line for every iteration
  Details,  // also everything about every iteration, in place of the table
};

class SqpReport {
 public:
  SqpReport(SqpReportLevel level, bool preciseBounds, RunHistory* history)
      : level_(history && history->on() ? level : SqpReportLevel::None),
        preciseBounds_(preciseBounds),
        history_(history) {}

  void header(const SqpOptions& options) const;
  void scaling(bool hasConstraints) const;

  // ---- Within an iteration, in this order

  void iteration(int number, const Iterate& at, Numbers multipliers) const;
  void relaxation(double delta, double price) const;
  void meritDirection() const;
  struct Measures {
    double relaxation, lagrangianNorm;
    int trials;  // of the line search before
    double step;
  };
  void measures(const Iterate& at, const OptimiserSummary& summary, const Measures& more) const;
  void penalties(double curvature, Numbers penalties) const;
  void slope(double alongDirection) const;
  void lineSearch(int trials, double step) const;

  // ---- The end

  // `detail` is the slope along the direction, or the constraint (from 1) that cannot be met.
  void failure(OptimiserEnd end, double detail) const;
  void restart() const;
  void conclusion(const Iterate& at, const OptimiserSummary& summary, int subproblems,
                  Numbers lower, Numbers upper) const;

 private:
  void line(std::string_view text, const std::string& value = {}) const;
  void emptyLines(int count) const;
  bool shows(SqpReportLevel level) const { return level_ >= level; }

  SqpReportLevel level_;
  bool preciseBounds_;
  RunHistory* history_;
};

}  // namespace korvelt
