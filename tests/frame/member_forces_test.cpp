#include "frame/elements/member_forces.h"

#include <cmath>

#include "base/messages.h"
#include "frame/frame_fixture.h"
#include "frame/model/joints.h"
#include "frame/model/members.h"
#include "frame/model/result_cases.h"

namespace korvelt {
namespace {

const std::string brace = R"(
section CHO GPIPE 0 1000 40
section BRC GPIPE 0 500 20
joint 1 -2000 0 0
joint 2 0 0 0
joint 4 1000 500 1700
member C1 1 2 CHO CHORD CHORD
member B1 2 4 BRC BRACE NONE
forces B1 0 1000 200 300 400 -100
response 0.5 1 0
response 0.7 0.5 2
)";

int resultCase(int number) { return resultCasesOfFrame()[number - 1]; }

TEST_F(FrameTest, ForcesBetweenTheEnds) {
  openFrame(brace);
  MemberForces forces;
  const int member = FGTMAD("B1");
  ASSERT_EQ(LBGRES(LBMPOS(member, 0.25f), resultCase(2), forces), Status::Ok);
  EXPECT_EQ(forces.mode, 1);
  EXPECT_NEAR(forces.real[0], 500, 1e-2);
  EXPECT_NEAR(forces.imaginary[0], 2000, 1e-2);
  EXPECT_NEAR(forces.real[4], 0.5 * 250, 1e-2);
  EXPECT_NEAR(forces.imaginary[5], 2 * 200, 1e-2);
  EXPECT_NEAR(LBFPHA(forces, std::acos(0.0))[0], -2000, 1e-2);
  EXPECT_NE(LBGRES({member, 77, 0}, resultCase(2), forces), Status::Ok);
}

// The moments in the plane of brace and chord, and out of it, don't depend on the local axes.
TEST_F(FrameTest, TurnedLocalAxesChangeNothing) {
  openFrame(brace);
  const int member = FGTMAD("B1"), joint = FGTJAD("2"), chord = FGTMAD("C1");
  const auto turned = [&] {
    MemberForces forces;
    EXPECT_EQ(LBGRES(LBMPOS(member, 0), resultCase(1), forces), Status::Ok);
    FGTROT(CJBANG(joint, member, chord).psi, forces.real);
    return forces.real;
  };
  const SectionForces before = turned();
  const std::vector<float> axes = get(member, frame::members.axes);
  std::vector<float> others = axes;
  constexpr float c = 0.6f, s = 0.8f;
  for (int k = 3; k < 6; ++k) {
    others[k] = c * axes[k] + s * axes[k + 3];
    others[k + 3] = c * axes[k + 3] - s * axes[k];
  }
  put(member, frame::members.axes, others);
  const SectionForces after = turned();
  for (int k = 0; k < 6; ++k) EXPECT_NEAR(before[k], after[k], 1e-3) << k;
}

// A load over the whole element that changes its sign in the middle.
TEST(ElementLoads, CarryTheForcesToAPosition) {
  ElementLoads loads;
  loads.lines.push_back({0, 6, {Point{0, 3, 3}}, {Point{0, -3, -3}}});
  const ComplexForces first = {SectionForces{0, 2, 2, 0, 1, 1}};
  const SectionForces at4 = BMSECF(first, 1.0f / 3, 6, loads)[0];
  const SectionForces expected = {0, 6, -2, 0, 6.333333f, 22.333333f};
  for (int k = 0; k < 6; ++k) EXPECT_NEAR(at4[k], expected[k], 1e-4) << k;
  EXPECT_NEAR(BMSECF(first, 1, 6, loads)[0][5], 31, 1e-4);
}

}  // namespace
}  // namespace korvelt
