#include "frame/model/effective_length.h"

#include <algorithm>

#include "frame/model/joints.h"
#include "frame/model/members.h"
#include "frame/model/tables.h"

namespace korvelt {
namespace {

// A thick chord holds a brace better than a thin one.
float heldBy(const MemberTube& chord) {
  const float gamma = 0.5f * chord.diameter / chord.thickness;
  return gamma >= 30 ? 1.0f : std::max(0.7f, 0.55f + 0.015f * gamma);
}

}  // namespace

std::optional<float> BRKEFF(int member) {
  using frame::role::firstBrace;
  const std::vector<int> roles = get(member, frame::members.roles),
                         ends = get(member, frame::members.joints),
                         chords = get(member, frame::members.chords);
  const bool held = std::ranges::count(roles, firstBrace) > 0;
  if (!held) {
    if (std::ranges::any_of(roles, [](int role) { return role < frame::role::chord; })) return {};
    return 1.0f;
  }
  float largest = 0;
  for (int end = 0; end < 2; ++end) {
    if (roles[end] != firstBrace) continue;
    const float place = MEMEND(chords[end], ends[end]) == 2 ? 1.0f : 0.0f;
    largest = std::max(largest, heldBy(CJMDAT(chords[end], place)));
  }
  return largest;
}

}  // namespace korvelt
