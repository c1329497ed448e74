#include "engine/fitting/moment_values.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "distributions/distribution.h"
#include "distributions/numbers.h"
#include "distributions/tables.h"
#include "numerics/constants.h"

namespace korvelt {
namespace {

using std::numbers::pi;
constexpr double eulerGamma = std::numbers::egamma;

struct Moments {
  int family;
  const WeightedMoments& sample;
  double low, up;                   // the bounds of the distribution
  double mean = sample.mean - low;  // from the lower bound
  double deviation = sample.deviation;
  double variation = deviation / mean;
};

// Scale and shape of a Weibull distribution; both 0 when there is none.
std::array<double, 2> weibullDeltaBeta(const Moments& m) {
  Distribution distribution;
  if (DISPAR(family::weibull, sequence::meanDeviationLow, std::array{m.mean, m.deviation, 0.0},
             distribution, Report::Off) != Status::Ok)
    return {0, 0};
  return {distribution.parameters()[0], distribution.parameters()[1]};
}

double oneSidedSigma(const Moments& m) {
  const double fromSpread = m.deviation / std::sqrt(1 - 2 / pi);
  return 0.5 * (fromSpread + m.mean * std::sqrt(pi / 2));
}

double lognormalSigma(const Moments& m) { return std::sqrt(std::log1p(m.variation * m.variation)); }

// R + S of a Beta distribution.
double betaSum(const Moments& m) {
  return m.mean / m.deviation * ((m.up - m.sample.mean) / m.deviation) - 1;
}

double triangleOrBetaPeak(const Moments& m) {
  return m.family == family::triangle ? 3 * m.sample.mean - m.low - m.up
                                      : (6 * m.sample.mean - m.low - m.up) / 4;
}

// The largest of N cycles of a narrow-banded process.
double higginsCycles(const Moments& m) {
  const double logN = gumbelDeviation * m.sample.mean / (2 * m.deviation) - eulerGamma / 2;
  return std::max(2.0, std::exp(std::min(logN, 600.0)));
}

struct Formula {
  int sequence;
  // The values of the sequence without its bounds, in order.
  void (*values)(const Moments& m, std::span<double> p);
};
constexpr Formula formulas[] = {
    {sequence::deltaBetaLow,
     [](const Moments& m, std::span<double> p) {
       std::ranges::copy(weibullDeltaBeta(m), p.begin());
     }},
    {sequence::alphaBetaLow,
     [](const Moments& m, std::span<double> p) {
       const auto [delta, beta] = weibullDeltaBeta(m);
       p[0] = std::pow(delta, -1 / beta), p[1] = beta;
     }},
    {sequence::kLambdaLow,
     [](const Moments& m, std::span<double> p) {
       p[0] = 1 / (m.variation * m.variation), p[1] = p[0] / m.mean;
     }},
    {sequence::ksiLambdaLow,
     [](const Moments& m, std::span<double> p) {
       p[0] = m.mean, p[1] = m.mean / (m.variation * m.variation);
     }},
    {sequence::sigmaMuLow,
     [](const Moments& m, std::span<double> p) {
       p[0] = lognormalSigma(m), p[1] = std::log(m.mean) - p[0] * p[0] / 2;
     }},
    {sequence::alphaB,
     [](const Moments& m, std::span<double> p) {
       p[0] = gumbelDeviation / m.deviation, p[1] = m.sample.mean - eulerGamma / p[0];
     }},
    {sequence::thetaLow,
     [](const Moments& m, std::span<double> p) {
       p[0] = m.mean * (m.family == family::rayleigh ? std::sqrt(2 / pi) : std::sqrt(pi) / 2);
     }},
    {sequence::sigmaLow, [](const Moments& m, std::span<double> p) { p[0] = oneSidedSigma(m); }},
    {sequence::rateLow, [](const Moments& m, std::span<double> p) { p[0] = 1 / m.mean; }},
    {sequence::degreesLow, [](const Moments& m, std::span<double> p) { p[0] = m.mean; }},
    {sequence::degreesMean,
     [](const Moments& m, std::span<double> p) {
       const double variance = m.deviation * m.deviation;
       p[0] = 2 * variance / (variance - 1), p[1] = m.sample.mean;
     }},
    {sequence::sigmaKsiPLow,
     [](const Moments& m, std::span<double> p) {
       p[1] = (1 - 1 / (m.variation * m.variation)) / 2, p[0] = m.mean * (1 - p[1]);
     }},
    {sequence::meanScale,
     [](const Moments& m, std::span<double> p) { p[0] = m.sample.mean, p[1] = 2 * m.deviation; }},
    {sequence::moments,
     [](const Moments& m, std::span<double> p) {
       p[2] = m.sample.skewness, p[3] = m.sample.kurtosis;
     }},
    {sequence::centralMoments,
     [](const Moments& m, std::span<double> p) {
       const double variance = m.deviation * m.deviation;
       p[1] = variance;
       p[2] = m.sample.skewness * variance * m.deviation;
       p[3] = m.sample.kurtosis * variance * variance;
     }},
    {sequence::lowMostLikelyUpper,
     [](const Moments& m, std::span<double> p) { p[1] = triangleOrBetaPeak(m); }},
    {sequence::rtLimits,
     [](const Moments& m, std::span<double> p) {
       p[1] = betaSum(m), p[0] = m.mean * p[1] / (m.up - m.low);
     }},
    {sequence::rsLimits,
     [](const Moments& m, std::span<double> p) {
       p[0] = m.mean * betaSum(m) / (m.up - m.low), p[1] = betaSum(m) - p[0];
     }},
    // No fits by moments: only where the others start.
    {sequence::alphaBCLow,  // as a gamma distribution
     [](const Moments& m, std::span<double> p) {
       p[0] = 1 / (m.variation * m.variation), p[1] = 1, p[2] = m.mean / p[0];
     }},
    {sequence::medianBetaLow,
     [](const Moments& m, std::span<double> p) {
       p[0] = m.low + m.mean / std::sqrt(1 + m.variation * m.variation);
       p[1] = pi / std::sqrt(3) / lognormalSigma(m);
     }},
    {sequence::mckLow,
     [](const Moments& m, std::span<double> p) {
       p[0] = m.low + m.mean / std::sqrt(1 + m.variation * m.variation);
       p[1] = pi / std::sqrt(3) / lognormalSigma(m), p[2] = 1;
     }},
    {sequence::muSigmaLimits,
     [](const Moments& m, std::span<double> p) { p[0] = m.sample.mean, p[1] = m.deviation; }},
    {sequence::muCoVLimits, [](const Moments& m, std::span<double> p) { p[0] = m.sample.mean; }},
    {sequence::cyclesDelta,
     [](const Moments& m, std::span<double> p) {
       p[0] = higginsCycles(m);
       const double q = std::sqrt(std::log(p[0]));
       p[1] = m.sample.mean / (q + eulerGamma / (2 * q));
     }},
    {sequence::numberProbability,
     [](const Moments& m, std::span<double> p) {
       p[1] = std::clamp(1 - m.deviation * m.deviation / m.sample.mean, 0.01, 0.99);
       p[0] = std::max(m.sample.largest, std::round(m.sample.mean / p[1]));
     }},
};

}  // namespace

bool hasMomentFit(int family) {
  constexpr std::array without{
      family::binomial,        family::burr,     family::generalizedGamma, family::longuetHiggins,
      family::multiNormal,     family::podCurve, family::poisson,          family::spline,
      family::truncatedNormal, family::uniform};
  return std::ranges::count(without, family) == 0;
}

void putMomentValues(int family, int sequence, const WeightedMoments& sample,
                     std::span<double> values) {
  const auto bound = [&](int parameter) {
    const int position = DISPPO(sequence, parameter);
    return position > 0 ? values[static_cast<std::size_t>(position) - 1] : 0;
  };
  const Moments moments{family, sample, bound(parameter::lowerBound), bound(parameter::upperBound)};
  for (const auto& [parameter, value] :
       {std::pair(parameter::mean, sample.mean), std::pair(parameter::deviation, sample.deviation),
        std::pair(parameter::cov, sample.deviation / std::abs(sample.mean))})
    if (const int position = DISPPO(sequence, parameter); position > 0)
      values[static_cast<std::size_t>(position) - 1] = value;
  const auto formula = std::ranges::find(formulas, sequence, &Formula::sequence);
  if (formula != std::end(formulas)) formula->values(moments, values);
}

}  // namespace korvelt
