#include "physics/crack/shang_shape.h"

#include <algorithm>
#include <cmath>

#include "base/numbers.h"
#include "numerics/root_search.h"
#include "physics/crack/refusal.h"

namespace korvelt {

namespace {

Status refuseShape(const ShangCrack& crack, std::string_view reason) {
  return refuse(reason,
                {{"a0        :", crack.a0},
                 {"c0        :", crack.c0},
                 {"Thickness :", crack.thickness},
                 {"M S Ratio :", crack.membraneRatio},
                 {"m         :", crack.m}},
                "Cannot compute a/c aspect ratio for surface crack in plate (a)");
}

Status check(const ShangCrack& crack) {
  std::string_view reason;
  if (!(crack.membraneRatio > 0 && crack.membraneRatio <= 1))
    reason = "Membrane stress ratio must be in ]0,1].";
  else if (!(crack.thickness > 0))
    reason = "Thickness is not positive";
  else if (!(crack.a0 > 0))
    reason = "Initial depth (a0) is not positive";
  else if (!(crack.c0 > 0))
    reason = "Initial crack length (c0) is not positive";
  else if (!(crack.m >= 2 && crack.m <= 4))
    reason = "M must be in the interval [2,4] for the Shang model";
  return reason.empty() ? Status::Ok : refuseShape(crack, reason);
}

// Under tension the shape has a closed form for m = 2, 3 and 4; between them it is interpolated.
// x and x0 are the depth and the initial depth over the thickness, r0 the initial aspect ratio.
double membraneShape(double x, double x0, double r0, double m) {
  const double shrink = x0 / x;
  const auto form2 = [](double y) {
    const double y2 = y * y;
    return 1 + y2 * (0.3182 + y2 * 0.03375);
  };
  const auto form3 = [](double y) {
    const double y2 = y * y;
    return 1 + y2 * (0.5303 + y2 * (0.1168 + y2 * 0.009476));
  };
  const auto form4 = [](double y) {
    const double y2 = y * y;
    return 1 + y2 * (0.7637 + y2 * (0.2604 + y2 * (0.04296f + y2 * 0.002796)));
  };
  const auto shape = [&](auto form, double power, double inversePower) {
    return std::pow(form(x) - std::pow(shrink, power) * (form(x0) - std::pow(r0, -power)),
                    inversePower);
  };
  const double shape3 = shape(form3, 2.5, -0.4f);
  if (m == 3) return shape3;
  return m < 3 ? std::lerp(shape(form2, 2, -0.5), shape3, m - 2)
               : std::lerp(shape3, shape(form4, 3, -0.33333333), m - 3);
}

// Under bending the aspect ratio starts from r0 with the slope that the stress intensities give it,
// and tends to a line that falls with the depth.
double bendingShape(double x, double x0, double r0, double m) {
  const double rootR0 = std::sqrt(r0);
  const double intensities =
      (1 + 0.3182 * x0 * x0) * rootR0 * (1 + (-0.34 - 0.11 * r0) * x0) /
      (1 + (-1.22 - 0.12 * r0) * x0 +
       (0.55 - 1.05 * rootR0 * std::sqrt(rootR0) + 0.47 * r0 * rootR0) * x0 * x0);
  const double startSlope = (r0 - r0 * r0 * std::pow(intensities, m)) / x0;
  const double lineSlope = 0.16 / m - 1.14;
  const double lineStart = 1.24 - 0.06 * m;
  const double line = lineStart + lineSlope * x;
  const double above = lineStart + lineSlope * x0 - r0;  // of the line over the initial crack

  // The highest aspect ratios lie on a line of their own. A crack that starts below it rises to it
  // on a parabola.
  const double crestSlope = 0.519 + 0.401 * std::sqrt(m);
  const double toCrest = 1 - crestSlope * x0 - r0;
  const double crest = toCrest / (startSlope / 2 + crestSlope);  // how much deeper it lies
  if (toCrest > 0 && crest > 0) {
    const double distance = x - x0;
    if (distance <= crest) return r0 + startSlope * distance * (1 - distance / (2 * crest));
    const double x1 = x0 + crest;
    const double aboveCrest = lineStart - 1 + (lineSlope + crestSlope) * x1;
    return line - aboveCrest * std::exp((x - x1) * lineSlope / aboveCrest);
  }
  if (above > 0) return line - above * std::exp((x - x0) * lineSlope / above);
  if (above < 0) {  // it falls at least as fast as the line, so that nothing leads away from there
    const double slope = std::min(startSlope, lineSlope);
    return line - above * std::exp((lineSlope - slope) * (x - x0) / above);
  }
  return line;
}

// For a checked crack, and a > 0.
double shape(const ShangCrack& crack, double a) {
  const double r0 = crack.a0 / crack.c0;
  if (a <= crack.a0) return r0;
  const double x = a / crack.thickness;
  const double x0 = crack.a0 / crack.thickness;
  const double share = crack.membraneRatio;
  double ratio = share * membraneShape(x, x0, r0, crack.m);
  if (share < 1) ratio += (1 - share) * bendingShape(x, x0, r0, crack.m);
  return ratio;
}

}  // namespace

Status LSVSAR(const ShangCrack& crack, double a, double& aspectRatio) {
  if (const Status status = check(crack); status != Status::Ok) return status;
  if (!(a > 0)) return refuseShape(crack, "Depth (a) is not positive");
  const double ratio = shape(crack, a);
  if (!(ratio > 0 && std::isfinite(ratio)))
    return refuseShape(crack, "There is no shape at the depth " + CSDBLT(a));
  aspectRatio = ratio;
  return Status::Ok;
}

Status LSVSAC(const ShangCrack& crack, double c, double& a) {
  if (const Status status = check(crack); status != Status::Ok) return status;
  if (c <= crack.c0) {
    a = crack.a0 / crack.c0 * c;
    return Status::Ok;
  }
  const double deepest = 0.9999 * crack.thickness;
  const auto excess = [&](double depth) { return depth - c * shape(crack, depth); };
  if (crack.a0 >= deepest || excess(deepest) <= 0) {
    a = deepest;
    return Status::Ok;
  }
  const double depth = BRZERO(crack.a0, deepest, excess, 1e-13 * crack.a0);
  if (!(std::abs(excess(depth)) <= 1e-6 * depth))
    return refuse("Cannot compute a from c: " + CSDBLT(c), {}, "for Shang model");
  a = depth;
  return Status::Ok;
}

}  // namespace korvelt
