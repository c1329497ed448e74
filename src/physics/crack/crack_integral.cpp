#include "physics/crack/crack_integral.h"

#include <algorithm>
#include <cmath>

#include "base/numbers.h"
#include "numerics/adaptive_integral.h"
#include "numerics/constants.h"
#include "numerics/incomplete_gamma.h"
#include "numerics/minimum_search.h"
#include "physics/crack/crack_sizes.h"
#include "physics/crack/refusal.h"
#include "physics/crack/shang_shape.h"

namespace korvelt {

namespace {

using std::numbers::pi;

// ln(0.1 * the largest double): an exponent beyond it is refused.
constexpr double largestExponent = 707.48;

// The growth of a crack that fails by its size x, the depth or the half length. In both cases it is
// followed over its nominal depth (CrackSpan), which tells how long a Shang crack is: the other way
// round each length needs a search.
class OneSizeGrowth {
 public:
  OneSizeGrowth(const CrackPath& path, const CrackSpan& span)
      : path_(path),
        start_(span.start),
        end_(span.end),
        largest_(std::max(span.end.depth, span.largest.depth)),
        changesShape_(path.model == CrackModel::Shang && span.end.depth > span.start.depth),
        shang_(shangCrack(path, span.start)),
        shape_(path.geometry.aspectRatio) {}

  // dI/d(ln nominal) = d(ln x)/d(ln nominal) x (Y Mk sqrt(pi a))^-m / (share of the stress ranges
  // above the threshold)
  Status slope(double nominalDepth, double& value) {
    GrownCrack crack;
    if (findCrack(std::min(nominalDepth, largest_), crack) != Status::Ok) return Status::Failed;
    const double x = growsInLength() ? crack.halfLength : crack.depth;
    double y = 0, weld = 1;
    if (geometryValue(path_.geometry, x, shape_, y) != Status::Ok) return Status::Failed;
    if (y < 0) return refuse("Geometry function value is negative: " + CSDBLT(y));
    // A crack through the plate has left the weld toe behind.
    if (!goesThroughPlate(path_.geometry.function) &&
        LSVWLD(path_.weld, path_.geometry.thickness, path_.geometry.membraneRatio, crack.depth,
               weld) != Status::Ok)
      return Status::Failed;
    intensity_ = y * weld * std::sqrt(pi * crack.depth);
    if (intensity_ < lowestIntensity_) {
      lowestIntensity_ = intensity_;
      lowestAt_ = nominalDepth;
    }
    const double exponent =
        std::log(x) - path_.m * std::log(intensity_) - logShareAboveThreshold(path_, intensity_);
    if (!(exponent <= largestExponent))
      return refuse("Geometry function value overflows max numerical value");
    value = (growsInLength() ? crack.lengthening : 1) * std::exp(exponent);
    return Status::Ok;
  }

  // The logarithms of where the slope jumps or bends.
  std::array<double, 6> jumps() const {
    const auto [a, b, c, d] =
        weldJumps(path_.weld, path_.geometry.thickness, path_.geometry.membraneRatio);
    std::array depths{a, b, c, d, 0.0, 0.0};
    if (changesShape_) {
      depths[4] = shang_.deepest();
      depths[5] = shangCrest(shang_);
    }
    for (double& depth : depths) depth = std::log(depth);
    return depths;
  }

  // K is mostly lowest at an end. A weld toe can make it fall at first: then the lowest one lies
  // between two points of the integration, and moves evenly with the sizes as those don't.
  double lowestIntensity() {
    constexpr double near = 0.01;
    const auto [from, to] = std::minmax({std::log(start_.depth), std::log(end_.depth)});
    const double at = std::log(lowestAt_), apart = (to - from) / 10;
    const auto intensity = [&](double logDepth) {
      double ignored = 0;
      return slope(std::exp(logDepth), ignored) == Status::Ok ? intensity_ : infinity;
    };
    if (from + near < at && at < to - near)
      YFMINR(std::max(from, at - apart), std::min(to, at + apart), intensity, near);
    return lowestIntensity_;
  }

 private:
  struct GrownCrack {
    double depth, halfLength;
    double lengthening;  // d ln(half length) / d ln(nominal depth)
  };

  bool growsInLength() const { return path_.geometry.direction == CrackDirection::Length; }

  Status findCrack(double nominalDepth, GrownCrack& crack) {
    crack = {nominalDepth, nominalDepth * start_.halfLength / start_.depth, 1};
    if (!changesShape_) return Status::Ok;
    if (const double deepest = shang_.deepest(); nominalDepth > deepest)
      crack = {deepest, nominalDepth * end_.halfLength / end_.depth, 1};
    else if (findShangLength(shang_, nominalDepth, crack.halfLength, crack.lengthening) !=
             Status::Ok)
      return Status::Failed;
    shape_ = crack.depth / crack.halfLength;
    return Status::Ok;
  }

  const CrackPath& path_;
  CrackSizes start_, end_;
  double largest_;  // A crack that starts beyond it has failed; what it needs still grows.
  bool changesShape_;
  ShangCrack shang_;
  CrackShape shape_;
  double intensity_ = 0;  // the last K for a stress range of 1
  double lowestIntensity_ = infinity, lowestAt_ = 0;
};

Status checkCombination(const CrackPath& path) {
  const GeometryFunction function = path.geometry.function;
  if (function == GeometryFunction::PlateSurface1D &&
      path.geometry.direction == CrackDirection::None)
    return refuse("A surface crack in a plate needs a critical direction, depth or length");
  if (path.model == CrackModel::Shang && goesThroughPlate(function))
    return refuse("The Shang model is for surface cracks, not for cracks through the plate");
  return Status::Ok;
}

}  // namespace

double logShareAboveThreshold(const CrackPath& path, double intensity) {
  if (path.relativeThreshold <= 0) return 0;
  // The Weibull moment of order m above the threshold is an incomplete gamma function. A crack that
  // grows by next to nothing is taken to grow by a little, so that it has a life.
  constexpr double leastGamma = 1e-5;
  const double order = 1 + path.m / path.stressShape;
  const double lowest = std::pow(path.relativeThreshold / intensity, path.stressShape);
  return std::max(logIncompleteGamma(order, lowest).upper,
                  std::log(leastGamma) - std::lgamma(order));
}

Status integrateOneSize(const CrackPath& path, CrackIntegral& integral) {
  CrackSpan span;
  if (checkCombination(path) != Status::Ok || findCrackSpan(path, span) != Status::Ok)
    return Status::Failed;
  const double from = span.start.depth, to = span.end.depth;
  if (checkSizes({from, to}) != Status::Ok) return Status::Failed;

  // Over the logarithm of the depth, because most of the life passes while the crack is small.
  OneSizeGrowth growth(path, span);
  const auto slope = [&](double logSize) {
    double value = 0;
    return growth.slope(std::exp(logSize), value) == Status::Ok ? value : notANumber;
  };
  const auto jumps = growth.jumps();
  const Integration outcome =
      integrate(slope, std::log(from), std::log(to), jumps, path.accuracy, integral.value);
  if (outcome == Integration::NotResolved) {
    return refuse("The crack grows too unevenly from the size " + CSDBLT(from) + " to " +
                  CSDBLT(to));
  }
  if (outcome != Integration::Done) return Status::Failed;
  double ignored = 0;  // the integration only comes near the ends
  for (const double end : {from, to})
    if (growth.slope(end, ignored) != Status::Ok) return Status::Failed;
  integral.lowestIntensity = growth.lowestIntensity();
  return Status::Ok;
}

}  // namespace korvelt
