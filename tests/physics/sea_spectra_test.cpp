#include <gtest/gtest.h>

#include <cmath>
#include <numbers>
#include <random>

#include "base/messages.h"
#include "numerics/constants.h"
#include "physics/sea/response_moments.h"
#include "physics/sea/spreading.h"
#include "support/shown_messages.h"

namespace korvelt {
namespace {

using std::numbers::pi;

std::vector<double> steps(double step, int count) {
  std::vector<double> values;
  for (int i = 1; i <= count; ++i) values.push_back(i * step);
  return values;
}

void expectRelative(double value, double expected, double tolerance) {
  EXPECT_NEAR(value, expected, tolerance * std::abs(expected));
}

// The moments for squared amplitudes that are the frequencies themselves; Pierson-Moskowitz, tz 8.
ResponseMoments gammaMoments(const std::vector<double>& frequencies, TransferInterpolation order) {
  MomentWeights weights;
  EXPECT_EQ(GAMCAD(frequencies, order, 8, 5, 4, weights), Status::Ok);
  return weights(frequencies);
}

// A spectrum ~ form(w) that is scaled to the wave height 1 m, times `square`, integrated by brute
// force.
template <typename Form, typename Square>
ResponseMoments integrated(Form form, Square square) {
  double energy = 0;
  ResponseMoments moments;
  constexpr double step = 2e-4;
  for (double w = step / 2; w < 40; w += step) {
    const double density = form(w) * step;
    energy += density;
    moments.m0 += density * square(w);
    moments.m2 += density * square(w) * w * w;
  }
  return {moments.m0 / energy / 16, moments.m2 / energy / 16};
}

struct RandomTransfer {
  std::vector<double> frequencies, amplitudes;

  explicit RandomTransfer(std::mt19937& random) {
    std::uniform_real_distribution<double> uniform(0.5, 1.5);
    for (double w = 0.15 * uniform(random); w < 3; w += 0.1 * uniform(random)) {
      frequencies.push_back(w);
      amplitudes.push_back(uniform(random));
    }
  }

