#include "distributions/spline_fit.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "base/messages.h"
#include "numerics/quadratic_program.h"
#include "numerics/vectors.h"

namespace korvelt {
namespace {

constexpr int mostBasisFunctions = 110;
constexpr int plainOrder = 4;     // of the distribution function
constexpr int unimodalOrder = 5;  // one more, so that the curvature of the density is continuous

bool isBetween(int number, int first, int last) { return number >= first && number <= last; }

// `u` are the values on the unit interval, where the fit works; only its result is in the user's
// units.
SplineFault check(const SplineData& data, std::span<const double> u, double top,
                  const SplineOptions& options) {
  const int count = static_cast<int>(u.size());
  if (count == 0) return SplineFault::BadBasisFunctions;
  for (int i = 0; i + 1 < count; ++i)
    if (!(u[i] < u[i + 1])) return SplineFault::ValuesNotIncreasing;
  const bool outsideLower = !(u.front() > 0);
  const bool outsideUpper = !(u.back() < 1);
  if (outsideLower && outsideUpper) return SplineFault::OutsideBothBounds;
  if (outsideLower) return SplineFault::OutsideLowerBound;
  if (outsideUpper) return SplineFault::OutsideUpperBound;
  if (!std::all_of(data.weights.begin(), data.weights.end(), [](double w) { return w > 0; }))
    return SplineFault::BadWeights;

  const int wanted = options.basisFunctions;
  if (options.unimodal) {
    if (options.endCondition != SplineOptions::zeroEnds) return SplineFault::UnimodalNeedsZeroEnds;
    if (wanted < 6 || wanted > count + 5) return SplineFault::BadBasisFunctions;
    if (!isBetween(options.topMethod, SplineOptions::meanTop, SplineOptions::givenTop))
      return SplineFault::BadTopMethod;
    if (!isBetween(options.leftInflections, SplineOptions::convex, SplineOptions::anyBend))
      return SplineFault::BadLeftInflections;
    if (!isBetween(options.rightInflections, SplineOptions::convex, SplineOptions::anyBend))
      return SplineFault::BadRightInflections;
    if (!(options.shape >= 0)) return SplineFault::BadShape;
    if (options.topMethod == SplineOptions::givenTop && !(top > 0 && top < 1))
      return SplineFault::BadTop;
  } else {
    if (!isBetween(options.endCondition, SplineOptions::freeEnds, SplineOptions::equalEnds))
      return SplineFault::BadBasisFunctions;
    const int most = options.endCondition == SplineOptions::freeEnds ? count + 2 : count + 4;
    if (wanted < 4 || wanted > most) return SplineFault::BadBasisFunctions;
  }
  return wanted > mostBasisFunctions ? SplineFault::TooManyBasisFunctions : SplineFault::None;
}

// ---- Knots

// Spreads `count` inner knots as the data lie: each is the mean of a part of them, all parts having
// the same size.
std::vector<double> innerKnots(std::span<const double> u, int count) {
  std::vector<double> knots;
  const int size = static_cast<int>(u.size());
  for (int k = 0; k < count; ++k) {
    double sum = 0;
    for (int i = 0; i < size; ++i) sum += u[(k * size + i) / count];
    knots.push_back(sum / size);
  }
  return knots;
}

BSpline clampedSpline(int order, std::span<const double> inner) {
  BSpline spline{order, std::vector<double>(order, 0.0), {}};
  spline.knots.insert(spline.knots.end(), inner.begin(), inner.end());
  spline.knots.insert(spline.knots.end(), order, 1.0);
  spline.coefficients.resize(spline.knots.size() - order);
  return spline;
}

// The same with the top as one of the inner knots: in place of one that is very near, or else added
// to one knot less.
BSpline splineWithTop(std::span<const double> u, int basisCount, double top) {
  const auto movedToTop = [&](std::vector<double>& inner) {
    const auto near = std::find_if(inner.begin(), inner.end(),
                                   [&](double knot) { return std::abs(knot - top) <= 0.001; });
    if (near == inner.end()) return false;
    *near = top;
    return true;
  };
  std::vector<double> inner = innerKnots(u, basisCount - unimodalOrder);
  if (!movedToTop(inner)) {
    inner = innerKnots(u, basisCount - unimodalOrder - 1);
    if (!movedToTop(inner)) inner.insert(std::upper_bound(inner.begin(), inner.end(), top), top);
  }
  return clampedSpline(unimodalOrder, inner);
}

// ---- The quadratic program for the coefficients of F

// Hessian and gradient of half the weighted sum of squares.
void setLeastSquares(const SplineData& data, std::span<const double> u, const BSpline& spline,
                     QuadraticProgram& program) {
  const int count = static_cast<int>(spline.coefficients.size());
  program.hessian.reset(count, count);
  program.gradient.assign(count, 0.0);
  std::vector<double> basis(spline.order);
  for (std::size_t i = 0; i < u.size(); ++i) {
    const int first = basisFunctions(spline.order, spline.knots, u[i], basis);
    for (int r = 0; r < spline.order; ++r) {
      program.gradient[first + r] -= data.weights[i] * data.probabilities[i] * basis[r];
      for (int s = 0; s < spline.order; ++s)
        program.hessian(first + r, first + s) += data.weights[i] * basis[r] * basis[s];
    }
  }
}

// The coefficients of F or of one of its derivatives as linear forms of those of F: column i holds
// the form of the i-th one.
struct Forms {
  int order;
  std::vector<double> knots;
  Matrix columns;

