#include <algorithm>
#include <cmath>

#include "base/function_ref.h"
#include "base/messages.h"
#include "numerics/constants.h"
#include "physics/joints/efthymiou.h"
#include "physics/joints/influence.h"
#include "physics/joints/joint.h"
#include "physics/joints/lloyds.h"
#include "physics/joints/rings.h"

namespace korvelt {

namespace {

template <typename Function>
JointScfs combined(const JointScfs& a, const JointScfs& b, Function f) {
  const auto side = [&](const SideScfs& x, const SideScfs& y) {
    return SideScfs{f(x.crown, y.crown), f(x.saddle, y.saddle), f(x.inPlane, y.inPlane),
                    f(x.outOfPlane, y.outOfPlane)};
  };
  return {side(a.chord, b.chord), side(a.brace, b.brace)};
}

JointScfs larger(const JointScfs& a, const JointScfs& b) {
  return combined(a, b, [](double x, double y) { return std::max(x, y); });
}

// Rings make a joint stiffer than any formula should be trusted for.
constexpr JointScfs leastWithRings{{1.5, 1.5, 1.5, 1.5}, {2.5, 2.5, 1.5, 2.5}};

// The SCFs of one joint type. The check moves numbers into the ranges of the formulas.
using Equations = FunctionRef<JointScfs(JointRatios, JointType, RangeCheck&)>;

void applyRings(const JointGeometry& joint, JointType type, const JointRings& rings,
                const RingChecks& checks, const ScfOptions& options, JointScfs& scfs) {
  JointScfs factors = SCRING(joint, type, rings, checks);
  if (options.unstiffenedSaddle && intendedRatio(joint.analysed().diameter / joint.diameter) > 0.8)
    for (SideScfs* side : {&factors.chord, &factors.brace}) side->saddle = side->outOfPlane = 1;
  if (options.messages) {
    const auto& [chord, brace] = factors;
    fill(" $$F$$$ $$F$$$ $$F$$$ $$F$$$ $$F$$$ $$F$$$ $$F$$$ $$F$$$", brace.saddle, brace.crown,
         brace.inPlane, brace.outOfPlane, chord.saddle, chord.crown, chord.inPlane,
         chord.outOfPlane);
    MSGUSE(Level::Information);
  }
  scfs = combined(scfs, factors, [](double scf, double factor) { return scf * factor; });
  if (!options.largerOfSaddleAndCrown) return;
  for (SideScfs* side : {&scfs.chord, &scfs.brace})
    side->crown = side->saddle = std::max(side->crown, side->saddle);
}

// What both rules have in common: ranges, rings, minimum and the shares of the joint types.
JointScfs weigh(const JointGeometry& joint, const std::vector<JointShare>& shares,
                const JointRings& rings, const ScfOptions& options, Equations equations) {
  const bool ringed = !rings.rings.empty();
  const bool actual = options.limits != 1, limited = options.limits != 0;
  const JointScfs minimum = ringed ? larger(options.minimum, leastWithRings) : options.minimum;

  bool isOutside = false;  // anything, of its range
  JointScfs sum;
  double total = 0;
  for (const auto& [name, percent] : shares) {
    if (percent < 0.001) continue;
    JointScfs entry = minimum;
    const std::optional<JointType> type = jointType(name);
    if (type) {
      const JointGeometry arranged = arrangedFor(*type, joint);
      JointRatios ratios(arranged);
      ratios.chord.ringed = ringed;
      for (const bool limit : {false, true}) {
        if (!(limit ? limited : actual)) continue;
        RangeCheck check{limit, options.messages};
        JointScfs found = equations(ratios, *type, check);
        isOutside |= check.isOutside;
        if (ringed) {
          const bool both = actual && limited;
          const RingChecks checks{both ? limit : options.limitRingedChord,
                                  both ? limit : options.limitRings, options.messages};
          applyRings(arranged, *type, rings, checks, options, found);
        }
        entry = larger(entry, found);
      }
    } else {
      say(Level::Warning, "Unknown joint-type:", name);
      isOutside = true;
    }
    sum = combined(sum, entry, [&](double s, double scf) { return s + percent * scf; });
    total += percent;
  }
  if (isOutside && actual && limited && options.messages)
    say(Level::Note, "Maximum SCF of either limit or actual parameter value");
  if (total > 0) return combined(sum, sum, [&](double s, double) { return s / total; });
  say(Level::Warning, "Sum of JPER = 0.0, Minimum SCFs used");
  return options.minimum;
}

// ---- Ranges of the formulas of Efthymiou

void SCLIMP(ChordRatios& chord, BraceRatios& brace, RangeCheck& check) {
  check("BETA", brace.beta, 0.2, 1);
  check("TAU", brace.tau, 0.2, 1);
  check("GAMMA", chord.gamma, 8, 32);
  check("ALPHA", chord.alpha, 4, 40);
  check("THETA", brace.theta, 0.3491, 1.5708);
}

void SCLIMZ(const BraceRatios& brace, double& gap, RangeCheck& check) {
  check("ZETA", gap, -0.6 * brace.beta / std::sin(brace.theta), 1, " (-0.6*BETA/SIN THETA)");
}

void limitEfthymiou(JointRatios& joint, JointType type, RangeCheck& check) {
  SCLIMP(joint.chord, joint.analysed(), check);
  if (type == JointType::K || type == JointType::KTK || type == JointType::KTT)
    SCLIMZ(joint.a, joint.gapAB, check);
  if (type == JointType::KTT) SCLIMZ(joint.a, joint.gapBC, check);
}

JointScfs efthymiouScfs(JointRatios& joint, JointType type) {
  switch (type) {
    case JointType::X:
      return efthymiou::jointX(joint.chord, joint.analysed());
    case JointType::K:
      return efthymiou::jointK(joint);
    case JointType::KTK:
      return efthymiou::jointOuterKT(joint);
    case JointType::KTT:
      return efthymiou::jointCentralKT(joint);
    default:
      return efthymiou::jointY(joint.chord, joint.analysed());
  }
}

// ---- Those of Lloyd's Register

void LRLIMP(ChordRatios& chord, BraceRatios& brace, RangeCheck& check) {
  check("BETA", brace.beta, 0.13, 1);
  check("TAU", brace.tau, 0.25, 1);
  check("GAMMA", chord.gamma, 10, 35);
  check("ALPHA", chord.alpha, 4, infinity);
  check("THETA", brace.theta, 0.5236, 1.5708);
}

void LRLIMZ(double& gap, RangeCheck& check) { check("ZETA", gap, 0, 1); }

JointScfs lloydsScfs(JointRatios joint, JointType family, bool alone, RangeCheck& check) {
  const JointType own = alone ? JointType::YT : family;
  if (family == JointType::YT || family == JointType::X) {
    limitEfthymiou(joint, family, check);
    return efthymiouScfs(joint, family);
  }
  // The outer brace of three has the ranges of Efthymiou.
  if (family == JointType::KTK)
    SCLIMP(joint.chord, joint.a, check);
  else
    LRLIMP(joint.chord, joint.analysed(), check);
  const bool overlaps = joint.gapAB < 0 || (family == JointType::KTT && joint.gapBC < 0);
  if (overlaps && !check.limit) {
    say(Level::Warning, "Negative gap detected, Efthymiou will be used");
    return efthymiouScfs(joint, own);
  }
  LRLIMZ(joint.gapAB, check);
  if (family == JointType::KTT) LRLIMZ(joint.gapBC, check);
  const lloyds::Loaded loaded = alone ? lloyds::Loaded::Alone : lloyds::Loaded::All;
  if (family == JointType::K) return lloyds::jointK(joint, loaded);
  if (family == JointType::KTK) return lloyds::jointOuterKT(joint, loaded);
  return lloyds::jointCentralKT(joint, loaded);
}

}  // namespace

JointScfs SCFEFT(const JointGeometry& joint, const std::vector<JointShare>& shares,
                 const JointRings& rings, const ScfOptions& options) {
  const auto equations = [&](JointRatios ratios, JointType type, RangeCheck& check) {
    limitEfthymiou(ratios, type, check);
    if (options.influence) {
      if (const auto found = influenceScfs(ratios, type, *options.influence)) return *found;
    }
    return efthymiouScfs(ratios, type);
  };
  return weigh(joint, shares, rings, options, equations);
}

JointScfs SCFLLR(const JointGeometry& joint, const std::vector<JointShare>& shares,
                 const JointRings& rings, const ScfOptions& options) {
  // A brace that carries part of its load alone still stands beside its partners.
  JointType beside = joint.central ? JointType::KTT : JointType::YT;
  for (const JointShare& share : shares) {
    const std::optional<JointType> type = jointType(share.type);
    if (!joint.central && type && *type != JointType::X && *type != JointType::YT) beside = *type;
  }
  const auto equations = [&](JointRatios ratios, JointType type, RangeCheck& check) {
    const bool alone = type == JointType::YT && beside != JointType::YT;
    return lloydsScfs(ratios, alone ? beside : type, alone, check);
  };
  return weigh(joint, shares, rings, options, equations);
}

JointScfs minimumScfs(const ScfTriple& minimum) {
  const auto [axial, inPlane, outOfPlane] = minimum;
  if (std::max({axial, inPlane, outOfPlane}) < 1.01) return {{1, 1, 1, 1}, {1, 1, 1, 1}};
  const SideScfs side{axial, axial, inPlane, outOfPlane};
  return {side, side};
}

}  // namespace korvelt