  // Linear between the frequencies, in the values that are given.
  double operator()(double w, const std::vector<double>& values) const {
    const auto next = std::upper_bound(frequencies.begin(), frequencies.end(), w);
    if (next == frequencies.begin() || next == frequencies.end()) return 0;
    const std::size_t i = next - frequencies.begin();
    return std::lerp(values[i - 1], values[i],
                     (w - frequencies[i - 1]) / (frequencies[i] - frequencies[i - 1]));
  }
};

}  // namespace

TEST(GammaSpectrum, MomentsOfAGivenResponse) {
  for (const auto& frequencies : {steps(0.2, 10), steps(0.02, 100)}) {
    const auto [m0, m2] = gammaMoments(frequencies, TransferInterpolation::Linear);
    expectRelative(m0, 0.044395253, 1e-7);
    expectRelative(m2, 0.033918024, 1e-7);
  }
  const auto [m0, m2] = gammaMoments(steps(0.2, 10), TransferInterpolation::Quadratic);
  expectRelative(m0, 0.044517999, 1e-7);
  expectRelative(m2, 0.034704024, 1e-7);
}

TEST(GammaSpectrum, AgreesWithQuadrature) {
  std::mt19937 random(1);
  std::uniform_real_distribution<double> uniform;
  for (int i = 0; i < 5; ++i) {
    const RandomTransfer transfer(random);
    std::vector<double> squares;
    for (const double a : transfer.amplitudes) squares.push_back(a * a);
    const double l = 4 + 3 * uniform(random), n = 2 + 3 * uniform(random);
    const double tz = 4 + 8 * uniform(random);
    const double b = std::pow(2 * pi / tz, n) *
                     std::pow(std::tgamma((l - 1) / n) / std::tgamma((l - 3) / n), n / 2);
    const double first = transfer.frequencies.front(), last = transfer.frequencies.back();
    const auto expected =
        integrated([&](double w) { return std::pow(w, -l) * std::exp(-b * std::pow(w, -n)); },
                   [&](double w) {
                     if (w < first) return squares.front() * w / first;
                     if (w >= last) return squares.back() * std::pow(last / w, n);
                     return transfer(w, squares);
                   });
    MomentWeights weights;
    ASSERT_EQ(GAMCAD(transfer.frequencies, TransferInterpolation::Linear, tz, l, n, weights),
              Status::Ok);
    const auto [m0, m2] = weights(squares);
    expectRelative(m0, expected.m0, 2e-4);  // the spectrum goes on above the last step
    expectRelative(m2, expected.m2, 2e-3);
  }
}

TEST(GammaSpectrum, FrequenciesThatDoNotRiseHaveNoWeight) {
  const std::vector<double> frequencies{0, 0.5, 0.5, 1, 0.9, 1.5};
  const std::vector<double> rising{0.5, 1, 1.5};
  for (const auto order : {TransferInterpolation::Linear, TransferInterpolation::Quadratic}) {
    MomentWeights weights, expected;
    ASSERT_EQ(GAMCAD(frequencies, order, 8, 5, 4, weights), Status::Ok);
    ASSERT_EQ(GAMCAD(rising, order, 8, 5, 4, expected), Status::Ok);
    EXPECT_EQ(weights.m0,
              (std::vector{0.0, expected.m0[0], 0.0, expected.m0[1], 0.0, expected.m0[2]}));

    ASSERT_EQ(GAMCAD(std::vector{0.7}, order, 8, 5, 4, weights), Status::Ok);  // works as linear
    EXPECT_GT(weights.m2[0], 0);
  }
}

TEST(GammaSpectrum, RefusesWhatCannotBe) {
  MomentWeights weights;
  const std::vector frequencies{0.5, 1.0};
  EXPECT_EQ(GAMCAD(frequencies, TransferInterpolation::Cubic, 8, 5, 4, weights), Status::Failed);
  EXPECT_EQ(MSGGET(), " QUBIC SPLINES IS NOT INCLUDED");
  EXPECT_EQ(GAMCAD(frequencies, TransferInterpolation::Linear, 8, 3, 4, weights), Status::Failed);
  MSGCLR();
}

TEST(JonswapSpectrum, MomentsOfAConstantResponse) {
  const std::vector<double> frequencies{0.2, 1, 3};
  const std::vector<double> amplitudes{2, 2, 2};
  const JonswapSpectrum spectrum = EFSPEC(8, {0, 0, 3.3, 0.07, 0.09});
  EXPECT_NEAR(spectrum.peak, 0.610568, 2e-4);
  const std::vector<double> grid = jonswapGrid(frequencies);
  std::vector<double> squares(grid.size());
  EFRSPC(frequencies, amplitudes, grid, squares);
  MomentWeights weights;
  EFSMOM(grid, spectrum, weights);
  const auto [m0, m2] = weights(squares);
  expectRelative(m0, 0.249655, 2e-3);
  expectRelative(m2, 0.147890, 2e-3);
}

TEST(JonswapSpectrum, AgreesWithQuadrature) {
  std::mt19937 random(2);
  std::uniform_real_distribution<double> uniform;
  for (int i = 0; i < 5; ++i) {
    const RandomTransfer transfer(random);
    const SpectrumShape shape{0, 0, 1 + 4 * uniform(random), 0.07, 0.09};
    const double tz = 4 + 6 * uniform(random);
    const JonswapSpectrum spectrum = EFSPEC(tz, shape);
    const auto expected = integrated(
        spectrum, [&](double w) { return std::pow(transfer(w, transfer.amplitudes), 2); });
    const std::vector<double> grid = jonswapGrid(transfer.frequencies);
    std::vector<double> squares(grid.size());
    EFRSPC(transfer.frequencies, transfer.amplitudes, grid, squares);
    MomentWeights weights;
    EFSMOM(grid, spectrum, weights);
    const auto [m0, m2] = weights(squares);
    expectRelative(m0, expected.m0, 5e-3);
    expectRelative(m2, expected.m2, 5e-3);
  }
}

TEST(WaveSpreading, PowerOfCosine) {
  std::vector<double> directions;
  for (int i = 0; i < 12; ++i) directions.push_back(i * pi / 6);
  const double expected[] = {0.325822, 0.246244, 0.087089, 0.003756, 0, 0, 0};
  std::vector<double> shares;
  for (const int main : {0, 7}) {
    EFSPRD(directions, main, 2, shares);
    for (int i = -5; i <= 6; ++i)
      EXPECT_NEAR(shares[(main + i + 12) % 12], expected[std::abs(i)], 1e-6);
  }
  EFSPRD(std::vector{-pi / 4, 0.0, pi / 4}, 1, 0, shares);  // all directions are equal
  EXPECT_NEAR(shares[0], 3 / 8.0, 1e-12);
  EXPECT_NEAR(shares[1], 2 / 8.0, 1e-12);
  EFSPRD(std::vector{0.0, pi}, 0, 2.5, shares);
  EXPECT_EQ(shares, (std::vector{1.0, 0.0}));
}

TEST(WaveSpreading, Table) {
  const ShownMessages shown;
  const std::vector directions{0.0, pi / 2, pi, 4 * pi / 3};
  WaveSpreading spreading{.kind = WaveSpreading::Kind::Table,
                          .directions = {0, -2 * pi / 3},  // the second one is 240 degrees
                          .weights = {0.8, 0.2}};
  std::vector<double> shares;
  EXPECT_EQ(EFDMAT(spreading, directions, 0, shares), Status::Ok);
  EXPECT_EQ(shares, (std::vector{0.8, 0.0, 0.0, 0.2}));
  EXPECT_EQ(EFDMAT({}, directions, 2, shares), Status::Ok);
  EXPECT_EQ(shares, (std::vector{0.0, 0.0, 1.0, 0.0}));
  // From 0 to 360 degrees inclusive.
  EXPECT_EQ(EFDMAT(spreading, std::vector{0.0, 4 * pi / 3, 2 * pi}, 0, shares), Status::Ok);
  EXPECT_EQ(shares, (std::vector{0.4, 0.2, 0.4}));
  // Both ends of a table from -180 to 180 degrees are one direction.
  const WaveSpreading closed{.kind = WaveSpreading::Kind::Table,
                             .directions = {-pi, 0, pi},
                             .weights = {0.125, 0.75, 0.125}};
  EXPECT_EQ(EFDMAT(closed, directions, 0, shares), Status::Ok);
  EXPECT_EQ(shares, (std::vector{0.75, 0.0, 0.25, 0.0}));
  EXPECT_TRUE(shown.empty());
  EXPECT_EQ(EFDMAT(spreading, directions, 1, shares), Status::Failed);
  EXPECT_NE(shown.text().find("1 of    2 matches for main direction    90.000"), std::string::npos)
      << shown.text();
  spreading.weights = {0.8};  // a direction without a weight, as only a damaged model has it
  EXPECT_EQ(EFDMAT(spreading, directions, 0, shares), Status::Failed);
  EXPECT_EQ(shares, (std::vector{1.0, 0.0, 0.0, 0.0}));
}

}  // namespace korvelt
