#include "physics/joints/influence.h"

#include <algorithm>
#include <cmath>

#include "base/messages.h"
#include "physics/joints/efthymiou.h"

namespace korvelt {

namespace {

using efthymiou::addedBending;
using efthymiou::BalancedAxial;
using efthymiou::carryOver;
using std::max;
using std::sin;

constexpr double leastBrace = 1.6;  // SCF of a brace; at the chord it is 1

// The SCFs of a brace that is loaded alone, with a short chord whose ends are pinned or as they
// are. Braces opposite stiffen the chord.
JointScfs aloneScfs(const ChordRatios& chord, const BraceRatios& brace, double opposite,
                    double shortFactor) {
  const efthymiou::Terms t{chord, brace};
  const double saddle = shortFactor * (1 - 0.26 * cube(opposite));
  const double bent = t.chordOutOfPlaneY(), f3 = efthymiou::shortOutOfPlane(brace.beta, chord);
  return {{max(1.0, t.chordCrownY()), max(1.0, t.chordSaddleY() * saddle), t.chordInPlane(),
           max(1.0, bent) * f3},
          {max(leastBrace, t.braceCrownY()), max(leastBrace, t.braceSaddleY() * saddle),
           t.braceInPlane(), max(leastBrace, t.braceOutOfPlane() * bent * f3)}};
}

// The same when a brace opposite balances its load.
JointScfs balancedOppositeScfs(const ChordRatios& chord, const BraceRatios& brace) {
  const efthymiou::Terms t{chord, brace};
  const double saddle = efthymiou::shortByFixity(brace.beta, chord);
  const double bent = t.chordOutOfPlaneX() * efthymiou::shortOutOfPlane(brace.beta, chord);
  return {{max(1.0, t.chordCrownX()), max(1.0, t.chordSaddleX() * saddle), 0, max(1.0, bent)},
          {max(leastBrace, t.braceCrownX()), max(leastBrace, t.braceSaddleX() * saddle), 0,
           max(leastBrace, t.braceOutOfPlane() * bent)}};
}

BalancedAxial balancedScfs(const ChordRatios& chord, const BraceRatios& brace,
                           const BraceRatios& partner, double gap, double overlap) {
  const auto [onChord, onBrace] = efthymiou::balancedAxial(chord, brace, partner, gap, overlap, 1);
  return {onChord, max(leastBrace, onBrace)};
}

// The section modulus of a brace, by that of a solid bar as wide as the chord.
double modulus(const BraceRatios& brace, double gamma) {
  const double inner = brace.beta - brace.tau / gamma;
  return (square(square(brace.beta)) - square(square(inner))) / brace.beta;
}

// to += factor * what a load adds; for bending in the plane nothing is added.
void add(const SideScfs& from, double axial, double outOfPlane, SideScfs& to) {
  to.crown += axial * from.crown;
  to.saddle += axial * from.saddle;
  to.outOfPlane += outOfPlane * from.outOfPlane;
}

// How a brace that overlaps another one is fixed to it.
struct Overlap {
  double coefficient = 0;  // 0.5 if it ends on the other one, 1 if it runs through
  double bending = 1;      // factor on the chord's in-plane SCF
};

// `mode` 1: the brace ends on the other one, 2: it runs through, 0: the stronger one runs through.
Overlap OVLAP(int mode, const BraceRatios& brace, const BraceRatios& other, double gap) {
  if (gap >= 0) return {};
  const auto equal = [](double a, double b) { return std::abs(a - b) < 1e-4 * b; };
  bool through = mode == 2;
  if (mode == 0) {
    const double ratio = brace.tau / other.tau;
    bool byThickness = ratio >= 0.99 && ratio <= 1.01;
    if (byThickness ? equal(brace.tau, other.tau) : equal(brace.beta, other.beta))
      byThickness = !byThickness;
    through = byThickness ? brace.tau > other.tau : brace.beta > other.beta;
  }
  return {through ? 1.0 : 0.5, -gap / brace.beta * sin(brace.theta) > 0.3 ? 1.2 : 1.0};
}

// A partner of the brace in its plane.
struct Partner {
  const BraceRatios& brace;
  double gap;      // by the diameter of the chord
  double overlap;  // coefficient
  JointNeighbour::Place place;
};

struct Influence {
  JointScfs scfs;  // the sum so far
  const JointLoads& loads;
  double axial, outOfPlane;  // of the analysed brace, not 0

