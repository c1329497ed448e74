#include <gtest/gtest.h>

#include <array>
#include <cmath>
#include <numbers>
#include <numeric>
#include <random>

#include "numerics/constants.h"
#include "numerics/eigenvalues.h"
#include "numerics/gauss_rules.h"
#include "numerics/linear_systems.h"
#include "numerics/matrix_products.h"
#include "numerics/vectors.h"

using namespace korvelt;

namespace {

Matrix randomMatrix(int rows, int columns, unsigned seed) {
  std::mt19937 generator(seed);
  std::uniform_real_distribution<double> uniform(-1, 1);
  Matrix a(rows, columns);
  for (double& value : a.elements()) value = uniform(generator);
  return a;
}

Matrix transposed(const Matrix& a) {
  Matrix t(a.columns(), a.rows());
  for (int i = 0; i < a.rows(); ++i)
    for (int j = 0; j < a.columns(); ++j) t(j, i) = a(i, j);
  return t;
}

Matrix product(const Matrix& a, const Matrix& b) {
  Matrix c;
  FKMMUL(a, b, c);
  return c;
}

double largestDifference(const Matrix& a, const Matrix& b) {
  EXPECT_EQ(a.rows(), b.rows());
  EXPECT_EQ(a.columns(), b.columns());
  double largest = 0;
  for (std::size_t i = 0; i < a.elements().size(); ++i)
    largest = std::max(largest, std::abs(a.elements()[i] - b.elements()[i]));
  return largest;
}

Matrix hilbert(int order) {
  Matrix a(order, order);
  for (int i = 0; i < order; ++i)
    for (int j = 0; j < order; ++j) a(i, j) = 1.0 / (i + j + 1);
  return a;
}

}  // namespace

TEST(Vectors, SpecialFactorsAndExtremeNumbers) {
  std::vector<double> x = {infinity, notANumber, 3, 0, -2};
  std::vector<double> y(5, 1.0);
  DAXPY(0, x, y);
  EXPECT_EQ(y, std::vector<double>(5, 1.0));
  DSCAL(0, x);
  EXPECT_EQ(x, std::vector<double>(5, 0.0));

  EXPECT_EQ(DNRM2(std::vector<double>{0, 0, 3, 4}), 5);
  EXPECT_EQ(DNRM2({}), 0);
  EXPECT_NEAR(DNRM2(std::vector<double>{1e200, -1e200}) / 1e200, std::sqrt(2), 1e-15);
  EXPECT_NEAR(DNRM2(std::vector<double>{3e-300, 4e-300}) / 1e-300, 5, 1e-14);
  EXPECT_TRUE(std::isnan(DNRM2(std::vector<double>{1, notANumber, 2})));
  EXPECT_EQ(IDAMAX(std::vector<double>{1, -3, 3}), 1);
  EXPECT_EQ(IDAMAX({}), -1);
}

TEST(Products, EveryModeTreatsItsPartOfTheTarget) {
  const Matrix a = randomMatrix(3, 4, 1), b = randomMatrix(4, 5, 2);
  const Matrix p = product(a, b);
  EXPECT_NEAR(p(1, 3),
              a(1, 0) * b(0, 3) + a(1, 1) * b(1, 3) + a(1, 2) * b(2, 3) + a(1, 3) * b(3, 3), 1e-15);
  const struct {
    ProductMode mode;
    double kept, sign;
    bool lowerOnly;
  } cases[] = {
      {ProductMode::Set, 0, 1, false},         {ProductMode::Add, 1, 1, false},
      {ProductMode::Negate, 0, -1, false},     {ProductMode::Subtract, 1, -1, false},
      {ProductMode::SetLower, 0, 1, true},     {ProductMode::AddLower, 1, 1, true},
      {ProductMode::NegateLower, 0, -1, true}, {ProductMode::SubtractLower, 1, -1, true},
  };
  for (const auto& c : cases) {
    Matrix expected(3, 5, 7);
    for (int i = 0; i < 3; ++i) {
      for (int j = 0; j < 5; ++j)
        if (!c.lowerOnly || j <= i) expected(i, j) = c.kept * 7 + c.sign * p(i, j);
    }
    Matrix plain(3, 5, 7), withTransposed(3, 5, 7);
    FKMMUL(a, b, plain, c.mode);
    FKMMTA(transposed(a), b, withTransposed, c.mode);
    EXPECT_LT(largestDifference(plain, expected), 1e-14) << static_cast<int>(c.mode);
    EXPECT_LT(largestDifference(withTransposed, expected), 1e-14) << static_cast<int>(c.mode);
  }
}

