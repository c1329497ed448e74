#include "engine/system/lagrange_multipliers.h"

#include "engine/form/orthonormal_basis.h"
#include "numerics/vectors.h"

namespace korvelt {

std::optional<std::vector<double>> XFSLAG(const Matrix& gradients, Numbers v) {
  const auto basis = orthonormalised(gradients);
  if (!basis) return {};
  // In this basis the gradients are triangular.
  const int n = gradients.columns();
  std::vector<double> multipliers(n, 0);
  for (int i = n - 1; i >= 0; --i) {
    double left = -DDOT(basis->column(i), v);
    for (int j = i + 1; j < n; ++j)
      left -= DDOT(basis->column(i), gradients.column(j)) * multipliers[j];
    multipliers[i] = left / DDOT(basis->column(i), gradients.column(i));
  }
  return multipliers;
}

}  // namespace korvelt
