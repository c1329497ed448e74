#include "physics/joints/parameters.h"

#include <algorithm>
#include <cmath>
#include <string>
#include <utility>

#include "base/messages.h"

namespace korvelt {

namespace {

// An overlap counts, whichever of the braces it was given for.
double gapOf(double one, double other) {
  return one >= 0 && other >= 0 ? std::max(one, other) : std::min(one, other);
}

}  // namespace

std::optional<JointType> jointType(std::string_view name) {
  const auto found = std::ranges::find(jointTypeNames, name);
  if (found == std::end(jointTypeNames)) return std::nullopt;
  return static_cast<JointType>(found - std::begin(jointTypeNames));
}

JointGeometry arrangedFor(JointType type, JointGeometry joint) {
  if (type != JointType::K || !joint.central) return joint;
  std::swap(joint.a, joint.b);
  std::swap(joint.gapAB, joint.gapBA);
  joint.central = false;
  return joint;
}

double intendedRatio(double ratio) {
  if (ratio == 0 || !std::isfinite(ratio)) return ratio;
  const double fourDigits = std::pow(10, 3 - std::floor(std::log10(std::abs(ratio))));
  const double round = std::round(ratio * fourDigits) / fourDigits;
  return std::abs(ratio - round) < 1e-6 * std::abs(ratio) ? round : ratio;
}

JointRatios::JointRatios(const JointGeometry& joint) : central(joint.central) {
  const auto brace = [&](const JointTube& tube) {
    return BraceRatios{intendedRatio(tube.diameter / joint.diameter),
                       intendedRatio(tube.thickness / joint.thickness), tube.angle};
  };
  chord = {intendedRatio(joint.diameter / (2 * joint.thickness)),
           intendedRatio(2 * joint.length / joint.diameter),
           std::clamp(intendedRatio(joint.fixity), 0.5, 1.0), false};
  a = brace(joint.a);
  b = brace(joint.b);
  c = brace(joint.c);
  gapAB = gapOf(joint.gapAB, joint.gapBA) / joint.diameter;
  gapBC = gapOf(joint.gapBC, joint.gapCB) / joint.diameter;
  overlap = std::clamp(joint.overlap, 0.0, 1.0);
  overlapC = std::clamp(joint.overlapC, 0.0, 1.0);
}

void RangeCheck::operator()(std::string_view name, double& value, double low, double high,
                            std::string_view reason) {
  if (!limit || (value >= low && value <= high)) return;
  const bool below = value < low;
  const double end = below ? low : high;
  isOutside = true;
  if (messages) {
    const std::string place = below ? " below lower" : " above upper";
    fill(std::string(name) + " = $$$$F$$$" + place + " limit of $$$$F$$$" +
             std::string(below ? reason : ""),
         value, end);
    MSGUSE(Level::Note);
  }
  value = end;
}

}  // namespace korvelt