  explicit Forms(const BSpline& spline)
      : order(spline.order),
        knots(spline.knots),
        columns(Matrix::identity(static_cast<int>(spline.coefficients.size()))) {}

  int count() const { return columns.columns(); }

  Forms derivative() const {
    Forms result = *this;
    result.order = order - 1;
    result.knots = {knots.begin() + 1, knots.end() - 1};
    result.columns.reset(columns.rows(), count() - 1);
    for (int i = 1; i < count(); ++i) {
      const double factor = (order - 1) / (knots[i + order - 1] - knots[i]);
      DAXPY(factor, columns.column(i), result.columns.column(i - 1));
      DAXPY(-factor, columns.column(i - 1), result.columns.column(i - 1));
    }
    return result;
  }
};

class Constraints {
 public:
  explicit Constraints(int variables) : variables_(variables) {}

  // factor * form i + otherFactor * form j = bound, or >= bound. Equalities come first.
  void equal(double bound, const Forms& forms, int i, double factor = 1, int j = 0,
             double otherFactor = 0) {
    add(bound, forms, i, factor, j, otherFactor);
    ++equalities_;
  }
  void atLeast(double bound, const Forms& forms, int i, double factor = 1, int j = 0,
               double otherFactor = 0) {
    add(bound, forms, i, factor, j, otherFactor);
  }

  void store(QuadraticProgram& program) const {
    program.constraints = Matrix(variables_, static_cast<int>(bounds_.size()));
    std::copy(elements_.begin(), elements_.end(), program.constraints.elements().begin());
    program.bounds = bounds_;
    program.equalities = equalities_;
  }

 private:
  void add(double bound, const Forms& forms, int i, double factor, int j, double otherFactor) {
    for (int k = 0; k < variables_; ++k)
      elements_.push_back(factor * forms.columns(k, i) + otherFactor * forms.columns(k, j));
    bounds_.push_back(bound);
  }