  // The load of a neighbour by that of the analysed brace.
  void addLoad(const JointScfs& coefficients, const JointNeighbour& neighbour) {
    const double n = neighbour.axial / axial, m = neighbour.outOfPlane / outOfPlane;
    add(coefficients.chord, n, m, scfs.chord);
    add(coefficients.brace, n, m, scfs.brace);
  }
};

double notZero(double load, std::string_view what) {
  if (std::abs(load) >= 1e-6) return load;
  say(Level::Note, what,
      "in reference brace close to zero, may give inaccurate influence formulation");
  return 1e-6;
}

// What the axial load of a partner adds for each unit: together, in balance, they must come to the
// balanced SCFs of a K joint.
void balance(const JointScfs& alone, const BalancedAxial& axial, double sines, JointScfs& row) {
  row.chord.crown = (alone.chord.crown - axial.chord) * sines;
  row.chord.saddle = (alone.chord.saddle - axial.chord) * sines;
  row.brace.crown = (alone.brace.crown - axial.brace) * sines;
  row.brace.saddle = (alone.brace.saddle - axial.brace) * sines;
}

void addPartners(const ChordRatios& chord, const BraceRatios& brace,
                 const std::vector<Partner>& partners, double largestBeta, bool central,
                 Influence& sum) {
  const JointScfs alone = sum.scfs;
  const efthymiou::Terms terms{chord, brace};
  // Bending out of the plane alone, floored, with its factor for short chords.
  const auto bent = [&](const BraceRatios& b) {
    return max(1.0, efthymiou::Terms{chord, b}.chordOutOfPlaneY()) *
           efthymiou::shortOutOfPlane(b.beta, chord);
  };
  double own = bent(brace);
  for (const Partner& partner : partners) {
    const double x = 1 + partner.gap * sin(brace.theta) / brace.beta;
    const double left = carryOver(partner.brace.beta, chord.gamma, x);
    own *= central ? std::pow(left, square(partner.brace.beta / brace.beta)) : left;
  }
  sum.scfs.chord.outOfPlane = own;
  sum.scfs.brace.outOfPlane = own * terms.braceOutOfPlane();

  for (const Partner& partner : partners) {
    const double x = 1 + partner.gap * sin(brace.theta) / brace.beta;
    JointScfs row;
    balance(alone, balancedScfs(chord, brace, partner.brace, partner.gap, partner.overlap),
            sin(partner.brace.theta) / sin(brace.theta), row);
    row.chord.outOfPlane = bent(partner.brace) * carryOver(brace.beta, chord.gamma, x) *
                           addedBending(largestBeta, x) * modulus(brace, chord.gamma) /
                           modulus(partner.brace, chord.gamma);
    row.brace.outOfPlane = row.chord.outOfPlane * terms.braceOutOfPlane();
    for (const JointNeighbour& neighbour : sum.loads.neighbours)
      if (neighbour.place == partner.place) sum.addLoad(row, neighbour);
  }
}

// The only partner of a K joint: bending out of the plane comes to the SCFs of a K joint, too.
void addPartner(const ChordRatios& chord, const BraceRatios& a, const BraceRatios& b, double gap,
                const Overlap& overlap, Influence& sum) {
  const JointScfs alone = sum.scfs;
  const efthymiou::Terms terms{chord, a}, other{chord, b};
  const double x = 1 + gap * sin(a.theta) / a.beta;
  const double own = terms.chordOutOfPlaneY() * carryOver(b.beta, chord.gamma, x) *
                     efthymiou::shortOutOfPlane(a.beta, chord);
  const double together = (max(1.0, terms.chordOutOfPlaneY()) * carryOver(b.beta, chord.gamma, x) +
                           max(1.0, other.chordOutOfPlaneY()) * carryOver(a.beta, chord.gamma, x) *
                               addedBending(max(a.beta, b.beta), x)) *
                          efthymiou::shortUnbalanced(a.beta, chord);
  sum.scfs.chord.inPlane *= overlap.bending;
  if (overlap.coefficient > 0) sum.scfs.brace.inPlane *= 0.9 + 0.4 * a.beta;
  sum.scfs.chord.outOfPlane = own;
  sum.scfs.brace.outOfPlane = own * terms.braceOutOfPlane();

  JointScfs row;
  balance(alone, balancedScfs(chord, a, b, gap, overlap.coefficient), sin(b.theta) / sin(a.theta),
          row);
  row.chord.outOfPlane = (together - own) * modulus(a, chord.gamma) / modulus(b, chord.gamma);
  row.brace.outOfPlane = row.chord.outOfPlane * terms.braceOutOfPlane();
  for (const JointNeighbour& neighbour : sum.loads.neighbours)
    if (neighbour.place == JointNeighbour::Place::Partner) sum.addLoad(row, neighbour);
}

// Braces opposite and in other planes.
void addOthers(const ChordRatios& chord, const BraceRatios& brace, Influence& sum) {
  const double opposite = sum.loads.largestOpposite;
  const JointScfs balanced = balancedOppositeScfs(chord, brace);
  const JointScfs pinned =
      aloneScfs(chord, brace, opposite, efthymiou::shortPinned(brace.beta, chord));
  const JointScfs alone =
      aloneScfs(chord, brace, opposite, efthymiou::shortByFixity(brace.beta, chord));
  const double bending = chord.fixity * chord.alpha * brace.beta * brace.tau * sin(brace.theta);
  for (const JointNeighbour& neighbour : sum.loads.neighbours) {
    const double sines = sin(neighbour.angle) / sin(brace.theta);
    JointScfs row;
    if (neighbour.place == JointNeighbour::Place::Opposite) {
      const auto difference = [&](const SideScfs& with, const SideScfs& without) {
        return SideScfs{(with.crown - without.crown) * sines,
                        (with.saddle - without.saddle) * sines, 0,
                        (with.outOfPlane - without.outOfPlane) * sines};
      };
      row = {difference(balanced.chord, pinned.chord), difference(balanced.brace, pinned.brace)};
    } else if (neighbour.place == JointNeighbour::Place::OtherPlane) {
      const double around = std::cos(neighbour.azimuth), twice = std::cos(2 * neighbour.azimuth);
      row.chord.crown = 0.5 * bending * around * sines;
      row.chord.saddle = (balanced.chord.saddle - alone.chord.saddle) * twice * sines;
      row.brace.crown = 0.2 * bending * around * sines;
      row.brace.saddle = (balanced.brace.saddle - alone.brace.saddle) * twice * sines;
    } else {
      continue;
    }
    sum.addLoad(row, neighbour);
  }
}

}  // namespace

std::optional<JointScfs> influenceScfs(JointRatios joint, JointType type, const JointLoads& loads) {
  using Place = JointNeighbour::Place;
  if (std::count_if(loads.neighbours.begin(), loads.neighbours.end(),
                    [](const JointNeighbour& n) { return n.place == Place::Opposite; }) > 3) {
    say(Level::Warning,
        "Maximum 3 braces on opposite side exceeded, Efthymiou Model C will be used");
    return std::nullopt;
  }
  // A brace cannot meet the chord wider than this.
  for (BraceRatios* brace : {&joint.a, &joint.b, &joint.c})
    brace->beta = std::min(brace->beta, 1.0);
  const auto& [chord, a, b, c, central, gapAB, gapBC, overlap, overlapC] = joint;
  const BraceRatios& brace = joint.analysed();

  const double shortness = type == JointType::X ? efthymiou::shortPinned(brace.beta, chord)
                                                : efthymiou::shortByFixity(brace.beta, chord);
  Influence sum{aloneScfs(chord, brace, loads.largestOpposite, shortness), loads,
                notZero(loads.axial, "Axial load"), notZero(loads.outOfPlane, "OPB moment")};
  const double largest = max({a.beta, b.beta, c.beta});
  const auto modeFor = [&](double overlapping) {
    return efthymiou::outerGap(joint) < 0 ? static_cast<int>(2 * overlapping) : 0;
  };
  if (type == JointType::K) {
    addPartner(chord, a, b, gapAB, OVLAP(static_cast<int>(2 * overlap), a, b, gapAB), sum);
  } else if (type == JointType::KTK) {
    addPartners(chord, a,
                {{b, gapAB, OVLAP(modeFor(overlap), a, b, gapAB).coefficient, Place::Partner},
                 {c, gapAB + b.beta + gapBC, 0, Place::SecondPartner}},
                largest, false, sum);
  } else if (type == JointType::KTT) {
    const double coefficient = max(OVLAP(modeFor(overlap), b, a, gapAB).coefficient,
                                   OVLAP(modeFor(overlapC), b, c, gapBC).coefficient);
    addPartners(
        chord, b,
        {{a, gapAB, coefficient, Place::Partner}, {c, gapBC, coefficient, Place::SecondPartner}},
        largest, true, sum);
  }
  addOthers(chord, brace, sum);

  JointScfs& scfs = sum.scfs;
  for (SideScfs* side : {&scfs.chord, &scfs.brace})
    for (double* scf : {&side->crown, &side->saddle, &side->inPlane, &side->outOfPlane})
      *scf = std::abs(*scf);
  return scfs;
}

}  // namespace korvelt
