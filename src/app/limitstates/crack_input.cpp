#include "app/limitstates/crack_input.h"

#include <array>

#include "database/records.h"

namespace korvelt {
namespace {

const std::vector<std::string> directions{"None", "Depth", "Length"};

CrackDirection directionOption(Inputs& in, std::string_view name, CrackDirection standard) {
  return static_cast<CrackDirection>(in.menuOption(name, directions, static_cast<int>(standard)));
}

ArgumentCheck share(std::string_view otherwise) {
  return {ArgumentCheck::Must::BeShare, otherwise};
}

// The initial and the final size. Which of them are given follows from the size that grows until
// the crack fails, and from the one that was measured.
void declareSizes(Inputs& in, CrackModel model, CrackDirection crack, CrackSizeInput& sizes) {
  using enum CrackDirection;
  const bool isBoth = model == CrackModel::Paris2D, growsInLength = crack == Length;
  const CrackDirection measured = sizes.inspection;
  const auto finalDepth = [&] {
    in.argument(sizes.endDepth, {"afinal", "Final crack depth", "",
                                 positive("Final crack depth must be positive. It is")});
  };
  if (!growsInLength) {
    in.argument(sizes.a0,
                {"a0", "Initial crack depth", "a0", positive("a0 must be positive. It is")});
  }
  const bool depthComesLater = growsInLength && !isBoth;  // behind the initial length
  if (measured == Depth) {
    if (!depthComesLater) finalDepth();
  } else if ((measured != Length && !growsInLength) || isBoth) {
    in.argument(sizes.endDepth, {"acrit", "Critical crack depth", "acrit",
                                 positive("acrit must be positive. It is")});
  }
  if (growsInLength) {
    in.argument(sizes.c0,
                {"c0", "Half initial crack length", "c0", positive("c0 must be positive. It is")});
  }
  if (measured == Depth && depthComesLater) finalDepth();
  if (measured == Length) {
    in.argument(sizes.measuredLength, {"2cfinal", "Full final crack length", "",
                                       positive("Final crack length must be positive. It is")});
  } else if ((measured != Depth && growsInLength) || isBoth) {
    in.argument(sizes.endHalfLength, {"ccrit", "Half critical crack length", "ccrit",
                                      positive("ccrit must be positive. It is")});
  }
}

void declareMembraneRatio(Inputs& in, double& ratio, std::string_view otherwise) {
  in.argument(ratio, {"MSRatio", "Membrane stress ratio: m/(m+b)", "MSRatio", share(otherwise)});
}

bool isFitted(GeometryFunction function) {
  return function == GeometryFunction::Polynomial || function == GeometryFunction::DataFit;
}

}  // namespace

void LSICGM(Inputs& in, CrackGrowthLaw& law) {
  in.group({"Crack growth model data", "CGM"});
  law.model =
      static_cast<CrackModel>(in.menuOption("CGModel", {"Paris-1Dim", "Paris-2Dim", "Shang"}, 1));
  constexpr int on = 1;
  const bool hasThreshold = in.menuOption("CGThreshold", {"On", "Off"}, on) == on;

  in.argument(law.m, {"m", "m, Material parameter", "m", positive("m must be positive. It is")});
  in.argument(law.initiationTime, {"ITime", "Crack initiation time", "ITime"});
  if (law.model == CrackModel::Paris2D) {
    in.argument(law.lnC, {"lnCa", "ln(Ca), Material parameter", "lCa"});
    in.argument(law.coefficientRatio,
                {"CaCc", "(Ca/Cc)^(1/m)", "CaCc", positive("CaCc must be positive. It is")});
  } else {
    in.argument(law.lnC, {"lnC", "ln(C), Material parameter", "lnC"});
  }
  if (hasThreshold) {
    in.argument(law.threshold, {"DeltaK0", "Threshold in crack growth model", "DK0",
                                positive("The threshold DeltaK0 must be positive. It is")});
  }
}

void LSICGF(Inputs& in, CrackGrowthInput& crack, CrackRecords& records) {
  in.group({"Geometry function data", "CGF"});
  CrackGeometry& geometry = crack.geometry;
  records.geometry = Record<geometryFunctions>(in.integerOption("Geom-Record", noRecord));
  constexpr int surface = 3;
  geometry.function = static_cast<GeometryFunction>(
      in.menuOption("Geom-Func",
                    {"Plate-Center", "Plate-Edge", "Plate-Surface-1D", "Plate-Surface-2D",
                     "Tube-Surface", "Polynomial", "Data-Fit"},
                    surface));
  geometry.direction = directionOption(in, "Crack-Dir", CrackDirection::Depth);
  crack.sizes.inspection = directionOption(in, "Inspect-Dir", CrackDirection::None);
  in.menuOption("Inspect-Data", {"None", "Measured", "POD"}, 1);
  crack.accuracy = in.realOption("CGIntegr-Acc", 1e-7);
  // Kept by models, and used by no formula.
  in.realOption("Power-LSV", 0.2);
  in.realOption("Power-2DI", 2);

  in.argument(geometry.factor, {"Geom-Factor", "Factor on geometry function", "GFactor"});
  declareSizes(in, crack.law.model, geometry.direction, crack.sizes);
  if (!goesThroughPlate(geometry.function)) {
    in.argument(geometry.aspectRatio, {"acRatio", "Aspect ratio: a/c", "acRatio",
                                       positive("The aspect ratio must be positive. It is")});
  }
  if (!isFitted(geometry.function)) {
    declareMembraneRatio(in, geometry.membraneRatio,
                         "The membrane stress ratio must be in ]0,1]. It is");
  }
  if (geometry.function != GeometryFunction::Polynomial) return;
  constexpr std::array<std::string_view, 8> names{"c1Pol", "c2Pol", "c3Pol", "c4Pol",
                                                  "c5Pol", "c6Pol", "c7Pol", "c8Pol"};
  for (std::size_t i = 0; i < names.size(); ++i) {
    in.argument(
        geometry.coefficients[i],
        {std::string(names[i]), "Polynomium coefficient " + std::to_string(i + 1), names[i]});
  }
}

void LSICGW(Inputs& in, CrackGrowthInput& crack, CrackRecords& records) {
  in.group({"Weld effect data", "CGW"});
  WeldEffect& weld = crack.weld;
  records.weld = Record<weldEffects>(in.integerOption("Weld-Record", noRecord));
  weld.type = static_cast<WeldType>(in.menuOption(
      "Weld-Type", {"None", "PD6493", "Kjoint-Fit", "General-Data", "Normalised-Data"}, 1));
  if (weld.type == WeldType::None) return;
  in.argument(weld.factor, {"Weld-Factor", "Factor on Weld magnification effect", "WFactor"});
  if (weld.type != WeldType::PD6493) return;
  in.argument(weld.cutOff, {"PD6493CutOff", "Cut-off limit for surface Weld magnification effect"});
  in.argument(weld.attachmentLength, {"AttLen", "Length of weld attachment", "AtLen",
                                      positive("The attached length must be positive. It is")});
  if (isFitted(crack.geometry.function)) {
    declareMembraneRatio(in, crack.geometry.membraneRatio,
                         "The membrane stress ratio must be in [0.1]. It is");
  }
}

}  // namespace korvelt
