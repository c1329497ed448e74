#include "frame/display/frame_display.h"

#include <algorithm>
#include <array>
#include <optional>
#include <string_view>
#include <vector>

#include "database/records.h"
#include "drawing/model_view.h"
#include "frame/model/joints.h"
#include "frame/model/members.h"
#include "frame/model/selections.h"
#include "frame/model/tables.h"
#include "physics/sections/section_shape.h"

namespace korvelt {
namespace {

SpacePoint asSpacePoint(const std::array<float, 3>& p) { return {p[0], p[1], p[2]}; }

struct MemberLine {
  std::array<int, 2> joints{};
  SpacePoint start, end;
  SpacePoint at(double share) const { return start + share * (end - start); }
};

MemberLine lineOf(int member) {
  const std::vector<int> joints = get(member, frame::members.joints);
  const MemberEccentricities offsets = FGTMEC(member);
  const auto end = [&](int k) {
    return asSpacePoint(FGTJXY(joints[k])) + asSpacePoint(offsets[k]);
  };
  return {{joints[0], joints[1]}, end(0), end(1)};
}

// ---- Members

void drawWalls(int member, const MemberElement& element, const StressSection& section,
               const MemberLine& line) {
  const std::optional<SectionShape> shape = sectionShape(section.type, section.dimensions);
  std::vector<SectionPlate> plates;
  if (shape) {
    const double side = shape->mirrored ? -1 : 1;
    for (const SectionWall& wall : shape->walls()) {
      const double y = side * (wall.left + wall.right) / 2, z = (wall.low + wall.high) / 2;
      plates.push_back(
          wall.upright ? SectionPlate{y, wall.low, y, wall.high, wall.thickness()}
                       : SectionPlate{side * wall.left, z, side * wall.right, z, wall.thickness()});
    }
  }
  const std::vector<float> axes = get(member, frame::members.axes);
  const SpacePoint start = line.at(element.start), end = line.at(element.end);
  if (plates.empty() || !PVDPRS(member, start, end, {axes[6], axes[7], axes[8]}, plates))
    PVDLIN(member, start, end);
}

void drawSolid(int member, const MemberLine& line) {
  letPick(line.joints[0], line.start, line.end);
  letPick(line.joints[1], line.end, line.start);
  for (const MemberElement& element : GTELEN(member, true)) {
    const StressSection section = sectionNamed(element.section);
    if (section.type != "GPIPE") {
      drawWalls(member, element, section, line);
      continue;
    }
    const double radius = section.dimensions[1] / 2;
    const double endRadius =
        element.endSection.empty() ? radius : sectionNamed(element.endSection).dimensions[1] / 2;
    PVDCNS(member, line.at(element.start), line.at(element.end), radius, endRadius);
  }
}

void drawLine(int member, const MemberLine& line) {
  PVDELE(member, line.joints, std::array{line.start, line.end}, ElementShape::Line2);
}

void markRole(int member, int joint, SpacePoint at) {
  const std::string_view role = CJMSTA(member, joint);
  if (role == "CHORD" || role == "BRACE") PVD3TX(at, {role.substr(0, 1)});
}

void writeLabels(int member, const MemberLine& line, const FrameLabels& labels) {
  constexpr double nearEnd = 0.12;
  if (labels.members) PVD3TX(line.at(0.5), {FGTMJN(member).member});
  if (!labels.roles) return;
  markRole(member, line.joints[0], line.at(nearEnd));
  markRole(member, line.joints[1], line.at(1 - nearEnd));
}

void writeJointNames(const std::vector<int>& members) {
  std::vector<int> written;
  for (const int member : members)
    for (const int joint : get(member, frame::members.joints)) written.push_back(joint);
  std::ranges::sort(written);
  written.erase(std::ranges::unique(written).begin(), written.end());
  for (const int joint : written) PVD3TX(asSpacePoint(FGTJXY(joint)), {FGTJNM(joint)});
}

// ---- Picks

// Of what lies where the person points, the first one of this kind.
std::string pickedName(const Table& table, const Field<std::string>& name) {
  if (!table.exists()) return "";
  for (const int object : PVGPID())
    if (DSRECX(object, table)) return get(object, name);
  return "";
}

}  // namespace

bool DSPMSL(const MemberLook& look, const FrameLabels& labels) {
  const std::vector<int> members = SELMFS("CURRENT");
  if (members.empty() || (look.solid ? PVBHID(look.resolution) : PVBPCK()) != Status::Ok)
    return false;
  for (const int member : members) {
    const MemberLine line = lineOf(member);
    look.solid ? drawSolid(member, line) : drawLine(member, line);
  }
  look.solid ? PVEHID() : PVEPCK();
  for (const int member : members) writeLabels(member, lineOf(member), labels);
  if (labels.joints) writeJointNames(members);
  return true;
}

bool DSPJSL(const FrameLabels& labels) {
  constexpr double stub = 0.25;  // this share of a member is shown
  const std::vector<int> joints = SELJFS("CURRENT");
  if (joints.empty() || PVBPCK() != Status::Ok) return false;
  const auto forMembers = [&](auto&& act) {
    for (const int joint : joints) {
      for (const int member : get(joint, frame::joints.members)) {
        const MemberLine line = lineOf(member);
        const bool isFirst = line.joints[0] == joint;
        act(joint, member, isFirst ? line.start : line.end, line.at(isFirst ? stub : 1 - stub));
      }
    }
  };
  forMembers([](int joint, int member, SpacePoint from, SpacePoint to) {
    PVDELE(member, std::array{joint, 0}, std::array{from, to}, ElementShape::Line2);
  });
  PVEPCK();
  forMembers([&](int joint, int member, SpacePoint from, SpacePoint to) {
    if (labels.members) PVD3TX(to, {FGTMJN(member).member});
    if (labels.roles) markRole(member, joint, from + 0.5 * (to - from));
  });
  for (const int joint : joints)
    if (labels.joints) PVD3TX(asSpacePoint(FGTJXY(joint)), {FGTJNM(joint)});
  return true;
}

std::string pickedJoint() { return pickedName(frame::joints, frame::joints.name); }
std::string pickedMember() { return pickedName(frame::members, frame::members.name); }

}  // namespace korvelt