TEST(Products, AZeroFactorSkipsItsColumn) {
  const Matrix a{{1, infinity}, {2, notANumber}};
  std::vector<double> y = {1, 1};
  FKYPMX(y, a, std::vector<double>{3, 0});
  EXPECT_EQ(y, (std::vector<double>{4, 7}));
  FKYMTX(y, transposed(a), std::vector<double>{3, 0});
  EXPECT_EQ(y, (std::vector<double>{1, 1}));
}

TEST(Products, SymmetricTripleProduct) {
  const Matrix a = randomMatrix(4, 3, 3);
  Matrix b = randomMatrix(4, 4, 4);
  for (int i = 0; i < 4; ++i)
    for (int j = 0; j < i; ++j) b(i, j) = b(j, i);
  const Matrix expected = product(transposed(a), product(b, a));
  Matrix c;
  FKATBA(a, b, c);
  EXPECT_LT(largestDifference(c, expected), 1e-14);
  EXPECT_EQ(c, transposed(c));
  Matrix negated;
  FKATBA(a, b, negated, ProductMode::Negate);
  for (double& value : negated.elements()) value = -value;
  EXPECT_EQ(negated, c);
}

TEST(LinearSystems, HilbertMatrix) {
  Matrix general = hilbert(5), symmetric = hilbert(5);
  std::vector<int> pivots(5);
  const double rcond = DGECO(general, pivots);
  double rcondSymmetric = 0;
  ASSERT_EQ(DPOCO(symmetric, rcondSymmetric), 0);
  // The condition number of this matrix is 943656 in the 1-norm.
  EXPECT_NEAR(rcond * 943656, 1, 1e-6);
  EXPECT_NEAR(rcondSymmetric * 943656, 1, 1e-6);

  const Determinant determinant = DGEDI(general, pivots, MatrixJob::Both);
  EXPECT_NEAR(determinant.value() / 3.749295132515e-12, 1, 1e-9);
  const Determinant same = DPODI(symmetric, MatrixJob::Both);
  EXPECT_NEAR(same.logarithm(), std::log(3.749295132515e-12), 1e-9);
  for (const Matrix* inverse : {&general, &symmetric}) {
    EXPECT_NEAR((*inverse)(0, 0) / 25, 1, 1e-7);
    EXPECT_NEAR((*inverse)(4, 4) / 44100, 1, 1e-7);
  }
  EXPECT_EQ(symmetric(4, 0), 0.2);  // below the diagonal nothing is touched
}

TEST(LinearSystems, SolvesWithTheMatrixAndItsTranspose) {
  for (int order : {1, 2, 7, 30}) {
    const Matrix a = randomMatrix(order, order, order);
    std::vector<double> x(order);
    std::iota(x.begin(), x.end(), 1.0);
    std::vector<double> b(order), bTransposed(order), bSymmetric(order);
    FKYPMX(b, a, x);
    FKYPTX(bTransposed, a, x);
    FKYPTX(bSymmetric, a, b);  // A'A x
    Matrix factors = a, symmetric;
    FKMMTA(a, a, symmetric);
    std::vector<int> pivots(order);
    ASSERT_EQ(DGEFA(factors, pivots), 0);
    DGESL(factors, pivots, b);
    DGESL(factors, pivots, bTransposed, System::Transposed);
    ASSERT_EQ(DPOFA(symmetric), 0);
    DPOSL(symmetric, bSymmetric);
    for (int i = 0; i < order; ++i) {
      EXPECT_NEAR(b[i], x[i], 1e-10);
      EXPECT_NEAR(bTransposed[i], x[i], 1e-10);
      EXPECT_NEAR(bSymmetric[i], x[i], 1e-7);
    }
    Matrix inverse = a;
    ASSERT_EQ(DGEFA(inverse, pivots), 0);
    DGEDI(inverse, pivots, MatrixJob::Inverse);
    EXPECT_LT(largestDifference(product(a, inverse), Matrix::identity(order)), 1e-11);
  }
}

