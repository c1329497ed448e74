// The members of the current superelement and what they are made of. A position on a member is
// relative: 0 at its first joint, 1 at its second.
#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "base/status.h"
#include "physics/sections/section.h"

namespace korvelt {

// The member with this name; noRecord when there is none, or no frame.
int FGTMAD(std::string_view name);

struct MemberNames {
  std::string member, joint1, joint2;
};
MemberNames FGTMJN(int member);

// Eccentricities of both ends, from the joint to the end; 0 unless the frame uses them.
using MemberEccentricities = std::array<std::array<float, 3>, 2>;
MemberEccentricities FGTMEC(int member);

// From end 1 to end 2, and how long that is.
std::array<float, 3> wayAlong(int member);
float FGTMLN(int member);

// The fatigue check positions: where they are, and their texts.
std::vector<float> FGTPVL(int member);
std::vector<std::string> FGTPTX(int member);

// The check position that is nearest, from 1; 0 when there is none.
int CHKPOS(int member, float position);

struct MemberElement {
  int number = 0;                       // internal, in the results file
  std::string section{}, endSection{};  // the second one only when it is tapered
  float start = 0, end = 0;             // relative, on the member
};

// Consecutive segments of one element count as one element, unless `segments` are wanted.
std::vector<MemberElement> GTELEN(int member, bool segments = false);

// A section by its name, which must exist.
StressSection sectionNamed(std::string_view name);

// The section at a position; between its ends a tapered element has dimensions in proportion.
StressSection sectionAt(int member, float position);
std::string FGTMCV(int member, float position);  // its type
bool isTube(int member, float position);

// Fails, with the reason, when the section there cannot be: without a wall, or with properties that
// are far from those of its dimensions.
Status checkSection(int member, float position);
std::array<int, 24> FGTMIM(int member, float position);  // its fatigue flags

// Dimensions or properties of the section, or material values.
enum class MemberData { Dimensions, Properties, Material };
std::array<float, 20> FGTMRM(MemberData which, int member, float position);

struct MemberTube {
  float diameter = 0, thickness = 0;
};
MemberTube CJMDAT(int member, float position);

// The stress at a hot spot for a unit axial force and unit moments. Fails for a section without
// such factors.
Status FGTSPR(int member, float position, int hotspot, StressFactors& factors);

}  // namespace korvelt
