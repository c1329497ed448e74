#include <cmath>
#include <cstdlib>
#include <limits>
#include <random>

#include "base/messages.h"
#include "frame/elements/member_forces.h"
#include "frame/frame_fixture.h"
#include "frame/model/joints.h"
#include "frame/model/members.h"
#include "frame/model/result_cases.h"
#include "frame/scf/fatigue_data.h"

namespace korvelt {
namespace {

// All that fatigue points ask of a frame.
void useFrame() {
  const int anyCase = resultCasesOfFrame().front();
  for (const int joint : recordsOf(frame::joints)) {
    for (const BraceEnd& each : FGTJBR(joint)) CJBANG(joint, each.brace, each.chord);
    CJACRC(joint);
  }
  for (const int member : recordsOf(frame::members)) {
    FGTMJN(member);
    const std::vector<float> positions = FGTPVL(member);
    for (std::size_t k = 0; k < positions.size(); ++k) {
      PositionScfs scfs;
      PositionCurve curve;
      StressFactors factors;
      MemberForces forces;
      if (FGTFAT(member, k + 1, scfs) != Status::Ok) {
        EXPECT_TRUE(MSGGET()) << "it tells why";
        continue;
      }
      for (const ScfTriple& each : scfs.hotspots)
        EXPECT_TRUE(std::isfinite(each.axial) && each.axial > 0);
      (void)FGTSNC(member, k + 1, curve);
      (void)FGTSPR(member, positions[k], 1, factors);
      (void)LBGRES(LBMPOS(member, positions[k]), anyCase, forces);
    }
  }
  MSGCLR();
}

// A frame with any number changed is refused, or works without a crash.
TEST_F(FrameTest, SurvivesRandomDamage) {
  openFrame(R"(
section CHO GPIPE 0 1000 40
section BRC GPIPE 0 500 20
joint 1 -2000 0 0
joint 2 0 0 0
joint 3 2000 0 0
joint 4 1000 0 1700
joint 5 -1000 0 1700
member C1 1 2 CHO CHORD CHORD
member C2 2 3 CHO CHORD CHORD
member B1 2 4 BRC BRACE NONE rule=EFTHYMIOU
member B2 5 2 BRC NONE BRACE rule=KUANG
forces B1 0 1000 200 300 400 -100
response 0.5 1 0
)");
  std::mt19937 random(1);
  std::vector<int> records;
  for (const Table* table :
       std::initializer_list<const Table*>{&frame::joints, &frame::members, &frame::positions,
                                           &frame::sections, &frame::materials, &frame::scfRules})
    for (const int each : recordsOf(*table)) records.push_back(each);
  const auto damage = [&](int record, const auto& field, auto wrong) {
    auto values = get(record, field);
    const auto good = values;
    values[random() % values.size()] = wrong;
    put(record, field, values);
    if (checkSuperelementTables() == Status::Ok) useFrame();
    MSGCLR();
    put(record, field, good);
  };
  const auto anyRecord = [&](const Table& table) {
    std::vector<int> all;
    for (const int each : recordsOf(table)) all.push_back(each);
    return all[random() % all.size()];
  };
  const int trials = std::getenv("KORVELT_LONG_TESTS") ? 1500 : 60;
  for (int trial = 0; trial < trials; ++trial) {
    const int link = random() % 3 ? records[random() % records.size()] : int(random() % 12) - 4;
    constexpr float reals[] = {
        0, -1, 1, 1e30f, -1e30f, 1e-30f, 3, 250, std::numeric_limits<float>::quiet_NaN()};
    const float real = reals[random() % std::size(reals)];
    const int member = anyRecord(frame::members);
    const Field<int[]>* links[] = {&frame::members.joints, &frame::members.chords,
                                   &frame::members.roles, &frame::members.jointTypes};
    damage(member, *links[random() % std::size(links)], link);
    const Field<float[]>* numbers[] = {&frame::members.axes, &frame::members.reals,
                                       &frame::members.gaps, &frame::members.eccentricities,
                                       &frame::members.chordLengths};
    damage(member, *numbers[random() % std::size(numbers)], real);
    damage(anyRecord(frame::joints), frame::joints.place, real);
    damage(anyRecord(frame::sections), frame::sections.dimensions, real);
    damage(anyRecord(frame::sections), frame::sections.properties, real);
  }
}

}  // namespace
}  // namespace korvelt
