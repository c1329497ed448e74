// On Weibull paper, with x = ln(value - low) and y = ln(-ln(probability of exceedance)), a Weibull
// distribution is the straight line y = beta (x - ln alpha).
#include "distributions/weibull_fit.h"

#include "distributions/family_formulas.h"

namespace korvelt {

namespace {

// The distribution as the values of the input sequence.
Status asSequence(int sequence, double beta, double logAlpha, double low,
                  std::array<double, 3>& result) {
  const double logDelta = -beta * logAlpha, delta = std::exp(logDelta);
  if (!std::isfinite(logDelta) || !isPositive(beta)) return Status::Failed;
  if (sequence == sequence::deltaBetaLow) {
    if (!isPositive(delta)) return Status::Failed;
    result = {delta, beta, low};
  } else if (sequence == sequence::alphaBetaLow) {
    result = {std::exp(logAlpha), beta, low};
  } else if (sequence == sequence::meanDeviationLow || sequence == sequence::meanCoVLow) {
    const std::array parameters{delta, beta, low, logDelta};
    const double mean = *WBLMOM(parameters, Moment::Mean);
    double deviation = *WBLMOM(parameters, Moment::Deviation);
    if (!std::isfinite(mean) || !std::isfinite(deviation)) return Status::Failed;
    if (sequence == sequence::meanCoVLow) {
      if (mean == 0) return Status::Failed;
      deviation /= std::abs(mean);
    }
    result = {mean, deviation, low};
  } else {
    return Status::Failed;
  }
  return Status::Ok;
}

}  // namespace

Status WBLFTN(int sequence, std::span<const double> values, std::span<const double> exceedances,
              std::span<const double> weights, double low, std::array<double, 3>& result) {
  const std::size_t n = values.size();
  if (n < 2 || exceedances.size() != n || (!weights.empty() && weights.size() != n))
    return Status::Failed;
  const auto isUsable = [](double value) { return value >= guard::tiny && value < infinity; };
  const auto weight = [&](std::size_t i) { return weights.empty() ? 1 : weights[i]; };
  const auto x = [&](std::size_t i) { return std::log(values[i] - low); };
  const auto y = [&](std::size_t i) { return std::log(-std::log(exceedances[i])); };

  double sum = 0, xMean = 0, yMean = 0;
  for (std::size_t i = 0; i < n; ++i) {
    if (!isUsable(values[i] - low) || !isUsable(exceedances[i]) ||
        !isUsable(-std::log(exceedances[i])) || !isUsable(weight(i)))
      return Status::Failed;
    sum += weight(i);
    xMean += weight(i) * x(i);
    yMean += weight(i) * y(i);
  }
  xMean /= sum;
  yMean /= sum;
  double xy = 0, xx = 0;
  for (std::size_t i = 0; i < n; ++i) {
    xy += weight(i) * (x(i) - xMean) * (y(i) - yMean);
    xx += weight(i) * (x(i) - xMean) * (x(i) - xMean);
  }
  const double beta = xy / xx;
  return asSequence(sequence, beta, xMean - yMean / beta, low, result);
}

Status WBLFT2(int sequence, double x1, double x2, double p1, double p2, double low,
              std::array<double, 3>& result) {
  if (!(p1 > 0 && p1 < 1 && p2 > 0 && p2 < 1 && x1 > low && x2 > low)) return Status::Failed;
  const double y1 = std::log(-std::log1p(-p1)), y2 = std::log(-std::log1p(-p2));
  const double logX1 = std::log(x1 - low), logX2 = std::log(x2 - low);
  const double beta = (y1 - y2) / (logX1 - logX2);
  return asSequence(sequence, beta, logX1 - y1 / beta, low, result);
}

}  // namespace korvelt
