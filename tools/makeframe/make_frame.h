// Makes the model and the results file of a frame from a text that tells all of it, forces
// included: nothing is solved. For tests and examples.
#pragma once

#include <string>
#include <string_view>

#include "makeframe/frame_text.h"

namespace makeframe {

// Writes NAME.MOD and NAME.ZUN; a text without joints gives only the second. Returns what is wrong,
// and leaves no file then; an empty text when all is well.
std::string makeFrame(std::string_view text, const std::string& name);

// What makeFrame consists of.

// One case per wave direction and frequency, numbered from 1 in this order.
std::vector<double> directionsOf(const FrameText& frame);  // degrees, ascending

// Where a member begins and ends: beside its joints if it has offsets.
std::array<std::array<float, 3>, 2> endsOf(const FrameText& frame, const MemberText& member);

// Unit vectors along the member, and across it: unless the text tells another way, z is the upward
// one, or towards x on a member that stands upright.
struct MemberAxes {
  std::array<double, 3> x = {}, y = {}, z = {};
  double length = 0;
  std::array<float, 3> up = {};  // what fixes z
};
MemberAxes axesOf(const FrameText& frame, const MemberText& member);

std::string resultsOf(const FrameText& frame);

// Fills the tables of a new model in the current directory, and those of the superelement in
// directory 2 of the same unit. Returns what is wrong.
std::string fillModel(const FrameText& frame, const std::string& resultsFile);

}  // namespace makeframe
