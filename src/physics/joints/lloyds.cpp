#include "physics/joints/lloyds.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "physics/joints/efthymiou.h"

namespace korvelt::lloyds {

namespace {

using std::cos;
using std::exp;
using std::pow;
using std::sin;

// The order of the eight SCFs in this file.
enum Place {
  chordSaddle,
  chordCrown,
  braceSaddle,
  braceCrown,
  chordOutOfPlane,
  braceOutOfPlane,
  chordInPlane,
  braceInPlane
};
using Eight = std::array<double, 8>;

// A brace as wide as the chord meets it before its full width.
double effectiveBeta(const BraceRatios& brace, double gamma) {
  return brace.beta <= 0.9999 ? brace.beta
                              : 1 - brace.tau / gamma * pow(sin(std::numbers::pi / 9), 0.65);
}

Eight aloneScfs(const BraceRatios& brace, double gamma) {
  const auto [beta, tau, theta] = brace;
  const double e = effectiveBeta(brace, gamma), s = sin(theta);
  return {pow(gamma, 1.2) * tau * e * (2.12 - 2 * e) * s * s,
          pow(gamma, 0.2) * tau * (3.5 - 2.4 * beta) * pow(s, 0.3),
          1 + (0.76 - 0.7 * e) * pow(tau, 0.6) * pow(gamma, 1.3) * e * pow(s, 2.2),
          2.6 * pow(beta, 0.65) * pow(gamma, 0.3 - 0.5 * beta),
          tau * gamma * e * (1.4 - pow(e, 5)) * pow(s, 1.7),
          1 + pow(tau, 0.6) * pow(gamma, 1.3) * e * (0.27 - 0.2 * pow(e, 5)) * pow(s, 1.7),
          1.22 * pow(tau, 0.8) * beta * pow(gamma, 1 - 0.68 * beta) * pow(s, 1 - cube(beta)),
          1 + pow(tau, 0.2) * gamma * beta * (0.26 - 0.21 * beta) * pow(s, 1.5)};
}

// How much of the SCFs of `other` its load adds at `brace`.
Eight influence(const BraceRatios& brace, const BraceRatios& other, double gamma, double gap) {
  const auto [beta, tau, theta] = brace;
  const double e = effectiveBeta(brace, gamma), otherE = effectiveBeta(other, gamma);
  const double s = sin(theta), r = s / sin(other.theta);
  const double x = 1 + gap * s / e, x0 = 1 + gap * s / beta;
  const bool steeper = other.theta > theta;
  return {e * (2.13 - 2 * e) * pow(gamma, 0.2) * s * pow(r, steeper ? 5 : 1) * exp(-0.3 * x),
          (20 - 8 * square(1 + beta)) * exp(-3 * x0),
          e * (2 - 1.8 * e) * pow(gamma, 0.2) * (std::min(e, otherE) / std::max(e, otherE)) *
              pow(r, steeper ? 4 : 2) * exp(-0.5 * x),
          -1.5 * beta * exp(-x0),
          0.6 * gamma * r * exp(-3 * x),
          0.14 * beta * pow(gamma, 1.5) * r * exp(-3 * x),
          1.5 / (tau * tau) * exp(-3 * x0),
          (40 * square(beta - 0.75) - 2.5) * exp(-3 * x0)};
}

// What a neighbour makes of the SCFs of `brace`, loaded or not.
struct Neighbour {
  double saddle, crown;
};
Neighbour nextTo(const BraceRatios& brace, const BraceRatios& other, double gamma, double gap) {
  const double e = effectiveBeta(brace, gamma), otherE = effectiveBeta(other, gamma);
  const double s = sin(brace.theta);
  const double x = 1 + gap * s / e, x0 = 1 + gap * s / brace.beta;
  return {1 - 0.4 * exp(-30 * x * x * square(e / otherE) * s / gamma),
          1 + exp(-2 * x0 * x0 / std::sqrt(gamma) / square(sin(other.theta)))};
}

// The chord bends under a brace that nothing balances.
double chordBending(const BraceRatios& brace, const ChordRatios& chord) {
  const auto [beta, tau, theta] = brace;
  const double moment = chord.fixity * tau * (beta - tau / (2 * chord.gamma)) *
                        (chord.alpha / 2 - beta / sin(theta)) * sin(theta) /
                        (1 - 3 / (2 * chord.gamma));
  return moment *
         (1.05 + 30 * pow(tau, 1.5) * (1.2 - beta) * (pow(cos(theta), 4) + 0.15) / chord.gamma);
}

// The factors for short chords, on saddle SCFs: those of Efthymiou, but with or without rings, and
// with another limit between fixed and pinned ends.
struct ShortChord {
  double axial, outOfPlane;
};
ShortChord shortChord(const BraceRatios& brace, ChordRatios chord) {
  chord.ringed = false;
  const double e = effectiveBeta(brace, chord.gamma);
  return {chord.fixity < 0.7 ? efthymiou::shortFixed(e, chord) : efthymiou::shortPinned(e, chord),
          efthymiou::shortOutOfPlane(e, chord)};
}

// The result, with the factors that make the formulas safe for design.
JointScfs designed(const Eight& scfs, const Eight& factors, const ShortChord& shortness) {
  const auto at = [&](Place place) { return scfs[place] * factors[place]; };
  return {{at(chordCrown), at(chordSaddle) * shortness.axial, at(chordInPlane),
           at(chordOutOfPlane) * shortness.outOfPlane},
          {at(braceCrown), at(braceSaddle) * shortness.axial, at(braceInPlane),
           at(braceOutOfPlane) * shortness.outOfPlane}};
}

constexpr Eight aloneFactors{1.18, 1.13, 1.2, 1.23, 1.17, 1.18, 1.15, 1.17};
constexpr Eight balancedFactors{1.22, 1.25, 1.12, 1.26, 1.14, 1.21, 1.15, 1.16};

// The SCFs of a brace between its neighbours, each loaded alone.
Eight nextToOthers(const BraceRatios& brace, double gamma, Neighbour near) {
  Eight scfs = aloneScfs(brace, gamma);
  for (const Place place : {chordSaddle, braceSaddle, chordOutOfPlane, braceOutOfPlane})
    scfs[place] *= near.saddle;
  for (const Place place : {chordCrown, braceCrown}) scfs[place] *= near.crown;
  return scfs;
}

JointScfs loadedAlone(const BraceRatios& brace, const ChordRatios& chord, Neighbour near) {
  JointScfs result =
      designed(nextToOthers(brace, chord.gamma, near), aloneFactors, shortChord(brace, chord));
  result.chord.crown += chordBending(brace, chord);
  return result;
}

// What the load of another brace makes of `own`: axial loads balance each other, moments add up.
Eight withLoadOf(const Eight& other, const Eight& influence, const Eight& own) {
  Eight scfs = own;
  for (const Place place : {chordSaddle, chordCrown, braceSaddle, braceCrown})
    scfs[place] -= other[place] * influence[place];
  for (const Place place : {chordOutOfPlane, braceOutOfPlane, chordInPlane, braceInPlane})
    scfs[place] += other[place] * influence[place];
  return scfs;
}

// How three braces stand to each other.
struct ThreeBraces {
  Neighbour ab, ac, ba, bc, ca, cb;  // what the second one makes of the first
  double gapAC;

