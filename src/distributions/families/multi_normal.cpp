#include <algorithm>
#include <cmath>

#include "base/messages.h"
#include "distributions/families.h"
#include "distributions/tables.h"
#include "numerics/linear_systems.h"

namespace korvelt {

namespace {

// The computation parameters: the factor U of the covariance matrix U'U, packed by columns, and the
// means.
struct Parameters {
  std::size_t dimension;
  Values factor, means;

  explicit Parameters(Values values)
      : dimension(matrixDimension(values.size())),
        factor(values.first(values.size() - dimension)),
        means(values.last(dimension)) {}
  double u(std::size_t row, std::size_t column) const {
    return factor[column * (column + 1) / 2 + row];
  }
  // What the coordinates before i contribute to x(i).
  double fromBefore(std::size_t i, Values z) const {
    double sum = 0;
    for (std::size_t k = 0; k < i; ++k) sum += u(k, i) * z[k];
    return sum;
  }
};

Matrix correlationMatrix(int sequence, Values input, const std::vector<double>& deviations) {
  const int n = static_cast<int>(deviations.size());
  Matrix correlations = Matrix::identity(n);
  std::size_t next = 0;
  for (int i = 0; i < n; ++i) {
    for (int j = i + 1; j < n; ++j) {
      correlations(i, j) = sequence == sequence::covariancesMeans
                               ? input[covarianceIndex(n, i, j)] / deviations[i] / deviations[j]
                               : input[next++];
    }
  }
  return correlations;
}

}  // namespace

std::vector<double> coordinateDeviations(int sequence, Values input) {
  const int n = matrixDimension(input.size());
  std::vector<double> deviations;
  for (int i = 0; i < n; ++i) {
    deviations.push_back(sequence == sequence::correlationsDeviationsMeans
                             ? input[n * (n - 1) / 2 + i]
                             : std::sqrt(input[covarianceIndex(n, i, i)]));
  }
  return deviations;
}

Status MNOPAR(int sequence, Values input, ValueList& parameters) {
  if (!isMatrixSequence(sequence)) return Status::Failed;
  const int n = matrixDimension(input.size());
  if (n == 0) return Status::Failed;
  if (sequence == sequence::choleskyMeans) {
    const Parameters given(input);
    for (std::size_t i = 0; i < given.dimension; ++i)
      if (!(given.u(i, i) > 0)) return Status::Failed;
    parameters = ValueList(input);
    return Status::Ok;
  }
  const std::vector<double> deviations = coordinateDeviations(sequence, input);
  if (!std::ranges::all_of(deviations, [](double value) { return value > 0; }))
    return Status::Failed;
  Matrix factor = correlationMatrix(sequence, input, deviations);
  if (const int row = DPOFA(factor)) {
    fill("The correlation matrix stops being positive definite at row $$$", row);
    MSGUSE(Level::Warning);
    return Status::Failed;
  }
  std::vector<double> packed;
  packed.reserve(input.size());
  for (int j = 0; j < n; ++j)
    for (int i = 0; i <= j; ++i) packed.push_back(factor(i, j) * deviations[j]);
  packed.insert(packed.end(), input.end() - n, input.end());
  parameters = ValueList(packed);
  return Status::Ok;
}

void MNOVTZ(Values parameters, Values z, std::span<double> x) {
  const Parameters p(parameters);
  for (std::size_t i = 0; i < p.dimension; ++i)
    x[i] = p.means[i] + p.fromBefore(i, z) + p.u(i, i) * z[i];
}

void MNOZTV(Values parameters, std::span<double> x, std::span<const int> given,
            std::span<double> z) {
  const Parameters p(parameters);
  for (std::size_t i = 0; i < p.dimension; ++i) {
    const double center = p.means[i] + p.fromBefore(i, z);
    if (given[i] == 1)
      x[i] = center + p.u(i, i) * z[i];
    else
      z[i] = (x[i] - center) / p.u(i, i);
  }
}

Status MNOMOM(Values parameters, std::span<double> means) {
  const Parameters p(parameters);
  if (means.size() != p.dimension) return Status::Failed;
  std::ranges::copy(p.means, means.begin());
  return Status::Ok;
}

void MNOZVP(Values parameters, std::span<double> dxdz) {
  const Parameters p(parameters);
  for (std::size_t i = 0; i < p.dimension; ++i)
    for (std::size_t j = 0; j < p.dimension; ++j)
      dxdz[j + i * p.dimension] = i <= j ? p.u(i, j) : 0;
}

}  // namespace korvelt
