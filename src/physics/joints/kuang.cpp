// The equations of Kuang for T, Y, K and KT joints, and of Wordsworth for X joints.
#include <algorithm>
#include <cmath>
#include <string>

#include "base/messages.h"
#include "numerics/angles.h"
#include "numerics/constants.h"
#include "physics/joints/parameters.h"

namespace korvelt {

namespace {

using std::exp;
using std::pow;
using std::sin;

// What the equations are fed with; not a number where one has no use for it.
struct KuangRatios {
  double gamma = 0;  // thickness / diameter of the chord
  double beta = 0, tau = 0;
  double gap = notANumber;
  double alpha = notANumber;  // diameter / length of the chord
  double theta = 0;
};

struct KuangRange {
  std::string_view name;
  double KuangRatios::*value;
  double low, high;
};
constexpr KuangRange ranges[] = {{"Gamma", &KuangRatios::gamma, 0.015, 0.06},
                                 {"Beta", &KuangRatios::beta, 0.3, 0.8},
                                 {"Tau", &KuangRatios::tau, 0.2, 0.8},
                                 {"Gap", &KuangRatios::gap, 0.01, 1},
                                 {"Alpha", &KuangRatios::alpha, 0.05, 0.3}};

void reportRange(std::string_view name, std::string_view outcome, double value) {
  fill(std::string(name) + " outside validity range, " + std::string(outcome) + " $$$$F$$$", value);
  MSGUSE(Level::Note);
}

// Moves the numbers into their ranges. An overlap or no gap at all has no SCF, so that these are
// moved in any case.
void SCFVRS(KuangRatios& ratios, bool limit, bool messages) {
  for (const auto& [name, member, low, high] : ranges) {
    double& value = ratios.*member;
    const bool impossible = member == &KuangRatios::gap && value <= 0;
    if (!(limit || impossible) || !(value < low || value > high)) continue;
    value = std::clamp(value, low, high);
    if (messages) reportRange(name, "reset to", value);
  }
}

// The larger of the two SCFs, but no less than the minimum.
double SCFGOV(double minimum, double chord, double brace) {
  return std::max({chord, brace, minimum > 0 ? minimum : 2.5});
}

struct SidePair {
  double chord = 0, brace = 0;
};
struct KuangScfs {
  SidePair axial, inPlane, outOfPlane;
};

// Out-of-plane bending has one formula for slender braces and one for wide ones.
SidePair outOfPlane(const KuangRatios& r) {
  const auto [gamma, beta, tau, gap, alpha, theta] = r;
  const double onChord = pow(gamma, -1.014) * pow(tau, 0.889) * pow(sin(theta), 1.557);
  const double onBrace = pow(gamma, -0.852) * pow(tau, 0.543) * pow(sin(theta), 2.033);
  const SidePair slender{0.507 * onChord * pow(beta, 0.787), 0.843 * onBrace * pow(beta, 0.801)};
  const SidePair wide{0.229 * onChord * pow(beta, -0.619), 0.441 * onBrace * pow(beta, -0.281)};
  if (beta < 0.55) return slender;
  if (beta > 0.55) return wide;
  return {std::max(slender.chord, wide.chord), std::max(slender.brace, wide.brace)};
}

SidePair inPlaneBetweenBraces(const KuangRatios& r) {
  const auto [gamma, beta, tau, gap, alpha, theta] = r;
  return {1.4 * pow(gamma, -0.38) * pow(beta, 0.06) * pow(tau, 0.94) * pow(sin(theta), 0.9),
          2.827 * pow(beta, -0.35) * pow(tau, 0.35) * pow(sin(theta), 0.5)};
}

KuangScfs jointY(const KuangRatios& r) {
  const auto [gamma, beta, tau, gap, alpha, theta] = r;
  const double s = sin(theta);
  return {{1.177 * pow(gamma, -0.808) * exp(-1.2 * cube(beta)) * pow(tau, 1.333) *
               pow(alpha, -0.057) * pow(s, 1.694),
           2.784 * pow(gamma, -0.55) * exp(-1.35 * cube(beta)) * tau * pow(alpha, -0.12) *
               pow(s, 1.94)},
          {0.463 * pow(gamma, -0.6) * pow(beta, -0.04) * pow(tau, 0.86) * pow(s, 0.57),
           1.109 * pow(gamma, -0.23) * pow(beta, -0.38) * pow(tau, 0.38) * pow(s, 0.21)},
          outOfPlane(r)};
}

KuangScfs jointK(const KuangRatios& r) {
  const auto [gamma, beta, tau, gap, alpha, theta] = r;
  const double s = sin(theta);
  return {{0.949 * pow(gamma, -0.666) * pow(beta, -0.059) * pow(tau, 1.104) * pow(gap, 0.067) *
               pow(s, 1.521),
           0.825 * pow(gamma, -0.157) * pow(beta, -0.441) * pow(tau, 0.56) * pow(gap, 0.058) *
               exp(1.448 * s)},
          inPlaneBetweenBraces(r),
          outOfPlane(r)};
}

KuangScfs jointKT(const KuangRatios& r, bool central) {
  const auto [gamma, beta, tau, gap, alpha, theta] = r;
  const double s = sin(theta);
  // Beyond 45 degrees, whatever the last digit is.
  const double outerBrace =
      (theta > 45.0001 * degree ? 12.88 * pow(s, 2.88) : 5.65 * std::sqrt(s)) * pow(gamma, -0.1) *
      pow(beta, -0.36) * pow(tau, 0.68) * pow(gap, 0.126);
  const double centralBrace = 4.491 * pow(gamma, -0.123) * pow(beta, -0.396) * pow(tau, 0.672) *
                              pow(gap, 0.159) * pow(s, 2.267);
  return {{1.26 * pow(gamma, -0.54) * pow(beta, 0.12) * pow(tau, 1.068) * s,
           central ? centralBrace : outerBrace},
          inPlaneBetweenBraces(r),
          outOfPlane(r)};
}

KuangScfs jointX(const KuangRatios& r) {
  const auto [thinness, beta, tau, gap, alpha, theta] = r;
  const double gamma = 0.5 / thinness, s = sin(theta);
  const double power = beta * beta * (15 - 14.4 * beta);
  const auto sides = [](double chord) { return SidePair{chord, 1 + 0.63 * chord}; };
  return {sides(1.7 * gamma * tau * beta * (2.42 - 2.28 * pow(beta, 2.2)) * pow(s, power)),
          sides(0.75 * pow(gamma, 0.6) * pow(tau, 0.8) *
                (1.6 * pow(beta, 0.25) - 0.7 * beta * beta) * pow(s, 1.5 - 1.6 * beta)),
          sides(gamma * tau * beta * (1.56 - 1.46 * pow(beta, 5)) * pow(s, power))};
}

// What the equations of this joint type need.
KuangRatios ratiosFor(const JointGeometry& joint, JointType type) {
  const JointTube& brace = joint.analysed();
  KuangRatios r;
  r.gamma = intendedRatio(joint.thickness / joint.diameter);
  r.beta = intendedRatio(brace.diameter / joint.diameter);
  r.tau = intendedRatio(brace.thickness / joint.thickness);
  r.theta = brace.angle;
  if (type == JointType::YT) r.alpha = intendedRatio(joint.diameter / joint.length);
  if (type == JointType::K) r.gap = joint.gapAB / (2 * joint.diameter - joint.thickness);
  if (type == JointType::KTK) r.gap = joint.gapAB / joint.diameter;
  if (type == JointType::KTT) r.gap = joint.gapBA / joint.diameter;
  return r;
}

KuangScfs scfsOf(const KuangRatios& ratios, JointType type) {
  if (type == JointType::YT) return jointY(ratios);
  if (type == JointType::X) return jointX(ratios);
  if (type == JointType::K) return jointK(ratios);
  return jointKT(ratios, type == JointType::KTT);
}

ScfTriple minimumOf(const KuangOptions& options) {
  return {SCFGOV(options.minimum.axial, 0, 0), SCFGOV(options.minimum.inPlane, 0, 0),
          SCFGOV(options.minimum.outOfPlane, 0, 0)};
}

template <typename Function>
ScfTriple combined(const ScfTriple& a, const ScfTriple& b, Function function) {
  return {function(a.axial, b.axial), function(a.inPlane, b.inPlane),
          function(a.outOfPlane, b.outOfPlane)};
}

ScfTriple larger(const ScfTriple& a, const ScfTriple& b) {
  return combined(a, b, [](double x, double y) { return std::max(x, y); });
}

// The SCFs for one joint type, with the numbers as they are or moved into their ranges.
ScfTriple evaluate(const JointGeometry& given, JointType type, JointSide side, bool limit,
                   const KuangOptions& options) {
  const JointGeometry joint = arrangedFor(type, given);
  const ScfTriple minimum = minimumOf(options);
  const JointTube& brace = joint.analysed();
  if (!(joint.diameter > 0 && joint.thickness > 0 && joint.length > 0 && brace.diameter > 0 &&
        brace.thickness > 0)) {
    if (options.messages) say(Level::Warning, "A joint without dimensions gets the minimum SCFs");
    return minimum;
  }
  KuangRatios ratios = ratiosFor(joint, type);
  SCFVRS(ratios, limit, options.messages);
  const KuangScfs scfs = scfsOf(ratios, type);
  const auto govern = [&](const SidePair& pair, double least) {
    return SCFGOV(least, side == JointSide::Brace ? 0 : pair.chord,
                  side == JointSide::Chord ? 0 : pair.brace);
  };
  const ScfTriple result{govern(scfs.axial, minimum.axial), govern(scfs.inPlane, minimum.inPlane),
                         govern(scfs.outOfPlane, minimum.outOfPlane)};
  const bool governs = result.axial > minimum.axial || result.inPlane > minimum.inPlane ||
                       result.outOfPlane > minimum.outOfPlane;
  if (options.messages && governs) {
    for (const auto& [name, member, low, high] : ranges)
      if (ratios.*member < low || ratios.*member > high)
        reportRange(name, "value is", ratios.*member);
  }
  if (side != JointSide::Brace || type == JointType::X || options.marshallFactor >= 0.99999)
    return result;

  // The SCFs of a brace fall off over the weld, after Marshall.
  const double factor =
      std::max(options.marshallFactor, exp(-(joint.thickness / 2 + brace.thickness) /
                                           std::sqrt(brace.diameter * brace.thickness / 2)));
  return combined(result, minimum, [&](double scf, double least) {
    return std::max(least, (scf - 1) * factor + 1);
  });
}

void checkRule(std::string_view rule, JointType type, std::string_view typeName) {
  const std::string_view expected = type == JointType::X ? "WORDSWORTH" : "KUANG";
  if (rule == expected) return;
  fill("Unknown parametric SCF rule $$$$$$$$$$$$$$$ at joint", rule);
  MSGUSE(Level::Warning);
  fill(std::string(expected) + " is assumed for $$$$ joint", typeName);
  MSGUSE(Level::Information);
}

}  // namespace

ScfTriple SCFKUW(const JointGeometry& joint, const std::vector<JointShare>& shares, JointSide side,
                 std::string_view rule, const KuangOptions& options) {
  const bool actual = options.limits != 1, limited = options.limits != 0 && options.limits != 2;
  ScfTriple sum;
  double total = 0;
  for (const auto& [name, percent] : shares) {
    ScfTriple scfs;
    if (const std::optional<JointType> type = jointType(name)) {
      checkRule(rule, *type, name);
      if (actual) scfs = evaluate(joint, *type, side, false, options);
      if (limited) scfs = larger(scfs, evaluate(joint, *type, side, true, options));
    } else {
      if (options.messages) {
        fill("Unknown joint type $$$$$$$$$$$$$$$ at joint", name);
        MSGUSE(Level::Warning);
      }
      scfs = minimumOf(options);
    }
    sum = combined(sum, scfs, [&](double s, double scf) { return s + percent * scf; });
    total += percent;
  }
  if (actual && limited && options.messages)
    say(Level::Note, "Maximum SCF of either limit or actual parameter value");
  if (total > 0) return combined(sum, {}, [&](double s, double) { return s / total; });
  say(Level::Warning, "Sum of JPER = 0.0, Minimum SCFs used");
  return minimumOf(options);
}

}  // namespace korvelt
