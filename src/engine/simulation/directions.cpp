#include "engine/simulation/directions.h"

#include <algorithm>
#include <cmath>

#include "numerics/vectors.h"

namespace korvelt {

Directions::Directions(Kind kind, std::size_t coordinates)
    : n_(coordinates), kind_(kind), direction_(n_) {
  constexpr std::size_t mostByBasis = 20;
  if (kind == Kind::Standard) kind_ = n_ <= mostByBasis ? Kind::Orthogonal1 : Kind::Random;
  if (kind_ == Kind::Orthogonal3 && n_ < 3) kind_ = Kind::Orthogonal2;
  if (kind_ == Kind::Orthogonal2 && n_ < 2) kind_ = Kind::Orthogonal1;
  basis_.resize(areRandom() ? n_ : n_ * n_);
}

void Directions::DSRDIR(RandomStream& random, std::span<double> direction) {
  for (double& each : direction) each = random.RNDNOR();
}

void Directions::draw(RandomStream& random) {
  const std::size_t vectors = basis_.size() / std::max<std::size_t>(n_, 1);
  for (std::size_t i = 0; i < vectors; ++i) {
    double length = 0;
    while (length == 0) {
      DSRDIR(random, column(i));
      for (std::size_t j = 0; j < i; ++j) DAXPY(-DDOT(column(i), column(j)), column(j), column(i));
      length = DNRM2(column(i));
    }
    DSCAL(1 / length, column(i));
  }
}

Status Directions::forEach(FunctionRef<Status(Numbers)> visit) {
  Status status = Status::Ok;
  // The sum of some columns, made a direction.
  const auto add = [&](std::initializer_list<std::pair<std::size_t, double>> columns) {
    if (status != Status::Ok) return;
    std::ranges::fill(direction_, 0);
    const double part = 1 / std::sqrt(static_cast<double>(columns.size()));
    for (const auto& [i, sign] : columns) DAXPY(sign * part, column(i), direction_);
    status = visit(direction_);
  };
  const std::size_t vectors = areRandom() ? 1 : n_;
  for (std::size_t i = 0; i < vectors; ++i) {
    if (kind_ == Kind::Random || kind_ == Kind::Orthogonal1) {
      add({{i, 1}});
      continue;
    }
    for (std::size_t j = i + 1; j < n_; ++j) {
      if (kind_ == Kind::Orthogonal2) {
        add({{i, 1}, {j, 1}});
        add({{i, 1}, {j, -1}});
        continue;
      }
      for (std::size_t k = j + 1; k < n_; ++k) {
        add({{i, 1}, {j, 1}, {k, 1}});
        add({{i, 1}, {j, 1}, {k, -1}});
        add({{i, 1}, {j, -1}, {k, -1}});
        add({{i, 1}, {j, -1}, {k, 1}});
      }
    }
  }
  return status;
}

}  // namespace korvelt
