// The numbers by which the program, its models and its files name the distribution families, the
// input sequences in which their parameters are given, and the parameters. They are stored in
// models: never renumber. Texts and lists that belong to them are in tables.h.
#pragma once

namespace korvelt {

namespace family {
enum : int {
  beta = 1,
  binomial,
  burr,
  chiSquare,
  exponential,
  gamma,
  generalizedGamma,
  gumbel,
  hermite,
  hermiteSecondOrder,
  inverseGauss,
  lognormal,
  longuetHiggins,
  maxwell,
  multiNormal,
  normal,
  oneSidedNormal,
  oval,
  generalizedPareto,
  podCurve,
  poisson,
  rayleigh,
  spline,
  studentT,
  triangle,
  truncatedNormal,
  uniform,
  weibull,
  end  // one past the last
};
}  // namespace family

// Named after their parameters in order. "Deviation" is the standard deviation, "CoV" the
// coefficient of variation, "Low" the lower bound, "Limits" the lower and the upper bound.
namespace sequence {
enum : int {
  meanDeviation = 51,
  meanCoV,
  meanDeviationLow,
  meanCoVLow,
  meanDeviationLimits,
  meanCoVLimits,
  meanLow,
  lowMeanUpper,
  lowMostLikelyUpper,
  rtLimits,
  rsLimits,
  degreesLow,
  rateLow,
  kLambdaLow,
  alphaBCLow,
  centralMoments,
  moments,
  alphaB,
  alphaBetaLow,
  deltaBetaLow,
  sigmaKsiPLow,
  sigmaMuLow,
  muSigmaLimits,
  muCoVLimits,
  sigmaLow,
  ksiLambdaLow,
  cyclesDelta,
  thetaLow,
  correlationsDeviationsMeans,
  covariancesMeans,
  meanScale,
  degreesMean,
  limits,
  choleskyMeans,
  splineInput,
  splineParameters,
  medianBetaLow,
  numberProbability,
  mean,
  mckLow,
  end  // one past the last
};
}  // namespace sequence

namespace parameter {
enum : int {
  argument = 101,  // the value of the variable itself, in constraints
  lowerBound,
  upperBound,
  mean,
  deviation,
  cov,
  r,
  t,
  s,
  degrees,
  rate,
  k,
  lambda,
  alpha,
  beta,
  b,
  c,
  skewness,
  kurtosis,
  variance,
  thirdCentralMoment,
  fourthCentralMoment,
  ksi,
  ksiP,
  mu,
  sigma,
  cycles,
  theta,
  scale,
  mostLikely,
  delta,
  median,
  number,
  probability,
  m,
  end  // one past the last
};
}  // namespace parameter

}  // namespace korvelt
