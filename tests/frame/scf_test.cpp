#include <cmath>
#include <numbers>

#include "base/messages.h"
#include "database/searches.h"
#include "frame/frame_fixture.h"
#include "frame/model/joints.h"
#include "frame/model/members.h"
#include "frame/model/settings.h"
#include "frame/scf/brace_gap.h"
#include "frame/scf/classification.h"
#include "frame/scf/fatigue_data.h"
#include "frame/scf/joint_geometry.h"
#include "frame/scf/load_path.h"

namespace korvelt {
namespace {

constexpr double degree = std::numbers::pi / 180;

// A joint at the origin in the middle of a chord along x, with braces of 3000 in the xz-plane.
struct TestBrace {
  std::string section;
  double angle;       // degrees
  double offset = 0;  // along the chord
};
std::string jointText(double chordLength, const std::vector<TestBrace>& braces) {
  std::string text =
      "unit 1000 2.1e5\nsection CHO GPIPE 0 1000 40\nsection B20 GPIPE 0 500 20\n"
      "section B16 GPIPE 0 400 16\nsection W16 GPIPE 0 500 16\njoint 0 0 0 0\n";
  const std::string half = std::to_string(chordLength / 2);
  text += "joint 1 -" + half + " 0 0\njoint 2 " + half + " 0 0\n";
  text += "member C1 1 0 CHO CHORD CHORD\nmember C2 0 2 CHO CHORD CHORD\n";
  int number = 0;
  for (const auto& [section, angle, offset] : braces) {
    const std::string id = std::to_string(++number), along = std::to_string(offset);
    text += "joint E" + id + " " + std::to_string(3000 * std::cos(angle * degree)) + " 0 " +
            std::to_string(3000 * std::sin(angle * degree)) + "\n";
    text += "member B" + id + " 0 E" + id + " " + section + " BRACE NONE rule=EFTHYMIOU";
    if (offset != 0) text += " offset1=" + along + ",0,0 offset2=" + along + ",0,0";
    text += "\n";
  }
  return text;
}

class ScfTest : public FrameTest {
 protected:
  // Crown, saddle, in-plane and out-of-plane of the chord, then of the brace.
  void expectScfs(std::string_view brace, const std::array<double, 8>& expected) {
    for (int side = 0; side < 2; ++side) {
      PositionScfs scfs;
      ASSERT_EQ(FGTFAT(FGTMAD(brace), 1 + side, scfs), Status::Ok);
      const ScfTriple &saddle = scfs.hotspots[0], &crown = scfs.hotspots[6];
      const double found[] = {crown.axial, saddle.axial, crown.inPlane, crown.outOfPlane};
      for (int k = 0; k < 4; ++k)
        EXPECT_NEAR(found[k] / expected[4 * side + k], 1, 1e-5) << brace << " " << 4 * side + k;
      EXPECT_NEAR(scfs.hotspots[3].axial, (crown.axial + saddle.axial) / 2, 1e-6);
      EXPECT_EQ(scfs.hotspots[12].axial, saddle.axial);
      EXPECT_EQ(scfs.hotspots[21].axial, scfs.hotspots[3].axial);
    }
  }
};

TEST_F(ScfTest, YJoint) {
  openFrame(jointText(4000, {{"B20", 60}}));
  expectScfs("B1",
             {2.245744, 4.841369, 1.926170, 3.790898, 2.441199, 4.373212, 2.550263, 3.692040});
}

// Zeros and blanks where the frame tells nothing.
TEST_F(ScfTest, WhatTheFrameLeavesOutIsAsUsual) {
  openFrame(jointText(4000, {{"B20", 60}}));
  put(FGTMAD("B1"), frame::members.chordLengths, std::vector<float>(2));
  for (const char* chord : {"C1", "C2"})
    put(FGTMAD(chord), frame::members.texts, std::vector<std::string>(6), frame::members.reals,
        std::vector<float>(7));
  expectScfs("B1",
             {2.245744, 4.841369, 1.926170, 3.790898, 2.441199, 4.373212, 2.550263, 3.692040});
}

// A switch may be any number, and what doesn't count here may be anything.
TEST_F(ScfTest, SettingsThatDoNotCountAreNotRefused) {
  openFrame(jointText(4000, {{"B20", 60}}) +
            "setting \"GLOBAL SCF\" 0 0 0\nsetting \"GLOBAL FAB TOL\" -1\n"
            "setting \"UNSTIFF SADDLE\" -1\nsetting \"RNG STIFF PAR\" -1\n"
            "setting \"RING STIFF EFF\" 3\nsetting \"MARSHALL FACTOR\" 2\n");
  expectScfs("B1",
             {2.245744, 4.841369, 1.926170, 3.790898, 2.441199, 4.373212, 2.550263, 3.692040});
  PositionScfs scfs;
  EXPECT_EQ(FGTFAT(FGTMAD("C1"), 1, scfs), Status::Failed) << "it has no rule";
  MSGCLR();
}

// Without these the stresses would be the nominal ones, or those of another joint.
TEST_F(ScfTest, WhatMeansNothingIsRefused) {
  openFrame(jointText(4000, {{"B20", 60}, {"B16", 120}}));
  const int brace = FGTMAD("B1"), partner = DSKEYC(frame::sections.name, "B16");
  const auto isRefused = [&] {
    PositionScfs scfs;
    const bool isFailed = FGTFAT(brace, 1, scfs) == Status::Failed;
    MSGCLR();
    return isFailed;
  };
  EXPECT_FALSE(isRefused());
  const std::vector<float> dimensions = get(partner, frame::sections.dimensions);
  for (const float wall : {0.0f, -16.0f, 0.016f}) {
    std::vector<float> others = dimensions;
    others[2] = wall;
    put(partner, frame::sections.dimensions, others);
    EXPECT_TRUE(isRefused()) << wall;
  }
  put(partner, frame::sections.dimensions, dimensions);

  const int leg = DSKEYC(frame::sections.name, "CHO");
  const std::vector<float> properties = get(leg, frame::sections.properties);
  for (const float factor : {3.0f, 0.0f, 1e-6f}) {  // with a grouted pile; none; in m2
    std::vector<float> others = properties;
    for (float& each : others) each *= factor;
    put(leg, frame::sections.properties, others);
    EXPECT_EQ(isRefused(), factor < 1) << factor;
  }
  put(leg, frame::sections.properties, properties);

  const std::vector<float> axes = get(brace, frame::members.axes);
  std::vector<float> turned = axes;  // the other way
  for (int k = 0; k < 6; ++k) turned[k] = -axes[k];
  put(brace, frame::members.axes, turned);
  EXPECT_TRUE(isRefused());
  put(brace, frame::members.axes, axes);

  int type = noRecord;
  ASSERT_EQ(DERECN(frame::jointTypes, type), Status::Ok);
  put(brace, frame::members.jointDefinitions, std::vector<std::string>(2, "MANUAL"),
      frame::members.jointTypes, std::vector<int>(2, type));
  const struct {
    std::vector<std::string> names;
    std::vector<float> shares;
    bool isGood;
  } cases[] = {// a blank name without a share: an unused place
               {{"K", "YT"}, {60, 40}, true}, {{"K", ""}, {100, 0}, true},
               {{"K", ""}, {60, 40}, false},  {{"K", "Y"}, {60, 40}, false},
               {{"K", "YT"}, {0, 0}, false},  {{"K", "YT"}, {140, -40}, false}};
  for (const auto& [names, shares, isGood] : cases) {
    ASSERT_EQ(put(type, frame::jointTypes.names, names), Status::Ok);
    ASSERT_EQ(put(type, frame::jointTypes.shares, shares), Status::Ok);
    EXPECT_EQ(isRefused(), !isGood) << names[1] << shares[0];
  }
}

TEST_F(ScfTest, KJoint) {
  openFrame(jointText(4000, {{"B20", 45}, {"B16", 120}}));
  const auto gap = CJBGCP(FGTMAD("B1"), FGTMAD("B2"), FGTMAD("C1"), FGTJAD("0"));
  ASSERT_TRUE(gap);
  EXPECT_NEAR(gap->gap, 204.1816, 1e-3);
  expectScfs("B1",
             {3.083393, 3.083393, 1.671332, 3.100144, 2.732158, 2.732158, 2.684628, 3.019299});
  expectScfs("B2",
             {3.059623, 3.059623, 1.513564, 2.906780, 3.269040, 3.269040, 2.377823, 3.378596});
}

// A brace of 500 at 45 degrees meets the chord of 1000 from 146.447 to 853.553. Which one is asked
// for first doesn't matter, nor on which half of the chord they sit.
TEST_F(ScfTest, GapsOfBracesBesideTheirJoint) {
  const struct {
    double angle1, offset1, angle2, offset2, gap;
  } cases[] = {{45, 0, 135, 0, 292.893},
               {45, -200, 135, 200, -107.107},
               {90, 400, 90, -400, 300},
               {60, -400, 60, 400, 800 - 500 / std::sin(60 * degree)}};
  for (const auto& [angle1, offset1, angle2, offset2, expected] : cases) {
    openFrame(jointText(4000, {{"B20", angle1, offset1}, {"B20", angle2, offset2}}));
    const int one = FGTMAD("B1"), other = FGTMAD("B2"), joint = FGTJAD("0");
    for (const char* chord : {"C1", "C2"}) {
      const auto there = CJBGCP(one, other, FGTMAD(chord), joint),
                 back = CJBGCP(other, one, FGTMAD(chord), joint);
      ASSERT_TRUE(there && back);
      EXPECT_NEAR(there->gap, expected, 0.01) << angle1 << chord;
      EXPECT_NEAR(back->gap, expected, 0.01) << angle1 << chord;
      EXPECT_EQ(there->overlap, expected < 0 ? 1 : 0) << "equal tubes: the worse case for both";
    }
    (void)DSDBFS(unit, CloseMode::SaveAll);
  }
}

// Of three the middle one ends on the thick one, and the thin one ends on it. The outer ones
// overlap each other, too.
TEST_F(ScfTest, OverlapsOfThreeBraces) {
  std::string text =
      jointText(4000, {{"B20", 50, -300}, {"W16", 90}, {"W12", 130, 300}}) + "response 0.5 1 0\n";
  text.insert(text.find("joint"), "section W12 GPIPE 0 500 12\n");
  openFrame(text);
  const int joint = FGTJAD("0");
  const std::pair<const char*, std::array<double, 2>> expected[] = {
      {"B1", {1, 1}}, {"B2", {0.5, 1}}, {"B3", {0.5, 0.5}}};
  for (const auto& [brace, overlaps] : expected) {
    const JointGeometry found = jointGeometry(joint, JCLASS(joint, FGTMAD(brace), 0.26f));
    EXPECT_LT(std::max(found.gapAB, found.gapBC), 0);
    const bool isThickFirst = found.a.thickness > found.c.thickness || !found.central;
    EXPECT_EQ(isThickFirst ? found.overlap : found.overlapC, overlaps[0]) << brace;
    EXPECT_EQ(isThickFirst ? found.overlapC : found.overlap, overlaps[1]) << brace;
  }
}

TEST_F(ScfTest, OverlapThatIsGiven) {
  openFrame(jointText(6000, {{"B20", 60}, {"W16", 120}}));
  for (const float overlap : {1.0f, 0.0f}) {  // 0: not told, the worse case
    std::vector<float> gaps(14);
    gaps[0] = -250;
    gaps[6] = overlap;
    for (const char* brace : {"B1", "B2"}) put(FGTMAD(brace), frame::members.gaps, gaps);
    expectScfs("B1",
               {2.005357, 2.005357, 2.311404, 5.286112, 2.772221, 2.772221, 2.805289, 5.148262});
  }
}

// The second brace lies along the chord.
TEST_F(ScfTest, AGapThatCannotBeComputedIsToldOnce) {
  openFrame(jointText(4000, {{"B20", 60}, {"B16", 175}}));
  const int joint = FGTJAD("0");
  const std::vector<float> isComputed{0, 0, 0, 0, 0, 2, 0, 0, 0, 0, 0, 0, 2, 0};
  for (const auto& [first, second] : {std::pair{true, true}, {true, false}, {false, true}}) {
    put(FGTMAD("B1"), frame::members.gaps, first ? isComputed : std::vector<float>(14));
    put(FGTMAD("B2"), frame::members.gaps, second ? isComputed : std::vector<float>(14));
    shown.clear();
    (void)jointGeometry(joint, JCLASS(joint, FGTMAD("B1"), 0.26f));
    EXPECT_EQ(shown.size(), 1u) << first << second << shown.text();
  }
}

// The second brace is welded to the first one: they make a Y joint of 60 degrees, whatever the
// loads on the chord are.
TEST_F(ScfTest, ABraceOnAnotherBrace) {
  std::string text = jointText(4000, {{"B20", 60}, {"B16", 120}});
  text.insert(text.rfind(" rule="), " on=B1");
  text +=
      "joint F 0 0 -3000\nmember B3 0 F B20 BRACE NONE\n"
      "forces B2 0 1e5 0 1e7 0 0\nforces B3 0 3e5 0 2e7 0 0\nresponse 0.5 1 0\n"
      "setting \"SCF INFLUENCE METHOD\" 1\n";
  openFrame(text);
  const int lower = FGTMAD("B1"), upper = FGTMAD("B2");

  const JointGeometry joint{
      .diameter = 500, .thickness = 20, .length = 3000, .fixity = 0.7, .a = {400, 16, 60 * degree}};
  JointScfs y;
  y = SCFEFT(joint, {{"YT"}}, {}, {.minimum = minimumScfs({1, 1, 1})});
  expectScfs("B2", {y.chord.crown, y.chord.saddle, y.chord.inPlane, y.chord.outOfPlane,
                    y.brace.crown, y.brace.saddle, y.brace.inPlane, y.brace.outOfPlane});
  const JointClasses ofLower = JCLASS(FGTJAD("0"), lower, 0.26f);
  EXPECT_EQ(ofLower.shares[0].type, "K") << "it still stands beside the other one on the chord";

  put(upper, frame::members.chords, std::vector<int>{upper, noRecord});
  EXPECT_NE(checkSuperelementTables(), Status::Ok) << "nothing sits on itself";
}

TEST_F(ScfTest, SharesOfTheLoadPath) {
  openFrame(jointText(4000, {{"B20", 45}, {"B16", 120}}) +
            "forces B1 0 141.42136 0 0 0 0\nforces B2 0 -69.28203 0 0 0 0\n"
            "response 0.5 0.1 0\nresponse 0.6 1 0\n");
  put(FGTMAD("B1"), frame::members.jointDefinitions, std::vector<std::string>(2, "LOADPATH"));
  JointClasses classes = JCLASS(FGTJAD("0"), FGTMAD("B1"), 0.26f);
  JointLoads loads;
  ASSERT_EQ(JLDCLS(FGTJAD("0"), InfluenceMethod::None, classes, loads), Status::Ok);
  ASSERT_EQ(classes.shares.size(), 2u);
  EXPECT_NEAR(classes.shares[0].percent, 60, 1e-3);
  EXPECT_NEAR(classes.shares[1].percent, 40, 1e-3);
  EXPECT_NEAR(loads.axial, 141.42136, 1e-3);
}

// The braces are loaded one after the other. The moment counts when the first one has its largest
// force, whenever that is, unless the frame tells another: then the second one has half of its own.
TEST_F(ScfTest, LoadsAtTheMomentWhenTheBraceHasItsLargest) {
  // Elements 3 and 4 are the braces. The second case has their own weight.
  openFrame(jointText(4000, {{"B20", 45}, {"B16", 120}}) +
            "forces B1 0 100 10 20 0 0\nforces B2 0 -60 10 -5 0 0 60\nresponse 0.5 0.6 0.8\n"
            "record RDRESREF 2 0 0 1\nrecord RVFORCES 2 3 0 1 900 0 0 0 0 0\n"
            "record RVFORCES 2 4 0 1 900 0 0 0 0 0\n");
  const auto expectLoads = [](double own, double other) {
    JointClasses classes = JCLASS(FGTJAD("0"), FGTMAD("B1"), 0.26f);
    JointLoads loads;
    ASSERT_EQ(JLDCLS(FGTJAD("0"), InfluenceMethod::OnePlane, classes, loads), Status::Ok);
    EXPECT_NEAR(loads.axial, own, 1e-3);
    EXPECT_NEAR(loads.neighbours.at(0).axial, other, 1e-3);
  };
  expectLoads(100, -30);
  const InDirectory first(DASDIR());
  int weight = noRecord;
  ASSERT_EQ(DERECN(frame::resultCases, weight), Status::Ok);
  put(weight, frame::resultCases.file, 1, frame::resultCases.number, 2);
  ASSERT_EQ(DAINRC(frame::phaseAngles.key, std::numbers::pi / 6 - std::atan2(0.8, 0.6)),
            Status::Ok);
  const InDirectory back({unit, 2});
  expectLoads(100 * std::sqrt(0.75), 0);
}

// The equations are for tubes: beside a beam a brace is alone, and a beam has the global SCFs.
TEST_F(ScfTest, OnlyTubesMakeAJoint) {
  std::string text = jointText(4000, {{"B20", 60}, {"IPE", 120}});
  text.insert(text.find("joint"), "section IPE GIORH 400 12 200 20 200 20\n");
  openFrame(text);
  expectScfs("B1",
             {2.245744, 4.841369, 1.926170, 3.790898, 2.441199, 4.373212, 2.550263, 3.692040});
  PositionScfs scfs;
  ASSERT_EQ(FGTFAT(FGTMAD("B2"), 1, scfs), Status::Ok);
  EXPECT_EQ(scfs.hotspots[0].axial, 1);
  EXPECT_NE(shown.text().find("is for tubes only"), std::string::npos) << shown.text();
}

// The influence method takes the loads into account by itself: shares of them would count twice.
TEST_F(ScfTest, InfluenceMethodIsTheSameForALoadPath) {
  openFrame(jointText(6000, {{"B20", 45}, {"B16", 90}, {"B20", 135}, {"B20", 270}}) +
            "setting \"SCF INFLUENCE METHOD\" 1\n"
            "forces B1 0 -60 10 5 0 0\nforces B2 0 100 10 8 0 0\nforces B3 0 20 10 -4 0 0\n"
            "forces B4 0 -30 5 2 0 0\nresponse 0.5 1 0\n");
  PositionScfs byGeometry, byLoadPath;
  ASSERT_EQ(FGTFAT(FGTMAD("B2"), 1, byGeometry), Status::Ok);
  put(FGTMAD("B2"), frame::members.jointDefinitions, std::vector<std::string>(2, "LOADPATH"));
  ASSERT_EQ(FGTFAT(FGTMAD("B2"), 1, byLoadPath), Status::Ok);
  for (const int hotspot : {0, 6}) {
    const ScfTriple &expected = byGeometry.hotspots[hotspot], &found = byLoadPath.hotspots[hotspot];
    EXPECT_EQ(found.axial, expected.axial);
    EXPECT_EQ(found.outOfPlane, expected.outOfPlane);
  }
}

TEST_F(ScfTest, InfluenceMethodWithAnOverlap) {
  openFrame(jointText(6000, {{"B20", 60}, {"W16", 120}}) +
            "setting \"SCF INFLUENCE METHOD\" 1\n"
            "forces B1 0 100 10 0 0 0\nforces B2 0 -100 10 0 0 0\nresponse 0.5 1 0\n");
  for (const auto& [name, overlap] : {std::pair{"B1", 1.0f}, std::pair{"B2", 0.5f}}) {
    std::vector<float> gaps(14);
    gaps[0] = -250;
    gaps[6] = overlap;
    put(FGTMAD(name), frame::members.gaps, gaps);
  }
  PositionScfs scfs;
  ASSERT_EQ(FGTFAT(FGTMAD("B1"), 1, scfs), Status::Ok);
  EXPECT_NEAR(scfs.hotspots[0].inPlane, 2.311404, 1e-5);
}

TEST_F(ScfTest, ClassifiesByGeometry) {
  const auto typeOf = [](const char* brace) {
    return JCLASS(FGTJAD("0"), FGTMAD(brace), 0.26f).shares[0].type;
  };
  openFrame(jointText(4000, {{"B20", 45}, {"B16", 90}, {"B20", 135}, {"B20", 270}}));
  EXPECT_EQ(typeOf("B1"), "KTK");
  EXPECT_EQ(typeOf("B2"), "KTT");
  EXPECT_EQ(typeOf("B3"), "KTK");
  EXPECT_EQ(typeOf("B4"), "X");
  const JointClasses outer = JCLASS(FGTJAD("0"), FGTMAD("B3"), 0.26f);
  EXPECT_EQ(outer.find(BraceCode::Second)->place.brace, FGTMAD("B2"));  // the middle one
}

}  // namespace
}  // namespace korvelt
