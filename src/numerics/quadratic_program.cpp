#include "numerics/quadratic_program.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "numerics/constants.h"
#include "numerics/linear_systems.h"
#include "numerics/matrix_products.h"
#include "numerics/vectors.h"

namespace korvelt {
namespace {

constexpr double epsilon = std::numeric_limits<double>::epsilon();

// The dual active set method of Goldfarb and Idnani. It starts at the minimum without constraints
// and takes in one violated constraint after the other; x is always the minimum subject to the
// active ones.
//
// With N the gradients of the active constraints, J satisfies J'GJ = I and J'N = (R, 0)': the first
// columns of J belong to the active constraints, the others span the directions that are still
// free.
class DualMethod {
 public:
  int solve(const QuadraticProgram& program, QuadraticSolution& solution);

 private:
  struct Residual {
    double value;  // a'x - b
    double size;   // of the terms it is the sum of: its rounding error is a small part of this
  };

  // A bound of a variable is a constraint whose gradient has a single element, 1 or -1.
  struct Bound {
    int variable;
    double sign;
  };

  int variables() const { return program_->hessian.columns(); }
  int generalConstraints() const { return program_->constraints.columns(); }
  int allConstraints() const {
    return generalConstraints() + static_cast<int>(program_->lower.size() + program_->upper.size());
  }
  bool isEquality(int constraint) const { return constraint < program_->equalities; }
  bool isBound(int constraint) const { return constraint >= generalConstraints(); }
  Bound boundOf(int constraint) const;
  double gradientNorm(int constraint) const { return isBound(constraint) ? 1 : norms_[constraint]; }
  int iterate();
  bool factorise();
  bool factoriseSafely();
  void startUnconstrained();
  Residual residual(int constraint) const;
  int mostViolated() const;
  bool enforce(int constraint);
  void findMultiplierChange();
  std::size_t firstToVanish(double& step) const;
  void projectGradient(int constraint);
  double termSize(int constraint) const;
  void activate(int constraint, double multiplier);
  void drop(std::size_t place);
  void rotate(int first, int second, double cosine, double sine);
  void refine();
  void findSlope();
  void returnToBounds();
  bool isMet(int constraint) const;
  bool holds() const;
  void finish();

