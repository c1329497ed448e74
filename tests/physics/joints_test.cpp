#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

#include "base/messages.h"
#include "physics/joints/joint.h"
#include "physics/joints/rings.h"
#include "physics/joints/transition.h"
#include "support/shown_messages.h"

namespace korvelt {
namespace {

constexpr double degree = std::numbers::pi / 180;

using Eight = std::array<double, 8>;

Eight eightOf(const JointScfs& scfs) {
  const auto& [chord, brace] = scfs;
  return {chord.crown, chord.saddle, chord.inPlane, chord.outOfPlane,
          brace.crown, brace.saddle, brace.inPlane, brace.outOfPlane};
}

void expectNear(const JointScfs& scfs, const Eight& expected) {
  const Eight found = eightOf(scfs);
  for (int i = 0; i < 8; ++i) EXPECT_NEAR(found[i], expected[i], 1e-5 * expected[i]) << i;
}

const ScfOptions plain{.minimum = minimumScfs({1, 1, 1})};

JointScfs efthymiouOf(const JointGeometry& joint, std::vector<JointShare> shares,
                      const ScfOptions& options = plain) {
  return SCFEFT(joint, shares, {}, options);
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
  const JointScfs scfs = SCFLLR(tJoint, {{"X", 50}, {"YT", 50}}, {}, plain);
  EXPECT_NEAR(scfs.chord.saddle, 8.148013, 1e-5);
}

// The formulas change at an end fixity of 0.7, and for a brace with 0.55 of the chord's diameter.
TEST(Joints, TheLastDigitOfAFrameDecidesNothing) {
  JointGeometry exact = kJoint();
  exact.length = 2;
  exact.fixity = 0.7;
  exact.a.diameter = 0.55;
  const auto scfsOf = [](const JointGeometry& joint) {
    const JointScfs lloyds = SCFLLR(joint, {{"K"}}, {}, plain);
    const ScfTriple kuang =
        SCFKUW(joint, {{"K"}}, JointSide::Chord, "KUANG", {.minimum = {1, 1, 1}});
    return std::pair(lloyds.chord.saddle, kuang.outOfPlane);
  };
  const auto expected = scfsOf(exact);
  for (const float direction : {0.0f, 1.0f}) {
    JointGeometry beside = exact;
    beside.fixity = std::nextafter(0.7f, direction);
    beside.a.diameter = std::nextafter(0.55f, direction);
    const auto found = scfsOf(beside);
    EXPECT_NEAR(found.first, expected.first, 1e-5);
    EXPECT_NEAR(found.second, expected.second, 1e-5);
  }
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

namespace {

struct KnownJoint {
  std::string type;
  Eight efthymiou, influence, lloyds, lloydsAlone, rings;
  std::array<double, 3> kuang;  // the larger of both sides
};

// Computed by a program of its own, written from the equations a second time.
const KnownJoint known[] = {
    {"YT",
     {3.2473985, 8.2900192, 2.8146483, 5.9621275, 2.172951, 5.6172487, 3.1664076, 5.1399829},
     {3.8028723, 5.9489422, 2.8146483, 5.7236666, 2.3111315, 4.4555496, 3.1664076, 4.9344045},
     {3.2473985, 8.2900192, 2.8146483, 5.9621275, 2.172951, 5.6172487, 3.1664076, 5.1399829},
     {3.2473985, 8.2900192, 2.8146483, 5.9621275, 2.172951, 5.6172487, 3.1664076, 5.1399829},
     {1.0606602, 0.13172742, 0.74419721, 0.14169637, 1.7074627, 0.28121408, 1.125, 0.24707192},
     {7.7623886, 2.6253521, 5.1897456}},
    {"X",
     {2.3281452, 11.833356, 2.8146483, 5.6105758, 2.052951, 7.2367396, 3.1664076, 4.8369083},
     {3.8028723, 5.9489422, 2.8146483, 5.7236666, 2.3111315, 4.4555496, 3.1664076, 4.9344045},
     {2.3281452, 11.833356, 2.8146483, 5.6105758, 2.052951, 7.2367396, 3.1664076, 4.8369083},
     {3.2473985, 8.2900192, 2.8146483, 5.9621275, 2.172951, 5.6172487, 3.1664076, 5.1399829},
     {1.0606602, 0.11648812, 1, 0.072074989, 1.7074627, 0.083323046, 1.125, 0.18390678},
     {11.669499, 2.9209563, 5.4035592}},
    {"K",
     {4.5114828, 4.5114828, 2.8146483, 7.0768106, 3.6129475, 3.6129475, 3.1664076, 6.1009573},
     {4.61541, 3.6933292, 2.8146483, 6.1436013, 3.2367434, 3.2845573, 3.1664076, 5.2964325},
     {4.2869553, 6.6915617, 3.0952769, 7.2978009, 4.6624846, 4.2532666, 2.248431, 5.332841},
     {5.1444581, 7.9627134, 2.6665559, 5.6475762, 3.7334598, 5.7797, 2.267814, 4.3983776},
     {0.97470288, 0.20823103, 0.89303665, 0.099976971, 0.925, 0.45579931, 1.125, 0.21285833},
     {3.717232, 2.6554601, 5.1897456}},
    {"KTK",
     {4.8974207, 4.8974207, 2.8146483, 7.3660847, 3.8364739, 3.8364739, 3.1664076, 6.3503422},
     {4.3112527, 4.2703633, 2.8146483, 5.6173012, 2.9299012, 3.5798724, 3.1664076, 4.8427063},
     {4.5278566, 5.1853994, 2.7148367, 7.3427024, 4.3234854, 3.5476141, 2.248431, 5.3477765},
     {5.1444581, 7.9245552, 2.6665559, 5.6205124, 3.7334598, 5.752003, 2.267814, 4.3773001},
     {0.97470288, 0.20823103, 0.89303665, 0.099976971, 0.925, 0.45579931, 1.125, 0.21285833},
     {5.4996366, 2.6554601, 5.1897456}},
    {"KTT",
     {4.6594029, 4.6594029, 2.7225691, 7.5419756, 4.6854768, 4.6854768, 3.0165517, 7.7597071},
     {3.6206798, 6.1419447, 2.7225691, 4.1219627, 3.0519746, 6.362482, 3.0165517, 4.2409609},
     {3.1425819, 2.883873, 3.2818598, 9.7406699, 4.1077002, 2.3367108, 2.7227821, 5.9076033},
     {4.2206368, 8.329968, 2.7229361, 4.7598997, 3.2502462, 6.5041093, 2.5601573, 3.972728},
     {0.91158935, 0.22856544, 0.57268337, 0.15430986, 0.88, 0.45225476, 1.1939231, 0.31251641},
     {3.8320273, 2.9903015, 6.1014105}},
};

}  // namespace

TEST(Joints, EveryTypeByEveryRule) {
  JointGeometry joint{.diameter = 1000,
                      .thickness = 25,
                      .length = 5000,
                      .fixity = 0.8,
                      .a = {500, 15, 50 * degree},
                      .b = {400, 12, 80 * degree},
                      .c = {450, 14, 45 * degree},
                      .gapAB = 60,
                      .gapBA = 60,
                      .gapBC = 40,
                      .gapCB = 40};
  using Place = JointNeighbour::Place;
  const JointLoads loads{.axial = 100,
                         .outOfPlane = 10,
                         .neighbours = {{Place::Partner, joint.b.angle, 0, -50, 3},
                                        {Place::SecondPartner, joint.c.angle, 0, 20, -4},
                                        {Place::Opposite, 60 * degree, 0, -30, 6},
                                        {Place::OtherPlane, 70 * degree, 1, 40, 0}},
                         .largestOpposite = 0.5};
  const JointRings rings{{{20, 100, 25, 120}, {25, 110, 20, 100}, {20, 100, 25, 120}}, 200};
  for (const KnownJoint& k : known) {
    SCOPED_TRACE(k.type);
    joint.central = k.type == "KTT";
    ScfOptions options;  // no minimum
    expectNear(efthymiouOf(joint, {{k.type}}, options), k.efthymiou);
    options.influence = &loads;
    expectNear(efthymiouOf(joint, {{k.type}}, options), k.influence);
    expectNear(SCFLLR(joint, {{k.type}}, {}, options), k.lloyds);
    expectNear(SCFLLR(joint, {{k.type, 0}, {"YT"}}, {}, options), k.lloydsAlone);
    expectNear(SCRING(joint, *jointType(k.type), rings, {}), k.rings);
    const ScfTriple kuang =
        SCFKUW(joint, {{k.type}}, JointSide::Both, k.type == "X" ? "WORDSWORTH" : "KUANG",
               {.minimum = {0.1, 0.1, 0.1}});
    EXPECT_NEAR(kuang.axial, k.kuang[0], 1e-5);
    EXPECT_NEAR(kuang.inPlane, k.kuang[1], 1e-5);
    EXPECT_NEAR(kuang.outOfPlane, k.kuang[2], 1e-5);
  }
}

// The middle brace of three has the SCFs of a K joint of its own, not those of its partner.
TEST(Joints, AMiddleBraceThatIsBalancedByOnePartner) {
  JointGeometry three = kJoint();
  three.central = true;
  three.b = {0.4, 0.016, 80 * degree};
  three.c = three.a;
  JointGeometry two = three;
  two.central = false;
  std::swap(two.a, two.b);
  two.c = {};
  expectNear(efthymiouOf(three, {{"K"}}), eightOf(efthymiouOf(two, {{"K"}})));
  expectNear(SCFLLR(three, {{"K"}}, {}, plain), eightOf(SCFLLR(two, {{"K"}}, {}, plain)));
  EXPECT_EQ(SCFKUW(three, {{"K"}}, JointSide::Both, "KUANG", {}).axial,
            SCFKUW(two, {{"K"}}, JointSide::Both, "KUANG", {}).axial);
}

TEST(Joints, SharesLimitsAndFloors) {
  const ShownMessages shown;
  const JointScfs k = efthymiouOf(kJoint(), {{"K"}}), y = efthymiouOf(kJoint(), {{"YT"}});
  EXPECT_NEAR(efthymiouOf(kJoint(), {{"K", 60}, {"YT", 40}}).chord.saddle,
              0.6 * k.chord.saddle + 0.4 * y.chord.saddle, 1e-12);

  // A brace beyond the range counts as one at its end; both ways give the larger SCF.
  JointGeometry thin = tJoint;
  thin.a.thickness = 0.002;
  JointGeometry end = tJoint;
  end.a.thickness = 0.2 * end.thickness;
  const ScfOptions bare;
  for (const int limits : {1, 2}) {
    ScfOptions options;
    options.limits = limits;
    options.messages = true;
    const JointScfs scfs = SCFEFT(thin, {{"YT"}}, {}, options);
    EXPECT_NEAR(scfs.chord.saddle, efthymiouOf(end, {{"YT"}}, bare).chord.saddle, 1e-12);
  }
  EXPECT_NE(shown.text().find("TAU = "), std::string::npos);

  (void)SCFEFT(tJoint, {{"YT", 50}, {"Z", 50}}, {}, plain);
  EXPECT_NE(shown.text().find("Unknown joint-type: Z"), std::string::npos);
  EXPECT_EQ(SCFEFT(tJoint, {{"YT", 0}}, {}, plain).chord.saddle, 1);
  const JointRings rings{{{0.04, 0.2, 0.04, 0.2}}, 0};
  const JointScfs scfs = SCFEFT(tJoint, {{"YT"}}, rings, plain);
  EXPECT_GE(scfs.brace.saddle, 2.5);
  EXPECT_GE(scfs.chord.inPlane, 1.5);
}

TEST(Joints, SharesFromTheLoads) {
  const auto shares = [](double a, double b, double c, double far, std::vector<JointShare> types) {
    EXPECT_EQ(JBALAN(a, b, c, far, types), Status::Ok);
    std::vector<double> percents;
    for (const JointShare& share : types) percents.push_back(std::round(share.percent));
    return percents;
  };
  using Percents = std::vector<double>;
  EXPECT_EQ(shares(100, -60, 0, 0, {{"K"}, {"YT"}}), (Percents{60, 40}));
  EXPECT_EQ(shares(100, -150, 0, 0, {{"K"}, {"YT"}}), (Percents{100, 0}));
  EXPECT_EQ(shares(100, 60, 0, 0, {{"K"}, {"YT"}}), (Percents{0, 100}));
  EXPECT_EQ(shares(-100, 30, -20, 50, {{"KTK"}, {"YT"}, {"X"}}), (Percents{30, 20, 50}));
  std::vector<JointShare> none{{"K"}};
  EXPECT_EQ(JBALAN(1, -1, 0, 0, none), Status::Failed);
  MSGCLR();
}

TEST(Joints, HotSpotsThatMirrorOthers) {
  const ShownMessages shown;
  EXPECT_EQ(SCFMIR("GPIPE", "SYMMETRIC"), (std::array{0, 0,  0,  0,  0,  0,  0, 6, 5, 4, 3, 2,
                                                      1, 24, 23, 22, 21, 20, 0, 0, 0, 0, 0, 0}));
  EXPECT_EQ(SCFMIR("GPIPE", "BI-SYMMETRIC"),
            (std::array{0, 0, 0, 0, 0, 0, 0, 6, 5, 4, 3, 2, 1, 2, 3, 4, 5, 6, 7, 6, 5, 4, 3, 2}));
  constexpr std::array<int, 24> own{};
  EXPECT_TRUE(shown.text().empty());
  EXPECT_EQ(SCFMIR("GBOX", "CROWN-SADDLE"), own);
  EXPECT_NE(shown.text().find("for GBOX"), std::string::npos);
  EXPECT_EQ(SCFMIR("GPIPE", "NONE"), own);
  EXPECT_NE(shown.text().find("unknown option"), std::string::npos);
}

TEST(Joints, BracesThatOverlap) {
  BraceOverlap overlap;
  EXPECT_EQ(BROVLP(500, 500, 45 * degree, 47 * degree, -50, overlap), Status::Failed);
  EXPECT_EQ(BROVLP(500, 500, 45 * degree, 53 * degree, -50, overlap), Status::Ok);
  EXPECT_TRUE(overlap.nearlyParallel);
  EXPECT_EQ(BROVLP(500, 500, 45 * degree, 90 * degree, -600, overlap), Status::Failed);
  // Both at 60 degrees to the chord: an equilateral triangle stands on the overlap.
  EXPECT_EQ(BROVLP(500, 500, 60 * degree, 120 * degree, -100, overlap), Status::Ok);
  EXPECT_NEAR(overlap.commonWidth, 100 * std::sin(60 * degree), 1e-9);
  EXPECT_EQ(BROVLP(500, 500, 60 * degree, 120 * degree, 0, overlap), Status::Ok);
  EXPECT_NEAR(overlap.freeLength, overlap.fullLength, 1e-9);
}

TEST(Joints, ChangesOfSection) {
  const MemberTransition weld{{1000, 20}, {1000, 30}};
  EXPECT_NEAR(buttWeldScf(weld, 0, 0, 0).scf, 1.3666054, 1e-7);
  TransitionScf scf;
  ASSERT_EQ(slopedButtWeldScf(weld, 4, 0, scf), Status::Ok);
  EXPECT_NEAR(scf.second, 40, 1e-12);
  EXPECT_EQ(slopedButtWeldScf(weld, 0, 0, scf), Status::Failed);
  EXPECT_EQ(coneScf(weld, ConeSurface::Larger, 0, 0, scf), Status::Failed);

  MemberTransition cone{{1000, 20}, {1000, 25}, {1400, 25}, 800};
  ASSERT_EQ(coneScf(cone, ConeSurface::Larger, 0, 0, scf), Status::Ok);
  EXPECT_NEAR(scf.scf, 2.4623068, 1e-7);
  cone.onCone = true;
  ASSERT_EQ(coneScf(cone, ConeSurface::Inside, 5000, 10, scf), Status::Ok);
  EXPECT_NEAR(scf.scf, 0.14600008, 1e-7);
  const MemberTransition narrowing{{1400, 25}, {1400, 20}, {1000, 25}, 800, true};
  ASSERT_EQ(coneScf(narrowing, ConeSurface::Outside, 0, 0, scf), Status::Ok);
  EXPECT_NEAR(scf.scf, 0.72997967, 1e-7);
}

}  // namespace korvelt
