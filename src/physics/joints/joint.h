// Stress concentration factors (SCFs) of a brace that is welded to a chord in a tubular joint, by
// published parametric formulas. The brace in question is the analysed one. Only ratios of lengths
// matter; angles are in radians.
#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "base/status.h"

namespace korvelt {

struct JointTube {
  double diameter = 0, thickness = 0;
  double angle = 0;  // to the chord, up to 90 degrees
};

struct JointGeometry {
  double diameter = 0, thickness = 0;  // of the chord
  double length = 0;                   // of the chord
  double fixity = 0.7;                 // of the chord's ends: 0.5 fixed to 1 pinned

  // The analysed brace is A, and B its partner; of three braces on one side, B is in the middle.
  // Only where `central` is set, the analysed brace is B.
  JointTube a{}, b{}, c{};
  bool central = false;

  // From one brace towards another along the chord; negative: they overlap.
  double gapAB = 0, gapBA = 0, gapBC = 0, gapCB = 0;
  // Where the analysed brace overlaps its neighbour (B for A, A for B) or C: 0.5 if it ends on that
  // one, 1 if it runs through.
  double overlap = 0, overlapC = 0;

  const JointTube& analysed() const { return central ? b : a; }
};

// How much of the analysed brace's load the joint carries in one way: alone ("YT"), against a brace
// opposite ("X") or against a partner ("K"); with three braces as the middle one ("KTT") or as an
// outer one ("KTK").
inline constexpr std::string_view jointTypeNames[] = {"YT", "X", "K", "KTT", "KTK"};
struct JointShare {
  std::string type;
  double percent = 100;
};

struct SideScfs {  // at the crown and the saddle for axial load; for bending at the worse of them
  double crown = 0, saddle = 0, inPlane = 0, outOfPlane = 0;
};

struct JointScfs {
  SideScfs chord, brace;
};

struct ScfTriple {
  double axial = 0, inPlane = 0, outOfPlane = 0;
};

// A ring inside the chord: a web and a flange.
struct JointRing {
  double webThickness = 0, webHeight = 0, flangeThickness = 0, flangeWidth = 0;
};

struct JointRings {
  std::vector<JointRing> rings{};
  double separation = 0;  // below -1: minus the percentage of the brace's footprint that they cover
};

// The other braces at the joint, with their loads; for the influence method.
struct JointNeighbour {
  enum class Place { Partner, SecondPartner, Opposite, OtherPlane };
  Place place = Place::Partner;
  double angle = 0;    // to the chord
  double azimuth = 0;  // around the chord, from the analysed brace
  double axial = 0, outOfPlane = 0;
};

struct JointLoads {
  double axial = 0, outOfPlane = 0;  // of the analysed brace
  std::vector<JointNeighbour> neighbours{};
  double largestOpposite = 0;  // diameter of a brace opposite, by that of the chord; 0: none
};

struct ScfOptions {
  // Whether numbers outside a formula's range are moved into it: no (0), yes (1), or the larger SCF
  // of either way (any other).
  int limits = 0;
  bool messages = false;  // on such numbers
  JointScfs minimum{};

  bool limitRingedChord = false, limitRings = false;  // the same for the formulas for rings
  bool unstiffenedSaddle = false;                     // rings don't help the saddle of a wide brace
  bool largerOfSaddleAndCrown = false;                // counts for both, with rings

  const JointLoads* influence = nullptr;  // SCFEFT: by the influence method, with these loads
};

// The SCFs by the formulas of Efthymiou and of Lloyd's Register.
JointScfs SCFEFT(const JointGeometry& joint, const std::vector<JointShare>& shares,
                 const JointRings& rings, const ScfOptions& options);
JointScfs SCFLLR(const JointGeometry& joint, const std::vector<JointShare>& shares,
                 const JointRings& rings, const ScfOptions& options);

enum class JointSide { Chord, Brace, Both };

struct KuangOptions {
  int limits = 0;  // as above, but 2 is also no
  bool messages = false;
  ScfTriple minimum{};        // 0: 2.5
  double marshallFactor = 1;  // the least reduction of brace SCFs
};

// The SCFs of one side by the formulas of Kuang, and for X joints of Wordsworth. `rule` is the one
// that the user chose: another one than that of the joint type gets a warning.
ScfTriple SCFKUW(const JointGeometry& joint, const std::vector<JointShare>& shares, JointSide side,
                 std::string_view rule, const KuangOptions& options);

// Finds the shares in which the joint carries the load of the analysed brace, from the forces of
// all braces across the chord: of this one, its partners, and the sum of those opposite. `shares`
// names the types that are possible, "YT" among them. Fails, with a message line, without
// "YT".
Status JBALAN(double analysed, double partner, double secondPartner, double opposite,
              std::vector<JointShare>& shares);

// Where two overlapping braces meet.
struct BraceOverlap {
  double freeLength = 0;   // of the first brace's weld to the chord
  double fullLength = 0;   // of that weld, if there were no overlap
  double commonWidth = 0;  // height of the overlap
  bool nearlyParallel = false;
};

// For the diameters, the angles to the chord and the gap, which is negative. Fails, without a
// message, when one brace covers the other or they are parallel.
Status BROVLP(double diameter1, double diameter2, double angle1, double angle2, double gap,
              BraceOverlap& overlap);

// For each of the 24 hot spots around a brace the number of the one whose SCFs it has, or 0 for its
// own. All have their own, with a warning shown, for an unknown symmetry and for one that this
// section type has not.
std::array<int, 24> SCFMIR(std::string_view sectionType, std::string_view symmetry);

// The minimum of each SCF, from that for axial load and bending. All below 1.01 mean 1.
JointScfs minimumScfs(const ScfTriple& minimum);

}  // namespace korvelt