TEST(LinearSystems, SingularAndIndefiniteMatricesAreReported) {
  std::vector<int> pivots(2);
  Matrix exchange{{0, 1}, {1, 0}};
  EXPECT_EQ(DGEFA(exchange, pivots), 0);
  EXPECT_EQ(DGEDI(exchange, pivots, MatrixJob::Determinant).value(), -1);
  Matrix zero(2, 2);
  EXPECT_EQ(DGEFA(zero, pivots), 2);
  for (double value : {1.0, notANumber}) {
    Matrix singular{{1, 2}, {2 * value, 4}};
    EXPECT_EQ(1 + DGECO(singular, pivots), 1);
  }
  Matrix identity = Matrix::identity(2);
  EXPECT_EQ(DGECO(identity, pivots), 1);

  Matrix indefinite{{1, 2}, {2, 1}}, broken{{1, 0}, {0, notANumber}};
  double rcond = -7;
  EXPECT_EQ(DPOCO(indefinite, rcond), 2);
  EXPECT_EQ(DPOFA(broken), 2);
  EXPECT_EQ(rcond, -7);

  Matrix factor{{infinity, 0}, {0, 1}};
  EXPECT_EQ(DPODI(factor, MatrixJob::Determinant).mantissa, infinity);
}

TEST(LinearSystems, TriangularInverseLeavesTheOtherTriangle) {
  Matrix lower{{2, 9, 9}, {1, 4, 9}, {3, 5, 8}};
  EXPECT_EQ(DTRDI(std::as_const(lower)).value(), 64);
  Matrix upper = transposed(lower);
  ASSERT_EQ(DTRDI(lower, Triangle::Lower), 0);
  ASSERT_EQ(DTRDI(upper, Triangle::Upper), 0);
  EXPECT_LT(largestDifference(lower,
                              Matrix{{0.5, 9, 9}, {-0.125, 0.25, 9}, {-0.109375, -0.15625, 0.125}}),
            1e-16);
  EXPECT_EQ(transposed(upper), lower);
  Matrix singular{{1, 1, 1}, {0, 0, 1}, {0, 0, 1}};
  EXPECT_EQ(DTRDI(singular, Triangle::Upper), 2);
}

TEST(Eigenvalues, TridiagonalMatrix) {
  Matrix a(5, 5);
  for (int i = 0; i < 5; ++i) {
    a(i, i) = 2;
    if (i > 0) a(i, i - 1) = a(i - 1, i) = -1;
  }
  std::vector<double> values;
  ASSERT_EQ(RSEIG(a, values), 0);
  const double expected[] = {0.2679491924311, 1, 2, 3, 3.732050807569};
  for (int i = 0; i < 5; ++i) EXPECT_NEAR(values[i], expected[i], 1e-12);
}

TEST(Eigenvalues, VectorsRebuildTheMatrix) {
  for (int order : {1, 2, 3, 12, 60}) {
    for (double scale : {1.0, 1e-200, 1e200}) {
      Matrix a = randomMatrix(order, order, 9);
      for (int i = 0; i < order; ++i)
        for (int j = i; j < order; ++j) a(i, j) = a(j, i) *= scale;
      std::vector<double> values, valuesOnly;
      Matrix vectors;
      ASSERT_EQ(RSEIG(a, values, vectors), 0);
      ASSERT_EQ(RSEIG(a, valuesOnly), 0);
      EXPECT_EQ(values, valuesOnly);
      EXPECT_TRUE(std::is_sorted(values.begin(), values.end()));
      Matrix scaledVectors = vectors;
      for (int j = 0; j < order; ++j) DSCAL(values[j] / scale, scaledVectors.column(j));
      Matrix rebuilt = product(scaledVectors, transposed(vectors));
      for (double& value : a.elements()) value /= scale;
      EXPECT_LT(largestDifference(rebuilt, a), 1e-13) << order << ' ' << scale;
      EXPECT_LT(largestDifference(product(transposed(vectors), vectors), Matrix::identity(order)),
                1e-13);
    }
  }
}

