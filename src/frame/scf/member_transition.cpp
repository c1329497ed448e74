#include "frame/scf/member_transition.h"

#include <algorithm>
#include <cmath>

#include "base/refusal.h"
#include "frame/model/members.h"
#include "physics/joints/transition.h"

namespace korvelt {
namespace {

Status leaveGlobalScf(std::string_view why) {
  return refuseAt(Level::Note, why, "Global axial SCF used");
}
Status illegalUse() { return leaveGlobalScf("Illegal use of SCF assignment."); }
Status wrongData() { return leaveGlobalScf("Error in SCF calculations."); }

// The element behind which the section changes, from 0; -1: none. Anywhere on the second element
// its start counts.
int changeAt(const std::vector<MemberElement>& elements, float position, bool& exactly) {
  constexpr float tolerance = 0.001f;
  for (std::size_t k = 0; k + 1 < elements.size(); ++k) {
    exactly = std::abs(position - elements[k].end) < tolerance;
    if (exactly) return static_cast<int>(k);
  }
  return elements.size() > 1 && position > elements[0].end && position < elements[1].end ? 0 : -1;
}

// False when a section is no pipe.
bool readTube(const std::string& name, TubeSection& tube) {
  const StressSection section = sectionNamed(name);
  tube = {section.dimensions[1], section.dimensions[2]};
  return section.type == "GPIPE";
}

}  // namespace

Status SCFBWC(int member, float position, const TransitionRule& rule, double& scf) {
  if (position < 0.0001f || position > 0.9999f) return illegalUse();
  const std::vector<MemberElement> elements = GTELEN(member, true);
  bool exactly = false;
  const int change = changeAt(elements, position, exactly);
  if (change < 0) return wrongData();
  const MemberElement &before = elements[change], &after = elements[change + 1];

  MemberTransition transition{};
  std::string nameBefore = before.section;
  const bool coneBefore = exactly && !before.endSection.empty();
  const bool coneAfter = exactly && !coneBefore && !after.endSection.empty();
  if (coneBefore) nameBefore = before.endSection;
  if (!readTube(nameBefore, transition.before) || !readTube(after.section, transition.after))
    return illegalUse();
  if (coneBefore || coneAfter) {
    const MemberElement& cone = coneBefore ? before : after;
    if (!readTube(coneBefore ? cone.section : cone.endSection, transition.farEnd))
      return illegalUse();
    transition.coneLength = (cone.end - cone.start) * FGTMLN(member);
    transition.coneIsBefore = coneBefore;
    // Just where they meet, the weaker one counts, as in the stresses.
    const float behind = coneBefore ? before.end - position : position - before.end;
    transition.onCone = behind > -1e-4f;
    const double slope = std::abs(transition.before.diameter - transition.farEnd.diameter) / 2;
    if (slope < 1e-6 || transition.coneLength < 1e-6) return illegalUse();
  }

  TransitionScf result;
  if (rule.rule.starts_with("BUTT")) {
    if (!rule.symmetry.starts_with("WITH"))
      result = buttWeldScf(transition, rule.first, rule.second, rule.tolerance);
    else if (slopedButtWeldScf(transition, rule.first, rule.tolerance, result) != Status::Ok)
      return illegalUse();
  } else if (rule.rule.starts_with("CONE")) {
    const ConeSurface surface = rule.symmetry.starts_with("OUT")   ? ConeSurface::Outside
                                : rule.symmetry.starts_with("INS") ? ConeSurface::Inside
                                                                   : ConeSurface::Larger;
    if (coneScf(transition, surface, rule.first, rule.second, result) != Status::Ok)
      return illegalUse();
  } else {
    return wrongData();
  }
  if (!std::isfinite(result.scf) || result.scf <= 0) return wrongData();
  scf = result.scf;
  return Status::Ok;
}

}  // namespace korvelt
