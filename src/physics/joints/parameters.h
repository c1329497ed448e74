// The numbers without dimension that the formulas work with, and their ranges.
#pragma once

#include <optional>
#include <string_view>

#include "numerics/powers.h"
#include "physics/joints/joint.h"

namespace korvelt {

enum class JointType { YT, X, K, KTT, KTK };  // in the order of jointTypeNames

// The type that a share names, if there is such a type.
std::optional<JointType> jointType(std::string_view name);

// The joint as the formulas of a type take it. Those of a K joint know two braces: the analysed one
// and its partner, also where it is the middle one of three.
JointGeometry arrangedFor(JointType type, JointGeometry joint);

// Limits are round numbers. A ratio that lies beside one only because the numbers of a frame have
// single precision is moved there; any other stays as it is.
double intendedRatio(double ratio);

struct BraceRatios {
  double beta = 0;   // diameter of the brace / of the chord
  double tau = 0;    // thickness of the brace / of the chord
  double theta = 0;  // angle to the chord
};

struct ChordRatios {
  double gamma = 0;     // radius / thickness
  double alpha = 0;     // length / radius
  double fixity = 0;    // 0.5 to 1
  bool ringed = false;  // a short chord with rings is not weaker than a long one
};

struct JointRatios {
  ChordRatios chord;
  BraceRatios a, b, c;
  bool central = false;
  double gapAB = 0, gapBC = 0;  // by the diameter of the chord
  double overlap = 0, overlapC = 0;

  explicit JointRatios(const JointGeometry& joint);
  BraceRatios& analysed() { return central ? b : a; }
};

// What a formula may be fed with.
struct RangeCheck {
  bool limit = false;  // move a number that is out of range to the end of it
  bool messages = false;
  bool isOutside = false;  // one was out of range

  void operator()(std::string_view name, double& value, double low, double high,
                  std::string_view reason = {});
};

}  // namespace korvelt
