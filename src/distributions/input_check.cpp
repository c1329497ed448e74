#include <array>
#include <cmath>

#include "base/messages.h"
#include "distributions/constraints.h"
#include "distributions/library_messages.h"
#include "distributions/numbers.h"
#include "distributions/tables.h"

namespace korvelt {

namespace {

// A message about one value of the input; more numbers may follow in `text`.
void reportValue(std::string_view text, std::string_view name, double value,
                 std::span<const double> others = {}) {
  line(text);
  MSGFTX(name);
  MSGFDB(value);
  for (const double other : others) MSGFDB(other);
  MSGUSE(Level::Note);
}

constexpr std::string_view mustBePositive = "$$$$$$$$$$$$: $$$$$$G$$$$ must be positive";

// Correlations of the triangle without diagonal, standard deviations, means.
Status checkCorrelations(std::span<const double> values) {
  const int n = matrixDimension(values.size());
  const int deviations = n * (n - 1) / 2;
  Status status = Status::Ok;
  for (int i = 0; i < deviations + n; ++i) {
    const double value = values[i];
    const bool isCorrelation = i < deviations;
    if (isCorrelation ? value > -1 && value < 1 : value > 0) continue;
    reportValue(
        isCorrelation ? "$$$$$$$$$$$$: $$$$$$G$$$$ must be between -1 and 1" : mustBePositive,
        DISPNM(sequence::correlationsDeviationsMeans, n, i + 1), value);
    status = Status::Failed;
  }
  return status;
}

// Covariances of the triangle with the diagonal, row by row, then means.
Status checkCovariances(std::span<const double> values) {
  const int n = matrixDimension(values.size());
  const auto covariance = [&](int i, int j) { return values[covarianceIndex(n, i, j)]; };
  const auto name = [&](int i, int j) {
    return DISPNM(sequence::covariancesMeans, n, covarianceIndex(n, i, j) + 1);
  };
  Status status = Status::Ok;
  for (int i = 0; i < n; ++i) {
    if (covariance(i, i) > 0) continue;
    reportValue(mustBePositive, name(i, i), covariance(i, i));
    status = Status::Failed;
  }
  for (int i = 0; i < n; ++i) {
    for (int j = i + 1; j < n; ++j) {
      if (!(covariance(i, i) > 0 && covariance(j, j) > 0)) continue;
      const double limit = std::sqrt(covariance(i, i)) * std::sqrt(covariance(j, j));
      if (std::abs(covariance(i, j)) < limit) continue;
      reportValue("$$$$$$$$$$$$: $$$$$$G$$$$ must be between $$$$$$G$$$$ and $$$$$$G$$$$",
                  name(i, j), covariance(i, j), std::array{-limit, limit});
      status = Status::Failed;
    }
  }
  return status;
}

bool isFinite(int sequence, std::span<const double> values) {
  for (std::size_t i = 0; i < values.size(); ++i) {
    if (std::isfinite(values[i])) continue;
    const int position = static_cast<int>(i) + 1;
    reportValue("$$$$$$$$$$$$: $$$$$$G$$$$ is no finite number",
                DISPNM(sequence, matrixDimension(values.size()), position), values[i]);
    return false;
  }
  return true;
}

bool isRightCount(int sequence, std::size_t count, std::size_t parameterCount) {
  if (isMatrixSequence(sequence)) return matrixDimension(count) > 0;
  if (sequence == sequence::splineParameters) return count > 0;
  // The data of a spline follow its two parameters.
  if (sequence == sequence::splineInput) return count >= parameterCount;
  return count == parameterCount;
}

}  // namespace

Status DISIPC(int family, int sequence, std::span<const double> values, Report report) {
  const Silence silence(report);
  std::span<const int> parameters;
  if (DISPM(sequence, parameters) != Status::Ok) return Status::Failed;

  if (!isRightCount(sequence, values.size(), parameters.size())) {
    fill("Wrong number of values for input sequence $$$$$$$$$$$$: $$$$$$", DISNAM(sequence),
         values.size());
    MSGUSE(Level::SevereError);
    return Status::Failed;
  }
  if (!isFinite(sequence, values)) return Status::Failed;
  if (sequence == sequence::correlationsDeviationsMeans) return checkCorrelations(values);
  if (sequence == sequence::covariancesMeans) return checkCovariances(values);
  if (parameters.empty()) return Status::Ok;

  const Status bounds = DISBCK(parameters, values);
  const Status constraints =
      DISCCK(ConstraintsWith::ParametersOnly, family, sequence, values, 0, report);
  return bounds != Status::Ok ? bounds : constraints;
}

}  // namespace korvelt
