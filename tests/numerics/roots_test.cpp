#include <gtest/gtest.h>

#include <cmath>
#include <random>
#include <vector>

#include "numerics/constants.h"
#include "numerics/minimum_search.h"
#include "numerics/polynomial_roots.h"
#include "numerics/root_search.h"

using namespace korvelt;

namespace {

template <std::size_t N>
void expectRoots(const std::array<Complex, N>& roots, const std::array<Complex, N>& expected,
                 double tolerance = 1e-14) {
  for (std::size_t i = 0; i < N; ++i) {
    EXPECT_NEAR(roots[i].real(), expected[i].real(), tolerance) << i;
    EXPECT_NEAR(roots[i].imag(), expected[i].imag(), tolerance) << i;
    EXPECT_EQ(roots[i].imag() == 0, expected[i].imag() == 0) << i;
  }
}

const double root3 = std::sqrt(3);

}  // namespace

TEST(PolynomialRoots, CubicInOrder) {
  expectRoots(GRCUB3(-6, 11, -6), {3, 1, 2});
  expectRoots(GRCUB3(0, 0, -8), {2, Complex(-1, root3), Complex(-1, -root3)});
  expectRoots(GRCUB3(0, 1, 0), {0, Complex(0, 1), Complex(0, -1)});
  expectRoots(GRCUB3(-3, 3, -1), {1, 1, 1}, 1e-5);
  expectRoots(GRCUB3(0, 0, 0), {0, 0, 0});
  EXPECT_NEAR(GRCUB3(0, 1e-6, 1)[0].real(), -0.99999966666667, 1e-13);
  // (x - 2) (x - 3) (x - 1e9): almost a parabola
  expectRoots(GRCUB3(-1000000005, 5000000006, -6e9), {1e9, 2, 3});
}

TEST(PolynomialRoots, QuarticInOrder) {
  expectRoots(GRQUA4(0, -5, 0, 4), {-1, -2, 2, 1});
  expectRoots(GRQUA4(0, 5, 0, 4), {Complex(0, 2), Complex(0, -2), Complex(0, 1), Complex(0, -1)});
  expectRoots(GRQUA4(0, 0, 0, -16), {Complex(0, 2), Complex(0, -2), 2, -2});
  expectRoots(GRQUA4(0, 0, 0, 0), {0, 0, 0, 0});
  // (x - 1) (x - 2) (x - 3) (x - 4)
  expectRoots(GRQUA4(-10, 35, -50, 24), {2, 1, 4, 3}, 1e-13);
  expectRoots(GRQUA2(-3, 2), {2, 1});
  expectRoots(GRQCX2(Complex(0, -2), Complex(-1, 0)), {Complex(0, 1), Complex(0, 1)});
  expectRoots(GRQCX2(Complex(0, -2), Complex(3, 0)), {Complex(0, 3), Complex(0, -1)});
}

// Every root of many polynomials, from tiny to huge, makes its polynomial vanish.
TEST(PolynomialRoots, AreRoots) {
  std::mt19937 generator(3);
  std::uniform_real_distribution<double> uniform(-1, 1);
  for (int i = 0; i < 3000; ++i) {
    const double size = std::pow(10.0, 70 * uniform(generator));
    std::array<double, 4> k;
    for (double& value : k) value = uniform(generator) * (generator() % 4 != 0);
    const double a = k[0] * size, b = k[1] * std::pow(size, 2), c = k[2] * std::pow(size, 3),
                 d = k[3] * std::pow(size, 4);
    for (Complex x : GRCUB3(a, b, c)) {
      x /= size;
      EXPECT_LT(std::abs(((x + k[0]) * x + k[1]) * x + k[2]), 1e-13);
    }
    for (Complex x : GRQUA4(a, b, c, d)) {
      x /= size;
      EXPECT_LT(std::abs((((x + k[0]) * x + k[1]) * x + k[2]) * x + k[3]), 1e-12);
    }
  }
}

TEST(RootSearch, FindsZerosAndAlwaysEnds) {
  const auto parabola = [](double x) { return x * x - 2; };
  EXPECT_NEAR(BRZERO(1, 2, parabola, 1e-12), std::sqrt(2), 2e-12);
  EXPECT_NEAR(BRZERO(2, 0, parabola, 0), std::sqrt(2), 1e-15);
  EXPECT_EQ(BRZERO(
                0, 3, [](double x) { return x - 3; }, 0),
            3);
  EXPECT_EQ(BRZERO(
                3, 0, [](double x) { return x - 3; }, 0),
            3);
  EXPECT_NEAR(BRZERO(
                  -1, 4, [](double x) { return std::pow(x - 1, 9); }, 1e-9),
              1, 1e-8);

  for (double end : {infinity, std::nan("")}) {
    BRZERO(0, end, parabola, 0);
    BRZERO(
        0, 1, [=](double) { return end; }, 0);
  }
}

TEST(RootSearch, BracketsThatAreKnown) {
  int calls = 0;
  const auto cubic = [&](double x) {
    ++calls;
    return x * x * x - 2 * x - 5;
  };
  EXPECT_NEAR(YZEROR(2, -1, 3, 16, cubic, 1e-9), 2.0945514815423265, 1e-9);
  EXPECT_LT(calls, 9);
  calls = 0;
  EXPECT_EQ(YZEROR(2, 0, 3, 16, cubic, 1e-9), 2);
  EXPECT_EQ(YZEROR(3, 16, 2, 0, cubic, 1e-9), 2);
  EXPECT_EQ(calls, 0);
}

TEST(MinimumSearch, FindsMinima) {
  double last = 0;
  const auto cosine = [&](double x) { return std::cos(last = x); };
  EXPECT_NEAR(YFMINR(2, 5, cosine, 1e-7), std::numbers::pi, 1e-7);
  EXPECT_NEAR(last, std::numbers::pi, 2e-7);
  EXPECT_EQ(YFMINR(3, 3, cosine, 1e-7), 3);
  EXPECT_NEAR(FMINRC(2, std::cos(2), 5, cosine, 1e-7, 100), std::numbers::pi, 1e-7);
}

// A function that has its minimum at the start is never asked for values in front of it.
TEST(MinimumSearch, StaysBehindTheStart) {
  const auto rising = [](double x) {
    EXPECT_GE(x, 0);
    return x;
  };
  EXPECT_NEAR(FMINRC(0, 0, 1, rising, 1e-3, 100), 0, 1e-3);
  int calls = 0;
  FMINRC(
      0, 0, 1, [&](double x) { return ++calls, x; }, 1e-9, 7);
  EXPECT_EQ(calls, 7);
}
