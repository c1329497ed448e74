#include "frame/elements/nodal_results.h"

#include <cmath>
#include <numbers>

#include "database/settings.h"
#include "frame/elements/beam_displacements.h"
#include "frame/frame_fixture.h"

namespace korvelt {
namespace {

TEST_F(FrameTest, ResultsOfNodes) {
  openFrame(R"(
section BRC GPIPE 0 500 20
joint 1 0 0 0
joint 2 1000 0 0
member M 1 2 BRC NONE NONE
record RDRESREF 1
record RDNODRES 1 2 3 1                       # z, then x
record RVNODDIS 1 1 1 0 30 10
record RVNODDIS 1 2 1 1 30 10                 # in the node's own directions
record BNDOF 2 0 5
record BNTRCOS 5 0 0 1 0 1 0 0 0 0 1          # turned about z
)");
  NodeValues values;
  ASSERT_EQ(NODVAL(1, NodeResult::Displacements, 1, 1, values), 0);
  EXPECT_EQ(values.fixed, (std::array<float, 6>{10, 0, 30, 0, 0, 0}));
  ASSERT_EQ(NODVAL(2, NodeResult::Displacements, 1, 1, values), 0);
  EXPECT_EQ(values.fixed, (std::array<float, 6>{0, 10, 30, 0, 0, 0}));
  EXPECT_EQ(NODVAL(3, NodeResult::Displacements, 1, 1, values), 1);
  EXPECT_TRUE(shown.empty());
  EXPECT_EQ(NODVAL(1, NodeResult::Velocities, 1, 1, values), 1);
  EXPECT_FALSE(shown.empty());

  // Minus twice the basic case, as a combination.
  const InDirectory first(DASDIR());
  int basic = 0, combination = 0;
  ASSERT_EQ(DERECN(frame::resultCases, basic), 0);
  ASSERT_EQ(DERECN(frame::resultCases, combination), 0);
  put(basic, frame::caseFile, 1, frame::caseNumber, 1);
  put(combination, frame::basicCaseCount, 1);
  ASSERT_EQ(put(combination, frame::basicCases, std::vector<int>{basic}), 0);
  ASSERT_EQ(put(combination, frame::basicFactors, std::vector<float>{2}), 0);
  ASSERT_EQ(put(combination, frame::basicPhases, std::vector<float>{std::numbers::pi_v<float>}), 0);
  ASSERT_EQ(NODRES(1, combination, NodeResult::Displacements, values), 0);
  EXPECT_NEAR(values.fixed[2], -60, 1e-4);
}

// A beam that is turned as a whole stays straight.
TEST(BeamDisplacements, OfATurnedBeam) {
  const ElementAxes axes = {{0, 0, 1}, {0, 1, 0}, {-1, 0, 0}};
  const float turn = 0.01f, length = 10;
  const Displacements node1 = {0, 0, 0, turn, 0, 0}, node2 = {0, -turn * length, 0, turn, 0, 0};
  const Displacements middle =
      BMDISP(node1, node2, 0, length, axes, BeamShape::Bent, InAxesOf::Frame);
  EXPECT_NEAR(middle[1], -turn * length / 2, 1e-6);
  EXPECT_NEAR(middle[3], turn, 1e-6);
  const Displacements relative =
      BMDISP(node1, node2, 0, length, axes, BeamShape::Relative, InAxesOf::Element);
  EXPECT_NEAR(relative[1], 0, 1e-6);
}

}  // namespace
}  // namespace korvelt
