// The equations of Efthymiou for simple tubular joints. A gap counts in chord diameters.
#pragma once

#include "physics/joints/parameters.h"

namespace korvelt::efthymiou {

// Short chords: what their stiff ends leave of the saddle SCFs. 1 for long or ring-stiffened ones.
double shortFixed(double beta, const ChordRatios& chord);       // F1
double shortPinned(double beta, const ChordRatios& chord);      // F2
double shortByFixity(double beta, const ChordRatios& chord);    // one of these two
double shortOutOfPlane(double beta, const ChordRatios& chord);  // F3, of T, Y and X joints
double shortUnbalanced(double beta, const ChordRatios& chord);  // F4, of K and KT joints

// Single terms, without the factor for short chords.
struct Terms {
  const ChordRatios& chord;
  const BraceRatios& brace;

  double chordSaddleY() const;
  double chordCrownY() const;
  double braceSaddleY() const;
  double braceCrownY() const;
  double chordSaddleX() const;
  double chordCrownX() const;
  double braceSaddleX() const;
  double braceCrownX() const;
  double chordInPlane() const;
  double braceInPlane() const;
  double chordOutOfPlaneY() const;
  double chordOutOfPlaneX() const;
  double braceOutOfPlane() const;  // by that of the chord
};

// Balanced axial load of a brace and its partner. The SCF of the chord is at least `leastChord`.
struct BalancedAxial {
  double chord, brace;
};
BalancedAxial balancedAxial(const ChordRatios& chord, const BraceRatios& brace,
                            const BraceRatios& partner, double gap, double overlap,
                            double leastChord = 0);

// What a neighbour at the distance x leaves of the chord's saddle SCF for out-of-plane bending, and
// what its own bending adds there, for the largest beta of the joint.
double carryOver(double neighbourBeta, double gamma, double x);
double addedBending(double largestBeta, double x);

// All eight for the analysed brace.
JointScfs jointY(const ChordRatios& chord, const BraceRatios& brace);
JointScfs jointX(const ChordRatios& chord, const BraceRatios& brace);
JointScfs jointK(const JointRatios& joint);
JointScfs jointOuterKT(const JointRatios& joint);
JointScfs jointCentralKT(const JointRatios& joint);

// From the outer brace A of three to the outer brace C.
double outerGap(const JointRatios& joint);

}  // namespace korvelt::efthymiou
