#include "physics/crack/weld_effect.h"

#include <algorithm>
#include <cmath>

#include "base/numbers.h"
#include "numerics/root_search.h"
#include "physics/crack/refusal.h"

namespace korvelt {

namespace {

constexpr std::string_view noFactor = "Cannot compute weld magnification factor";

Status refuseDepth(double a) {
  return refuse("Crack depth is negative: " + CSDBLT(a), {}, noFactor);
}

Status checkDepth(double thickness, double a) {
  if (!(a >= 0)) return refuseDepth(a);
  if (!(thickness > 0))
    return refuse("Thickness is not positive: " + CSDBLT(thickness), {}, noFactor);
  return Status::Ok;
}

// The code's formulas for the depth ratio x and the length ratio l. Each has two branches, which
// almost meet at a depth that depends on l. The exponents of l have the precision in which they
// were published.
double membraneJump(double l) { return l > 2 ? 0.073 : 0.05 * std::pow(l, 0.55f); }
double bendingJump(double l) { return l > 1 ? 0.03 : 0.03 * std::pow(l, 0.55f); }

double membraneFactor(double x, double l) {
  const bool isShallow = x <= membraneJump(l);
  if (l > 2) return isShallow ? 0.615 * std::pow(x, -0.31) : 0.83 * std::pow(x, -0.20);
  return isShallow ? 0.51 * std::pow(l, 0.27f) * std::pow(x, -0.31)
                   : 0.83 * std::pow(x, -0.15 * std::pow(l, 0.46f));
}

double bendingFactor(double x, double l) {
  const bool isShallow = x <= bendingJump(l);
  if (l > 1) return isShallow ? 0.45 * std::pow(x, -0.31) : 0.68 * std::pow(x, -0.19);
  return isShallow ? 0.45 * std::pow(l, 0.21f) * std::pow(x, -0.31)
                   : 0.68 * std::pow(x, -0.19 * std::pow(l, 0.21f));
}

double codeFactor(const WeldEffect& weld, double membraneRatio, double x, double l) {
  const double membrane = std::clamp(membraneRatio, 0.0, 1.0);
  return weld.factor * (membrane * membraneFactor(x, l) + (1 - membrane) * bendingFactor(x, l));
}

}  // namespace

std::array<double, 4> weldJumps(const WeldEffect& weld, double thickness, double membraneRatio) {
  if (weld.type != WeldType::PD6493) return {};
  const double l = weld.attachmentLength / thickness;
  const double first = bendingJump(l), second = membraneJump(l);
  // Behind the jumps the factor falls, and at 1 it stays.
  const auto excess = [&](double x) { return codeFactor(weld, membraneRatio, x, l) - 1; };
  const double from = std::min(1.0, std::max(first, second) * 1.000001);
  const double fades = excess(from) > 0 && excess(1) < 0 ? BRZERO(from, 1, excess, 1e-9) : 0;
  return {weld.cutOff, first * thickness, second * thickness, fades * thickness};
}

Status CGWMPD(const WeldEffect& weld, double thickness, double membraneRatio, double a,
              double& factor) {
  if (const Status status = checkDepth(thickness, a); status != Status::Ok) return status;
  const double x = std::min(a / thickness, 1.0);
  const double l = weld.attachmentLength / thickness;
  factor = std::max(1.0, codeFactor(weld, membraneRatio, x, l));
  return Status::Ok;
}

Status CGWMKJ(const WeldEffect& weld, double thickness, double a, double& factor) {
  if (const Status status = checkDepth(thickness, a); status != Status::Ok) return status;
  const double x = std::min(a / thickness, 1.0);
  factor =
      std::max(1.0, weld.factor * (1 + 1.24 * std::exp(-22.1 * x) + 3.17 * std::exp(-357 * x)));
  return Status::Ok;
}

Status CGWMDF(const WeldEffect& weld, double thickness, double a, double& factor) {
  if (const Status status = checkDepth(thickness, a); status != Status::Ok) return status;
  if (weld.points.x.empty()) return refuse("No fit points specified. N is: 0", {}, noFactor);
  const double depth = std::min(a, thickness);
  const double x = weld.type == WeldType::NormalisedData ? depth / thickness : depth;
  double fitted = 0;
  if (GFDINT(weld.points, x, fitted) != Status::Ok)
    return refuse("Two fit points have the same crack depth", {}, noFactor);
  factor = std::max(0.0, weld.factor * fitted);
  return Status::Ok;
}

Status LSVWLD(const WeldEffect& weld, double thickness, double membraneRatio, double a,
              double& factor) {
  if (!(a >= 0)) return refuseDepth(a);
  switch (weld.type) {
    case WeldType::PD6493:
      return CGWMPD(weld, thickness, membraneRatio, std::max(a, weld.cutOff), factor);
    case WeldType::KjointFit:
      return CGWMKJ(weld, thickness, a, factor);
    case WeldType::GeneralData:
    case WeldType::NormalisedData:
      return CGWMDF(weld, thickness, a, factor);
    case WeldType::None:
      break;
  }
  factor = 1;
  return Status::Ok;
}

}  // namespace korvelt
