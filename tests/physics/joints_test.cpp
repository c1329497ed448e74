#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

#include "physics/joints/joint.h"
#include "support/shown_messages.h"

namespace korvelt {
namespace {

constexpr double degree = std::numbers::pi / 180;

void expectNear(const JointScfs& scfs, const std::array<double, 8>& expected) {
  const auto& [chord, brace] = scfs;
  const double found[] = {chord.crown, chord.saddle, chord.inPlane, chord.outOfPlane,
                          brace.crown, brace.saddle, brace.inPlane, brace.outOfPlane};
  for (int i = 0; i < 8; ++i) EXPECT_NEAR(found[i], expected[i], 1e-5 * expected[i]) << i;
}

const ScfOptions plain{.minimum = minimumScfs({1, 1, 1})};

JointScfs efthymiouOf(const JointGeometry& joint, std::vector<JointShare> shares,
                      const ScfOptions& options = plain) {
  JointScfs scfs;
  EXPECT_EQ(SCFEFT(joint, shares, {}, options, scfs), 0);
  return scfs;
}

// Chord 1 x 0.04, length 6, fixed ends; brace 0.5 x 0.02 at 90 degrees.
const JointGeometry tJoint{
    .diameter = 1, .thickness = 0.04, .length = 6, .fixity = 0.5, .a = {0.5, 0.02, 90 * degree}};

JointGeometry kJoint() {
  JointGeometry joint = tJoint;
  joint.a.angle = 45 * degree;
  joint.b = joint.a;
  joint.gapAB = joint.gapBA = 0.1;
  return joint;
}

}  // namespace

TEST(Joints, SimpleJointsAfterEfthymiou) {
  expectNear(efthymiouOf(tJoint, {{"YT"}}),
             {2.289045, 6.465919, 2.130213, 4.902344, 2.461199, 6.387912, 2.461480, 4.774502});
  EXPECT_NEAR(efthymiouOf(tJoint, {{"X"}}).chord.saddle, 9.830107, 1e-5);
  const JointGeometry y{.diameter = 1000,
                        .thickness = 40,
                        .length = 4000,
                        .fixity = 0.7,
                        .a = {500, 20, 60 * degree}};
  expectNear(efthymiouOf(y, {{"YT"}}),
             {2.245744, 4.841369, 1.926170, 3.790898, 2.441199, 4.373212, 2.550263, 3.692040});
}

TEST(Joints, KJointsAfterEfthymiou) {
  const JointScfs scfs = efthymiouOf(kJoint(), {{"K"}});
  EXPECT_NEAR(scfs.chord.saddle, 2.538281, 1e-5);
  EXPECT_NEAR(scfs.brace.crown, 2.425930, 1e-5);

  JointGeometry k{.diameter = 1000,
                  .thickness = 40,
                  .length = 4000,
                  .fixity = 0.7,
                  .a = {500, 20, 45 * degree},
                  .b = {400, 16, 60 * degree},
                  .gapAB = 204.1816,
                  .gapBA = 204.1816};
  expectNear(efthymiouOf(k, {{"K"}}),
             {3.083393, 3.083393, 1.671332, 3.100144, 2.732158, 2.732158, 2.684628, 3.019299});
  std::swap(k.a, k.b);
  expectNear(efthymiouOf(k, {{"K"}}),
             {3.059623, 3.059623, 1.513564, 2.906780, 3.269040, 3.269040, 2.377823, 3.378596});

  const JointGeometry overlapped{.diameter = 1000,
                                 .thickness = 40,
                                 .length = 6000,
                                 .fixity = 0.7,
                                 .a = {500, 20, 60 * degree},
                                 .b = {500, 16, 60 * degree},
                                 .gapAB = -250,
                                 .gapBA = -250,
                                 .overlap = 1};
  expectNear(efthymiouOf(overlapped, {{"K"}}),
             {2.005357, 2.005357, 2.311404, 5.286112, 2.772221, 2.772221, 2.805289, 5.148262});
}

// Balanced loads must give the K joint again.
TEST(Joints, InfluenceMethodOnABalancedJoint) {
  const JointLoads loads{.axial = 100,
                         .outOfPlane = 1,
                         .neighbours = {{JointNeighbour::Place::Partner, 45 * degree, 0, -100, 0}}};
  ScfOptions options = plain;
  options.influence = &loads;
  const JointScfs scfs = efthymiouOf(kJoint(), {{"K"}}, options);
  EXPECT_NEAR(scfs.chord.saddle, 2.538281, 1e-5);
  EXPECT_NEAR(scfs.chord.crown, 2.538281, 1e-5);
}

TEST(Joints, LloydsFallsBackForSimpleJoints) {
  JointScfs scfs;
  EXPECT_EQ(SCFLLR(tJoint, {{"X", 50}, {"YT", 50}}, {}, plain, scfs), 0);
  EXPECT_NEAR(scfs.chord.saddle, 8.148013, 1e-5);
}

TEST(Joints, KuangAndWordsworth) {
  const KuangOptions options{.minimum = {1, 1, 1}};
  ScfTriple chord = SCFKUW(tJoint, {{"YT"}}, JointSide::Chord, "KUANG", options);
  EXPECT_NEAR(chord.axial, 6.001357, 1e-5);
  EXPECT_NEAR(chord.inPlane, 1.809258, 1e-5);
  EXPECT_NEAR(chord.outOfPlane, 4.149472, 1e-5);
  EXPECT_NEAR(SCFKUW(tJoint, {{"YT"}}, JointSide::Brace, "KUANG", options).axial, 8.562433, 1e-5);
  JointGeometry overlapped = kJoint();
  overlapped.gapAB = overlapped.gapBA = -0.1;
  EXPECT_GT(SCFKUW(overlapped, {{"K"}}, JointSide::Both, "KUANG", options).axial, 1);
}

}  // namespace korvelt
