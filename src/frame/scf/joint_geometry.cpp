#include "frame/scf/joint_geometry.h"

#include <algorithm>

#include "base/messages.h"
#include "frame/model/members.h"
#include "frame/model/settings.h"
#include "frame/model/tables.h"
#include "frame/scf/brace_gap.h"

namespace korvelt {
namespace {

JointTube tubeOf(const ClassifiedBrace* brace) {
  if (!brace) return {};
  const MemberTube tube = CJMDAT(brace->place.brace, brace->place.position());
  return {tube.diameter, tube.thickness, brace->angles.theta};
}

// From one brace to another: computed, or as the frame gives it for the first one.
BraceGap gapBetween(int joint, const ClassifiedBrace& from, const ClassifiedBrace& to) {
  constexpr float computed = 2;
  const auto gapsOf = [](const ClassifiedBrace& brace) {
    return CJBGAP(brace.place.brace, brace.place.end).gaps;
  };
  const auto given = gapsOf(from);
  constexpr float worst = 1;  // when the frame doesn't tell how they overlap
  BraceGap gap{.gap = given[0], .overlap = given[6] > 0 ? given[6] : worst};
  if (given[5] >= computed) {
    const auto found = CJBGCP(from.place.brace, to.place.brace, CJACRC(joint).first, joint);
    gap = found.value_or(BraceGap{});
    // The way back fails, too, when it is computed: one of them is told.
    const bool isTold = from.place.brace < to.place.brace || gapsOf(to)[5] < computed;
    if (!found && isTold) {
      line("Braces", FGTMJN(from.place.brace).member, "and", FGTMJN(to.place.brace).member,
           "at joint", FGTJNM(joint), "have no gap that can be computed");
      line("0 is used");
      MSGUSE(Level::Warning);
    }
  }
  if (gap.gap >= 0 && frameInteger(frame::controlsGap) != 0)
    gap.gap = std::max(gap.gap, static_cast<float>(frameReal(frame::smallestGap)));
  return gap;
}

}  // namespace

JointGeometry jointGeometry(int joint, const JointClasses& classes) {
  const ClassifiedBrace& analysed = *classes.find(BraceCode::Analysed);
  const JointChords chords = chordsBelow(joint, analysed.place.brace);
  const MemberTube chord = CJMDAT(chords.first, chords.position);
  const ChordEnds ends = CJCLEN(chords.first);

  JointGeometry geometry{.diameter = chord.diameter,
                         .thickness = chord.thickness,
                         .length = ends.length,
                         .fixity = ends.fixity};
  if (chords.second != noRecord) geometry.length += FGTMLN(chords.second);
  const float given =
      get(analysed.place.brace, frame::members.chordLengths)[analysed.place.end - 1];
  if (given > 0) geometry.length = given;

  const ClassifiedBrace* a = &analysed;
  const bool isAlone = classes.shares.size() == 1 && classes.shares[0].type == "YT";
  const ClassifiedBrace* b = isAlone ? nullptr : classes.find(BraceCode::Second);
  const ClassifiedBrace* c = isAlone ? nullptr : classes.find(BraceCode::Third);
  geometry.central = std::ranges::count(classes.shares, std::string("KTT"), &JointShare::type) > 0;
  if (geometry.central) std::swap(a, b);
  geometry.a = tubeOf(a);
  geometry.b = tubeOf(b);
  geometry.c = tubeOf(c);
  if (a && b) {
    const BraceGap there = gapBetween(joint, *a, *b), back = gapBetween(joint, *b, *a);
    geometry.gapAB = there.gap;
    geometry.gapBA = back.gap;
    geometry.overlap = geometry.central ? back.overlap : there.overlap;
  }
  if (b && c) {
    const BraceGap there = gapBetween(joint, *b, *c);
    geometry.gapBC = there.gap;
    geometry.gapCB = gapBetween(joint, *c, *b).gap;
    geometry.overlapC = geometry.central ? there.overlap : gapBetween(joint, *a, *c).overlap;
  }
  return geometry;
}

}  // namespace korvelt
