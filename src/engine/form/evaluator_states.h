// One limit state of a subproblem, as a search sees it.
#pragma once

#include "engine/evaluation/evaluator.h"
#include "engine/form/design_point.h"

namespace korvelt {

class EvaluatorStates : public LimitStates {
 public:
  // The first event; `level` is taken from its limit state. The report is that of points without a
  // value.
  explicit EvaluatorStates(Evaluator& evaluator, double level = 0, Report report = Report::On)
      : LimitStates(evaluator.edges(evaluator.problem().order)),
        evaluator_(evaluator),
        level_(level),
        report_(report) {}

  int coordinates() const override { return evaluator_.problem().vSize; }
  int constraints() const override { return 1; }
  int equalities() const override { return 1; }
  Status evaluate(Numbers v, Request request, std::span<const int> wanted, std::span<double> g,
                  Matrix& dg) override;

 private:
  Evaluator& evaluator_;
  double level_;
  Report report_;
};

}  // namespace korvelt
