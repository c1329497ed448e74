#include "engine/optim/sqp_report.h"

#include "base/number_fields.h"
#include "engine/optim/sqp.h"

namespace korvelt {
namespace {

constexpr std::string_view margin = "        ";

std::string number(double value) { return exponentField(value, 13, 4); }

}  // namespace

void SqpReport::line(std::string_view text, const std::string& value) const {
  history_->WRHIST(std::string(margin) + std::string(text) + value);
}

void SqpReport::emptyLines(int count) const {
  for (int i = 0; i < count; ++i) history_->WRHIST();
}

void SqpReport::header(const SqpOptions& options) const {
  if (!shows(SqpReportLevel::End)) return;
  const std::string rule = "   " + std::string(75, '-');
  emptyLines(3);
  history_->WRHIST(rule);
  history_->WRHIST("     START OF THE SEQUENTIAL QUADRATIC PROGRAMMING ALGORITHM");
  history_->WRHIST(rule);
  emptyLines(1);
  history_->WRHIST("     PARAMETERS:");
  line("MODE   = ", integerField((options.relaxesAlways ? 5 : 0) + (options.restarts ? 10 : 0), 5));
  line("ACC    = ", number(options.accuracy));
  line("SCBOU  = ", number(options.scaleBound));
  line("MAXFUN = ", integerField(options.maxTrials, 5));
  line("MAXIT  = ", integerField(options.maxIterations, 5));
  line("IPRINT = ", integerField(static_cast<int>(level_), 5));
  if (level_ != SqpReportLevel::Table) return;
  emptyLines(1);
  history_->WRHIST("     OUTPUT IN THE FOLLOWING ORDER:");
  for (const char* legend :
       {"IT    - ITERATION NUMBER,", "F     - OBJECTIVE FUNCTION VALUE,",
        "SCV   - SUM OF CONSTRAINT VIOLATION,", "NA    - NUMBER OF ACTIVE CONSTRAINTS,",
        "I     - NUMBER OF LINE SEARCH ITERATIONS,", "ALPHA - STEPLENGTH PARAMETER,",
        "DELTA - ADDITIONAL VARIABLE TO PREVENTINCONSISTENCY,",
        "DLAN  - MAXIMUM NORM OF LAGRANGIAN GRADIENT,", "KT    - KUHN-TUCKER OPTIMALITY CRITERION"})
    line(legend);
  emptyLines(2);
  history_->WRHIST("  IT         F          SCV     NA  I    ALPHA    DELTA     DLAN      KT");
  history_->WRHIST("  " + std::string(75, '-'));
}

void SqpReport::scaling(bool hasConstraints) const {
  if (!shows(SqpReportLevel::End)) return;
  emptyLines(1);
  history_->WRHIST(hasConstraints ? "     OBJECTIVE AND CONSTRAINT FUNCTIONS WILL BE SCALED"
                                  : "     OBJECTIVE FUNCTION WILL BE SCALED");
}

void SqpReport::iteration(int number, const Iterate& at, Numbers multipliers) const {
  if (!shows(SqpReportLevel::Details)) return;
  emptyLines(2);
  history_->WRHIST("     ITERATION " + integerField(number, 3));
  emptyLines(1);
  line("FUNCTION VALUE:  F(X) = ", exponentField(at.f, 16, 8));
  history_->WRVECT(RunHistory::Layout::Decimal, "VARIABLE:  X =", at.x);
  history_->WRVECT(RunHistory::Layout::Short, "MULTIPLIERS:  U =", multipliers);
  if (!at.g.empty()) history_->WRVECT(RunHistory::Layout::Short, "CONSTRAINTS: G(X) =", at.g);
}

void SqpReport::relaxation(double delta, double price) const {
  if (!shows(SqpReportLevel::Details)) return;
  line("ADDITIONAL VARIABLE TO PREVENT INCONSISTENCY:  DELTA =", number(delta));
  line("PENALTY PARAMETER FOR DELTA:  RHO =", number(price));
}

void SqpReport::meritDirection() const {
  if (shows(SqpReportLevel::Details)) line("**WARNING: AUGMENTED LAGRANGIAN SEARCH DIRECTION");
}

void SqpReport::measures(const Iterate& at, const OptimiserSummary& summary,
                         const Measures& more) const {
  const int active = at.g.empty() ? 0 : static_cast<int>(summary.activeConstraints.size());
  if (level_ == SqpReportLevel::Table) {
    const auto brief = [](double value) {
      return exponentField(value, 10, 2, {.leadingDigits = 0});
    };
    history_->WRHIST(' ' + integerField(summary.iterations, 3) +
                     exponentField(at.f, 16, 8, {.leadingDigits = 0}) + brief(summary.violation) +
                     integerField(active, 4) + integerField(more.trials, 3) + brief(more.step) +
                     brief(more.relaxation) + brief(more.lagrangianNorm) +
                     brief(summary.kuhnTucker));
  }
  if (level_ != SqpReportLevel::Details) return;
  if (!at.g.empty()) {
    line("SUM OF CONSTRAINT VIOLATIONS:                    SCV =", number(summary.violation));
    line("NUMBER OF ACTIVE CONSTRAINTS:                    NAC =", integerField(active, 4));
  }
  line("KUHN-TUCKER OPTIMALITY CONDITION:                KTO =", number(summary.kuhnTucker));
  line("NORM OF LAGRANGIAN GRADIENT:                     NLG =", number(more.lagrangianNorm));
}

void SqpReport::penalties(double curvature, Numbers penalties) const {
  if (!shows(SqpReportLevel::Details)) return;
  line("PRODUCT OF SEARCH DIRECTION WITH BFGS-MATRIX:    DBD =", number(curvature));
  history_->WRVECT(RunHistory::Layout::Short, "PENALTY PARAMETER:  R =", penalties);
}

void SqpReport::slope(double alongDirection) const {
  if (!shows(SqpReportLevel::Details)) return;
  line("PRODUCT LAGRANGIAN GRADIENT WITH SEARCH DIRECTION:  DLP =", number(alongDirection));
}

void SqpReport::lineSearch(int trials, double step) const {
  if (!shows(SqpReportLevel::Details)) return;
  if (trials == 1) {
    line("LINE SEARCH SUCCESSFUL AFTER ONE STEP:  ALPHA = 1.");
  } else {
    line("LINE SEARCH SUCCESSFUL AFTER",
         integerField(trials, 3) + " STEPS:  ALPHA =" + number(step));
  }
}

void SqpReport::failure(OptimiserEnd end, double detail) const {
  if (!shows(SqpReportLevel::End)) return;
  switch (end) {
    case OptimiserEnd::IterationLimit:
      return history_->WRHIST("      **MORE THAN MAXIT ITERATIONS");
    case OptimiserEnd::LineSearchLimit:
      return line("**MORE THAN MAXFUN FUNC-CALLS IN LINE SEARCH");
    case OptimiserEnd::NoDescent:
      return line("**SEARCH DIRECTION NOT PROFITABLE:  DPHI*P =", number(detail));
    case OptimiserEnd::InconsistentConstraints:
      return line("**ERROR IN QL. IFAIL(QL) = ", integerField(10 + static_cast<int>(detail), 3));
    case OptimiserEnd::Infeasible:
      return line("**UNDERFLOW IN D(T)*B*D AND INFEASIBLE ITERATE X");
    case OptimiserEnd::Underflow:
      return line("**UNDERFLOW IN BFGS-UPDATE");
    case OptimiserEnd::Running:
    case OptimiserEnd::Converged:
    case OptimiserEnd::EvaluationFailed:
      break;
  }
}

void SqpReport::restart() const {
  if (!shows(SqpReportLevel::End)) return;
  const std::string rule = "     " + std::string(60, '-');
  emptyLines(3);
  history_->WRHIST(rule);
  history_->WRHIST("     RESTART");
  history_->WRHIST(rule);
}

void SqpReport::conclusion(const Iterate& at, const OptimiserSummary& summary, int subproblems,
                           Numbers lower, Numbers upper) const {
  if (!shows(SqpReportLevel::End)) return;
  const auto distances = [&](std::string_view title, Numbers bounds) {
    std::vector<double> values(bounds.begin(), bounds.end());
    for (std::size_t i = 0; i < values.size(); ++i) values[i] -= at.x[i];
    history_->WRVECT(preciseBounds_ ? RunHistory::Layout::Exact : RunHistory::Layout::Short, title,
                     values);
  };
  emptyLines(2);
  history_->WRHIST("     * FINAL CONVERGENCE ANALYSIS");
  emptyLines(1);
  line("OBJECTIVE FUNCTION VALUE:  F(X) =", exponentField(at.f, 16, 8));
  history_->WRVECT(RunHistory::Layout::Decimal, "APPROXIMATION OF SOLUTION:  X =", at.x);
  history_->WRVECT(RunHistory::Layout::Short,
                   "APPROXIMATION OF MULTIPLIERS:  U =", summary.multipliers);
  if (!at.g.empty())
    history_->WRVECT(RunHistory::Layout::Short, "CONSTRAINT VALUES:  G(X) =", at.g);
  distances("DISTANCE FROM LOWER BOUND:  XL-X =", lower);
  distances("DISTANCE FROM UPPER BOUND:  XU-X =", upper);
  line("NUMBER OF FUNC-CALLS:  NFUNC =", integerField(summary.valueCalls, 4));
  line("NUMBER OF GRAD-CALLS:  NGRAD =", integerField(summary.gradientCalls, 4));
  line("NUMBER OF QL-CALLS:    NQL   =", integerField(subproblems, 4));
  emptyLines(2);
}

}  // namespace korvelt
