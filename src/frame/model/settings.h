// Settings that a frame model brings with it. A model without one gets its usual value, without a
// message.
#pragma once

#include <string_view>
#include <vector>

#include "base/status.h"
#include "database/setting_groups.h"
#include "numerics/constants.h"

namespace korvelt {

struct FrameSetting {
  std::string_view key;
  double usual = 0;
  std::size_t count = 1;                          // so many values at least
  double lowest = -infinity, highest = infinity;  // what can be meant
};

int frameInteger(const FrameSetting& setting);
double frameReal(const FrameSetting& setting);
std::vector<double> frameReals(const FrameSetting& setting);

// Fails, with the reason, when it has a value that means nothing.
Status checkSetting(const FrameSetting& setting);

namespace frame {

inline constexpr Setting<std::string> fatigueCheck{"FATIGUE CHECK"};  // "STOCHASTIC"

inline constexpr FrameSetting hasElementLoads{"ELEMENT LOADS EXIST"};
inline constexpr FrameSetting usesEccentricities{"ECCENTRICITY USED"};
inline constexpr FrameSetting atExtremeFibre{"EXTREME FIBRE"};

inline constexpr FrameSetting braceTolerance{
    .key = "BRACE TOLERANCE", .usual = 0.2618, .lowest = 0.001, .highest = 1.57};  // radians
inline constexpr FrameSetting checksFarBraces{"JOINT TYPE VER"};
inline constexpr FrameSetting controlsGap{"MIN. GAP CONTROL"};
inline constexpr FrameSetting smallestGap{"MINIMUM GAP LENGTH"};
inline constexpr FrameSetting phaseAngles{"PHASE ANGLES", 0, 0};  // often none

// Stress concentration factors: three are axial, in plane and out of plane.
inline constexpr FrameSetting globalScf{.key = "GLOBAL SCF", .usual = 1, .count = 3, .lowest = 0.1};
inline constexpr FrameSetting minimumScf{"MINIMUM SCF", 1, 3};
inline constexpr FrameSetting separateMinimumScfs{"MIN SCF SEPARATE"};
inline constexpr FrameSetting scfLimits{"PARAM SCF LIMITS"};
inline constexpr FrameSetting influenceMethod{
    .key = "SCF INFLUENCE METHOD", .lowest = 0, .highest = 2};
inline constexpr FrameSetting marshallFactor{"MARSHALL FACTOR", 1};
inline constexpr FrameSetting fabricationTolerance{.key = "GLOBAL FAB TOL", .lowest = 0};
inline constexpr FrameSetting ringChecks{"RING STIFF EFF"};
inline constexpr FrameSetting limitsRings{"RNG STIFF PAR"};
// The 0 of these three switches something on: separate minima, an unstiffened saddle, the larger of
// saddle and crown.
inline constexpr FrameSetting sharesMinimumScf{"SCF CHORD BRACE", 1};
inline constexpr FrameSetting stiffensSaddle{"UNSTIFF SADDLE", 1};
inline constexpr FrameSetting separatesSaddleAndCrown{"SADDLE CROWN MAX", 1};

}  // namespace frame

}  // namespace korvelt
