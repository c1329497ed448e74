#include <fstream>
#include <numbers>

#include "base/messages.h"
#include "database/sets.h"
#include "frame/frame_fixture.h"
#include "frame/model/effective_length.h"
#include "frame/model/joints.h"
#include "frame/model/members.h"
#include "frame/model/selections.h"
#include "frame/model/settings.h"
#include "support/places.h"
#include "support/y_joint.h"

namespace korvelt {
namespace {

constexpr double degree = std::numbers::pi / 180;

const std::string yJointInWaves = yJoint + "response 0.5 1 0\n";

TEST_F(FrameTest, TellsHowMembersMeet) {
  openFrame(yJointInWaves);
  EXPECT_EQ(results, ResultsFile::Results);
  const int joint = FGTJAD("2"), brace = FGTMAD("B1"), chord = FGTMAD("C1");
  ASSERT_NE(joint, noRecord);
  EXPECT_EQ(FGTMAD("B2"), noRecord);
  const std::vector<BraceEnd> braces = FGTJBR(joint);
  ASSERT_EQ(braces.size(), 1u);
  EXPECT_EQ(braces[0].brace, brace);
  EXPECT_EQ(braces[0].chord, chord);
  EXPECT_EQ(CJACRC(joint).second, FGTMAD("C2"));
  EXPECT_EQ(CJACRC(joint).position, 1);
  EXPECT_EQ(CJMSTA(brace, FGTJAD("4")), "NONE");

  const BraceAngles angles = CJBANG(joint, brace, chord);
  EXPECT_NEAR(angles.theta, 60 * degree, 1e-5);
  EXPECT_NEAR(angles.phi, 90 * degree, 1e-5);

  EXPECT_NEAR(FGTMLN(brace), 2000, 1e-3);
  EXPECT_EQ(CJMDAT(brace, 0.5f).diameter, 500);
  EXPECT_EQ(FGTMRM(MemberData::Material, brace, 0)[0], 2.1e5f);
  StressFactors factors;
  ASSERT_EQ(FGTSPR(brace, 0, 1, factors), Status::Ok);
  EXPECT_NEAR(factors.axial, 1 / (std::numbers::pi * 480 * 20), 1e-9);
}

// Whoever wrote the frame may have made a whole number an integer, or a list of one a number.
TEST_F(FrameTest, SettingsOfAnyKind) {
  openFrame(yJointInWaves +
            "setting \"GLOBAL FAB TOL\" 2\nsetting \"PARAM SCF LIMITS\" 1.0\n"
            "setting \"MINIMUM SCF\" 1.5\n");
  EXPECT_EQ(frameReal(frame::fabricationTolerance), 2);
  EXPECT_EQ(frameInteger(frame::scfLimits), 1);
  EXPECT_EQ(frameReals(frame::minimumScf), (std::vector<double>{1.5, 1, 1}));
}

TEST_F(FrameTest, Selections) {
  openFrame(yJointInWaves);
  EXPECT_EQ(SELMFS("     ALL").size(), 3u);
  EXPECT_EQ(SELJFS("4"), std::vector<int>{FGTJAD("4")});
  EXPECT_TRUE(SELMFS("").empty());
  ASSERT_EQ(SELMEM("B1"), Status::Ok);
  EXPECT_EQ(SELMFS(""), std::vector<int>{FGTMAD("B1")});
  EXPECT_EQ(SELMEM("B9"), Status::Failed);
  int set = noRecord;
  ASSERT_EQ(DMNEW(set), Status::Ok);
  ASSERT_EQ(DMADDT(set, {frame::members}), Status::Ok);
  put(set, Field<std::string>("SET.NAM"), "ROW-A");
  ASSERT_EQ(DMADDM(set, {frame::members}, FGTMAD("C2")), Status::Ok);
  EXPECT_EQ(SELMFS("ROW-A"), std::vector<int>{FGTMAD("C2")});
  EXPECT_EQ(SELMSN(), std::vector<std::string>{"ROW-A"});
  EXPECT_TRUE(SELJSN().empty());
}

TEST_F(FrameTest, EffectiveLengths) {
  openFrame(yJointInWaves);
  EXPECT_EQ(BRKEFF(FGTMAD("C1")), 1);
  EXPECT_NEAR(BRKEFF(FGTMAD("B1")).value(), 0.55 + 0.015 * 12.5, 1e-6);
}

TEST_F(FrameTest, RefusesDamagedTables) {
  openFrame(yJointInWaves);
  const int brace = FGTMAD("B1"), joint = FGTJAD("2");
  const auto refused = [&](const auto& field, const auto& wrong) {
    const auto good = get(brace, field);
    put(brace, field, wrong);
    EXPECT_EQ(checkSuperelementTables(), Status::Failed) << field.name();
    MSGCLR();
    put(brace, field, good);
    EXPECT_EQ(checkSuperelementTables(), Status::Ok) << field.name();
  };
  refused(frame::members.joints, std::vector<int>{joint, 7});
  refused(frame::members.chords, std::vector<int>{brace, noRecord});
  refused(frame::members.roles, std::vector<int>{9, 0});
  refused(frame::members.positions, joint);
  refused(frame::members.axes, std::vector<float>(9, 0.5f));
  ASSERT_EQ(put(brace, frame::members.elementEnds, std::vector<float>{0.5f, 1}), Status::Ok);
  EXPECT_EQ(checkSuperelementTables(), Status::Failed);
}

TEST_F(FrameTest, TheExampleOfTheDocumentationIsAFrame) {
  std::ifstream file(projectFile("docs/frame-files.md"));
  const std::string page{std::istreambuf_iterator<char>(file), {}}, fence = "```\n";
  const std::size_t start = page.find(fence) + fence.size();
  openFrame(page.substr(start, page.find(fence, start) - start));
  EXPECT_EQ(FGTJBR(FGTJAD("102")).size(), 2u);
}

// A model that was kept, too, is opened with them.
TEST_F(FrameTest, TheResultsOfAnOlderFrameAreKept) {
  ASSERT_EQ(makeframe::makeFrame(yJoint, "frame"), "");
  const std::string older = readFile("frame.ZUN");
  ASSERT_EQ(makeframe::makeFrame(yJointInWaves, "frame"), "");
  EXPECT_EQ(readFile("frame.ZUN.bak"), older);
}

TEST_F(FrameTest, MistakesInTheTextLeaveNoFile) {
  const std::pair<std::string, std::string> mistakes[] = {
      {"joint 1 0 0", "Line 1: wrong number of values"},
      {"\njoint 1 0 0 x", "Line 2: \"x\" is no number"},
      {"member M 1 2 S CHORD CHORD", "Line 1: \"1\" is not known"},
      {"joint 1 0 0 0\nsection S ODD 1 2", "Section S has a wrong type or dimensions"},
      {"joint 1 0 0 0\nsection S GRINGT 1", "Section S has a wrong type or dimensions"},
      {"joint 1 0 0 0\nsetting KEY 99999999999", "A setting has a number that is too large"},
  };
  for (const auto& [text, problem] : mistakes) {
    EXPECT_EQ(makeframe::makeFrame(text, "frame"), problem);
    EXPECT_TRUE(std::filesystem::is_empty(folder.path())) << text;
  }
}

}  // namespace
}  // namespace korvelt
