#include "frame/scf/load_path.h"

#include <algorithm>
#include <cmath>

#include "base/messages.h"
#include "database/records.h"
#include "frame/elements/member_forces.h"
#include "frame/model/members.h"
#include "frame/model/result_cases.h"
#include "frame/model/settings.h"

namespace korvelt {
namespace {

double firstPhase() { return frameReals(frame::phaseAngles).front(); }

struct BraceLoad {
  double axial = 0, outOfPlane = 0;
};

// The part of the axial forces across the chord, in the plane of the analysed brace.
double acrossChord(const ClassifiedBrace& brace, const BraceLoad& load, double ownAzimuth) {
  return load.axial * std::sin(brace.angles.theta) * std::cos(brace.angles.phi - ownAzimuth);
}

Status findShares(const std::vector<BraceLoad>& loads, JointClasses& classes) {
  std::array<double, 5> across{};  // by BraceCode
  const double azimuth = classes.find(BraceCode::Analysed)->angles.phi;
  for (std::size_t k = 0; k < loads.size(); ++k) {
    const ClassifiedBrace& brace = classes.braces[k];
    across[static_cast<int>(brace.code)] += acrossChord(brace, loads[k], azimuth);
  }
  return JBALAN(across[1], across[2], across[3], across[4], classes.shares);
}

// The sign tells whether a neighbour's out-of-plane moment balances that of the analysed brace.
double signedMoment(const ClassifiedBrace& brace, double moment, const ClassifiedBrace& own,
                    double ownMoment) {
  const double product = moment * ownMoment;
  const bool sameEnd = brace.place.end == own.place.end;
  const double size = std::abs(moment);
  switch (brace.code) {
    case BraceCode::Second:
    case BraceCode::Third:
      return (sameEnd ? product > 0 : product < 0) ? size : -size;
    case BraceCode::Far:
      return (sameEnd ? product < 0 : product > 0) ? size : -size;
    default:
      return moment;
  }
}

JointNeighbour::Place placeOf(BraceCode code) {
  switch (code) {
    case BraceCode::Second:
      return JointNeighbour::Place::Partner;
    case BraceCode::Third:
      return JointNeighbour::Place::SecondPartner;
    case BraceCode::Far:
      return JointNeighbour::Place::Opposite;
    default:
      return JointNeighbour::Place::OtherPlane;
  }
}

JointLoads influences(int joint, const std::vector<BraceLoad>& loads, const JointClasses& classes,
                      bool allPlanes) {
  const ClassifiedBrace& own = *classes.find(BraceCode::Analysed);
  const BraceLoad& ownLoad = loads[&own - classes.braces.data()];
  JointLoads result{.axial = ownLoad.axial, .outOfPlane = std::abs(ownLoad.outOfPlane)};
  const JointChords chords = CJACRC(joint);
  const double chordDiameter = CJMDAT(chords.first, chords.position).diameter;
  for (std::size_t k = 0; k < loads.size(); ++k) {
    const ClassifiedBrace& brace = classes.braces[k];
    if (&brace == &own || (brace.code == BraceCode::Elsewhere && !allPlanes)) continue;
    result.neighbours.push_back(
        {placeOf(brace.code), brace.angles.theta, brace.angles.phi - own.angles.phi, loads[k].axial,
         signedMoment(brace, loads[k].outOfPlane, own, ownLoad.outOfPlane)});
    if (brace.code != BraceCode::Far || chordDiameter <= 0) continue;
    const MemberTube tube = CJMDAT(brace.place.brace, brace.place.end == 1 ? 0.0f : 1.0f);
    result.largestOpposite = std::max(result.largestOpposite, tube.diameter / chordDiameter);
  }
  return result;
}

}  // namespace

int governingCase(const BraceEnd& brace) {
  const MemberPlace place = LBMPOS(brace.brace, brace.end == 1 ? 0.0f : 1.0f);
  int governing = noRecord;
  float largest = -1;
  for (const int each : resultCasesOfFrame()) {
    MemberForces forces;
    if (LBGRES(place, each, forces) != Status::Ok) {
      MSGCLR();  // other cases may have some
      continue;
    }
    const float axial = std::abs(LBFPHA(forces, firstPhase())[0]);
    if (axial > largest) {
      largest = axial;
      governing = each;
    }
  }
  return governing;
}

Status JLDCLS(int joint, int resultCase, InfluenceMethod influence, JointClasses& classes,
              JointLoads& loads) {
  std::vector<int> members;
  for (const ClassifiedBrace& each : classes.braces) members.push_back(each.place.brace);
  std::vector<MemberForces> forces;
  if (JNTFRC(joint, resultCase, members, forces) != Status::Ok) return Status::Failed;

  std::vector<BraceLoad> braceLoads;
  for (std::size_t k = 0; k < forces.size(); ++k) {
    SectionForces each = LBFPHA(forces[k], firstPhase());
    FGTROT(classes.braces[k].angles.psi, each);
    braceLoads.push_back({each[0], each[5]});
  }
  // The influence method takes the load path into account by itself.
  if (influence == InfluenceMethod::None && classes.byLoadPath && classes.shares.size() > 1 &&
      findShares(braceLoads, classes) != Status::Ok)
    return Status::Failed;
  loads = influences(joint, braceLoads, classes, influence == InfluenceMethod::AllPlanes);
  return Status::Ok;
}

}  // namespace korvelt
