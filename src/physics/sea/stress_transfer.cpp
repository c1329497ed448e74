#include "physics/sea/stress_transfer.h"

#include <algorithm>
#include <cmath>

#include "base/refusal.h"

namespace korvelt {

bool sameFrequencies(const DirectionResponse& first, const DirectionResponse& second) {
  return std::ranges::equal(first.frequencies, second.frequencies, [](double x, double y) {
    return std::abs(x - y) <= 1e-4 * std::max(std::abs(x), std::abs(y));
  });
}

Status checkStressTransfer(const StressTransfer& transfer, std::size_t directions) {
  if (transfer.linearisations.empty() || transfer.coefficientFactors.empty())
    return refuse("No transfer functions have been assigned.");
  for (const StressLinearisation& linearisation : transfer.linearisations) {
    if (linearisation.responses.size() != transfer.coefficientFactors.size())
      return refuse("Every coefficient needs a transfer function.");
    for (const std::vector<DirectionResponse>& function : linearisation.responses) {
      if (function.size() != directions)
        return refuse("The transfer functions must have data for all wave directions.");
      for (const DirectionResponse& response : function) {
        if (response.values.empty() || response.values.size() != response.frequencies.size())
          return refuse("A transfer function has no data for a wave direction.");
        if (!sameFrequencies(response, transfer.firstResponse()))
          return refuse("Frequencies must be the same for all wave directions.");
      }
    }
  }
  return Status::Ok;
}

void LSVTRA(const StressTransfer& transfer, int linearisation, int direction,
            std::span<const double> coefficients, std::vector<double>& amplitudes) {
  const auto& responses = transfer.linearisations[linearisation].responses;
  amplitudes.resize(transfer.frequencies().size());
  for (std::size_t i = 0; i < amplitudes.size(); ++i) {
    std::complex<double> sum = 0;
    for (std::size_t c = 0; c < responses.size(); ++c)
      sum += coefficients[c] * transfer.coefficientFactors[c] * responses[c][direction].values[i];
    amplitudes[i] = std::abs(sum);
  }
}

}  // namespace korvelt
