// The weld magnification factor Mk: how much a weld toe raises the stress intensity of a crack that
// starts at it.
//
// Where there is no factor, every function leaves in the message buffer why.
#pragma once

#include <array>

#include "base/status.h"
#include "physics/crack/fit_points.h"

namespace korvelt {

// The numbers are those of the menu entries of the function option.
enum class WeldType {
  None = 1,
  PD6493,          // a plate with an attachment, by the British code
  KjointFit,       // a fit to finite element results of a K joint
  GeneralData,     // the engineer's points, by depth
  NormalisedData,  // the same by depth / thickness
};

struct WeldEffect {
  WeldType type = WeldType::None;
  double factor = 1;            // on Mk
  double cutOff = 0;            // PD6493: Mk grows no further for cracks less deep than this
  double attachmentLength = 0;  // PD6493
  FitPoints points{};

  bool operator==(const WeldEffect&) const = default;
};

// Mk of a crack of depth a by the type of the weld effect.
Status LSVWLD(const WeldEffect& weld, double thickness, double membraneRatio, double a,
              double& factor);

// The depths at which the formulas of the code jump or bend: integrate between them.
std::array<double, 4> weldJumps(const WeldEffect& weld, double thickness, double membraneRatio);

// The single formulas, without a cut-off.
Status CGWMPD(const WeldEffect& weld, double thickness, double membraneRatio, double a,
              double& factor);
Status CGWMKJ(const WeldEffect& weld, double thickness, double a, double& factor);
Status CGWMDF(const WeldEffect& weld, double thickness, double a, double& factor);

}  // namespace korvelt
