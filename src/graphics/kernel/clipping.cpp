#include "graphics/kernel/clipping.h"

#include <algorithm>

namespace korvelt {
namespace {

// Ends that are very far away leave rounding errors in the crossings.
PagePoint inside(const Rectangle& r, PagePoint p) {
  return {std::clamp(p.x, r.x.low, r.x.high), std::clamp(p.y, r.y.low, r.y.high)};
}

}  // namespace

// Liang and Barsky: `enters` and `leaves` are shares of the way from a to b.
bool clipLine(const Rectangle& r, PagePoint& a, PagePoint& b) {
  const double dx = b.x - a.x, dy = b.y - a.y;
  const double towards[] = {-dx, dx, -dy, dy};
  const double distance[] = {a.x - r.x.low, r.x.high - a.x, a.y - r.y.low, r.y.high - a.y};
  double enters = 0, leaves = 1;
  for (int side = 0; side < 4; ++side) {
    if (towards[side] == 0) {
      if (distance[side] < 0) return false;
      continue;
    }
    const double crossing = distance[side] / towards[side];
    if (towards[side] < 0 ? crossing > leaves : crossing < enters) return false;
    if (towards[side] < 0)
      enters = std::max(enters, crossing);
    else
      leaves = std::min(leaves, crossing);
  }
  if (leaves < 1) b = {a.x + leaves * dx, a.y + leaves * dy};
  if (enters > 0) a = {a.x + enters * dx, a.y + enters * dy};
  a = inside(r, a);
  b = inside(r, b);
  return true;
}

// Sutherland and Hodgman: the polygon is cut at one side after the other.
void clipArea(const Rectangle& r, std::vector<PagePoint>& corners, std::vector<PagePoint>& spare) {
  const auto cut = [&](double PagePoint::*c, double limit, double sign) {
    spare.clear();
    for (std::size_t i = 0; i < corners.size(); ++i) {
      const PagePoint& from = corners[i == 0 ? corners.size() - 1 : i - 1];
      const PagePoint& to = corners[i];
      const double before = sign * (from.*c - limit), after = sign * (to.*c - limit);
      if ((before < 0) != (after < 0)) {
        const double t = before / (before - after);
        spare.push_back({from.x + t * (to.x - from.x), from.y + t * (to.y - from.y)});
      }
      if (after >= 0) spare.push_back(to);
    }
    corners.swap(spare);
  };
  bool allInside = true;
  for (const PagePoint& corner : corners) allInside = allInside && isInside(r, corner);
  if (allInside) return;
  cut(&PagePoint::x, r.x.low, 1);
  cut(&PagePoint::x, r.x.high, -1);
  cut(&PagePoint::y, r.y.low, 1);
  cut(&PagePoint::y, r.y.high, -1);
  for (PagePoint& corner : corners) corner = inside(r, corner);
}

}  // namespace korvelt
