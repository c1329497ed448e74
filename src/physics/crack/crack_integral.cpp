#include "physics/crack/crack_integral.h"

#include <algorithm>
#include <cmath>

#include "base/numbers.h"
#include "numerics/adaptive_integral.h"
#include "numerics/constants.h"
#include "numerics/incomplete_gamma.h"
#include "physics/crack/crack_sizes.h"
#include "physics/crack/refusal.h"
#include "physics/crack/shang_shape.h"

namespace korvelt {

namespace {

using std::numbers::pi;

// ln(0.1 * the largest double): an exponent beyond it is refused.
constexpr double largestExponent = 707.48;

// The growth of a crack that fails by its size x, the depth or the half length. In both cases it is
// followed over its depth, which tells how long a Shang crack is: the other way round each length
// needs a search. One that is through the wall grows in length alone; what is followed then goes on
// with the length.
class OneSizeGrowth {
 public:
  OneSizeGrowth(const CrackPath& path, const CrackSpan& span)
      : path_(path),
        start_(span.start),
        deepest_(std::max(span.start.depth, span.end.depth)),
        shang_(shangCrack(path, span.start)),
        shape_(path.geometry.aspectRatio) {}

  // From where to where it is followed. To be called first.
  Status findEnds(const CrackSpan& span, double& from, double& to) {
    const auto inShapeOfStart = [&](const CrackSizes& sizes) {
      return growsInLength() ? sizes.halfLength * start_.depth / start_.halfLength : sizes.depth;
    };
    from = start_.depth;
    to = inShapeOfStart(span.end);
    largest_ = inShapeOfStart(span.largest);
    changesShape_ = path_.model == CrackModel::Shang && to > from;
    if (changesShape_ && growsInLength()) {
      GrownCrack crack;
      if (findCrack(deepest_, crack) != Status::Ok) return Status::Failed;
      to = deepest_ * span.end.halfLength / crack.halfLength;
    }
    largest_ = std::max(largest_, to);
    return Status::Ok;
  }

  // dI/d(ln followed) = d(ln x)/d(ln followed) x (Y Mk sqrt(pi a))^-m / (share of the stress ranges
  // above the threshold)
  Status slope(double followed, double& value) {
    GrownCrack crack;
    if (findCrack(std::min(followed, largest_), crack) != Status::Ok) return Status::Failed;
    const double x = growsInLength() ? crack.halfLength : crack.depth;
    double y = 0, weld = 1;
    if (geometryValue(path_.geometry, x, shape_, y) != Status::Ok) return Status::Failed;
    if (y < 0) return refuse("Geometry function value is negative: " + CSDBLT(y));
    // A crack through the plate has left the weld toe behind.
    if (!goesThroughPlate(path_.geometry.function) &&
        LSVWLD(path_.weld, path_.geometry.thickness, path_.geometry.membraneRatio, crack.depth,
               weld) != Status::Ok)
      return Status::Failed;
    const double intensity = y * weld * std::sqrt(pi * crack.depth);
    lowestIntensity_ = std::min(lowestIntensity_, intensity);
    const double exponent =
        std::log(x) - path_.m * std::log(intensity) - logShareAboveThreshold(path_, intensity);
    if (!(exponent <= largestExponent))
      return refuse("Geometry function value overflows max numerical value");
    value = (growsInLength() ? crack.lengthening : 1) * std::exp(exponent);
    return Status::Ok;
  }

  // The logarithms of where the slope jumps or bends.
  std::array<double, 6> jumps() const {
    const auto [a, b, c, d] =
        weldJumps(path_.weld, path_.geometry.thickness, path_.geometry.membraneRatio);
    std::array depths{a, b, c, d, deepest_, changesShape_ ? shangCrest(shang_) : 0};
    for (double& depth : depths) depth = std::log(depth);
    return depths;
  }

  double lowestIntensity() const { return lowestIntensity_; }

 private:
  struct GrownCrack {
    double depth, halfLength;
    double lengthening;  // d ln(half length) / d ln(followed)
  };

  bool growsInLength() const { return path_.geometry.direction == CrackDirection::Length; }

  Status findCrack(double followed, GrownCrack& crack) {
    crack = {followed, followed * start_.halfLength / start_.depth, 1};
    if (!changesShape_) return Status::Ok;
    crack.depth = std::min(followed, deepest_);
    if (findShangLength(shang_, crack.depth, crack.halfLength, crack.lengthening) != Status::Ok)
      return Status::Failed;
    shape_ = crack.depth / crack.halfLength;
    if (followed > deepest_) {
      crack.halfLength *= followed / deepest_;
      crack.lengthening = 1;
    }
    return Status::Ok;
  }

  const CrackPath& path_;
  CrackSizes start_;
  double deepest_;
  double largest_ = 0;  // A crack that starts beyond it has failed; what it needs still grows.
  bool changesShape_ = false;
  ShangCrack shang_;
  CrackShape shape_;
  double lowestIntensity_ = infinity;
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
  OneSizeGrowth growth(path, span);
  double from = 0, to = 0;
  if (growth.findEnds(span, from, to) != Status::Ok || checkSizes({from, to}) != Status::Ok)
    return Status::Failed;

  // Over the logarithm of the depth, because most of the life passes while the crack is small.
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
  double ignored = 0;  // the integration comes near the ends, where K is mostly lowest
  for (const double end : {from, to})
    if (growth.slope(end, ignored) != Status::Ok) return Status::Failed;
  integral.lowestIntensity = growth.lowestIntensity();
  return Status::Ok;
}

}  // namespace korvelt