  int variables_;
  int equalities_ = 0;
  std::vector<double> elements_;
  std::vector<double> bounds_;
};

constexpr double leastIncrease = 1e-10;  // of F between coefficients, and of F''

// F rises from 0 to 1, with the conditions on the density at the ends.
void setPlainConstraints(const BSpline& spline, int endCondition, QuadraticProgram& program) {
  const Forms f(spline), density = f.derivative(), slope = density.derivative();
  const int last = f.count() - 1;
  Constraints constraints(f.count());
  constraints.equal(0, f, 0);
  constraints.equal(1, f, last);
  const bool zeroEnds = endCondition == SplineOptions::zeroEnds;
  if (zeroEnds) {
    constraints.equal(0, f, 1);
    constraints.equal(1, f, last - 1);
  } else if (endCondition == SplineOptions::equalEnds) {
    constraints.equal(0, density, 0, 1, density.count() - 1, -1);
    constraints.equal(0, slope, 0, 1, slope.count() - 1, -1);
  }
  if (!zeroEnds) constraints.atLeast(0, f, 1);
  for (int i = 2; i < last; ++i) constraints.atLeast(leastIncrease, f, i, 1, i - 1, -1);
  if (!zeroEnds) constraints.atLeast(-1, f, last - 1, -1);
  constraints.store(program);
}

// The density is 0 at both ends, rises up to the knot at the top and falls behind it.
void setUnimodalConstraints(const BSpline& spline, const SplineOptions& options, double top,
                            double shape, QuadraticProgram& program) {
  const Forms f(spline), density = f.derivative(), slope = density.derivative(),
                         curvature = slope.derivative();
  const int last = f.count() - 1;
  // The coefficient of the slope that spans the top, and that of the curvature there.
  const int atTop = static_cast<int>(
      std::lower_bound(spline.knots.begin(), spline.knots.end(), top) - spline.knots.begin() - 4);

  Constraints constraints(f.count());
  constraints.equal(0, f, 0);
  constraints.equal(0, f, 1);
  constraints.equal(1, f, last - 1);
  constraints.equal(1, f, last);
  std::array<double, unimodalOrder - 2> basis{};
  basisFunctions(slope.order, slope.knots, top, basis);  // the last one is 0 at a knot
  constraints.equal(0, slope, atTop, basis[0], atTop + 1, basis[1]);

  for (int i = 2; i < last; ++i) constraints.atLeast(leastIncrease, f, i, 1, i - 1, -1);
  for (int i = 0; i < atTop; ++i) constraints.atLeast(leastIncrease, slope, i);
  for (int i = atTop + 1; i < slope.count(); ++i) constraints.atLeast(leastIncrease, slope, i, -1);
  constraints.atLeast(shape, curvature, atTop, -1);
  if (options.extraSmooth) {
    for (int i = 0; i < atTop; ++i) constraints.atLeast(0, curvature, i, 1, i + 1, -1);
    for (int i = atTop; i + 1 < curvature.count(); ++i)
      constraints.atLeast(0, curvature, i + 1, 1, i, -1);
  }
  const int ends[][2] = {{options.leftInflections, 0},
                         {options.rightInflections, curvature.count() - 1}};
  for (const auto& [bend, end] : ends) {
    if (bend == SplineOptions::convex) constraints.atLeast(shape, curvature, end);
    if (bend == SplineOptions::concave) constraints.atLeast(0, curvature, end, -1);
  }
  constraints.store(program);
}

SplineFault solve(const QuadraticProgram& program, BSpline& spline) {
  QuadraticSolution solution;
  const int status = QpSolve(program, solution);
  if (status <= 0) return status == 0 ? SplineFault::Inaccurate : SplineFault::NoSolution;
  spline.coefficients = solution.x;
  return SplineFault::None;
}

// Rounding errors must not leave 1E-17 where a coefficient is known to be 0 or 1: far in the tails
// there is nothing else.
void cleanCoefficients(BSpline& spline, bool zeroEnds) {
  auto& c = spline.coefficients;
  for (double& value : c) value = std::clamp(value, 0.0, 1.0);
  const std::size_t known = zeroEnds ? 2 : 1;
  std::fill_n(c.begin(), known, 0.0);
  std::fill_n(c.rbegin(), known, 1.0);
}

SplineFault fitPlain(const SplineData& data, std::span<const double> u, int basisCount,
                     int endCondition, BSpline& spline) {
  spline = clampedSpline(plainOrder, innerKnots(u, basisCount - plainOrder));
  QuadraticProgram program;
  setLeastSquares(data, u, spline, program);
  setPlainConstraints(spline, endCondition, program);
  return solve(program, spline);
}

// The top of the density of a first fit. Tops are where the slope changes from above to below 0.
double findTop(const BSpline& distribution, int method) {
  const BSpline density = derivative(distribution), slope = derivative(density),
                curvature = derivative(slope);
  const auto valueOf = [](const BSpline& spline, double u) {
    return SPLVAL(spline.order, spline.knots, spline.coefficients, u);
  };
  double sum = 0, weights = 0;
  for (std::size_t i = 0; i + 1 < slope.coefficients.size(); ++i) {
    const double before = slope.coefficients[i], after = slope.coefficients[i + 1];
    if (!(before > 0 && after < 0)) continue;
    const double left = slope.knots[i + 1], right = slope.knots[i + 2];
    const double u = right - after * (right - left) / (after - before);
    double weight = 1;
    if (method != SplineOptions::meanTop) weight = std::abs(valueOf(density, u));
    if (method == SplineOptions::meanTopByCurvature) weight *= std::abs(valueOf(curvature, u));
    sum += weight * u;
    weights += weight;
  }
  if (weights > 0) return sum / weights;

  double highest = 0.5;
  for (int i = 1; i < 200; ++i)
    if (valueOf(density, i / 200.0) > valueOf(density, highest)) highest = i / 200.0;
  return highest;
}

SplineFault fitUnimodal(const SplineData& data, std::span<const double> u, double top,
                        const SplineOptions& options, SplineFit& fit) {
  if (options.topMethod != SplineOptions::givenTop) {
    BSpline first;
    const int basisCount =
        std::max(4, std::min(options.basisFunctions - 1, static_cast<int>(u.size()) + 4));
    const SplineFault fault = fitPlain(data, u, basisCount, options.endCondition, first);
    if (fault != SplineFault::None) return fault;
    top = findTop(first, options.topMethod);
  }

  BSpline& spline = fit.distribution;
  spline = splineWithTop(u, options.basisFunctions, top);
  QuadraticProgram program;
  setLeastSquares(data, u, spline, program);
  fit.top = top;
  fit.shape = options.shape;
  for (;;) {
    setUnimodalConstraints(spline, options, top, fit.shape, program);
    const SplineFault fault = solve(program, spline);
    if (fault == SplineFault::None) return SplineFault::None;
    if (fit.shape < 1e-6) return SplineFault::NoSolution;
    if (fault == SplineFault::Inaccurate) return SplineFault::Inaccurate;
    fit.shape /= 2;
  }
}

}  // namespace

SplineFault SplFitCdf(const SplineData& data, const SplineOptions& options, SplineFit& fit) {
  const double range = data.upper - data.lower;
  const auto onUnitInterval = [&](double x) { return (x - data.lower) / range; };
  std::vector<double> u;
  for (double x : data.values) u.push_back(onUnitInterval(x));
  const double top = onUnitInterval(options.top);
  if (const SplineFault fault = check(data, u, top, options); fault != SplineFault::None)
    return fault;

  SplineFit result;
  const SplineFault fault = options.unimodal ? fitUnimodal(data, u, top, options, result)
                                             : fitPlain(data, u, options.basisFunctions,
                                                        options.endCondition, result.distribution);
  if (fault != SplineFault::None) return fault;

  BSpline& f = result.distribution;
  cleanCoefficients(f, options.endCondition == SplineOptions::zeroEnds);
  for (double& knot : f.knots) knot = knot == 1 ? data.upper : data.lower + knot * range;
  if (options.unimodal) {
    result.top = options.topMethod == SplineOptions::givenTop ? options.top
                                                              : data.lower + result.top * range;
  }
  result.density = derivative(f);
  for (std::size_t i = 0; i < data.values.size(); ++i) {
    const double miss =
        SPLVAL(f.order, f.knots, f.coefficients, data.values[i]) - data.probabilities[i];
    result.residual += data.weights[i] * miss * miss;
  }
  fit = std::move(result);
  return SplineFault::None;
}

void SPLMSG(SplineFault fault) {
  constexpr const char* belowFirst = "SPLINE: First fractile is not greater than the lower bound";
  constexpr const char* aboveLast = "SPLINE: Last fractile is not less than the upper bound";
  static constexpr struct {
    SplineFault fault;
    const char* text;
  } messages[] = {
      {SplineFault::TooManyBasisFunctions,
       "SPLINE: Constant SPMBAS (max number of basis functions) exceeded"},
      {SplineFault::BadTopMethod, "SPLINE: Illegal method for toppoint"},
      {SplineFault::BadLeftInflections, "SPLINE: Illegal number of left inflections"},
      {SplineFault::BadRightInflections, "SPLINE: Illegal number of right inflections"},
      {SplineFault::BadBasisFunctions, "SPLINE: Illegal number of degrees of freedom"},
      {SplineFault::BadShape, "SPLINE: Illegal shape parameter"},
      {SplineFault::ValuesNotIncreasing, "SPLINE: Nonincreasing data"},
      {SplineFault::BadWeights, "SPLINE: Illegal weights"},
      {SplineFault::OutsideBothBounds, belowFirst},
      {SplineFault::OutsideBothBounds, aboveLast},
      {SplineFault::OutsideLowerBound, belowFirst},
      {SplineFault::OutsideUpperBound, aboveLast},
      {SplineFault::BadTop, "SPLINE: Illegal toppoint"},
      {SplineFault::NoSolution, "SPLINE: No solution to phase II problem"},
      {SplineFault::Inaccurate, "SPLINE: Insufficient accuracy"},
      {SplineFault::UnimodalNeedsZeroEnds, "SPLINE: Unimodal density must be 0 at endpoints"},
  };
  if (fault == SplineFault::None) return;
  for (const auto& message : messages)
    if (message.fault == fault) line(message.text);
  MSGUSE(Level::Usual);
}

}  // namespace korvelt
