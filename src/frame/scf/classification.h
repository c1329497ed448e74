// In which way a joint carries the load of a brace.
#pragma once

#include <string>
#include <vector>

#include "frame/model/joints.h"
#include "physics/joints/joint.h"

namespace korvelt {

// What a brace at the joint is for the analysed one. Near braces lie on its side of the chord, far
// ones opposite, both in its plane.
enum class BraceCode { Elsewhere, Analysed, Second, Third, Far };

struct ClassifiedBrace {
  BraceEnd place;
  BraceAngles angles;
  BraceCode code = BraceCode::Elsewhere;
};

struct JointClasses {
  std::vector<ClassifiedBrace> braces;  // all at the joint
  std::vector<JointShare> shares;       // by the load path they are still to be found
  bool byLoadPath = false;

  // The brace with this code; nullptr when there is none.
  const ClassifiedBrace* find(BraceCode code) const;
};

// How the frame defines the joint of a brace end (1 or 2): its definition, the types given by hand,
// and its 7 gap values.
struct JointDefinition {
  std::string text;
  std::vector<JointShare> shares;
  std::array<float, 7> gaps{};
};
JointDefinition CJBGAP(int brace, int end);

// Classifies a brace at a joint. Braces lie in one plane when their angles around the chord differ
// by less than `tolerance`.
JointClasses JCLASS(int joint, int brace, float tolerance);

// Length and end fixity of a chord member.
struct ChordEnds {
  float length = 0, fixity = 0;
};
ChordEnds CJCLEN(int chord);

}  // namespace korvelt
