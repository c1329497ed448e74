#include "physics/joints/rings.h"

#include <algorithm>
#include <cmath>
#include <span>
#include <string>

#include "base/messages.h"
#include "physics/joints/parameters.h"

namespace korvelt {

namespace {

using std::exp;
using std::pow;
using std::sin;
using std::sqrt;

// Moves a number into its range, and says so.
void limit(std::string_view name, std::string_view of, double& value, double low, double high,
           bool messages) {
  if (value >= low && value <= high) return;
  const double end = std::clamp(value, low, high);
  if (messages) {
    fill(std::string(name) + " = $$$$F$$$ " + std::string(of) + " outside validity range", value);
    fill(std::string(name) + " = $$$$F$$$ used", end);
    MSGUSE(Level::Note);
  }
  value = end;
}

// The thickness of a plain wall that bends like the chord's wall over `length` with these rings, by
// that of the chord.
double equivalentThickness(std::span<const JointRing> rings, double length, double thickness) {
  double area = thickness * length, first = 0, second = length * cube(thickness) / 12;
  for (const auto& [w, h, tf, bf] : rings) {
    const double web = (thickness + h) / 2, flange = h + (tf + thickness) / 2;  // centres
    area += h * w + bf * tf;
    first += h * w * web + bf * tf * flange;
    second += h * w * web * web + bf * tf * flange * flange + cube(h) * w / 12 + bf * cube(tf) / 12;
  }
  const double centre = first / area;
  return std::cbrt(12 * (second - area * centre * centre) / length) / thickness;
}

// A ring with the wall that works with it: its area and section modulus, by those of the chord.
struct RingStiffness {
  double area, modulus;
};
RingStiffness stiffnessOf(const JointRing& ring, double wall, double diameter, double thickness) {
  const auto& [w, h, tf, bf] = ring;
  // From the outer face of the flange.
  const double atWall = thickness / 2 + h + tf, atWeb = h / 2 + tf;
  const double area = wall * thickness + h * w + bf * tf;
  const double centre = (bf * tf * tf / 2 + h * w * atWeb + wall * thickness * atWall) / area;
  const double inertia = wall * cube(thickness) / 12 + wall * thickness * atWall * atWall +
                         cube(h) * w / 12 + h * w * atWeb * atWeb + bf * cube(tf) / 3 -
                         area * centre * centre;
  return {area / (diameter * thickness), inertia / centre / (diameter * thickness * thickness / 6)};
}

// How many rings count. `r` is their separation by the brace's footprint. In this order: axial
// chord and brace saddle, one for none, out-of-plane chord and brace, again none, in-plane.
std::array<double, 7> effectiveRings(std::size_t count, double r) {
  struct Row {
    double power, one, two, three, four;
  };
  constexpr Row rows[] = {{0.2, 0.3, 1, 2.5, 5}, {0.2, 0.2, 0.5, 3, 6}, {2, 0.1, 0.25, 3, 30},
                          {0.5, 1.4, 1.4, 3, 6}, {1, 0.3, 1, 9, 18},    {2, 0.25, 0.25, 4, 30}};
  std::array<double, 7> effective{};
  for (std::size_t i = 0; i < std::size(rows); ++i) {
    const auto [power, one, two, three, four] = rows[i];
    const double x = pow(r, power);
    effective[i] = count == 1   ? exp(-one * x)
                   : count == 2 ? 2 * exp(-two * x)
                   : count == 3 ? 1 + 2 * exp(-three * x)
                                : 2 * exp(-two * x) + 2 * exp(-four * x);
  }
  effective[6] = std::max(std::max(double(count) - 1, 1.0) * r, 0.65);
  return effective;
}

// The angle of the neighbour that counts; of two, the smaller one.
double neighbourAngle(const JointGeometry& joint, JointType type) {
  return type == JointType::KTT ? std::min(joint.a.angle, joint.c.angle) : joint.b.angle;
}

}  // namespace

JointScfs SCRING(const JointGeometry& joint, JointType type, const JointRings& input,
                 const RingChecks& checks) {
  const auto& [diameter, thickness, brace] = joint.analysed();
  const std::vector<JointRing>& rings = input.rings;
  const std::size_t count = rings.size();
  double beta = diameter / joint.diameter, tau = thickness / joint.thickness, theta = brace;
  double gamma = joint.diameter / (2 * joint.thickness);
  if (checks.limitChord) {
    const auto test = [&](std::string_view name, double& value, double low, double high) {
      limit(name, "(ring stiffeners)", value, low, high, checks.messages);
    };
    double alpha = 2 * joint.length / joint.diameter;  // no formula has it
    test("BETA", beta, 0.26, 0.8);
    test("TAU", tau, 0.4, 1);
    test("GAMMA", gamma, 12, 33.5);
    test("Alfa", alpha, 5, 13.3);
    test("Theta", theta, 0.5235, 1.5708);
  }

  const double footprint = diameter / sin(theta);
  const auto thicknessOf = [&](std::span<const JointRing> some) {
    double sum = 0;
    for (const JointRing& ring : some) sum += ring.webThickness / joint.thickness;
    return sum;
  };
  const std::span<const JointRing> firstTwo(rings.data(), std::min<std::size_t>(count, 2));
  double webs = thicknessOf(rings), twoWebs = thicknessOf(firstTwo);
  double wall = equivalentThickness(rings, footprint, joint.thickness);
  double twoWall = equivalentThickness(firstTwo, footprint, joint.thickness);

  const double gaps = double(count) - 1;
  double separation = input.separation;
  if (separation <= -1) {
    separation = gaps > 0 ? -separation / 100 * footprint / gaps : 0;
  } else if (gaps > 0 && gaps * separation > footprint && checks.messages) {
    fill("Rings outside footprint length of $$$$F$$$", footprint);
    line("Check given ring stiffener separation value");
    MSGUSE(Level::Warning);
  }

  if (checks.limitRings) {
    const auto test = [&](std::string_view name, double& value, double low, double high) {
      limit(name, "(ring stiffeners)", value, low, high, checks.messages);
    };
    test("Rtau", webs, 0.49, 5.3);
    test("Rtaum", twoWebs, 0.49, 5.3);
    test("K2", wall, 1.4, 10.91);
    test("K2m", twoWall, 1.4, 10.91);
    const double free = 1.56 * joint.thickness * sqrt(gamma);
    for (std::size_t i = 0; i < count; ++i) {
      auto [area, modulus] = stiffnessOf(rings[i], gaps > 0 ? std::min(free, separation) : free,
                                         joint.diameter, joint.thickness);
      const std::string ring = "for ring " + std::to_string(i + 1);
      limit("K1", ring, area, 0.18, 1.04, checks.messages);
      limit("Imod", ring, modulus, 0.17, 28.5, checks.messages);
    }
  }

  const double r = separation / footprint;
  const auto n = effectiveRings(count, r);
  if (checks.messages) {
    say(Level::Information, "Ring stiffener data, Nre (1->7) and SCFratios (1->8)");
    fill(" $$F$$$ $$F$$$ $$F$$$ $$F$$$ $$F$$$ $$F$$$ $$F$$$", n[0], n[1], n[2], n[3], n[4], n[5],
         n[6]);
    MSGUSE(Level::Information);
  }

  const double s = sin(theta), slender = tau * beta * gamma;
  const double webPower = pow(webs, 1.1 - gaps * r);
  const double inPlane =
      0.1 / n[6] * pow(beta * gamma / tau, 0.2) * (1 / twoWebs + 3.7 / pow(twoWall, 0.35));
  const double outOfPlane = (1 + 6 / wall) / (8 * n[3] * pow(slender, 0.2));
  const double braceOutOfPlane =
      0.36 / (pow(slender, 0.3) * sqrt(n[4])) * (3 / wall + 1 / webPower);
  const double braceCrown = pow(tau, 0.8) * sqrt(gamma) * s * (4 * beta - 3 * beta * beta - 0.5);
  JointScfs f;
  f.brace.inPlane = 0.8 + n[6] * beta * gamma / 20;
  switch (type) {
    case JointType::YT:
      f.brace.saddle = 0.12 / (pow(tau, 0.25) * n[1]) * (10 / wall + 1 / webs);
      f.brace.crown = braceCrown;
      f.brace.outOfPlane = braceOutOfPlane;
      f.chord.saddle = 0.1 / (pow(tau, 0.2) * n[0]) * (1 / webs + 5.5 / wall);
      f.chord.crown = 1.5 * sqrt(beta);
      f.chord.inPlane = inPlane;
      f.chord.outOfPlane = outOfPlane;
      break;
    case JointType::X:
      f.brace.saddle = 0.3 * pow(s, 2.5) / (pow(tau, 0.25) * n[1]) *
                       (5 / pow(wall, 1.5) + (1 + 3 * beta * beta - 3 * beta) / webs);
      f.brace.crown = braceCrown;
      f.brace.outOfPlane = 2.5 * sqrt(s) / (pow(tau, 0.3) * sqrt(gamma) * n[4]) *
                           (1 / wall + (1 - 2.7 * beta + 2.4 * beta * beta) / webPower);
      f.chord.saddle = 0.85 * s / (n[0] * pow(tau, 0.2) * wall);
      f.chord.crown = 1.5 * sqrt(beta);
      f.chord.inPlane =
          theta <= 1.483 ? 1
                         : 0.07 * pow(beta * gamma, 0.2) * (1 / twoWebs + 8 / sqrt(twoWall)) / n[6];
      f.chord.outOfPlane =
          0.26 * s * s / (pow(tau, 0.2) * pow(gamma, 0.3) * n[3]) * (4 / wall + 1 / sqrt(webs));
      break;
    default:  // K and KT
      f.brace.saddle =
          1.4 * 0.24 / n[1] * pow(beta / (tau * gamma), 0.25) * (7 / sqrt(wall) + 1 / webs);
      f.brace.crown = 0.8 + 0.5 * beta * beta;
      f.brace.outOfPlane = 0.75 * braceOutOfPlane / pow(beta, 0.2);
      f.chord.saddle = 0.05 / (pow(tau, 0.2) * square(n[0])) * (1 / webs + 10 / pow(wall, 0.35));
      f.chord.crown = 1.2 * pow(beta, 0.3);
      f.chord.inPlane = 1.2 * inPlane;
      f.chord.outOfPlane = 0.8 * outOfPlane * sqrt(s / sin(neighbourAngle(joint, type)));
  }
  return f;
}

}  // namespace korvelt
