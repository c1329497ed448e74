// What truly becomes of a weld, for tests of reliabilities and plans: very many cracks that grow by
// the physics of the program, each with a weight of its own. What an inspection has seen changes
// the weights, and the share of cracks that have reached the critical depth by a time is the
// probability of failure. Nothing here searches for a point or replaces a surface by a plane.
//
// A crack is one initial depth, one aspect ratio and one rate of growth. All rates are covered in
// small steps, so that probabilities below 1e-6 are right too. Few of all cracks have just the size
// that was measured: these are followed back from there to their beginning.
#pragma once

#include <algorithm>
#include <cmath>
#include <functional>
#include <numbers>
#include <vector>

#include "app/common/time_points.h"
#include "base/messages.h"
#include "distributions/standard_normal.h"
#include "physics/crack/geometry_functions.h"

namespace korvelt {

struct GrowingWeld {
  CrackGeometry geometry{};  // at the medians
  double initialDepth = 0;   // the mean of an exponential distribution
  double criticalDepth = 0;
  double aspectCov = 0.1, factorCov = 0;  // normal distributions
  // ln of C * E(S^m) * cycles in a year: a normal distribution.
  double m = 3, lnRate = 0, lnRateDeviation = 0;
  double start = 0;  // of the service life
};

struct MeasuredSize {
  double time = 0, size = 0;  // the depth, or the full length
  bool isLength = false;
  double cov = 0.1;
};

class CrackPopulation {
 public:
  explicit CrackPopulation(const GrowingWeld& weld) : CrackPopulation(weld, nullptr) {}
  CrackPopulation(const GrowingWeld& weld, const MeasuredSize& seen)
      : CrackPopulation(weld, &seen) {}

  // Cracks count as much as it was likely to see this of them.
  using Likelihood = std::function<double(double depth, double halfLength)>;
  void see(double time, const Likelihood& likelihood) {
    for (Crack& crack : cracks_) {
      if (crack.weight == 0) continue;
      const Shape& shape = shapes_[crack.shape];
      const double depth = shape.depthAfter(crack.start, crack.rate * (time - weld_.start));
      crack.weight *= likelihood(depth, depth / shape.aspectRatio);
    }
    sum();
  }

  // The reliability index against failure by a time, or within the year from then on for a weld
  // that has survived until then.
  double index(double time, Probability kind = Probability::UntilThen) const {
    return indexOf(sums_.back(), survivors(time), survivors(time + 1), kind);
  }

 private:
  friend class RepairedWeld;
  static constexpr int aspectRatios = 5, depths = 115, rateSteps = 230;
  static constexpr double widest = 10;  // a crack measured early may need such a rate

  CrackPopulation(const GrowingWeld& weld, const MeasuredSize* seen) : weld_(weld) {
    const std::vector<double> rates = placeRates();
    for (int i = 0; i < aspectRatios; ++i) {
      CrackGeometry geometry = weld.geometry;
      geometry.aspectRatio *= 1 + weld.aspectCov * middle(i, aspectRatios);
      shapes_.emplace_back(geometry, weld);
      for (int k = 0; k < rateSteps; ++k) {
        const double rate = std::exp(lowest_ + (k + 0.5) * rateStep_);
        seen ? addMeasured(i, rate, rates[k], *seen) : addAll(i, rate, rates[k]);
      }
    }
    std::ranges::sort(cracks_, std::greater{}, &Crack::failsAt);
    sum();
  }

  // The deepest ones count most and are rare: steps of the same size in their normal scores.
  void addAll(int shape, double rate, double weight) {
    for (int k = 0; k < depths; ++k) {
      const double u = (k + 0.5) / depths * 2 * widest - widest;
      const double depth = -weld_.initialDepth * DISLNP(-u);
      addCrack(shape, shapes_[shape].neededFrom(depth), rate, weight * normalDensity(u));
    }
  }

  void addMeasured(int number, double rate, double weight, const MeasuredSize& seen) {
    const Shape& shape = shapes_[number];
    constexpr int sizes = 60;
    for (int k = 0; k < sizes; ++k) {
      const double u = (k + 0.5) / sizes * 20 - 10;
      const double toDepth = seen.isLength ? shape.aspectRatio / 2 : 1;
      const double depth = seen.size * (1 + u * seen.cov) * toDepth;
      if (depth <= 0 || depth >= shape.largest()) continue;
      const double start = shape.neededFrom(depth) + rate * (seen.time - weld_.start);
      const double begun = shape.depthAfter(start, 0);
      // How many cracks of all begin so that they pass through this size.
      const double density = std::exp(-begun / weld_.initialDepth) * shape.slopeAt(depth) /
                             shape.slopeAt(begun) * toDepth;
      addCrack(number, start, rate, weight * density * normalDensity(u));
    }
  }

  void addCrack(int shape, double start, double rate, double weight) {
    const double growth = std::max(0.0, start - shapes_[shape].toFail);
    cracks_.push_back({shape, start, rate, weld_.start + growth / rate, weight});
  }

