#include "graphics/charts/scales.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

namespace korvelt {
namespace {

using Texts = std::vector<std::string>;

TEST(Scales, EncloseTheValuesAtRoundTicks) {
  struct Case {
    AxisScale scale;
    Range limits;
    Texts labels;
  };
  const Case cases[] = {
      {linearScale({0.3, 9.7}), {0, 10}, {"0", "1", "2", "3", "4", "5", "6", "7", "8", "9", "10"}},
      {linearScale({-0.07, 0.02}),
       {-0.07, 0.02},
       {"-0.07", "-0.06", "-0.05", "-0.04", "-0.03", "-0.02", "-0.01", "0.00", "0.01", "0.02"}},
      {linearScale({1.1E6, 2.4E6}),
       {1E6, 2.4E6},
       {"1.0E6", "1.2E6", "1.4E6", "1.6E6", "1.8E6", "2.0E6", "2.2E6", "2.4E6"}},
      {logScale({5.3, 9.9}), {5, 10}, {"1E5", "1E6", "1E7", "1E8", "1E9", "1E10"}},
      {logScale({-2, 0.5}), {-2, 1}, {"0.01", "0.1", "1", "10"}},
      // Limits that the user has fixed stay, and ticks still stand at round values.
      {fixedScale({3, 10}, 0.7, false), {3, 10}, {"3", "4", "5", "6", "7", "8", "9", "10"}},
      {fixedScale({-180, 180}, 90, false), {-180, 180}, {"-180", "-90", "0", "90", "180"}},
      {fixedScale({std::log10(2), std::log10(8)}, 1, true),
       {std::log10(2), std::log10(8)},
       {"2", "5"}},
  };
  for (const Case& c : cases) {
    EXPECT_NEAR(c.scale.limits.low, c.limits.low, 1E-9 * std::abs(c.limits.low));
    EXPECT_NEAR(c.scale.limits.high, c.limits.high, 1E-9 * std::abs(c.limits.high));
    EXPECT_EQ(tickLabels(c.scale, ticks(c.scale), LabelForm::Automatic), c.labels);
  }
}

TEST(Scales, LabelsAreTrueInEveryForm) {
  struct Case {
    Range limits;
    LabelForm form;
    Texts labels;
  };
  const Case cases[] = {{{2030, 2032}, LabelForm::Integer, {"2030", "2031", "2032"}},
                        {{0, 1}, LabelForm::Integer, {"0", "1"}},
                        {{0.1, 0.2}, LabelForm::Integer, {"0.10", "0.15", "0.20"}},
                        {{0, 0.001}, LabelForm::Fixed, {"0.0000", "0.0005", "0.0010"}},
                        {{2030, 2032}, LabelForm::Exponent, {"2.030E3", "2.031E3", "2.032E3"}}};
  for (const Case& c : cases) {
    const AxisScale scale = fixedScale(c.limits, c.limits.width() / 2, false);
    EXPECT_EQ(tickLabels(scale, labelledTicks(scale, c.form), c.form), c.labels);
  }
}

TEST(Scales, HoldForAnyValues) {
  const double infinity = std::numeric_limits<double>::infinity();
  const double none = std::numeric_limits<double>::quiet_NaN();
  for (const Range& range : {Range{5, 5}, Range{0, 0}, Range{-infinity, infinity}, Range{none, 1},
                             Range{1E300, 1.1E300}, Range{1, 1 + 1E-15}, Range{-1E-300, 1E-300}})
    for (const AxisScale& scale : {linearScale(range), logScale(range), fixedScale(range, 0, false),
                                   fixedScale(range, 1E-9, false), fixedScale(range, 1, true)}) {
      EXPECT_TRUE(scale.limits.width() > 0 && std::isfinite(scale.limits.width()));
      const std::vector<double> at = ticks(scale);
      EXPECT_LE(at.size(), 101U);
      EXPECT_EQ(tickLabels(scale, at, LabelForm::Automatic).size(), at.size());
    }
}

}  // namespace
}  // namespace korvelt
