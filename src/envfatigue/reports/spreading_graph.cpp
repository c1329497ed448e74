#include <cmath>
#include <numeric>

#include "base/refusal.h"
#include "drawing/graph.h"
#include "drawing/graph_display.h"
#include "envfatigue/data/functions.h"
#include "envfatigue/reports/cosine_shares.h"
#include "envfatigue/reports/graphs.h"
#include "numerics/angles.h"

namespace korvelt {
namespace {

constexpr double smallestSpacing = 0.5027933;  // degrees

// The density of cos^n at these directions, so that its values add up to 1 like the shares.
std::vector<double> cosineDensity(const std::vector<double>& degrees, double power) {
  std::vector<double> density;
  for (const double angle : degrees) {
    const bool isAside = std::abs(angle) >= 90;
    density.push_back(isAside ? 0 : std::pow(std::cos(angle / degreesPerRadian), power));
  }
  const double sum = std::accumulate(density.begin(), density.end(), 0.0);
  for (double& value : density) value /= sum;
  return density;
}

}  // namespace

Status EFDSPR(const std::string& name, double spacing) {
  if (!functionExists(name, functionType::spreadings))
    return refuseNow("Wave spreading function", name, "does not exist.");
  SeaFunction function;
  if (EFTFUN(name, function) != Status::Ok) return Status::Failed;
  const bool isCosine = function.type == functionType::cosineSpreading;
  const double power = isCosine ? std::round(function.parameters.at(0)) : 0;
  if (isCosine && !(spacing > smallestSpacing && spacing <= 90)) {
    line("Spacing too small. Max value is:", smallestSpacing);
    return refuseNow("Cannot display wave spreading function:", name);
  }
  if (isCosine) tabulateCosine(power, spacing, function);
  if (function.ordinates.empty()) {
    line("No points specified for wave spreading function", name);
    return refuseNow("Cannot display wave spreading function:", name);
  }
  std::vector<double> degrees = function.abscissae;
  for (double& angle : degrees) angle *= degreesPerRadian;

  return showPicture([=] {
    int curve;
    const std::vector<double> density =
        isCosine ? cosineDensity(degrees, power) : function.ordinates;
    if (!PVCUR2(degrees, density, "", CurveType::Points, curve)) return Status::Failed;
    setPVOTYP(curve, CurveLine::Solid);
    setPVOTYP(curve, CurveMarker::None);
    if (isCosine) {
      if (!PVCUR2(degrees, function.ordinates, "", CurveType::Histogram, curve))
        return Status::Failed;
      setPVOTYP(curve, CurveFill::Hatched);
    }
    setPVOATI(Axis::X, "Relative wave direction (Deg)");
    setPVOATI(Axis::Y, "Weight");
    const std::string ofPower = isCosine ? ", Cos**" + std::to_string(std::lround(power)) : "";
    setPVOTIT(5, "Wave Spreading function: " + name + ofPower);
    setPVOTIT(6, function.texts[0]);
    return PVDGRA();
  });
}

}  // namespace korvelt
