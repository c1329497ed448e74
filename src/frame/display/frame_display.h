// The frame in a 3-D display, which must have been begun (drawing/session.h), and what a person
// points at in it. The routines that draw return false when there was nothing.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "frame/model/joints.h"

namespace korvelt {

struct FrameLabels {
  bool joints = false, members = false;
  bool roles = false;  // a C where a member is a chord, a B where it is a brace
};

// The members of the current selection, as lines or as solids that cover each other. A larger
// resolution gives solids more faces.
struct MemberLook {
  bool solid = false;
  double resolution = 1;
};
[[nodiscard]] bool DSPMSL(const MemberLook& look, const FrameLabels& labels);

// The joints of the current selection, with the beginnings of the members that meet there.
[[nodiscard]] bool DSPJSL(const FrameLabels& labels);

// The elements of the current superelement of the results file, with their numbers. The members and
// joints that were made of them can be picked.
[[nodiscard]] bool DSPSEL(const FrameLabels& labels);

// Of the results file, in space.
std::vector<std::array<float, 3>> placesOfNodes();

// What a person has pointed at last: the name of a joint or a member; blank for nothing of this
// kind.
std::string pickedJoint();
std::string pickedMember();

}  // namespace korvelt