  // How much growth the cracks of one shape need from a depth to the largest one.
  struct Shape {
    Shape(const CrackGeometry& geometry, const GrowingWeld& weld)
        : aspectRatio(geometry.aspectRatio) {
      const double largest =
          std::min(0.99 * geometry.thickness, 0.49 * geometry.width * aspectRatio);
      const double smallest = 1e-9 * weld.initialDepth;
      step = std::log(largest / smallest) / steps;
      lnSmallest = std::log(smallest);
      needed.resize(steps + 1);
      double before = growth(geometry, largest, weld.m);
      for (int i = steps - 1; i >= 0; --i) {
        const double now = growth(geometry, std::exp(lnSmallest + i * step), weld.m);
        needed[i] = needed[i + 1] + (before + now) / 2 * step;
        before = now;
      }
      toFail = neededFrom(std::min(weld.criticalDepth, largest));
    }
    static double growth(const CrackGeometry& geometry, double depth, double m) {
      double y = 1;
      if (geometryValue(geometry, depth, geometry.aspectRatio, y) != Status::Ok) MSGCLR();
      return depth * std::pow(y * std::sqrt(std::numbers::pi * depth), -m);
    }
    double neededFrom(double depth) const {
      const double place = std::clamp((std::log(depth) - lnSmallest) / step, 0.0, steps - 1e-9);
      const int i = static_cast<int>(place);
      return needed[i] + (place - i) * (needed[i + 1] - needed[i]);
    }
    double largest() const { return std::exp(lnSmallest + steps * step); }
    // Growth needed for one more unit of depth.
    double slopeAt(double depth) const {
      return (neededFrom(depth * 0.999) - neededFrom(depth * 1.001)) / (0.002 * depth);
    }
    double depthAfter(double start, double growth) const {
      const double left = start - growth;
      if (left <= 0) return largest();
      const auto next = std::ranges::lower_bound(needed, left, std::greater{});
      const auto i = next - needed.begin();
      if (i == 0) return std::exp(lnSmallest);
      const double part = (needed[i - 1] - left) / (needed[i - 1] - needed[i]);
      return std::exp(lnSmallest + (i - 1 + part) * step);
    }

    static constexpr int steps = 1500;
    double aspectRatio, lnSmallest = 0, step = 0, toFail = 0;
    std::vector<double> needed;
  };

  struct Crack {
    int shape;
    double start, rate, failsAt, weight;
  };

  // The normal score in the middle of one of `count` equally likely parts.
  static double middle(int i, int count) {
    double score = 0;
    return DISNIP((i + 0.5) / count, score) == Status::Ok ? score : 0;
  }

  // The weights of equal steps of ln rate.
  std::vector<double> placeRates() {
    constexpr int factors = 15;
    const double spread = std::hypot(weld_.lnRateDeviation, weld_.m * weld_.factorCov);
    lowest_ = weld_.lnRate - widest * spread;
    rateStep_ = 2 * widest * spread / rateSteps;
    std::vector<double> weights(rateSteps);
    for (int i = 0; i < rateSteps; ++i) {
      for (int k = 0; k < factors; ++k) {
        const double factor = 1 + weld_.factorCov * middle(k, factors);
        const double mean = weld_.lnRate + weld_.m * std::log(factor);
        weights[i] +=
            normalDensity((lowest_ + (i + 0.5) * rateStep_ - mean) / weld_.lnRateDeviation);
      }
    }
    return weights;
  }

  void sum() {  // from those that fail last
    sums_.assign(1, 0);
    for (const Crack& crack : cracks_) sums_.push_back(sums_.back() + crack.weight);
  }
  double survivors(double time) const {
    const auto failed = std::ranges::lower_bound(cracks_, time, std::greater{}, &Crack::failsAt);
    return sums_[failed - cracks_.begin()];
  }
  static double indexOf(double all, double now, double later, Probability kind) {
    if (kind == Probability::Annual && !(now > 0)) return -40;
    const double failed = kind == Probability::Annual ? (now - later) / now : (all - now) / all;
    return failed > 0 ? -DISLNI(std::log(std::min(failed, 1.0))) : 40;
  }

  const GrowingWeld weld_;
  double lowest_ = 0, rateStep_ = 0;
  std::vector<Shape> shapes_;
  std::vector<Crack> cracks_;
  std::vector<double> sums_;
};

// A weld whose cracks were repaired: each repair begins a new population under the same loads. What
// was seen of the cracks before tells how heavy these are.
class RepairedWeld {
 public:
  // `populationsUnder` makes the populations from the first to the last repair, with all that was
  // seen of them, under loads that are so many deviations above their mean.
  using Populations = std::vector<CrackPopulation>;
  explicit RepairedWeld(const std::function<Populations(double load)>& populationsUnder) {
    constexpr double widestLoad = 5.6, step = 0.8;
    for (double load = -widestLoad; load < widestLoad + step / 2; load += step) {
      Populations all = populationsUnder(load);
      double weight = normalDensity(load);
      for (std::size_t i = 0; i + 1 < all.size(); ++i) weight *= all[i].sums_.back();
      loads_.push_back({weight, std::move(all.back())});
    }
  }

  double index(double time, Probability kind = Probability::UntilThen) const {
    double all = 0, now = 0, later = 0;
    for (const auto& [weight, last] : loads_) {
      all += weight * last.sums_.back();
      now += weight * last.survivors(time);
      later += weight * last.survivors(time + 1);
    }
    return CrackPopulation::indexOf(all, now, later, kind);
  }

 private:
  struct Load {
    double weight;
    CrackPopulation last;
  };
  std::vector<Load> loads_;
};

}  // namespace korvelt