TEST(Eigenvalues, DiagonalRankOneAndBrokenMatrices) {
  std::vector<double> values;
  Matrix vectors;
  ASSERT_EQ(RSEIG(Matrix{{3, 0, 0}, {0, -1, 0}, {0, 0, 2}}, values, vectors), 0);
  EXPECT_EQ(values, (std::vector<double>{-1, 2, 3}));
  EXPECT_EQ(vectors, (Matrix{{0, 0, 1}, {1, 0, 0}, {0, 1, 0}}));
  ASSERT_EQ(RSEIG(Matrix(50, 50, 1.0), values), 0);
  EXPECT_NEAR(values[49], 50, 1e-12);
  EXPECT_NEAR(values[0], 0, 1e-12);
  EXPECT_NE(RSEIG(Matrix(3, 3, notANumber), values), 0);
}

TEST(GaussRules, IntegrateWhatTheyShould) {
  std::array<double, 10> nodes{}, weights{};
  ASSERT_EQ(GAUSRL(WeightFunction::Legendre, nodes, weights), Status::Ok);
  double power = 0, exponential = 0;
  for (int i = 0; i < 10; ++i) {
    power += weights[i] * std::pow(nodes[i], 18);
    exponential += weights[i] * std::exp(nodes[i]);
  }
  EXPECT_NEAR(power, 0.1052631578947, 1e-12);
  EXPECT_NEAR(exponential, 2.350402387288, 1e-12);
}

// The second moment of every weight function, with every number of fixed nodes.
TEST(GaussRules, EveryWeightFunction) {
  constexpr double pi = std::numbers::pi;
  const struct {
    WeightFunction function;
    double integral, secondMoment, alpha, beta;
    std::vector<double> ends;
  } cases[] = {
      {WeightFunction::Legendre, 2, 2.0 / 3, 0, 0, {-1, 1}},
      {WeightFunction::ChebyshevFirst, pi, pi / 2, 0, 0, {-1, 1}},
      {WeightFunction::ChebyshevSecond, pi / 2, pi / 8, 0, 0, {-1, 1}},
      {WeightFunction::Hermite, std::sqrt(pi), std::sqrt(pi) / 2, 0, 0, {0}},
      {WeightFunction::Jacobi, 4.0 / 3, 4.0 / 15, 1, 1, {-1, 1}},
      {WeightFunction::Jacobi, 2, 2.0 / 3, 1, 0, {-1, 1}},
      {WeightFunction::Laguerre, 2, 24, 2, 0, {0}},
  };
  for (const auto& c : cases) {
    for (std::size_t fixed = 0; fixed <= c.ends.size(); ++fixed) {
      std::array<double, 5> nodes{}, weights{};
      const auto ends = std::span(c.ends).first(fixed);
      ASSERT_EQ(GAUSRL(c.function, nodes, weights, {c.alpha, c.beta, ends}), Status::Ok);
      double integral = 0, secondMoment = 0;
      for (int i = 0; i < 5; ++i) {
        integral += weights[i];
        secondMoment += weights[i] * nodes[i] * nodes[i];
      }
      EXPECT_NEAR(integral, c.integral, 1e-13);
      EXPECT_NEAR(secondMoment / c.secondMoment, 1, 1e-13);
      for (double end : ends) {
        EXPECT_TRUE(std::any_of(nodes.begin(), nodes.end(),
                                [&](double node) { return std::abs(node - end) < 1e-14; }));
      }
    }
  }
  std::array<double, 1> node{}, weight{};
  ASSERT_EQ(GAUSRL(WeightFunction::Legendre, node, weight, {0, 0, std::array{1.0}}), Status::Ok);
  EXPECT_EQ(node[0], 1);
  EXPECT_EQ(weight[0], 2);
  EXPECT_NE(GAUSRL(WeightFunction::Laguerre, node, weight, {-2, 0, {}}), Status::Ok);
}
