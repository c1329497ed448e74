#include "engine/objects/objects_fixture.h"

namespace korvelt {
namespace {

class CorrelationTest : public ObjectTest {
 protected:
  void SetUp() override {
    ObjectTest::SetUp();
    ASSERT_EQ(PICRDV("R", "", "Lognormal", "Mean-StD-Low", {100, 20, 0}), Status::Ok);
    ASSERT_EQ(PICRDV("S", "", "Lognormal", "Mean-StD-Low", {50, 15, 0}), Status::Ok);
    ASSERT_EQ(normal("X", 10, 2), Status::Ok);
    ASSERT_EQ(PICRGV("G", "", "X"), Status::Ok);
  }
};

TEST_F(CorrelationTest, TheOtherFormFollowsFromTheEnteredOne) {
  ASSERT_EQ(PIASCO({"R", "S"}, CorrelationOf::Values, 0.4), Status::Ok);
  CorrelationForms correlation;
  ASSERT_TRUE(PIGECR("S", "R", correlation));
  EXPECT_EQ(correlation.coefficient, InputValue(0.4));
  // ln(1 + 0.4 * 0.2 * 0.3) / sqrt(ln 1.04 * ln 1.09)
  EXPECT_NEAR(correlation.ofFractiles.value(), 0.4079396, 1e-7);

  ASSERT_EQ(PIASCO({"R", "S"}, CorrelationOf::Fractiles, 0.4079396), Status::Ok);
  EXPECT_TRUE(wasTold("Changed correlation between R and S to normalized correlation value"));
  ASSERT_TRUE(PIGECR("R", "S", correlation));
  EXPECT_NEAR(correlation.ofValues.value(), 0.4, 1e-7);
}

TEST_F(CorrelationTest, AllPairsAreCorrelatedAndReleased) {
  const auto before = counts();
  ASSERT_EQ(PIASCO({"R", "S", "R", "X"}, CorrelationOf::Values, 0.3), Status::Ok);
  EXPECT_EQ(DSNREC(correlationRecord), 3);
  ASSERT_EQ(removeCorrelations({"R", "S"}), Status::Ok);
  EXPECT_EQ(DSNREC(correlationRecord), 2);
  ASSERT_EQ(removeCorrelations({"X"}), Status::Ok);
  EXPECT_EQ(counts(), before);
}

TEST_F(CorrelationTest, WhatCannotBeCorrelatedIsNamed) {
  ASSERT_EQ(PICRCV("C", "", 1), Status::Ok);
  const auto before = counts();
  const struct {
    std::vector<std::string> names;
    InputValue coefficient;
    std::string message;
  } cases[] = {
      {{"R"}, 0.5, "Cannot correlate only one variable."},
      {{"R", "Nobody"}, 0.5, "Nobody does not exist."},
      {{"R", "C"}, 0.5, "C is not a 1-dim distribution."},
      {{"R", "G"}, 0.5, "G: Correlation type BASIC is not permitted"},
      {{"R", "S"}, 1.5, "must be between -1 and 1"},
      {{"R", "S"}, "Rho", "There is no variable named: Rho"},
  };
  for (const auto& [names, coefficient, message] : cases) {
    EXPECT_EQ(PIASCO(names, CorrelationOf::Values, coefficient), Status::Failed);
    EXPECT_TRUE(wasTold(message)) << message << shown.text();
  }
  EXPECT_EQ(counts(), before);
  EXPECT_EQ(PIASCO({"R", "G"}, CorrelationOf::Fractiles, 0.5), Status::Ok);
}

TEST_F(CorrelationTest, ACorrelationOutlivesAChangeOfTheVariable) {
  ASSERT_EQ(PIASCO({"R", "S"}, CorrelationOf::Values, 0.4), Status::Ok);
  ASSERT_EQ(PICHCV("R", "", 1), Status::Ok);
  CorrelationForms correlation;
  ASSERT_TRUE(PIGECR("R", "S", correlation));
  EXPECT_EQ(correlation.ofValues, 0.4);
  EXPECT_EQ(correlation.ofFractiles, std::nullopt);
  ASSERT_EQ(removeCorrelations({"R", "S"}), Status::Ok);
  EXPECT_FALSE(PIGECR("R", "S", correlation));
}

}  // namespace
}  // namespace korvelt
