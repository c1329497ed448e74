#include <gtest/gtest.h>

#include <cmath>

#include "engine/basis/log_probability.h"
#include "engine/basis/number_texts.h"
#include "engine/basis/work_space.h"
#include "support/shown_messages.h"

namespace korvelt {
namespace {

TEST(Numbers, LogarithmsOfProbabilitiesAreFinite) {
  const struct {
    double x, logarithm;
  } cases[] = {{-1, -1.84102164501},   {-3, -6.60772622151},  {-5, -15.0649983940},
               {-10, -53.2312851505},  {-40, -804.608442014}, {0, std::log(0.5)},
               {5, -2.86651612964e-7}, {8, -6.22096057e-16}};
  for (const auto& each : cases) {
    EXPECT_NEAR(YLNPHI(each.x) / each.logarithm, 1, 1e-9) << each.x;
    EXPECT_NEAR(std::exp(YLNPHA(each.x)), std::exp(each.logarithm), 1e-7) << each.x;
  }
  EXPECT_TRUE(std::isfinite(YLNPHI(-1e300)));
  EXPECT_EQ(YLNPHI(1e300), 0);
}

TEST(Numbers, AreReadWhereANameCouldStand) {
  const struct {
    const char* text;
    bool isNumber;
    double number;
  } cases[] = {{"-1.5E3", true, -1500}, {"0.0D0", true, 0},    {".5", true, 0.5},
               {"", false, 7},          {"  ", false, 7},      {"abc", false, 7},
               {"1x", false, 7},        {"Infinity", false, 7}};
  for (const auto& each : cases) {
    double number = 7;
    EXPECT_EQ(CVTXRL(each.text, number), each.isNumber) << each.text;
    EXPECT_EQ(number, each.number) << each.text;
  }
  EXPECT_EQ(RPFMRL(2.5), "2.5");
  EXPECT_EQ(RPFMRL(1.0 / 3), "0.333333333");
}

TEST(Numbers, OfValuesThatDoNotFitAreRefused) {
  ShownMessages shown;
  std::vector<double> values;
  EXPECT_EQ(makeRoom(values, 3, "samples"), Status::Ok);
  EXPECT_EQ(values, std::vector<double>(3));
  for (const std::int64_t length : {std::int64_t{-1}, std::int64_t{1} << 40})
    EXPECT_EQ(makeRoom(values, length, "samples"), Status::Error);
  EXPECT_NE(shown.text().find("Not enough space for 1099511627776 samples"), std::string::npos);
  EXPECT_EQ(values.size(), 3);
}

}  // namespace
}  // namespace korvelt
