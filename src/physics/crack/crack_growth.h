// Crack growth: how long a crack takes from its initial to its final size.
//
//   CrackGrowthInput input;  // filled from the arguments of the function
//   CrackGrowthWork work;    // belongs to one function: what is kept from value to value
//   double years;
//   if (LSVCGT(input, work, years) != Status::Ok) MSGUSE(Level::Warning);
//
// In one load cycle with the stress range S a crack grows by
//
//   da/dN = C * K^m,   K = S * Y * Mk * sqrt(pi * a)
//
// with Y of geometry_functions.h and Mk of weld_effect.h. Cycles with a K below the threshold do no
// damage: under a constant range the crack then does not grow at all. (Only Paris2D takes no notice
// of a threshold under a constant range, which is on the safe side.) There are three models:
//
//   Paris1D  one size grows: the depth, or the half length when that is the crack direction. The
//            aspect ratio stays.
//   Shang    the same, but the aspect ratio follows the depth (shang_shape.h).
//   Paris2D  depth and half length grow at once, each by its own stress intensity. The crack fails
//            by the size of its crack direction alone: a crack of direction Depth is free to become
//            longer than its critical length, and one of direction Length to go through the plate.
//            An inspection that measures the other size puts that size in the place of this one.
//
// When a crack is beyond its final size from the start its growth takes a time below 0, so that a
// search sees how far it is from a crack that holds.
#pragma once

#include "base/status.h"
#include "numerics/ode_solver.h"
#include "physics/crack/geometry_functions.h"
#include "physics/crack/weld_effect.h"
#include "physics/kept.h"
#include "physics/sn/stress_ranges.h"

namespace korvelt {

// The numbers are those of the menu entries of the function option.
enum class CrackModel { Paris1D = 1, Paris2D, Shang };

struct CrackGrowthLaw {
  CrackModel model = CrackModel::Paris1D;
  double m = 3;
  double lnC = 0;               // Paris2D: of the depth
  double coefficientRatio = 1;  // Paris2D: (Ca/Cc)^(1/m), depth to length
  double threshold = 0;         // of the range of K; 0: none
  double initiationTime = 0;    // years until the crack begins to grow
};

// The sizes that the arguments give. Which of them are used follows from the directions of the
// crack and of the inspection; the others are derived.
struct CrackSizeInput {
  CrackDirection inspection = CrackDirection::None;  // the size that was measured
  double a0 = 0;              // initial depth, unless the crack direction is Length
  double c0 = 0;              // initial half length, if it is
  double endDepth = 0;        // critical depth, or the measured one
  double endHalfLength = 0;   // critical half length
  double measuredLength = 0;  // the full length 2c, if the inspection direction is Length

  bool operator==(const CrackSizeInput&) const = default;
};

struct CrackGrowthInput {
  CrackGrowthLaw law;
  CrackGeometry geometry{};
  CrackSizeInput sizes{};
  WeldEffect weld{};
  StressRanges stress{};

  double accuracy = 1e-7;  // of the integral over the crack size, relative

  // Only for the failure function. In its logarithmic form it stays smooth over many decades.
  double startTime = 0, finalTime = 0;  // years
  bool logarithmic = true;
};

// Everything that the integral over the crack size depends on. ln C, the times and the number of
// load cycles are not in it, and the stress only where there is a threshold.
struct CrackPath {
  CrackModel model = CrackModel::Paris1D;
  double m = 0;
  double coefficientRatio = 1;
  CrackGeometry geometry{};
  CrackSizeInput sizes{};
  WeldEffect weld{};
  double accuracy = 0;
  double relativeThreshold = 0;  // threshold / Weibull scale; 0: no threshold
  double stressShape = 0;        // of the Weibull distribution, with a threshold

  bool operator==(const CrackPath&) const = default;
};

struct CrackIntegral {
  double value = 0;            // C * (load cycles until the end) * (equivalent stress range)^m
  double lowestIntensity = 0;  // the least K on the way, for a stress range of 1
};

struct CrackGrowthWork {
  CrackPath path;
  Kept<CrackPath, CrackIntegral> integral;
  OdeSolver solver;
};

// The years until the crack has its final size, the initiation time included.
Status LSVCGT(const CrackGrowthInput& input, CrackGrowthWork& work, double& years);

// The failure function: below 0 when the crack has its final size before the final time.
Status LSVCGF(const CrackGrowthInput& input, CrackGrowthWork& work, double& value);

}  // namespace korvelt
