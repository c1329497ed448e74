#include <algorithm>

#include "base/messages.h"
#include "physics/joints/joint.h"

namespace korvelt {

namespace {

// Hot spots count from 1; 1 and 13 are saddles, 7 and 19 crowns. The mirror images of the second
// half or the last three quarters.
int acrossCrowns(int spot) { return spot > 18 ? spot : spot > 13 ? 38 - spot : 14 - spot; }
int acrossBoth(int spot) {
  const int upper = spot > 13 ? 26 - spot : spot;
  return upper > 7 ? 14 - upper : upper;
}

bool isOneOf(std::string_view text, std::initializer_list<std::string_view> list) {
  return std::find(list.begin(), list.end(), text) != list.end();
}

}  // namespace

std::array<int, 24> SCFMIR(std::string_view sectionType, std::string_view symmetry) {
  std::array<int, 24> mirror{};
  if (symmetry == "NON-SYMMETRIC") return mirror;
  if (isOneOf(symmetry, {"UNIFORM", "WITH-SLOPE", "MANUAL", "OUTSIDE", "INSIDE", "MAXIMUM"})) {
    std::fill(mirror.begin() + 1, mirror.end(), 1);
    return mirror;
  }
  const bool twice = isOneOf(symmetry, {"BI-SYMMETRIC", "CROWN-SADDLE"});
  if (!twice && symmetry != "SYMMETRIC") {
    fill("Cannot mirror $$$$$$$$$$$$$$$$$ (unknown option)", symmetry);
    MSGUSE(Level::Warning);
    return mirror;
  }
  if (sectionType != "GPIPE") {
    fill("Cannot mirror $$$$$$$$$$$$$$$$$ for $$$$$$$$ section ", symmetry, sectionType);
    MSGUSE(Level::Warning);
    return mirror;
  }
  for (int spot = 8; spot <= 24; ++spot) {
    const int source = twice ? acrossBoth(spot) : acrossCrowns(spot);
    mirror[spot - 1] = source == spot ? 0 : source;
  }
  return mirror;
}

}  // namespace korvelt