  const QuadraticProgram* program_ = nullptr;
  QuadraticSolution* solution_ = nullptr;
  std::vector<double> x_;
  std::vector<int> active_;
  std::vector<double> multipliers_;       // of the active constraints
  std::vector<double> multiplierChange_;  // with the multiplier of the new constraint
  std::vector<double> norms_;             // of the constraint gradients
  std::vector<char> settled_;             // active, or implied by the active ones
  Matrix j_;
  Matrix r_;
  std::vector<double> direction_;  // J'a
  std::vector<double> slope_;      // Gx + g
  std::vector<double> step_;
};

int DualMethod::solve(const QuadraticProgram& program, QuadraticSolution& solution) {
  program_ = &program;
  solution_ = &solution;
  solution.addedDiagonal = 0;
  solution.increases = 0;
  active_.clear();
  multipliers_.clear();
  x_.assign(variables(), 0.0);
  step_.assign(variables(), 0.0);
  const int result = iterate();
  finish();
  return result;
}

int DualMethod::iterate() {
  norms_.resize(generalConstraints());
  settled_.assign(allConstraints(), 0);
  for (int c = 0; c < generalConstraints(); ++c) {
    norms_[c] = DNRM2(program_->constraints.column(c));
    const double bound = program_->bounds[c];
    if (norms_[c] == 0) {
      if (bound > 0 || (bound != 0 && isEquality(c))) return -(c + 1);
      settled_[c] = 1;
    }
  }
  if (!factorise()) return 0;
  startUnconstrained();

  int iterations = 1;
  for (int c = 0; c < program_->equalities; ++c, ++iterations)
    if (settled_[c] == 0 && !enforce(c)) return -(c + 1);
  const int mostIterations = 50 * (variables() + allConstraints() + 1);
  for (; iterations <= mostIterations; ++iterations) {
    int next = mostViolated();
    if (next < 0) {
      refine();
      if (holds()) return iterations;
      next = mostViolated();  // where G says little, x may have gone far enough to meet another one
      if (next < 0) break;
    }
    if (!enforce(next)) return -(next + 1);
  }
  return 0;
}

DualMethod::Bound DualMethod::boundOf(int constraint) const {
  const int place = constraint - generalConstraints(), n = variables();
  return place < n ? Bound{place, 1} : Bound{place - n, -1};
}

// J is the inverse of the Cholesky factor of G.
bool DualMethod::factorise() {
  if (!program_->isFactored) return factoriseSafely();
  j_ = program_->hessian;
  return DTRDI(j_, Triangle::Upper) == 0;
}

// A G that isn't safely positive definite gets a larger diagonal,
// and so does one that hardly depends on some variable: J would be so large there that rounding
// errors of the constraints passed for impossible ones.
bool DualMethod::factoriseSafely() {
  const int n = variables();
  const Matrix& g = program_->hessian;
  double largest = 0;
  for (int i = 0; i < n; ++i) largest = std::max(largest, std::abs(g(i, i)));
  if (largest == 0) largest = 1;
  double& added = solution_->addedDiagonal;
  while (added <= 1e6 * largest) {
    j_ = g;
    for (int i = 0; i < n; ++i) j_(i, i) += added;
    bool safe = DPOFA(j_) == 0;
    for (int i = 0; safe && i < n; ++i)
      safe = j_(i, i) * j_(i, i) > 4 * n * epsilon * (largest + added);
    if (safe) {
      for (int i = 0; i < n; ++i)
        for (int k = i + 1; k < n; ++k) j_(k, i) = 0;
      return DTRDI(j_, Triangle::Upper) == 0;
    }
    // Large enough that rounding errors of G don't decide where x goes, small enough to leave alone
    // what G does decide.
    added = added == 0 ? 1e-10 * largest : 10 * added;
    ++solution_->increases;
  }
  return false;
}

void DualMethod::startUnconstrained() {
  const int n = variables();
  r_.reset(n, n);
  direction_.assign(n, 0.0);
  FKYPTX(direction_, j_, program_->gradient);
  FKYMMX(x_, j_, direction_);
}

DualMethod::Residual DualMethod::residual(int constraint) const {
  if (isBound(constraint)) {
    const auto [variable, sign] = boundOf(constraint);
    const double bound = sign > 0 ? program_->lower[variable] : program_->upper[variable];
    return {sign * (x_[variable] - bound), std::abs(x_[variable]) + std::abs(bound)};
  }
  const std::span<const double> a = program_->constraints.column(constraint);
  const double bound = program_->bounds[constraint];
  Residual result{-bound, std::abs(bound)};
  for (std::size_t i = 0; i < a.size(); ++i) {
    result.value += a[i] * x_[i];
    result.size += std::abs(a[i] * x_[i]);
  }
  return result;
}

// The inequality that x violates most, -1 when it violates none by more than rounding errors.
int DualMethod::mostViolated() const {
  int worst = -1;
  double largest = 0;
  for (int c = program_->equalities; c < allConstraints(); ++c) {
    if (settled_[c] != 0) continue;
    const Residual at = residual(c);
    if (at.value >= -10 * epsilon * at.size) continue;
    if (-at.value / gradientNorm(c) > largest) {
      largest = -at.value / gradientNorm(c);
      worst = c;
    }
  }
  return worst;
}

// Moves x to the minimum on the constraint's bound, dropping inequalities that would then hold x
// back for no reason. False when no x meets it together with the others.
bool DualMethod::enforce(int constraint) {
  const double side = isEquality(constraint) && residual(constraint).value > 0 ? -1 : 1;
  double multiplier = 0;
  for (;;) {
    const std::size_t held = active_.size();
    projectGradient(constraint);
    DSCAL(side, direction_);
    const std::span<double> free = std::span(direction_).subspan(held);

    findMultiplierChange();
    double dualStep;
    const std::size_t blocking = firstToVanish(dualStep);

    // Is there a free direction across the bound, or are these components rounding errors?
    const double freeNorm = DNRM2(free);
    const bool canMove = freeNorm > 100 * epsilon * termSize(constraint);
    if (!canMove) {
      returnToBounds();
      if (isMet(constraint)) {
        settled_[constraint] = 1;  // it follows from the active ones
        return true;
      }
    }
    const double miss = std::max(0.0, -side * residual(constraint).value);
    const double fullStep = canMove ? miss / freeNorm / freeNorm : infinity;
    const double step = std::min(dualStep, fullStep);
    if (!std::isfinite(step)) return false;

    for (std::size_t k = 0; k < held; ++k) multipliers_[k] -= step * multiplierChange_[k];
    multiplier += step;
    if (canMove)
      for (std::size_t k = held; k < direction_.size(); ++k)
        DAXPY(step * direction_[k], j_.column(static_cast<int>(k)), x_);
    if (fullStep <= dualStep) {
      DSCAL(side, direction_);
      activate(constraint, side * multiplier);
      return true;
    }
    drop(blocking);
  }
}

// How the multipliers change with that of the new constraint: R change = J'a.
void DualMethod::findMultiplierChange() {
  const std::size_t held = active_.size();
  multiplierChange_.resize(held);
  for (std::size_t k = held; k-- > 0;) {
    double change = direction_[k];
    for (std::size_t l = k + 1; l < held; ++l) change -= r_(k, l) * multiplierChange_[l];
    multiplierChange_[k] = change / r_(k, k);
  }
}

// The place of the active inequality whose multiplier is the first to become 0, and after what
// step: infinity when none does.
std::size_t DualMethod::firstToVanish(double& step) const {
  step = infinity;
  std::size_t first = active_.size();
  for (std::size_t k = 0; k < active_.size(); ++k) {
    if (isEquality(active_[k]) || !(multiplierChange_[k] > 0)) continue;
    const double until = multipliers_[k] / multiplierChange_[k];
    if (until < step) {
      step = until;
      first = k;
    }
  }
  return first;
}

void DualMethod::projectGradient(int constraint) {
  if (isBound(constraint)) {
    const auto [variable, sign] = boundOf(constraint);
    for (int k = 0; k < variables(); ++k) direction_[k] = sign * j_(variable, k);
  } else {
    std::fill(direction_.begin(), direction_.end(), 0.0);
    FKYPTX(direction_, j_, program_->constraints.column(constraint));
  }
}

// The size of the terms that the components of J'a are sums of.
double DualMethod::termSize(int constraint) const {
  if (isBound(constraint)) return DNRM2(direction_);
  const std::span<const double> a = program_->constraints.column(constraint);
  double squares = 0;
  for (int k = 0; k < variables(); ++k) {
    const std::span<const double> column = j_.column(k);
    double sum = 0;
    for (std::size_t i = 0; i < a.size(); ++i) sum += std::abs(column[i] * a[i]);
    squares += sum * sum;
  }
  return std::sqrt(squares);
}

// Turns two columns of J into one another.
void DualMethod::rotate(int first, int second, double cosine, double sine) {
  const std::span<double> a = j_.column(first), b = j_.column(second);
  for (std::size_t i = 0; i < a.size(); ++i) {
    const double old = a[i];
    a[i] = cosine * old + sine * b[i];
    b[i] = cosine * b[i] - sine * old;
  }
}

// Takes the constraint in whose J'a `direction_` holds.
void DualMethod::activate(int constraint, double multiplier) {
  const int place = static_cast<int>(active_.size());
  for (int k = variables() - 1; k > place; --k) {
    const double size = std::hypot(direction_[k - 1], direction_[k]);
    if (direction_[k] == 0) continue;
    rotate(k - 1, k, direction_[k - 1] / size, direction_[k] / size);
    direction_[k - 1] = size;
    direction_[k] = 0;
  }
  for (int k = 0; k <= place; ++k) r_(k, place) = direction_[k];
  active_.push_back(constraint);
  multipliers_.push_back(multiplier);
  settled_[constraint] = 1;
}

void DualMethod::drop(std::size_t place) {
  settled_[active_[place]] = 0;
  const int from = static_cast<int>(place);
  const int last = static_cast<int>(active_.size()) - 1;
  for (int c = from; c < last; ++c) {
    // Column c + 1 of R moves to c; a rotation brings it back to triangular form.
    for (int k = 0; k <= c + 1; ++k) r_(k, c) = r_(k, c + 1);
    const double size = std::hypot(r_(c, c), r_(c + 1, c));
    if (size == 0) continue;
    const double cosine = r_(c, c) / size, sine = r_(c + 1, c) / size;
    r_(c, c) = size;
    r_(c + 1, c) = 0;
    for (int l = c + 2; l <= last; ++l) {
      const double upper = r_(c, l);
      r_(c, l) = cosine * upper + sine * r_(c + 1, l);
      r_(c + 1, l) = cosine * r_(c + 1, l) - sine * upper;
    }
    rotate(c, c + 1, cosine, sine);
  }
  active_.erase(active_.begin() + from);
  multipliers_.erase(multipliers_.begin() + from);
}

// Takes the rounding errors of all steps out of x: along the active bounds to the minimum, then
// back onto the bounds; twice, because each of the two disturbs the other a little.
void DualMethod::refine() {
  for (int round = 0; round < 2; ++round) {
    findSlope();
    std::fill(step_.begin(), step_.end(), 0.0);
    FKYMTX(step_, j_, slope_);
    std::fill_n(step_.begin(), active_.size(), 0.0);
    FKYPMX(x_, j_, step_);

    returnToBounds();
  }
}

void DualMethod::findSlope() {
  slope_ = program_->gradient;
  if (program_->isFactored) {
    std::fill(step_.begin(), step_.end(), 0.0);
    FKYPMX(step_, program_->hessian, x_);
    FKYPTX(slope_, program_->hessian, step_);
  } else {
    FKYPMX(slope_, program_->hessian, x_);
    DAXPY(solution_->addedDiagonal, x_, slope_);
  }
}

// The shortest way (measured by G) back onto the active bounds.
void DualMethod::returnToBounds() {
  std::fill(step_.begin(), step_.end(), 0.0);
  for (int k = 0; k < static_cast<int>(active_.size()); ++k) {  // R' step = what the bounds miss
    const double known = DDOT(r_.column(k).first(k), std::span(step_).first(k));
    step_[k] = -(residual(active_[k]).value + known) / r_(k, k);
  }
  FKYPMX(x_, j_, step_);
}

// Does x meet the constraint, as well as its rounding errors allow?
bool DualMethod::isMet(int constraint) const {
  const auto [value, size] = residual(constraint);
  const double miss = isEquality(constraint) ? std::abs(value) : -value;
  const double terms =
      isBound(constraint) ? size
                          : norms_[constraint] * DNRM2(x_) + std::abs(program_->bounds[constraint]);
  return miss <= 1e-12 * terms + program_->tolerance * gradientNorm(constraint);
}

bool DualMethod::holds() const {
  for (double value : x_)
    if (!std::isfinite(value)) return false;
  for (int c = 0; c < allConstraints(); ++c)
    if (!isMet(c)) return false;
  return true;
}

// Hands out x, exactly within its bounds, and the multipliers that belong to it.
void DualMethod::finish() {
  solution_->active = active_;
  solution_->multipliers = multipliers_;
  const std::span<double> multipliers = solution_->multipliers;
  if (!active_.empty()) {  // R multipliers = the first part of J'(Gx + g)
    findSlope();
    std::fill(direction_.begin(), direction_.end(), 0.0);
    FKYPTX(direction_, j_, slope_);
    findMultiplierChange();
    std::copy(multiplierChange_.begin(), multiplierChange_.end(), multipliers.begin());
  }
  for (std::size_t k = 0; k < multipliers.size(); ++k)
    if (!isEquality(active_[k])) multipliers[k] = std::max(0.0, multipliers[k]);
  for (std::size_t i = 0; i < program_->lower.size(); ++i)
    x_[i] = std::min(std::max(x_[i], program_->lower[i]), program_->upper[i]);
  for (int constraint : active_) {
    if (!isBound(constraint)) continue;
    const auto [variable, sign] = boundOf(constraint);
    x_[variable] = sign > 0 ? program_->lower[variable] : program_->upper[variable];
  }
  solution_->x = x_;
}

}  // namespace

class QuadraticSolver::Method : public DualMethod {};

QuadraticSolver::QuadraticSolver() : method_(std::make_unique<Method>()) {}
QuadraticSolver::QuadraticSolver(QuadraticSolver&&) noexcept = default;
QuadraticSolver& QuadraticSolver::operator=(QuadraticSolver&&) noexcept = default;
QuadraticSolver::~QuadraticSolver() = default;

int QuadraticSolver::solve(const QuadraticProgram& program, QuadraticSolution& solution) {
  assert(program.hessian.rows() == program.hessian.columns() &&
         static_cast<int>(program.gradient.size()) == program.hessian.rows() &&
         program.constraints.columns() == static_cast<int>(program.bounds.size()) &&
         program.equalities <= program.constraints.columns() &&
         program.lower.size() == program.upper.size() &&
         (program.lower.empty() || program.lower.size() == program.gradient.size()));
  return method_->solve(program, solution);
}

int QpSolve(const QuadraticProgram& program, QuadraticSolution& solution) {
  return QuadraticSolver().solve(program, solution);
}

}  // namespace korvelt
