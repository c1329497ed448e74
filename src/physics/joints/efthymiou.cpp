#include "physics/joints/efthymiou.h"

#include <algorithm>
#include <cmath>

namespace korvelt::efthymiou {

namespace {

using std::atan;
using std::exp;
using std::pow;
using std::sin;
using std::sqrt;

bool isLong(const ChordRatios& chord) { return chord.ringed || chord.alpha >= 12; }

SideScfs bending(double inPlane, double outOfPlane) { return {0, 0, inPlane, outOfPlane}; }

JointScfs withAxial(JointScfs scfs, const BalancedAxial& axial) {
  scfs.chord.crown = scfs.chord.saddle = axial.chord;
  scfs.brace.crown = scfs.brace.saddle = axial.brace;
  return scfs;
}

// In-plane bending, and out-of-plane bending from that of the chord.
JointScfs bendingScfs(const Terms& terms, double chordOutOfPlane) {
  return {bending(terms.chordInPlane(), chordOutOfPlane),
          bending(terms.braceInPlane(), terms.braceOutOfPlane() * chordOutOfPlane)};
}

// All SCFs of a brace that has the joint to itself. A short chord helps its saddles.
struct AxialScfs {
  double crown, saddle;
};
JointScfs withoutPartner(const Terms& terms, const SideScfs& chord, const AxialScfs& brace) {
  const double beta = terms.brace.beta;
  JointScfs scfs = bendingScfs(terms, chord.outOfPlane * shortOutOfPlane(beta, terms.chord));
  const double factor = shortByFixity(beta, terms.chord);
  scfs.chord.crown = chord.crown;
  scfs.chord.saddle = chord.saddle * factor;
  scfs.brace.crown = brace.crown;
  scfs.brace.saddle = brace.saddle * factor;
  return scfs;
}

}  // namespace

double shortFixed(double beta, const ChordRatios& chord) {
  if (isLong(chord)) return 1;
  return 1 - (0.83 * beta - 0.56 * beta * beta - 0.02) * pow(chord.gamma, 0.23) *
                 exp(-0.21 * pow(chord.gamma, -1.16) * pow(chord.alpha, 2.5));
}

double shortPinned(double beta, const ChordRatios& chord) {
  if (isLong(chord)) return 1;
  return 1 - (1.43 * beta - 0.97 * beta * beta - 0.03) * pow(chord.gamma, 0.04) *
                 exp(-0.71 * pow(chord.gamma, -1.38) * pow(chord.alpha, 2.5));
}

double shortByFixity(double beta, const ChordRatios& chord) {
  return chord.fixity >= 0.8 ? shortPinned(beta, chord) : shortFixed(beta, chord);
}

double shortOutOfPlane(double beta, const ChordRatios& chord) {
  if (isLong(chord)) return 1;
  return 1 - 0.55 * pow(beta, 1.8) * pow(chord.gamma, 0.16) *
                 exp(-0.49 * pow(chord.gamma, -0.89) * pow(chord.alpha, 1.8));
}

double shortUnbalanced(double beta, const ChordRatios& chord) {
  if (isLong(chord)) return 1;
  return 1 - 1.07 * pow(beta, 1.88) * exp(-0.16 * pow(chord.gamma, -1.06) * pow(chord.alpha, 2.4));
}

double Terms::chordSaddleY() const {
  const auto [beta, tau, theta] = brace;
  const double root = sqrt(std::max(1 - beta * beta, 0.0));  // a brace may be wider than the chord
  return chord.gamma * pow(tau, 1.1) * (1.11 - 3 * square(beta - 0.52)) * pow(sin(theta), 1.6) +
         2 * (chord.fixity - 0.5) * (0.8 * chord.alpha - 6) * tau * beta * beta * root *
             square(sin(2 * theta));
}

double Terms::chordCrownY() const {
  const auto [beta, tau, theta] = brace;
  return tau * (pow(chord.gamma, 0.2) * (2.65 + 5 * square(beta - 0.65)) +
                beta * (chord.fixity / 2 * chord.alpha - 3) * sin(theta));
}

double Terms::braceSaddleY() const {
  const auto [beta, tau, theta] = brace;
  return 1.3 + chord.gamma * pow(tau, 0.52) * pow(chord.alpha, 0.1) *
                   (0.187 - 1.25 * pow(beta, 1.1) * (beta - 0.96)) *
                   pow(sin(theta), 2.7 - 0.01 * chord.alpha);
}

double Terms::braceCrownY() const {
  return braceCrownX() + brace.beta * brace.tau * (chord.fixity / 5 * chord.alpha - 1.2);
}

double Terms::chordSaddleX() const {
  const auto [beta, tau, theta] = brace;
  return 3.87 * chord.gamma * tau * beta * (1.10 - pow(beta, 1.8)) * pow(sin(theta), 1.7);
}

double Terms::chordCrownX() const {
  const auto [beta, tau, theta] = brace;
  return tau * (pow(chord.gamma, 0.2) * (2.65 + 5 * square(beta - 0.65)) - 3 * beta * sin(theta));
}

double Terms::braceSaddleX() const {
  const auto [beta, tau, theta] = brace;
  return 1 + 1.9 * chord.gamma * sqrt(tau) * pow(beta, 0.9) * (1.09 - pow(beta, 1.7)) *
                 pow(sin(theta), 2.5);
}

double Terms::braceCrownX() const {
  const double beta = brace.beta;
  return 3 + pow(chord.gamma, 1.2) * (0.12 * exp(-4 * beta) + 0.011 * beta * beta - 0.045);
}

double Terms::chordInPlane() const {
  const auto [beta, tau, theta] = brace;
  return 1.45 * beta * pow(tau, 0.85) * pow(chord.gamma, 1 - 0.68 * beta) * pow(sin(theta), 0.7);
}

double Terms::braceInPlane() const {
  const auto [beta, tau, theta] = brace;
  return 1 + 0.65 * beta * pow(tau, 0.4) * pow(chord.gamma, 1.09 - 0.77 * beta) *
                 pow(sin(theta), 0.06 * chord.gamma - 1.16);
}

double Terms::chordOutOfPlaneY() const {
  const auto [beta, tau, theta] = brace;
  return chord.gamma * tau * beta * (1.7 - 1.05 * cube(beta)) * pow(sin(theta), 1.6);
}

double Terms::chordOutOfPlaneX() const {
  const auto [beta, tau, theta] = brace;
  return chord.gamma * tau * beta * (1.56 - 1.34 * square(square(beta))) * pow(sin(theta), 1.6);
}

double Terms::braceOutOfPlane() const {
  const double beta = brace.beta;
  return pow(brace.tau, -0.54) * pow(chord.gamma, -0.05) *
         (0.99 - 0.47 * beta + 0.08 * square(square(beta)));
}

BalancedAxial balancedAxial(const ChordRatios& chord, const BraceRatios& brace,
                            const BraceRatios& partner, double gap, double overlap,
                            double leastChord) {
  const auto [beta, tau, theta] = brace;
  const auto [flatter, steeper] = std::minmax(theta, partner.theta);
  const auto [smaller, larger] = std::minmax(beta, partner.beta);
  const double onChord =
      std::max(leastChord, pow(tau, 0.9) * sqrt(chord.gamma) * (0.67 - beta * beta + 1.16 * beta) *
                               sin(theta) * pow(sin(steeper) / sin(flatter), 0.3) *
                               pow(larger / smaller, 0.3) *
                               (1.64 + 0.29 * pow(beta, -0.38) * atan(8 * gap)));
  const double onBrace =
      1 + (1.97 - 1.57 * pow(beta, 0.25)) * pow(tau, -0.14) * pow(sin(theta), 0.7) * onChord +
      overlap * pow(beta, 1.5) * sqrt(chord.gamma) * pow(tau, -1.22) *
          pow(std::abs(sin(theta + partner.theta)), 1.8) *
          (0.131 - 0.084 * atan(14 * gap + 4.2 * beta));
  return {onChord, onBrace};
}

double carryOver(double neighbourBeta, double gamma, double x) {
  return 1 - 0.08 * sqrt(neighbourBeta * gamma) * exp(-0.8 * x);
}

double addedBending(double largestBeta, double x) {
  return 2.05 * sqrt(largestBeta) * exp(-1.3 * x);
}

double outerGap(const JointRatios& joint) {
  return joint.b.beta / sin(joint.b.theta) + joint.gapAB + joint.gapBC;
}

JointScfs jointY(const ChordRatios& chord, const BraceRatios& brace) {
  const Terms t{chord, brace};
  return withoutPartner(t, {t.chordCrownY(), t.chordSaddleY(), 0, t.chordOutOfPlaneY()},
                        {t.braceCrownY(), t.braceSaddleY()});
}

JointScfs jointX(const ChordRatios& chord, const BraceRatios& brace) {
  const Terms t{chord, brace};
  return withoutPartner(t, {t.chordCrownX(), t.chordSaddleX(), 0, t.chordOutOfPlaneX()},
                        {t.braceCrownX(), t.braceSaddleX()});
}

JointScfs jointK(const JointRatios& joint) {
  const auto& [chord, a, b, c, central, gap, gapBC, overlap, overlapC] = joint;
  const Terms terms{chord, a}, partner{chord, b};
  const double x = 1 + gap * sin(a.theta) / a.beta;
  const double larger = std::max(a.beta, b.beta);
  const double outOfPlane =
      terms.chordOutOfPlaneY() * carryOver(b.beta, chord.gamma, x) +
      partner.chordOutOfPlaneY() * carryOver(a.beta, chord.gamma, x) * addedBending(larger, x);
  JointScfs scfs = bendingScfs(terms, outOfPlane * shortUnbalanced(a.beta, chord));
  if (gap < -0.3 * larger / sin(std::max(a.theta, b.theta))) scfs.chord.inPlane *= 1.2;
  if (gap < 0) scfs.brace.inPlane *= 0.9 + 0.4 * a.beta;
  return withAxial(scfs, balancedAxial(chord, a, b, gap, gap < 0 ? overlap : 0));
}

JointScfs jointOuterKT(const JointRatios& joint) {
  const auto& [chord, a, b, c, central, gapAB, gapBC, overlap, overlapC] = joint;
  const Terms terms{chord, a};
  const double gapAC = outerGap(joint);
  const double toB = 1 + gapAB * sin(a.theta) / a.beta, toC = 1 + gapAC * sin(a.theta) / a.beta;
  const double largest = std::max({a.beta, b.beta, c.beta});
  const auto added = [&](const BraceRatios& other, double x) {
    return Terms{chord, other}.chordOutOfPlaneY() * carryOver(a.beta, chord.gamma, x) *
           addedBending(largest, x);
  };
  const double outOfPlane = terms.chordOutOfPlaneY() * carryOver(b.beta, chord.gamma, toB) *
                                carryOver(c.beta, chord.gamma, toC) +
                            added(b, toB) + added(c, toC);
  return withAxial(bendingScfs(terms, outOfPlane * shortUnbalanced(a.beta, chord)),
                   balancedAxial(chord, a, c, gapAC, gapAC < 0 ? overlapC : 0));
}

JointScfs jointCentralKT(const JointRatios& joint) {
  const auto& [chord, a, b, c, central, gapAB, gapBC, overlap, overlapC] = joint;
  const Terms terms{chord, b};
  const double toA = 1 + gapAB * sin(b.theta) / b.beta, toC = 1 + gapBC * sin(b.theta) / b.beta;
  const double largest = std::max({a.beta, b.beta, c.beta});
  const auto left = [&](const BraceRatios& other, double x) {
    return pow(carryOver(other.beta, chord.gamma, x), square(other.beta / b.beta));
  };
  const auto added = [&](const BraceRatios& other, double x) {
    return Terms{chord, other}.chordOutOfPlaneY() * carryOver(b.beta, chord.gamma, x) *
           addedBending(largest, x);
  };
  const double outOfPlane =
      terms.chordOutOfPlaneY() * left(a, toA) * left(c, toC) + added(a, toA) + added(c, toC);

  // Balanced against the farther outer brace; when both are equally far, against the worse one.
  const auto against = [&](const BraceRatios& other, double gap, double ifOverlapped) {
    return balancedAxial(chord, b, other, gap, gap < 0 ? ifOverlapped : 0);
  };
  const BalancedAxial againstA = against(a, gapAB, overlap), againstC = against(c, gapBC, overlapC);
  const double thickness = 1 / (2 * chord.gamma);
  const bool areEquallyFar = std::abs(gapAB - gapBC) < std::min(0.05, thickness);
  const bool isAgainstC = areEquallyFar ? againstC.brace > againstA.brace : gapAB < gapBC;
  return withAxial(bendingScfs(terms, outOfPlane * shortUnbalanced(b.beta, chord)),
                   isAgainstC ? againstC : againstA);
}

}  // namespace korvelt::efthymiou
