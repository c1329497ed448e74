#include "numerics/gauss_rules.h"

#include <cassert>
#include <cmath>
#include <numbers>
#include <vector>

#include "numerics/eigenvalues.h"

namespace korvelt {
namespace {

// The symmetric tridiagonal matrix of the recurrence of the orthogonal polynomials.
struct Recurrence {
  std::span<double> diagonal;
  std::vector<double> beside;
};

void setRecurrence(WeightFunction function, double alpha, double beta, Recurrence& matrix) {
  const std::size_t count = matrix.diagonal.size();
  const double sum = alpha + beta;
  for (std::size_t k = 0; k < count; ++k) {
    const double i = static_cast<double>(k + 1);
    double& a = matrix.diagonal[k];
    double& b = matrix.beside[k];
    a = 0;
    switch (function) {
      case WeightFunction::Legendre:
        b = i / std::sqrt(4 * i * i - 1);
        break;
      case WeightFunction::ChebyshevFirst:
        b = k == 0 ? std::sqrt(0.5) : 0.5;
        break;
      case WeightFunction::ChebyshevSecond:
        b = 0.5;
        break;
      case WeightFunction::Hermite:
        b = std::sqrt(i / 2);
        break;
      case WeightFunction::Jacobi: {
        const double c = 2 * i + sum;
        if (k == 0) {  // the general form is 0/0 here when alpha + beta is 0 or -1
          a = (beta - alpha) / c;
          b = std::sqrt(4 * (1 + alpha) * (1 + beta) / ((c + 1) * c * c));
        } else {
          a = (beta - alpha) * sum / ((c - 2) * c);
          b = std::sqrt(4 * i * (i + alpha) * (i + beta) * (i + sum) / ((c * c - 1) * c * c));
        }
        break;
      }
      case WeightFunction::Laguerre:
        a = 2 * i - 1 + alpha;
        b = std::sqrt(i * (i + alpha));
        break;
    }
  }
}

// The integral of the weight function.
double integralOf(WeightFunction function, double alpha, double beta) {
  constexpr double pi = std::numbers::pi;
  switch (function) {
    case WeightFunction::Legendre:
      return 2;
    case WeightFunction::ChebyshevFirst:
      return pi;
    case WeightFunction::ChebyshevSecond:
      return pi / 2;
    case WeightFunction::Hermite:
      return std::sqrt(pi);
    case WeightFunction::Jacobi:
      return std::exp((alpha + beta + 1) * std::numbers::ln2 + std::lgamma(alpha + 1) +
                      std::lgamma(beta + 1) - std::lgamma(alpha + beta + 2));
    case WeightFunction::Laguerre:
      return std::tgamma(alpha + 1);
  }
  return 0;
}

// The last component of the solution of (J - node I) x = e, J being the matrix without its last row
// and column and e the last unit vector.
double lastComponent(const Recurrence& matrix, double node) {
  double pivot = matrix.diagonal[0] - node;
  for (std::size_t i = 1; i + 1 < matrix.diagonal.size(); ++i) {
    const double b = matrix.beside[i - 1];
    pivot = matrix.diagonal[i] - node - b * b / pivot;
  }
  return 1 / pivot;
}

// Changes the last elements so that the fixed nodes are eigenvalues (Golub).
void fixNodes(std::span<const double> fixed, Recurrence& matrix) {
  const std::size_t count = matrix.diagonal.size();
  double& lastDiagonal = matrix.diagonal[count - 1];
  if (fixed.empty()) return;
  if (count == 1) {
    lastDiagonal = fixed[0];
    return;
  }
  double& lastBeside = matrix.beside[count - 2];
  const double first = lastComponent(matrix, fixed[0]);
  if (fixed.size() == 1) {
    lastDiagonal = fixed[0] + first * lastBeside * lastBeside;
  } else {
    const double square = (fixed[0] - fixed[1]) / (lastComponent(matrix, fixed[1]) - first);
    lastBeside = std::sqrt(square);
    lastDiagonal = fixed[0] + first * square;
  }
}

}  // namespace

Status GAUSRL(WeightFunction function, std::span<double> nodes, std::span<double> weights,
              const GaussOptions& options) {
  assert(nodes.size() == weights.size());
  const std::size_t count = nodes.size();
  if (count == 0) return Status::Ok;
  if (options.fixedNodes.size() > std::min<std::size_t>(count, 2)) return Status::Failed;
  if (!(options.alpha > -1 && options.beta > -1)) return Status::Failed;

  Recurrence matrix{nodes, std::vector<double>(count)};
  setRecurrence(function, options.alpha, options.beta, matrix);
  fixNodes(options.fixedNodes, matrix);

  // The weights come from the first components of the eigenvectors (Golub and Welsch).
  Matrix firstRow(1, static_cast<int>(count));
  firstRow(0, 0) = 1;
  const bool isSettled = tridiagonalEigenvalues(nodes, matrix.beside, firstRow) == 0;
  const double integral = integralOf(function, options.alpha, options.beta);
  for (std::size_t i = 0; i < count; ++i) {
    const double component = firstRow(0, static_cast<int>(i));
    weights[i] = integral * component * component;
  }
  return isSettled ? Status::Ok : Status::Failed;
}

}  // namespace korvelt
