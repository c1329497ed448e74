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

// Case 3 has no moments. A combination is a wave's as soon as one of its cases is.
TEST_F(FrameTest, CasesOfOtherKinds) {
  openFrame(brace +
            "record RDFORCES 2 4 1 2 3 4\nrecord RDRESREF 3 0 0 2 1\n"
            "record RVFORCES 3 2 0 2 1 1 1 1 1 1 1 1\n");
  const int member = FGTMAD("B1");
  int withoutMoments = noRecord, combination = noRecord;
  {
    const InDirectory first(DASDIR());
    for (int* const each : {&withoutMoments, &combination})
      ASSERT_EQ(DERECN(frame::resultCases, *each), Status::Ok);
    put(withoutMoments, frame::resultCases.file, 1, frame::resultCases.number, 3);
    put(combination, frame::resultCases.basicCount, 1);
    ASSERT_EQ(put(combination, frame::resultCases.basicCases, std::vector<int>{resultCase(2)}),
              Status::Ok);
    ASSERT_EQ(put(combination, frame::resultCases.basicPhases, std::vector<float>{0}), Status::Ok);
    ASSERT_EQ(put(combination, frame::resultCases.basicFactors, std::vector<float>{3}), Status::Ok);
  }
  MemberForces forces;
  EXPECT_EQ(LBGRES(LBMPOS(member, 0), withoutMoments, forces), Status::Failed);
  ASSERT_EQ(LBGRES(LBMPOS(member, 0), combination, forces), Status::Ok);
  EXPECT_NEAR(forces.real[0], 1500, 1e-2);
  EXPECT_NEAR(forces.imaginary[0], 6000, 1e-2);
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

// The local axes may be those of the line between the joints, while the beam stands beside them.
TEST_F(FrameTest, AxialForcesAreThoseOfTheBeam) {
  openFrame(brace);
  const int member = FGTMAD("B1");
  const std::vector<float> axes = get(member, frame::members.axes);
  std::vector<float> others = axes;  // x leans towards z by 20 degrees
  for (int k = 0; k < 3; ++k) {
    others[k] = 0.94f * axes[k] + 0.34117f * axes[k + 6];
    others[k + 6] = 0.94f * axes[k + 6] - 0.34117f * axes[k];
  }
  put(member, frame::members.axes, others);
  MemberForces forces;
  ASSERT_EQ(LBGRES(LBMPOS(member, 0), resultCase(1), forces), Status::Ok);
  for (const auto& [component, expected] : {std::pair{0, 1000}, {4, 200}, {5, 300}})
    EXPECT_NEAR(forces.real[component], expected, 1e-2);
}

// The file of another frame has the same numbers for elements in other places: here those of B2,
// which begins at the same joint. Those of C1 and of the eccentric B3 are in their places.
TEST_F(FrameTest, ElementsOfAnotherMemberAreKnown) {
  openFrame(brace + R"(
joint 5 1000 -500 1700
joint 6 300 0 -400
part B1 0.1 BRC
part B1 0.2 BRC
member B2 2 5 BRC BRACE NONE
part B2 0.1 BRC
part B2 0.2 BRC
member B3 2 6 BRC BRACE NONE offset1=300,0,0 offset2=300,0,0
part B3 0.1 BRC
)");
  const int member = FGTMAD("B1");
  for (const char* name : {"B1", "B2", "B3", "C1"})
    for (const float part : {0.0f, 0.15f, 1.0f})
      EXPECT_TRUE(isInResultsFile(LBMPOS(FGTMAD(name), part))) << name << ' ' << part;
  ASSERT_EQ(put(member, frame::members.elements, get(FGTMAD("B2"), frame::members.elements)),
            Status::Ok);
  for (const float part : {0.0f, 0.15f, 1.0f})
    EXPECT_FALSE(isInResultsFile(LBMPOS(member, part))) << part;
  std::vector<MemberForces> forces;
  EXPECT_EQ(JNTFRC(FGTJAD("2"), resultCase(1), {member}, forces), Status::Failed);
}

// A member of three elements, of which the middle one runs the other way; each has local axes of
// its own, and between them they stand beside their nodes. The forces on a cut are vectors in space
// that change linearly along the member: what a position tells in the member's axes must be these,
// wherever it lies.
TEST_F(FrameTest, ForcesInAMemberOfSeveralElements) {
  const Point from = {1000, -2000, 500}, way = {3000, 2000, 6000};
  const Point force = {3, -5, 7}, moment = {-2, 11, 4}, momentsGrowth = {9, -6, 5};
  const std::array<float, 4> ends = {0, 0.2f, 0.7f, 1};
  const std::array<Point, 3> upwards = {Point{0, 0, 1}, {1, 0, 0}, {0, 1, 0.3f}};
  const std::array<Point, 2> offsets = {Point{400, -900, 300}, {-500, 200, 700}};
  const auto numbers = [](const Point& point) {
    std::string text;
    for (const float each : point) text += ' ' + std::to_string(each);
    return text;
  };
  const auto placeAt = [&](float part) {
    return Point{from[0] + part * way[0], from[1] + part * way[1], from[2] + part * way[2]};
  };
  // N, Qy, Qz, Mx, My, Mz on the cut that the x axis leaves. Qy and My count the other way round.
  const auto sectionForces = [&](float part, const ElementAxes& axes) {
    const float side = GRSDOT(axes.x, way) < 0 ? -1 : 1;
    Point bending;
    for (int k = 0; k < 3; ++k) bending[k] = side * (moment[k] + part * momentsGrowth[k]);
    return SectionForces{side * GRSDOT(force, axes.x), -side * GRSDOT(force, axes.y),
                         side * GRSDOT(force, axes.z), GRSDOT(bending, axes.x),
                         -GRSDOT(bending, axes.y),     GRSDOT(bending, axes.z)};
  };
  const auto lengthOne = [](Point vector) {
    const float length = std::sqrt(GRSDOT(vector, vector));
    for (float& each : vector) each /= length;
    return vector;
  };
  const auto cross = [](const Point& a, const Point& b) {
    return Point{a[1] * b[2] - a[2] * b[1], a[2] * b[0] - a[0] * b[2], a[0] * b[1] - a[1] * b[0]};
  };

  std::string text = "section T GPIPE 0 500 20\njoint 1" + numbers(from) + "\njoint 2" +
                     numbers(placeAt(1)) +
                     "\nmember M 1 2 T NONE NONE\nforces M 0 0 0 0 0 0\nresponse 0.5 1 0\n";
  const auto record = [&](const std::string& values) { text += "record " + values + '\n'; };
  for (int node = 3; node <= 4; ++node) {
    const std::string number = std::to_string(node);
    record("GNODE " + number + ' ' + number);
    Point place = placeAt(ends[node - 2]);
    for (int k = 0; k < 3; ++k) place[k] -= offsets[node - 3][k];
    record("GCOORD " + number + numbers(place));
    record("GECCEN " + number + numbers(offsets[node - 3]));
  }
  const std::array<std::string, 4> nodes = {"1", "3", "4", "2"};
  for (int k = 0; k < 3; ++k) {
    const std::string number = std::to_string(k + 2);
    const bool isReversed = k == 1;
    const int first = isReversed ? k + 1 : k, last = isReversed ? k : k + 1;
    record("GELMNT1 " + number + ' ' + number + " 15 0 " + nodes[first] + ' ' + nodes[last]);
    const auto offsetAt = [&](int end) { return end == 1 || end == 2 ? end + 2 : 0; };
    record("GELREF1 " + number + " 0 0 0 0 0 0 0 0 0 -1 " + number + ' ' +
           std::to_string(offsetAt(first)) + ' ' + std::to_string(offsetAt(last)));
    record("GUNIVEC " + number + numbers(upwards[k]));
    ElementAxes axes{.x = lengthOne(way)};
    if (isReversed)
      for (float& each : axes.x) each = -each;
    axes.y = lengthOne(cross(upwards[k], axes.x));
    axes.z = cross(axes.x, axes.y);
    std::string forces = "RVFORCES 1 " + number + " 0 1";
    for (const int end : {first, last})
      for (const float each : sectionForces(ends[end], axes))
        forces += ' ' + std::to_string(each) + ' ' + std::to_string(-2 * each);
    record(forces);
  }
  openFrame(text);
  const int member = FGTMAD("M");
  ASSERT_EQ(put(member, frame::members.elements, std::vector<int>{2, 3, 4}), Status::Ok);
  ASSERT_EQ(put(member, frame::members.sections, std::vector<std::string>(3, "T")), Status::Ok);
  ASSERT_EQ(put(member, frame::members.elementEnds, std::vector<float>{ends[1], ends[2], ends[3]}),
            Status::Ok);
  ASSERT_EQ(checkSuperelementTables(), Status::Ok);

  const std::vector<float> rows = get(member, frame::members.axes);
  const ElementAxes axes{
      {rows[0], rows[1], rows[2]}, {rows[3], rows[4], rows[5]}, {rows[6], rows[7], rows[8]}};
  for (const float part : {0.0f, 0.1f, 0.2f, 0.3f, 0.6f, 0.7f, 0.9f, 1.0f}) {
    MemberForces forces;
    ASSERT_EQ(LBGRES(LBMPOS(member, part), resultCase(1), forces), Status::Ok) << shown.text();
    const SectionForces expected = sectionForces(part, axes);
    for (int k = 0; k < 6; ++k) {
      EXPECT_NEAR(forces.real[k], expected[k], 1e-3) << part << ' ' << k;
      EXPECT_NEAR(forces.imaginary[k], -2 * expected[k], 2e-3) << part << ' ' << k;
    }
  }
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
