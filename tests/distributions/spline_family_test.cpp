#include <gtest/gtest.h>

#include <cmath>
#include <limits>

#include "distributions/families.h"
#include "support/shown_messages.h"

using namespace korvelt;

namespace {

// P = 3u^2 - 2u^3 at nine points between the bounds, with a plain or a unimodal fit.
std::vector<double> cubicInput(double lower, double upper, bool unimodal) {
  std::vector<double> input = {lower, upper, 9};
  for (int i = 1; i < 10; ++i) input.push_back(lower + i / 10.0 * (upper - lower));
  for (int i = 1; i < 10; ++i) input.push_back((3 - i / 5.0) * i * i / 100.0);
  input.insert(input.end(), 9, 1.0);
  const double middle = (lower + upper) / 2;
  const std::vector<double> options = unimodal
                                          ? std::vector<double>{8, 1, 4, 0.1, 0, 3, 3, middle, 1}
                                          : std::vector<double>{6, 0, 0, 0, 0, 0, 0, 0, 1};
  input.insert(input.end(), options.begin(), options.end());
  return input;
}

ValueList fitted(double lower, double upper, bool unimodal = false) {
  ValueList parameters;
  EXPECT_EQ(SP1PAR(sequence::splineInput, cubicInput(lower, upper, unimodal), parameters),
            Status::Ok);
  return parameters;
}

}  // namespace

TEST(SplineFamily, KnownDistribution) {
  for (bool unimodal : {false, true}) {
    for (double scale : {1.0, 1000.0}) {
      const ValueList parameters = fitted(0, scale, unimodal);
      EXPECT_EQ(parameters.size(), unimodal ? 43u : 33u);
      double x = 0, z = 0;
      ASSERT_EQ(SP1VTZ(parameters, -1, x), ValuePlace::Inside);
      EXPECT_NEAR(x / scale, 0.2521319603817, 1e-7);
      ASSERT_EQ(SPLZTV(parameters, scale / 2, z), Status::Ok);
      EXPECT_NEAR(z, 0, 1e-7);
      DensityResult result;
      ASSERT_EQ(SP1DDI(parameters, DensityMode::DensityAndLower, scale / 4, result), Status::Ok);
      EXPECT_NEAR(result.density * scale, 1.125, 1e-6);
      EXPECT_NEAR(result.probability, 0.15625, 1e-7);
    }
  }
}

// There and back, far into both tails. What is lost is what the value can't hold.
TEST(SplineFamily, ValuesAndFractilesAreInverse) {
  for (const auto& [lower, upper] :
       {std::pair{0.0, 1.0}, {-1.0, 0.0}, {100.0, 250.0}, {0.0, 1e-20}}) {
    for (bool unimodal : {false, true}) {
      const ValueList parameters = fitted(lower, upper, unimodal);
      double before = lower;
      for (double z = -8; z <= 8; z += 0.25) {
        double x = 0, back = 0;
        ASSERT_EQ(SP1VTZ(parameters, z, x), ValuePlace::Inside) << z;
        ASSERT_GT(x, before);
        before = x;
        ASSERT_EQ(SPLZTV(parameters, x, back), Status::Ok) << z;
        const double ulp = std::abs(x) * std::numeric_limits<double>::epsilon();
        double beside = 0;
        const double neighbour = z < 0 ? x + 4 * ulp : x - 4 * ulp;
        ASSERT_EQ(SPLZTV(parameters, neighbour, beside), Status::Ok);
        EXPECT_NEAR(back, z, 1e-10 + std::abs(beside - back)) << z;
      }
    }
  }
}

// Half-way between the bounds the slope of F points far beyond them.
TEST(SplineFamily, TwoTops) {
  const std::vector<double> input{0, 1, 3, 0.25, 0.5, 0.75, 0.45, 0.55, 0.6, 1, 1,
                                  1, 5, 0, 0,    0,   0,    0,    0,    0,   0};
  ValueList parameters;
  ASSERT_EQ(SP1PAR(sequence::splineInput, input, parameters), Status::Ok);
  for (double z = -5; z <= 5; z += 0.25) {
    double x = 0, back = 0;
    ASSERT_EQ(SP1VTZ(parameters, z, x), ValuePlace::Inside) << z;
    ASSERT_EQ(SPLZTV(parameters, x, back), Status::Ok) << z;
    EXPECT_NEAR(back, z, 1e-9) << z;
  }
}

TEST(SplineFamily, BoundsAndBeyond) {
  const ValueList parameters = fitted(10, 20);
  const double infinity = std::numeric_limits<double>::infinity();
  double x = 0, z = -7;
  for (double far : {40.0, 1e9, infinity}) {
    EXPECT_EQ(SP1VTZ(parameters, far, x), ValuePlace::OnBound);
    EXPECT_EQ(x, 20);
    EXPECT_EQ(SP1VTZ(parameters, -far, x), ValuePlace::OnBound);
    EXPECT_EQ(x, 10);
  }
  EXPECT_EQ(SP1VTZ(parameters, std::nan(""), x), ValuePlace::None);
  for (double outside : {9.0, 10.0, 20.0, 21.0, std::nan("")})
    EXPECT_EQ(SPLZTV(parameters, outside, z), Status::Failed);
  EXPECT_EQ(z, -7);
  DensityResult result;
  ASSERT_EQ(SP1DDI(parameters, DensityMode::DensityAndLower, 21, result), Status::Ok);
  EXPECT_EQ(result.probability, 1);
  EXPECT_EQ(result.density, 0);
  ASSERT_EQ(SP1DDI(parameters, DensityMode::Upper, 9, result), Status::Ok);
  EXPECT_EQ(result.probability, 1);
  EXPECT_EQ(SP1DDI(parameters, DensityMode::LogDensity, 9, result), Status::Failed);
  EXPECT_EQ(SP1VTZ(std::vector<double>{4, 3, 6, 5, 1, 2}, 0, x),
            ValuePlace::None);  // no parameters of a spline
}

TEST(SplineFamily, BadInputIsExplained) {
  const auto explanation = [](std::vector<double> input) {
    ShownMessages shown;
    ValueList parameters;
    EXPECT_EQ(SP1PAR(sequence::splineInput, input, parameters), Status::Failed);
    return shown.empty() ? "" : shown[0].text;
  };
  std::vector<double> input = cubicInput(0.1, 0.9, false);
  input[0] = 0.5;
  input[1] = 0.6;
  const std::string text = explanation(input);
  EXPECT_NE(text.find("First fractile is not greater than the lower bound"), std::string::npos);
  EXPECT_NE(text.find("Last fractile is not less than the upper bound"), std::string::npos);

  input = cubicInput(0, 1, true);
  input[input.size() - 2] = 2;  // the given top
  EXPECT_NE(explanation(input).find("Illegal toppoint"), std::string::npos);
  for (double points : {10.0, 0.0, 1e300, std::nan("")}) {
    input[2] = points;
    EXPECT_NE(explanation(input).find("Incomplete data"), std::string::npos);
  }
  EXPECT_NE(explanation({}).find("Incomplete data"), std::string::npos);
  ValueList parameters;
  EXPECT_EQ(SP1PAR(sequence::limits, input, parameters), Status::Failed);
}
