#include "engine/simulation/latin_hypercube.h"

#include <algorithm>
#include <cmath>

#include "base/messages.h"
#include "base/number_fields.h"
#include "distributions/standard_normal.h"
#include "engine/basis/work_space.h"
#include "numerics/linear_systems.h"

namespace korvelt {
namespace {

// One value in each stratum, in random order.
void LHSCOL(std::span<double> column, RandomStream& random) {
  const auto n = static_cast<double>(column.size());
  for (std::size_t i = 0; i < column.size(); ++i) {
    while (DISNIP((random.RNDUNI() + static_cast<double>(i)) / n, column[i]) != Status::Ok) {
    }
  }
  for (std::size_t left = column.size(); left > 1; --left) {
    const auto chosen = static_cast<std::size_t>(random.RNDUNI() * static_cast<double>(left));
    std::swap(column[left - 1], column[chosen]);
  }
}

}  // namespace

std::span<double> LatinHypercube::column(int coordinate) {
  const auto length = static_cast<std::size_t>(samples_);
  return {values_.data() + length * coordinate, length};
}

Status LatinHypercube::LHSAMP(RandomStream& random) {
  const std::int64_t size = std::int64_t{samples_} * coordinates_;
  const Status status = makeRoom(values_, size, "values of a Latin Hypercube design");
  if (status != Status::Ok) return status;
  for (int i = 0; i < coordinates_; ++i) LHSCOL(column(i), random);

  const std::string stars = "         *** ";
  if (coordinates_ >= samples_) {
    line(stars + "Sample size <" + integerField(coordinates_ + 1, 3) + ".  Cannot calculate VIF.");
  } else if (const double factor = LHSVIF(); !std::isfinite(factor)) {
    line(stars + "Caution: Sample correlation matrix not positive definite.");
  } else if (factor > 10) {
    line(stars + "Caution: Very large VIF:" + fixedField(factor, 10, 2));
  } else {
    return Status::Ok;
  }
  MSGUSE(Level::Note);
  return Status::Ok;
}

void LatinHypercube::sample(int number, std::span<double> v) const {
  for (std::size_t i = 0; i < v.size(); ++i) v[i] = values_[i * samples_ + number];
}

// The largest variance inflation factor: the largest diagonal element of the inverse of the
// correlation matrix. Infinite when there is no inverse.
double LatinHypercube::LHSVIF() {
  Matrix correlation(coordinates_, coordinates_);
  std::vector<double> means, deviations;
  const double n = samples_;
  for (int i = 0; i < coordinates_; ++i) {
    const std::span<double> x = column(i);
    double sum = 0, squares = 0;
    for (const double each : x) sum += each;
    means.push_back(sum / n);
    for (const double each : x) squares += (each - means.back()) * (each - means.back());
    deviations.push_back(std::sqrt(squares / n));
    for (int j = 0; j <= i; ++j) {
      const std::span<double> y = column(j);
      double products = 0;
      for (std::size_t k = 0; k < x.size(); ++k)
        products += (x[k] - means.back()) * (y[k] - means[j]);
      correlation(i, j) = correlation(j, i) =
          i == j ? 1 : products / n / deviations.back() / deviations[j];
    }
  }
  if (DPOFA(correlation) != 0) return INFINITY;
  DPODI(correlation, MatrixJob::Inverse);
  double largest = 0;
  for (int i = 0; i < coordinates_; ++i) largest = std::max(largest, correlation(i, i));
  return largest;
}

}  // namespace korvelt
