// How the geometry around a crack at a fatigue point magnifies its stress intensity.
#pragma once

#include "app/tables/app_table.h"

namespace korvelt {

extern const AppTable geometryFunctions;

enum class GeometryFunctionType {
  None = 1,
  PlateCenter,
  PlateEdge,
  PlateSurface1D,
  PlateSurface2D,
  TubeSurface,
  Polynomial,
  DataFit
};

}  // namespace korvelt
