// How the integrals behind a probability change with the parameters of the model.
#pragma once

#include "engine/system/observed_failure.h"

namespace korvelt {

// Derivatives by each parameter, of ln P of all observations with the failure and without it.
struct IntegralSlopes {
  std::vector<double> failure, observations;
};

// Empty where a parameter has no value nearby: then planes must tell them.
Status findIntegralSlopes(Analysis& analysis, const ObservedFailure& integrals,
                          std::span<const SensitivityParameter> parameters, IntegralSlopes& slopes);

}  // namespace korvelt
