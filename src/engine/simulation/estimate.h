// The probability that a simulation estimates, and how the end of a run tells it.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace korvelt {

struct ProbabilityEstimate {
  std::optional<double> probability;
  std::optional<double> deviation;  // of the estimate

  std::optional<double> variation() const;  // its coefficient of variation
  std::optional<double> index() const;      // the reliability index

  // As results keep them.
  double storedProbability() const;
  double storedDeviation() const { return deviation.value_or(-1); }
};

// What axis-orthogonal simulation finds: by how much FORM is wrong.
struct FormCorrection {
  double probabilityForm = 0;  // of the event, or of its complement
  bool isAdded = true;         // otherwise it is a factor
  bool isOfComplement = false;

  double correctedProbability(double correction) const;  // of the event
};

// The mean of independent values, from their number and the sums of them and of their squares.
ProbabilityEstimate meanOf(double count, double sum, double sumOfSquares);

// Lines of a listing: a label as it stands, then its value in 11 columns.
void countLine(std::string_view label, int count);
struct EstimateLabels {
  std::string_view probability, deviation, variation, index;  // without one: no such line
};
void estimateLines(const EstimateLabels& labels, const ProbabilityEstimate& estimate);

}  // namespace korvelt