  explicit ThreeBraces(const JointRatios& j) : gapAC(j.gapAB + j.gapBC + j.b.beta) {
    const double gamma = j.chord.gamma;
    ab = nextTo(j.a, j.b, gamma, j.gapAB), ba = nextTo(j.b, j.a, gamma, j.gapAB);
    bc = nextTo(j.b, j.c, gamma, j.gapBC), cb = nextTo(j.c, j.b, gamma, j.gapBC);
    ac = nextTo(j.a, j.c, gamma, gapAC), ca = nextTo(j.c, j.a, gamma, gapAC);
  }
};

Neighbour both(Neighbour one, Neighbour other) {
  return {one.saddle * other.saddle, std::max(one.crown, other.crown)};
}

}  // namespace

JointScfs jointK(const JointRatios& joint, Loaded loaded) {
  const auto& [chord, a, b, c, central, gap, gapBC, overlap, overlapC] = joint;
  const Neighbour ab = nextTo(a, b, chord.gamma, gap);
  if (loaded == Loaded::Alone) return loadedAlone(a, chord, ab);
  const Eight own = nextToOthers(a, chord.gamma, ab);
  const Eight other = nextToOthers(b, chord.gamma, nextTo(b, a, chord.gamma, gap));
  return designed(withLoadOf(other, influence(a, b, chord.gamma, gap), own), balancedFactors,
                  shortChord(a, chord));
}

JointScfs jointOuterKT(const JointRatios& joint, Loaded loaded) {
  const auto& [chord, a, b, c, central, gapAB, gapBC, overlap, overlapC] = joint;
  const double gamma = chord.gamma;
  const ThreeBraces three(joint);
  // At the crown only the next brace counts.
  const Neighbour nextToA{three.ab.saddle * three.ac.saddle, three.ab.crown};
  const Neighbour nextToC{three.cb.saddle * three.ca.saddle, three.cb.crown};
  if (loaded == Loaded::Alone) return loadedAlone(a, chord, nextToA);
  // The other outer brace balances this one; that in the middle adds bending out of the plane.
  Eight scfs = withLoadOf(nextToOthers(c, gamma, nextToC), influence(a, c, gamma, three.gapAC),
                          nextToOthers(a, gamma, nextToA));
  const Eight middle = nextToOthers(b, gamma, both(three.ba, three.bc));
  const Eight ofMiddle = influence(a, b, gamma, gapAB);
  for (const Place place : {chordOutOfPlane, braceOutOfPlane})
    scfs[place] += middle[place] * ofMiddle[place];
  return designed(scfs, balancedFactors, shortChord(a, chord));
}

JointScfs jointCentralKT(const JointRatios& joint, Loaded loaded) {
  const auto& [chord, a, b, c, central, gapAB, gapBC, overlap, overlapC] = joint;
  const double gamma = chord.gamma;
  const ThreeBraces three(joint);
  const Neighbour nextToB = both(three.ba, three.bc);
  if (loaded == Loaded::Alone) return loadedAlone(b, chord, nextToB);
  const Eight own = nextToOthers(b, gamma, nextToB);
  const Eight withA = withLoadOf(nextToOthers(a, gamma, both(three.ab, three.ac)),
                                 influence(b, a, gamma, gapAB), own);
  const Eight withC = withLoadOf(nextToOthers(c, gamma, both(three.cb, three.ca)),
                                 influence(b, c, gamma, gapBC), own);
  // The worse of the outer braces balances this one; bending out of the plane comes from both.
  Eight scfs;
  for (std::size_t i = 0; i < scfs.size(); ++i) scfs[i] = std::max(withA[i], withC[i]);
  for (const Place place : {chordOutOfPlane, braceOutOfPlane})
    scfs[place] = withA[place] + withC[place] - own[place];
  return designed(scfs, balancedFactors, shortChord(b, chord));
}

}  // namespace korvelt::lloyds
