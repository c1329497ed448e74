#include "envfatigue/data/sn_curves.h"

#include <gtest/gtest.h>

#include <cmath>

#include "engine/engine_model.h"
#include "envfatigue/data/standard_sn_curves.h"

namespace korvelt {
namespace {

class SnCurves : public EngineTest {
 protected:
  SnCurves() : EngineTest(EFTBSN) { EXPECT_EQ(EFSNLB(), 0); }

  static SnCurveData read(std::string_view name) {
    SnCurveData curve;
    EXPECT_EQ(readSnCurve(name, curve), 0);
    return curve;
  }
};

TEST_F(SnCurves, OfDesignStandards) {
  EXPECT_EQ(snCurveNames(SnCurvesOf::Everybody).size(), 82);
  EXPECT_TRUE(snCurveNames(SnCurvesOf::User).empty());
  const struct {
    std::string_view name, tail;
    double logA0, logA1;
  } cases[] = {{"ZEM-X", "Horisontal tail", 39.1801, 0},
               {"HSE-T-FC", "Aligned with first", 29.9997, 29.9997},
               {"ABS-B-CP", "Arbitrary tail", 38.6061, 55.0084}};
  for (const auto& [name, tail, logA0, logA1] : cases) {
    const SnCurveData curve = read(name);
    EXPECT_EQ(curve.options[0], tail);
    EXPECT_NEAR(curve.logA0, logA0, 5e-5);
    EXPECT_NEAR(curve.logA1, logA1, 5e-5);
  }
  EXPECT_FALSE(EFSNST("API-XP"));
  EXPECT_TRUE(EFSNST("NO-B1-S"));
  EXPECT_TRUE(EFSNST("ABS-W-FC"));
}

// A curve with two lines has no step where they meet.
TEST_F(SnCurves, AreContinuous) {
  for (const std::string& name : snCurveNames(SnCurvesOf::Everybody)) {
    const SnCurveData curve = read(name);
    if (curve.m1 == 0) continue;
    EXPECT_NEAR(curve.logA1 - curve.m1 * std::log10(curve.s0), curve.logN0, 0.02) << name;
  }
}

TEST_F(SnCurves, GiveAnalysesTheirMean) {
  ASSERT_EQ(writeSnCurve("MINE",
                         {.m0 = 3, .logN0 = 7, .logA0 = 12.1, .m1 = 5, .m2 = 5, .deviation = 0.2}),
            0);
  StochasticSnCurve curve;
  ASSERT_EQ(EFGSNC("MINE", curve), 0);
  EXPECT_NEAR(curve.logK0, 12.5, 1e-12);
  EXPECT_EQ(curve.m2, 0) << "the second line has no end";

  ASSERT_EQ(setEFTSNC("MINE", {-1, 2, 3}), 0);
  EXPECT_EQ(read("MINE").thickness.cutoff, 0);
  EXPECT_EQ(EFGSNC("NOBODY", curve), -1);
}

}  // namespace
}  // namespace korvelt
