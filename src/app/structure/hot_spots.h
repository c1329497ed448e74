// Hot spots of the frame: the places of fatigue points on its joints and members, and what the
// frame tells of them.
//
// A member has check positions, which people know by names: 101-CHORD and 101-BRACE at the joint
// 101, Pos5000 in its middle. At each of them the section has stress points, numbered from 1 to 24;
// those that count for fatigue are its hot spots.
#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "base/status.h"
#include "physics/joints/joint.h"

namespace korvelt {

enum class HotSpotSide { Member, Chord, Brace };  // along a member; at a joint of a brace

struct HotSpot {
  HotSpotSide side = HotSpotSide::Member;
  std::string joint{};     // blank along a member
  std::string member{};    // or the brace
  std::string position{};  // blank at a joint
  int number = 0;
};

// ---- What a person can choose. Failed after a recorded error: there is no such joint or member.

Status IMDMPS(std::string_view member, std::vector<std::string>& positions);
Status IMDBRA(std::string_view joint, std::vector<std::string>& braces);

// The numbers of the hot spots at the place that `place` tells.
Status IMDHOT(const HotSpot& place, std::vector<int>& numbers);

// ---- What a fatigue point takes from the frame. Failed after a recorded error, with nothing set.

struct HotSpotSection {
  std::string geometry{};             // "Tube" or "Plate"
  double width = -1, thickness = -1;  // of the plate; or the outer diameter, and the wall
  ScfTriple stresses{};               // for a unit axial force and unit moments
};
Status IMDPRO(const HotSpot& spot, HotSpotSection& section);

// The stress concentration factors; `geometry` is that of the section.
Status IMDSCF(const HotSpot& spot, std::string_view geometry, ScfTriple& scfs);

struct HotSpotCurve {
  std::string name{};
  double stressUnitFactor = 1;  // from the curve's stress unit to that of the frame
};
Status IMDSNC(const HotSpot& spot, HotSpotCurve& curve);

// The same factor for another curve.
Status stressUnitFactorAt(const HotSpot& spot, std::string_view curve, double& factor);

// Where a hot spot is drawn. Failed without a message when the frame has no such place.
Status IMDHCO(const HotSpot& spot, std::array<float, 3>& place);

// ---- For the other routines of this folder, inside a superelement

struct FoundHotSpot {
  int member = -1;
  int position = 0;         // of the member's check positions, from 1
  float place = 0;          // and where it lies on it
  int joint = -1;           // -1: along the member
  std::string_view side{};  // "Chord" or "Brace" at a joint
};

// Failed after a recorded error of `routine`.
Status findHotSpot(std::string_view routine, const HotSpot& spot, FoundHotSpot& found);

}  // namespace korvelt
