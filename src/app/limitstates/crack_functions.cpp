// Failure by crack growth, and the time until then.
#include "app/limitstates/common_input.h"
#include "app/limitstates/crack_input.h"
#include "app/limitstates/library.h"
#include "app/limitstates/limit_state.h"
#include "app/limitstates/stress_input.h"
#include "app/tables/geometry_functions.h"
#include "app/tables/weld_effects.h"
#include "base/refusal.h"
#include "engine/functions/scalar_function.h"

namespace korvelt {
namespace {

class CrackGrowth {
 public:
  void declare(Inputs& in) {
    LSIFAP(in, PointGeometryInput::All, point_);
    LSICGM(in, crack_.law);
    LSICGF(in, crack_, records_);
    LSICGW(in, crack_, records_);
    LSISTR(in, stress_);
  }

  // The input for the values that were read; nullptr, with message lines, when points that it needs
  // are missing.
  const CrackGrowthInput* input(CallReason reason) {
    if ((reason == CallReason::FirstCall || !isLoaded_) && load() != Status::Ok) return nullptr;
    crack_.geometry.thickness = point_.thickness;
    crack_.geometry.outerDiameter = point_.outerDiameter;
    crack_.geometry.width = point_.crackWidth();
    crack_.stress = stress_.ranges();
    return &crack_;
  }

  void setTimes(double start, double end) {
    crack_.startTime = start;
    crack_.finalTime = end;
  }
  void takeOtherForm() { crack_.logarithmic = false; }
  CrackGrowthWork& work() { return work_; }

 private:
  // Reads the engineer's points, once for an analysis.
  Status load() {
    isLoaded_ = false;
    const WeldType weld = crack_.weld.type;
    if (crack_.geometry.function == GeometryFunction::DataFit) {
      if (!records_.geometry.exists()) return refuse("Cannot access Geometry function data");
      const auto [sizes, values] = CGFFXY(records_.geometry);
      crack_.geometry.points = sortedPoints(sizes, values);
    }
    if (weld == WeldType::GeneralData || weld == WeldType::NormalisedData) {
      if (!records_.weld.exists()) return refuse("Cannot access Weld effect data");
      const auto [depths, factors] = weldEffectData(records_.weld);
      crack_.weld.points = sortedPoints(depths, factors);
    }
    isLoaded_ = true;
    return Status::Ok;
  }

  PointGeometry point_;
  StressInput stress_;
  CrackGrowthInput crack_;
  CrackRecords records_;
  CrackGrowthWork work_;
  bool isLoaded_ = false;
};

struct CrackFailure {
  void declare(Inputs& in) {
    LSICMN(in, TimeInterval::Given, common);
    crack.declare(in);
  }
  Status value(CallReason reason, double& result) {
    if (checkTimes(common) != Status::Ok) return Status::Failed;
    crack.setTimes(common.startTime, common.finalTime);
    const CrackGrowthInput* input = crack.input(reason);
    return input == nullptr ? Status::Failed : LSVCGF(*input, crack.work(), result);
  }
  void takeOtherForm() { crack.takeOtherForm(); }

  CommonInput common;
  CrackGrowth crack;
};

struct CrackLife {
  void declare(Inputs& in) {
    LSICMN(in, TimeInterval::None, common);
    crack.declare(in);
  }
  Status value(CallReason reason, double& result) {
    const CrackGrowthInput* input = crack.input(reason);
    return input == nullptr ? Status::Failed : LSVCGT(*input, crack.work(), result);
  }

  CommonInput common;
  CrackGrowth crack;
};

// ---- With a = u a' and K = u^-1.5 K' the law da/dN = C K^m has C' = C u^-(1.5 m + 1).

bool isLength(double mmPerUnit, std::string& fault) {
  if (mmPerUnit > 0) return true;
  fault = "Number of mm per unit of measurement is not positive";
  return false;
}

double convertedLnC(Numbers x, std::string& fault) {
  return isLength(x[2], fault) ? x[0] - (1.5 * x[1] + 1) * std::log(x[2]) : 0;
}

double slopeOfLnC(Numbers x, int by, std::string& fault) {
  if (!isLength(x[2], fault)) return 0;
  const double slopes[] = {1, -1.5 * std::log(x[2]), -(1.5 * x[1] + 1) / x[2]};
  return slopes[by];
}

}  // namespace

LimitStateFunction crackFailureFunction() {
  return limitStateFunction<CrackFailure>(libraryName::crackFailure,
                                          "Crack growth analysis, Failure");
}

LimitStateFunction crackLifeFunction() {
  return limitStateFunction<CrackLife>(libraryName::crackLife,
                                       "Crack growth analysis, Time to failure");
}

LimitStateFunction lnCConversion() {
  return {.function = scalarFunction("lnC-UnitConv", "Conversion of ln(C) to another unit than mm",
                                     {{"lnCinmm", "ln(C), specified in mm"},
                                      {"m", "m, material parameter"},
                                      {"mmperunit", "Number of mm per unit of measurement"}},
                                     {.value = convertedLnC, .slope = slopeOfLnC}),
          .inputs = [](const FunctionOptions&) { return InputLists(); }};
}

}  // namespace korvelt
