#include "frame/elements/nodal_results.h"

#include <cmath>
#include <numbers>

#include "database/settings.h"
#include "database/tables.h"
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
  ASSERT_EQ(NODVAL(1, NodeResult::Displacements, 1, 1, values), Status::Ok);
  EXPECT_EQ(values.fixed, (std::array<float, 6>{10, 0, 30, 0, 0, 0}));
  ASSERT_EQ(NODVAL(2, NodeResult::Displacements, 1, 1, values), Status::Ok);
  EXPECT_EQ(values.fixed, (std::array<float, 6>{0, 10, 30, 0, 0, 0}));
  EXPECT_EQ(NODVAL(3, NodeResult::Displacements, 1, 1, values), Status::Failed);
  EXPECT_TRUE(shown.empty());
  EXPECT_EQ(NODVAL(1, NodeResult::Velocities, 1, 1, values), Status::Failed);
  EXPECT_FALSE(shown.empty());

  // Minus twice the basic case, as a combination.
  const InDirectory first(DASDIR());
  int basic = 0, combination = 0;
  ASSERT_EQ(DERECN(frame::resultCases, basic), Status::Ok);
  ASSERT_EQ(DERECN(frame::resultCases, combination), Status::Ok);
  put(basic, frame::resultCases.file, 1, frame::resultCases.number, 1);
  put(combination, frame::resultCases.basicCount, 1);
  ASSERT_EQ(put(combination, frame::resultCases.basicCases, std::vector<int>{basic}), Status::Ok);
  ASSERT_EQ(put(combination, frame::resultCases.basicFactors, std::vector<float>{2}), Status::Ok);
  ASSERT_EQ(put(combination, frame::resultCases.basicPhases,
                std::vector<float>{std::numbers::pi_v<float>}),
            Status::Ok);
  ASSERT_EQ(NODRES(1, combination, NodeResult::Displacements, values), Status::Ok);
  EXPECT_NEAR(values.fixed[2], -60, 1e-4);

  // Where one of its cases has nothing for the node, the combination has nothing either.
  int other = 0;
  ASSERT_EQ(DERECN(frame::resultCases, other), Status::Ok);
  put(other, frame::resultCases.file, 1, frame::resultCases.number, 9);
  put(combination, frame::resultCases.basicCount, 2);
  ASSERT_EQ(put(combination, frame::resultCases.basicCases, std::vector<int>{basic, other}),
            Status::Ok);
  ASSERT_EQ(put(combination, frame::resultCases.basicFactors, std::vector<float>{2, 1}),
            Status::Ok);
  ASSERT_EQ(put(combination, frame::resultCases.basicPhases, std::vector<float>{0, 0}), Status::Ok);
  EXPECT_EQ(NODRES(1, combination, NodeResult::Displacements, values), Status::Failed);
  EXPECT_EQ(values.fixed[2], 0);
}

// Their values stand in a directory of the model.
TEST_F(FrameTest, ResultsOfEarthquakes) {
  openFrame(
      "section S GPIPE 0 500 20\njoint 1 0 0 0\njoint 2 1 0 0\nmember M 1 2 S NONE NONE\n"
      "record RDRESREF 1\n");
  constexpr int cache = 3, earthquake = 10;
  DirectoryShape shape;
  {
    const InDirectory stay(DSCDIR());
    ASSERT_EQ(DSDIRO(unit, cache, DirectoryMode::Create, shape), Opening::Done);
    DSTAB("DIS", "Displacements");
    DSFLD("DIS.KEY", kind::integersKey(2, 100), "Case and node");
    DSFLD("DIS.VEC", kind::reals(12), "Values");
    ASSERT_EQ(DSDIRU(unit, cache), Status::Ok);
    int record = noRecord;
    ASSERT_EQ(DERECN(Table("DIS"), record), Status::Ok);
    put(record, Field<int[]>("DIS.KEY"), std::vector<int>{7, 1}, Field<float[]>("DIS.VEC"),
        std::vector<float>{1, 2, 3, 4, 5, 6, 0, 0, 0, 0, 0, 0});
  }
  const InDirectory first(DASDIR());
  int shock = 0;
  ASSERT_EQ(DERECN(frame::resultCases, shock), Status::Ok);
  put(shock, frame::resultCases.file, -cache, frame::resultCases.number, 7, frame::resultCases.type,
      earthquake, frame::resultCases.name, "QUAKE");
  NodeValues values;
  ASSERT_EQ(NODRES(1, shock, NodeResult::Displacements, values), Status::Ok);
  EXPECT_EQ(values.fixed, (std::array<float, 6>{1, 2, 3, 4, 5, 6}));
  EXPECT_EQ(NODRES(2, shock, NodeResult::Displacements, values), Status::Failed);
  shown.clear();
  EXPECT_EQ(NODRES(1, shock, NodeResult::Velocities, values), Status::Error);
  EXPECT_NE(shown.text().find("No velocities found for earthquake loadcase QUAKE"),
            std::string::npos);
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
