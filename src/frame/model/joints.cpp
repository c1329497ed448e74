#include "frame/model/joints.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <span>

#include "base/text.h"
#include "database/searches.h"
#include "frame/model/tables.h"

namespace korvelt {
namespace {

using namespace frame;
using Vector = std::array<double, 3>;

struct LocalAxes {
  Vector x, y, z;
};

LocalAxes axesOf(int member) {
  std::array<float, 9> rows{};
  get(member, members.axes, rows);
  return {{rows[0], rows[1], rows[2]}, {rows[3], rows[4], rows[5]}, {rows[6], rows[7], rows[8]}};
}

bool isAmong(const std::vector<BraceEnd>& braces, int member) {
  return std::ranges::find(braces, member, &BraceEnd::brace) != braces.end();
}

double dot(const Vector& a, const Vector& b) { return a[0] * b[0] + a[1] * b[1] + a[2] * b[2]; }

// The direction of a member that leaves a joint.
Vector wayFrom(int joint, int member) {
  Vector way = axesOf(member).x;
  if (MEMEND(member, joint) == 2)
    for (double& each : way) each = -each;
  return way;
}

}  // namespace

int FGTJAD(std::string_view name) {
  return joints.exists() ? DSKEYC(joints.name, CsTrim(name)) : noRecord;
}

std::string FGTJNM(int joint) { return get(joint, joints.name); }

std::array<float, 3> FGTJXY(int joint) {
  std::array<float, 3> place{};
  get(joint, joints.place, place);
  return place;
}

std::vector<std::array<float, 3>> placesOfJoints() {
  std::vector<std::array<float, 3>> places;
  if (!joints.exists()) return {};
  for (const int joint : recordsOf(joints)) places.push_back(FGTJXY(joint));
  return places;
}

FrameBox FGTBOX(const std::vector<std::array<float, 3>>& places) {
  FrameBox box;
  std::array<float, 3> low{}, high{};
  for (const std::array<float, 3>& place : places) {
    for (int k = 0; k < 3; ++k) {
      low[k] = box.empty ? place[k] : std::min(low[k], place[k]);
      high[k] = box.empty ? place[k] : std::max(high[k], place[k]);
    }
    box.empty = false;
  }
  for (int k = 0; k < 3; ++k) box.centre[k] = (low[k] + high[k]) / 2;
  box.halfSize = std::hypot(high[0] - low[0], high[1] - low[1], high[2] - low[2]) / 2;
  return box;
}

int MEMEND(int member, int joint) {
  const std::vector<int> ends = get(member, members.joints);
  return ends[0] == joint ? 1 : ends[1] == joint ? 2 : 0;
}

std::string_view CJMSTA(int member, int joint) {
  const int end = MEMEND(member, joint);
  if (end == 0) return "";
  switch (const int status = get(member, members.roles)[end - 1]) {
    case role::chord:
      return "CHORD";
    case role::none:
      return "NONE";
    case role::pile:
      return "PILE";
    case role::leg:
      return "LEG";
    default:
      return role::isBrace(status) ? "BRACE" : "UNDEF";
  }
}

std::vector<BraceEnd> FGTJBR(int joint) {
  std::vector<BraceEnd> braces;
  const std::vector<int> all = get(joint, joints.members);
  if (all.size() < 2) return braces;
  for (const int member : all) {
    const int end = MEMEND(member, joint);
    if (!role::isBrace(get(member, members.roles)[end - 1])) continue;
    braces.push_back({member, end, get(member, members.chords)[end - 1]});
  }
  return braces;
}

JointChords CJACRC(int joint) {
  JointChords chords;
  const std::vector<BraceEnd> braces = FGTJBR(joint);
  const auto onChord = std::ranges::find_if(
      braces, [&](const BraceEnd& each) { return !isAmong(braces, each.chord); });
  if (onChord != braces.end()) chords.first = onChord->chord;
  for (const int member : get(joint, joints.members)) {
    if (member == chords.first || CJMSTA(member, joint) != "CHORD") continue;
    // Of several that could be the other half of the chord, the straightest is.
    const auto bend = [&](int other) {
      return dot(wayFrom(joint, chords.first), wayFrom(joint, other));
    };
    if (chords.first == noRecord)
      chords.first = member;
    else if (chords.second == noRecord || bend(member) < bend(chords.second))
      chords.second = member;
  }
  if (chords.first != noRecord) chords.position = MEMEND(chords.first, joint) == 2 ? 1 : 0;
  return chords;
}

JointChords chordsBelow(int joint, int brace) {
  const std::vector<BraceEnd> braces = FGTJBR(joint);
  const auto own = std::ranges::find(braces, brace, &BraceEnd::brace);
  if (own == braces.end() || !isAmong(braces, own->chord)) return CJACRC(joint);
  return {.first = own->chord, .position = MEMEND(own->chord, joint) == 2 ? 1.0f : 0.0f};
}

BraceAngles CJBANG(int joint, int brace, int chord) {
  const LocalAxes c = axesOf(chord), own = axesOf(brace);
  const Vector b = wayFrom(joint, brace);
  const auto single = [](double angle) { return static_cast<float>(angle); };
  return {single(std::atan2(dot(c.x, own.y), dot(c.x, own.z))),
          single(std::acos(std::min(1.0, std::abs(dot(b, c.x))))),
          single(std::atan2(dot(b, c.z), dot(b, c.y)))};
}

void FGTROT(float angle, std::array<float, 6>& forces) {
  const float c = std::cos(angle), s = std::sin(angle);
  for (const int k : {1, 4}) {
    const float second = forces[k], third = forces[k + 1];
    forces[k] = second * c + third * s;
    forces[k + 1] = third * c - second * s;
  }
}

std::optional<int> CJMCOM(int member1, int member2) {
  if (member1 <= 0 || member2 <= 0) return {};
  const std::vector<int> a = get(member1, members.joints), b = get(member2, members.joints);
  const bool first = std::ranges::count(b, a[0]) > 0, second = std::ranges::count(b, a[1]) > 0;
  if (first == second) return {};
  return first ? a[0] : a[1];
}

}  // namespace korvelt
