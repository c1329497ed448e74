// The family of distributions that are fitted to data by a spline.
//
// Its computation parameters are the splines of the distribution function F and of the density f,
// one behind the other: order of F, order of f, number of coefficients of F, of f; then the knots
// of F, the knots of f, the coefficients of F, those of f.
#include <algorithm>
#include <cmath>

#include "base/refusal.h"
#include "distributions/families.h"
#include "distributions/spline_fit.h"

namespace korvelt {
namespace {

struct SplineView {
  int order = 0;
  Values knots;
  Values coefficients;

  double at(double x) const { return SPLVAL(order, knots, coefficients, x); }
  double complementAt(double x) const { return splineComplement(order, knots, coefficients, x); }
};

struct Splines {
  SplineView distribution;
  SplineView density;

  double lower() const { return distribution.knots.front(); }
  double upper() const { return distribution.knots.back(); }
};

// Finds the splines in the computation parameters. False when they are none.
bool locate(Values parameters, Splines& splines) {
  constexpr std::size_t headerSize = 4;
  if (parameters.size() < headerSize) return false;
  std::size_t sizes[headerSize];
  for (std::size_t i = 0; i < headerSize; ++i) {
    if (!(parameters[i] >= 1 && parameters[i] <= 1000)) return false;
    sizes[i] = static_cast<std::size_t>(std::lround(parameters[i]));
  }
  const auto [order1, order2, count1, count2] = sizes;
  if (order1 > 10 || order2 + 1 != order1 || count1 < order1 || count2 + 1 != count1 ||
      parameters.size() != headerSize + order1 + order2 + 2 * (count1 + count2))
    return false;
  const Values rest = parameters.subspan(headerSize);
  const std::size_t knots1 = order1 + count1, knots2 = order2 + count2;
  splines.distribution = {static_cast<int>(order1), rest.first(knots1),
                          rest.subspan(knots1 + knots2, count1)};
  splines.density = {static_cast<int>(order2), rest.subspan(knots1, knots2), rest.last(count2)};
  return true;
}

// What `locate` finds again.
ValueList pack(const SplineFit& fit) {
  std::vector<double> packed;
  for (const BSpline* spline : {&fit.distribution, &fit.density}) packed.push_back(spline->order);
  for (const BSpline* spline : {&fit.distribution, &fit.density})
    packed.push_back(static_cast<double>(spline->coefficients.size()));
  for (const auto* values : {&fit.distribution.knots, &fit.density.knots,
                             &fit.distribution.coefficients, &fit.density.coefficients})
    packed.insert(packed.end(), values->begin(), values->end());
  return ValueList(packed);
}

int whole(double value) {
  return std::isfinite(value) ? static_cast<int>(std::lround(std::clamp(value, -1e9, 1e9))) : -1;
}

SplineOptions optionsFrom(Values input) {
  SplineOptions options;
  options.basisFunctions = whole(input[0]);
  options.unimodal = whole(input[1]) != 0;
  options.topMethod = whole(input[2]);
  options.shape = input[3];
  options.extraSmooth = whole(input[4]) != 0;
  options.leftInflections = whole(input[5]);
  options.rightInflections = whole(input[6]);
  options.top = input[7];
  options.endCondition = whole(input[8]);
  return options;
}

}  // namespace

// Input: lower and upper bound, the number n of points, n values, n probabilities, n weights, and
// nine options.
Status SP1PAR(int sequence, Values input, ValueList& parameters) {
  if (sequence != sequence::splineInput) return Status::Failed;
  const double points = input.size() > 2 ? std::round(input[2]) : 0;
  if (!(points >= 1 && 3 * points + 12 <= static_cast<double>(input.size())))
    return refuseAt(Level::Usual, "SPLINE: Incomplete data");
  const std::size_t n = static_cast<std::size_t>(points);
  const Values columns = input.subspan(3);
  const SplineData data{input[0], input[1], columns.first(n), columns.subspan(n, n),
                        columns.subspan(2 * n, n)};
  SplineFit fit;
  const SplineFault fault = SplFitCdf(data, optionsFrom(input.subspan(3 + 3 * n)), fit);
  if (fault != SplineFault::None) {
    SPLMSG(fault);
    return Status::Failed;
  }
  parameters = pack(fit);
  return Status::Ok;
}

// Newton's method for the tail that z lies in, in the logarithms of its probability and of the
// distance from its bound: that is nearly a straight line, however far out.
ValuePlace SP1VTZ(Values parameters, double z, double& x) {
  Splines splines;
  if (!locate(parameters, splines)) return ValuePlace::None;
  if (std::isnan(z)) return ValuePlace::None;
  const double lower = splines.lower(), upper = splines.upper();
  const bool below = z <= 0;
  const double wanted = DISLNP(-std::abs(z));
  const double bound = below ? lower : upper;
  const double direction = below ? 1 : -1;

  // The smallest distance that a value can have. A step of Newton's that leads closer has set out
  // from a place with next to no density, or the value cannot be told from the bound.
  const double nearest =
      std::max(std::abs(std::nextafter(bound, below ? upper : lower) - bound), guard::tiny);
  double least = 0, most = upper - lower;  // the distance lies between them
  double distance = most / 2;
  for (int step = 0; step < 200; ++step) {
    distance = std::max(distance, nearest);
    const double at = bound + direction * distance;
    const double tail = below ? splines.distribution.at(at) : splines.distribution.complementAt(at);
    const double error = std::log(tail) - wanted;
    if (std::abs(error) < 1e-15) break;
    if (error > 0 && distance == nearest) {
      x = bound;
      return ValuePlace::OnBound;
    }
    (error > 0 ? most : least) = distance;
    double next = distance * std::exp(-error * tail / (splines.density.at(at) * distance));
    if (!(next > least && next < most))
      next = least > 0 ? std::sqrt(least) * std::sqrt(most) : most / 1000;
    const double change = std::abs(next - distance);
    distance = next;
    if (change <= 1e-16 * std::max(std::abs(at), distance)) break;
  }
  x = std::clamp(bound + direction * distance, lower, upper);
  return x == bound ? ValuePlace::OnBound : ValuePlace::Inside;
}

Status SPLZTV(Values parameters, double x, double& z) {
  Splines splines;
  if (!locate(parameters, splines)) return Status::Failed;
  if (!(x > splines.lower() && x < splines.upper())) return Status::Failed;
  const double probability = splines.distribution.at(x);
  z = probability <= 0.5 ? DISLNI(std::log(probability))
                         : -DISLNI(std::log(splines.distribution.complementAt(x)));
  return Status::Ok;
}

Status SP1DDI(Values parameters, DensityMode mode, double x, DensityResult& result) {
  Splines splines;
  if (!locate(parameters, splines)) return Status::Failed;
  if (std::isnan(x)) return Status::Failed;
  const double density = splines.density.at(x);  // 0 outside of the bounds
  if (mode == DensityMode::LogDensity) {
    if (!(density > 0)) return Status::Failed;
    result.density = std::log(density);
    return Status::Ok;
  }
  if (wantsDensity(mode)) result.density = density;
  if (wantsLower(mode))
    result.probability = x > splines.upper() ? 1 : splines.distribution.at(x);
  else if (wantsUpper(mode))
    result.probability = x < splines.lower() ? 1 : splines.distribution.complementAt(x);
  return Status::Ok;
}

}  // namespace korvelt
